/*
 * Checks that ReadAhead follows a scene to the assets it refers to, loads them before they are
 * asked for, and holds them for as long as it lives. The fixture lays a chain from the scene Yard
 * through the template Shed to a model, a material and two sprites of one sheet. The tests start a
 * ReadAhead, usually call Finish, and then look into the asset library or at the errors that were
 * logged.
 */
#include "engine/assets/ReadAhead.h"

#include <gmock/gmock.h>

#include "engine/assets/AssetLibrary.h"
#include "engine/canvas/Sprite.h"
#include "engine/model/Model.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scenes.h"
#include "tests/support/TestWorld.h"

namespace read_ahead_test {
namespace {

struct ReadingAhead : testing::Test {
    ReadingAhead() {
        // Unrelated is only an object's name here, yet a model of that name exists, so a reader
        // that took any matching word for a reference would load it.
        world.AddFile("scenes/Yard.scene", R"(<scene><template src="Shed"/><object name="Unrelated"/></scene>)");
        world.AddFile("templates/Shed.template", R"(<object><MeshRenderer mesh="Walls" material="Paint"/>
                                                      <object rect="fill"><Image sprite="Signs#Door"/></object></object>)");
        world.AddFile("materials/Paint.material", R"(<material shader="Lit" _MainTex="Signs#Grain"/>)");
        world.AddFile("sprites/Signs.sprites", R"(<sprites><sprite name="Door" size="8"><box/></sprite>
                                                    <sprite name="Grain" size="8"><box/></sprite></sprites>)");
        for (const char* file : {"models/Walls.model", "models/Unrelated.model"})
            world.AddFile(file, "<model><box/></model>");
    }

    template <class T>
    bool IsLoaded(const char* path) {
        // Looks the asset up without loading it, so the question does not change the answer.
        return AssetLibrary::Current().loaded.contains({kClassId<T>, path});
    }

    TestWorld world;
};

TEST_F(ReadingAhead, LeavesTheMainThreadNoPictureToPaintAndKeepsWhatItFound) {
    std::vector<std::string> readHere;
    const Subscription reading =
        AssetLibrary::Current().reading.Listen([&](const AssetFile& file) { readHere.push_back(file.path); });
    {
        ReadAhead ahead({"Yard", "NoSuchFile"});
        ahead.Finish();
        EXPECT_THAT(readHere, testing::Contains("Shed"));
        EXPECT_THAT(readHere, testing::Not(testing::Contains("Signs")));
        EXPECT_TRUE(Assets::Load<Sprite>("Signs#Door")->IsPainted());
        EXPECT_FALSE(IsLoaded<Model>("Unrelated"));
        // Nothing else uses the model yet, so it survives only because ahead still holds it. Once
        // the block has ended, the same call lets it go.
        Assets::ReleaseUnused();
        EXPECT_TRUE(IsLoaded<Model>("Walls"));
    }
    Assets::ReleaseUnused();
    EXPECT_FALSE(IsLoaded<Model>("Walls"));
}

TEST_F(ReadingAhead, DoesNotReplaceWhatWasLoadedMeanwhile) {
    ReadAhead ahead({"Yard"});
    // Loaded between the start and the finish, so both sides may have made this sprite. The one
    // already handed out has to stay, or two copies would be in use.
    const auto sprite = Assets::Load<Sprite>("Signs#Door");
    ahead.Finish();
    EXPECT_EQ(Assets::Load<Sprite>("Signs#Door"), sprite);
}

TEST_F(ReadingAhead, ReadsASheetOnceForAllItsSprites) {
    // The unknown shape logs an error whenever the sheet is read, so a single error shows that two
    // requested sprites led to one reading.
    world.AddFile("sprites/Worn.sprites", R"(<sprites><sprite name="A" size="8"><blob/></sprite>
                                               <sprite name="B" size="8"><box/></sprite></sprites>)");
    ReadAhead({"Worn#A", "Worn#B"}).Finish();
    world.Step();
    EXPECT_THAT(world.TakeErrors(), testing::ElementsAre(testing::HasSubstr("no such shape")));
}

// As when the window is closed, or another scene is asked for, in the middle of a load.
TEST_F(ReadingAhead, MayBeGivenUpAtOnceAndLeavesNothingBehind) {
    // The temporary is destroyed at the end of this statement, before Finish is called.
    ReadAhead({"Yard"});
    world.Step();
    EXPECT_FALSE(IsLoaded<Model>("Walls"));
    // This load is left unfinished, so the world is torn down in the middle of it.
    Scenes::LoadAsync("Yard");
}

TEST_F(ReadingAhead, ReportsADamagedFileOnce) {
    world.AddFile("textures/Torn.png", "no picture");
    ReadAhead ahead({"Torn"});
    ahead.Finish();
    EXPECT_EQ(Assets::Load<Texture>("Torn"), nullptr);
    world.Step();
    // The file is tried ahead and then asked for again, yet exactly one error names it.
    EXPECT_THAT(world.TakeErrors(), testing::ElementsAre(testing::HasSubstr("Torn.png")));
}

}  // namespace
}  // namespace read_ahead_test
