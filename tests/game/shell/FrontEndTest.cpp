#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "engine/canvas/UIRect.h"
#include "engine/core/SharedRandom.h"
#include "engine/render/Screen.h"
#include "engine/session/Session.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/foundation/text/ZRText.h"
#include "game/shell/UIScreen_Excursion.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/UINavButton.h"
#include "game/ui/screens/ZRUIScreenGroup.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "tests/support/TestWorld.h"

namespace {

void OpenFrontEnd() { ASSERT_EQ(Session().Run("scene FrontEnd \n wait screen Home"), ""); }

// The listed ones, and those that only their loaded group knows of.
std::set<std::string> AllPages() {
    std::set<std::string> names;
    for (const ZRUIScreenGroupEntry& group : ZRUIScreenManager::GetScreenGroups()) {
        names.insert(group.astrScreens.begin(), group.astrScreens.end());
        for (const ZRUIScreen* screen : group.loadedScreens)
            if (!screen->As<UIScreen_Excursion>()) names.insert(screen->GetName());
    }
    return names;
}

void ExpectTextsToFit(const SceneObject& page) {
    constexpr float kSlack = 1;  // canvas units
    for (const TextLabel* label : page.GetAllBelow<TextLabel>()) {
        const Vec2 excess = label->TextBounds().Size() - label->GetRect().Size();
        EXPECT_LT(std::max(excess.x, excess.y), kSlack) << label->Object().Path() << ": " << label->Text();
        EXPECT_NE(label->Text(), ZRText::kMissing) << label->Object().Path();
        EXPECT_NE(label->Text(), GameText::Get("STR_UNKNOWN")) << label->Object().Path();
    }
}

void ExpectButtonsToStandClear(const SceneObject& page) {
    int backButtons = 0;
    for (const UINavButton* button : page.GetAllBelow<UINavButton>()) {
        const Rect area = UIRect::Of(button->Object()).ScreenRect();
        EXPECT_TRUE(Screen::Area().Contains(area.Min()) && Screen::Area().Contains(area.Max()))
            << button->Object().Path();
        EXPECT_FALSE(button->IsButtonObscured()) << button->Object().Path();
        backButtons += button->HasBackText();
    }
    EXPECT_EQ(backButtons, page.Name() == "Home" ? 0 : 1) << page.Path();
}

}  // namespace

TEST(FrontEnd, EveryGroupThatStaysLoadedArrivesUnderItsListedName) {
    TestWorld world;
    const size_t listed = ZRUIScreenManager::GetScreenGroups().size();
    OpenFrontEnd();
    EXPECT_EQ(ZRUIScreenManager::GetScreenGroups().size(), listed);
    for (const ZRUIScreenGroupEntry& group : ZRUIScreenManager::GetScreenGroups())
        EXPECT_EQ(group.groupRoot != nullptr, group.iUsageFlags != 0) << group.strSceneName;
}

TEST(FrontEnd, ADialogEndsAScreensIdlenessAndKeepsTheBackKeyFromIt) {
    TestWorld world;
    OpenFrontEnd();
    ASSERT_EQ(Session().Run("tap ToSettings \n wait screen Settings"), "");
    const UIScreen& settings = world.Get<UIScreen>("Canvas/Settings");
    EXPECT_TRUE(settings.IdleOnCurrentScreen());

    ZRUIDialogManager::QueueDialog(ZRUIDialogManager::GetListedDialogDef("DialogDef_NoConnection_Store"),
                                   ZRUIDialogManager::BackgroundMode::Solid, 0.5f);
    EXPECT_FALSE(settings.IdleOnCurrentScreen());
    EXPECT_EQ(Session().Run("wait 2 \n key Escape \n wait 2"), "");
    EXPECT_TRUE(settings.IdleOnCurrentScreen());
}

TEST(FrontEnd, EveryPageFitsEveryWindowInEveryScript) {
    TestWorld world;
    OpenFrontEnd();
    for (const std::string& name : AllPages()) {
        ZRUIScreenManager::ActivateScreen(name, ZRUIScreenActivate::SkipFadeIn);
        ASSERT_EQ(Session().Run("wait screen " + name), "");
        const SceneObject& page = ZRUIScreenManager::GetInstance().GetCurrentScreen()->Object();
        for (const auto& [width, height] : {std::pair{2340, 1080}, {1280, 720}, {1024, 768}}) {
            Screen::SetSize(width, height);
            world.Step(2);
            ExpectButtonsToStandClear(page);
        }
    }
    // The last window is the narrowest.
    for (const ZRLanguage language : {ZRLanguage::en_GB, ZRLanguage::de_DE, ZRLanguage::ru_RU, ZRLanguage::ja_JP}) {
        GameText::SetLanguage(language);
        for (const std::string& name : AllPages()) {
            ZRUIScreenManager::ActivateScreen(name, ZRUIScreenActivate::SkipFadeIn);
            ASSERT_EQ(Session().Run(fmt::format("wait screen {} \n step 1", name)), "");
            ExpectTextsToFit(ZRUIScreenManager::GetInstance().GetCurrentScreen()->Object());
        }
    }
}

TEST(FrontEnd, MinutesOfRandomTapsLockNothingAndLeaveNothingBehind) {
    constexpr int kTaps = 1000;
    constexpr int kLongestWayHome = 20;  // presses of the back key
    TestWorld world;
    OpenFrontEnd();
    for (int tap = 0; tap < kTaps; ++tap) {
        // Mostly at a button, since taps on nothing show little; and often in the middle of a fade.
        const std::vector<UINavButton*> buttons = Scenes::FindAll<UINavButton>();
        Vec2 at = Screen::Size() * Vec2(SharedRandom::Range(0.f, 1.f), SharedRandom::Range(0.f, 1.f));
        if (tap % 4 && !buttons.empty())
            at = UIRect::Of(buttons[SharedRandom::Range(0, static_cast<int>(buttons.size()))]->Object())
                     .ScreenRect()
                     .Center();
        at = glm::clamp(at, Vec2(1), Screen::Size() - 1.f);
        const std::string act =
            tap % 9 ? fmt::format("tap {:.0f} {:.0f}", at.x, Screen::Height() - at.y) : "key Escape";
        ASSERT_EQ(Session().Run(fmt::format("{} \n step {}", act, SharedRandom::Range(1, 30))), "");
    }

    for (int press = 0; press < kLongestWayHome; ++press) ASSERT_EQ(Session().Run("key Escape \n wait 0.7"), "");
    EXPECT_EQ(Session().Run("expect screen Home"), "");
    for (const ZRUIScreenGroup* group : Scenes::FindAll<ZRUIScreenGroup>(Hidden::Include)) {
        const auto& entries = ZRUIScreenManager::GetScreenGroups();
        const auto entry = std::ranges::find(entries, group->ThisScene, &ZRUIScreenGroupEntry::strSceneName);
        EXPECT_TRUE(entry->iUsageFlags != 0 && entry->groupRoot == group) << group->ThisScene;
    }
}
