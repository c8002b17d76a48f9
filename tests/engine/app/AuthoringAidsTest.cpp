#include "engine/app/AuthoringAids.h"

#include "tests/support/CanvasWorld.h"

TEST(AuthoringAids, AKeyNamesWhatIsUnderThePointerWithItsFiles) {
    CanvasWorld world("");
    world.AddFile("templates/Badge.template",
                  "<object name='Badge' rect='top-left 0 0 100 100'>\n"
                  "<object name='Icon' rect='fill'><Image/></object></object>");
    world.Load("<object name='Hud' rect='fill'><Canvas/>\n\n<template src='Badge'/></object>");
    world.Do(R"(
        mouse at 20 20
        key F1
        expect log "/Hud/Badge/Icon: templates/Badge.template:2 in scenes/Test2.scene:"
        mouse at 600 600
        key F1
        expect log "nothing is under the pointer")");
}

TEST(AuthoringAids, InTheSceneItIsTheNearestThingDrawn) {
    CanvasWorld world(R"(<object name="Sheet" rect="fill"><HitArea/></object>)");
    world.Load(R"(<object name="Eye"><Camera/></object>
        <object name="Hall" scale="100"><MeshRenderer mesh="Cube"/></object>
        <object name="Far" position="0 0 9"><MeshRenderer mesh="Cube"/></object>
        <object name="Near" position="0 0 5"><MeshRenderer mesh="Cube"/></object>)");
    world.Step();
    EXPECT_EQ(AuthoringAids::ObjectAt({640, 360}), &world.Find("Near"));
    EXPECT_EQ(AuthoringAids::ObjectAt({10, 10}), &world.Find("Hall"));
}

TEST(AuthoringAids, ReloadingBringsBackEveryLoadedSceneAsItIsWritten) {
    TestWorld world;
    world.AddFile("scenes/Base.scene", "<scene><object name='Ground'/></scene>");
    Scenes::Load("Base");
    world.Step();
    world.Load("<object name='Added'/>").SetName("Renamed");
    world.Find("Ground").SetActive(false);
    world.Load("<object name='Lasting'><Camera/></object>").KeepAcrossScenes();

    AuthoringAids::ReloadScenes();
    EXPECT_EQ(Session().Run("step \n expect object Ground active \n expect object Added \n expect no object Renamed"),
              "");
    EXPECT_EQ(Scenes::ActiveName(), "Base");
    EXPECT_EQ(Scenes::FindAll<Camera>().size(), 1u) << "what outlives its scene would be there twice";
}
