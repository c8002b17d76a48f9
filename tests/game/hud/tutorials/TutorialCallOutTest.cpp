#include "game/hud/tutorials/TutorialCallOut.h"

#include <gtest/gtest.h>

#include "engine/canvas/UIRect.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/hud/tutorials/WargearTutorialsChecker.h"
#include "tests/support/CanvasWorld.h"
#include "tests/support/Guide.h"

namespace tutorial_call_out_test {

class TutorialCallOutTest : public testing::Test, protected CanvasWorld {
protected:
    TutorialCallOutTest()
        : CanvasWorld(R"(<object name="Shop" rect="center 200 80 move -300 0"><Image/><Button/></object>
            <object name="Forge" rect="center 200 200 move 300 0">
              <object name="Inner" rect="bottom 80"><Image/><Button/></object></object>
            <template src="hud/CallOut"/>)") {}

    struct Options {
        bool waits = false, dragged = false;
    };
    static void PointAt(const std::string& button, Options options) {
        InterventionPopup popup;
        popup.ButtonName = popup.CustomScene.emplace().Name = button;
        popup.WaitForCurrentToClose = options.waits;
        popup.DragAndDrop = options.dragged;
        TutorialCallOut::GetInstance()->Open(popup);
    }
    static std::string Open() { return TutorialCallOut::CurrentlyDisplayedCalloutID(); }
    Vec2 ArrowFrom(std::string_view button) const {
        return Vec2(Find("Arrow").Position()) - Get<UIRect>(button).ScreenRect().Center();
    }
};

TEST_F(TutorialCallOutTest, OneThatWaitsComesAfterTheFirstButtonIsClicked) {
    PointAt("Shop", {});
    PointAt("Forge", {.waits = true});
    Do("tap Inner");
    EXPECT_EQ(Open(), "Shop");
    Do("tap Shop");
    EXPECT_EQ(Open(), "Forge");
    EXPECT_LT(glm::distance(ArrowFrom("Inner"), Vec2(0, 110)), 1);
    Do("tap Shop");
    EXPECT_EQ(Open(), "Forge");
    Do("tap Inner");
    EXPECT_EQ(Open(), "");
    EXPECT_FALSE(Find("Arrow").IsActiveInHierarchy());
}

TEST_F(TutorialCallOutTest, TheButtonOfOneThatWasReplacedClosesNothing) {
    PointAt("Shop", {});
    PointAt("Forge", {.dragged = true});
    Do("tap Shop \n tap Inner");
    EXPECT_EQ(Open(), "Forge");
    TutorialCallOut::CloseCurrent();
    EXPECT_EQ(Open(), "");
}

TEST_F(TutorialCallOutTest, AMissingButtonHoldsNobodyUp) {
    PointAt("Shop", {});
    PointAt("Nowhere", {.waits = true});
    Do("tap Shop");
    EXPECT_EQ(Open(), "");
    PointAt("Nowhere", {});
    PointAt("Forge", {.waits = true});
    EXPECT_EQ(Open(), "Forge");
}

TEST_F(TutorialCallOutTest, TheArrowMovesHidesAndGoesWithItsButton) {
    PointAt("Shop", {});
    Get<UIRect>("Shop").SetAnchoredPosition({100, -120});
    Step();
    EXPECT_LT(glm::distance(ArrowFrom("Shop"), Vec2(0, 110)), 1);
    for (const bool shown : {false, true}) {
        Find("Shop").SetActive(shown);
        Step();
        EXPECT_EQ(Find("Arrow").IsActiveInHierarchy(), shown);
    }
    Find("Shop").Destroy();
    Step(2);
    EXPECT_EQ(Open(), "");
}

TEST_F(TutorialCallOutTest, ASequenceIsActiveOnceAndTutorialsAreCompleteWhenTheirFeatureOpens) {
    using Checker = WargearTutorialsChecker;
    Checker::SetTutorialFlag("crafting_tutorial");
    Checker::SetTutorialFlag("crafting_tutorial");
    EXPECT_TRUE(Checker::IsCraftingTutorialActive() && !Checker::IsSupplyDropTutorialActive());
    for (const bool off : {true, false}) {
        GameData::GetInstance().InterventionsDisabled = off;
        EXPECT_EQ(Checker::IsCraftingTutorialActive(), !off);
    }
    Checker::ClearTutorialFlag("crafting_tutorial");
    EXPECT_FALSE(Checker::IsCraftingTutorialActive());

    const Guide guide;
    GameData::GetInstance().InterventionsDisabled = true;
    Checker::UpdateTutorialFlags();
    EXPECT_TRUE(Checker::IsCraftingTutorialComplete()) << "without guidance nobody could complete it";
    GameData::GetInstance().InterventionsDisabled = false;
    Checker::UpdateTutorialFlags();
    EXPECT_FALSE(Checker::IsCraftingTutorialComplete() || Checker::IsWargearDragEquipTutorialComplete());
    GameDataUnlocking::UnlockAllMissions();
    Checker::UpdateTutorialFlags();
    EXPECT_TRUE(Checker::IsCraftingCollectTutorialComplete() && Checker::IsWargearDetailEquipTutorialComplete());
}

}  // namespace tutorial_call_out_test
