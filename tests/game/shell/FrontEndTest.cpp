#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <set>

#include "engine/app/BuildInfo.h"
#include "engine/assets/Assets.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/UIRect.h"
#include "engine/core/Files.h"
#include "engine/core/HeapUse.h"
#include "engine/core/SharedRandom.h"
#include "engine/input/Selection.h"
#include "engine/render/Screen.h"
#include "engine/session/Session.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/ScrollArea.h"
#include "game/foundation/save/ZRFile.h"
#include "game/foundation/text/GameText.h"
#include "game/foundation/text/ZRText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/rewards/SupplyRun.h"
#include "game/services/purchases/AshreaverIAPs.h"
#include "game/services/purchases/IAPPackManager.h"
#include "game/services/purchases/IAPSaleManager.h"
#include "game/services/shop/UIScreen_ThemedSale.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/dev/UIScreen_Excursion.h"
#include "game/shell/frontend/UIFrontEndScreen.h"
#include "game/ui/dialogs/ZRUIDialogBase.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/dialogs/ZRUINotification.h"
#include "game/ui/screens/UINavButton.h"
#include "game/ui/screens/ZRUIScreenGroup.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "tests/support/EventHost.h"
#include "tests/support/RandomTaps.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestGame.h"
#include "tests/support/TextFit.h"

namespace {

void OpenFrontEnd() { PlayLines("set player past HB02 \n scene FrontEnd \n wait screen Home"); }

// What is new on the map opens once, and keeps its buttons waiting until then.
void SeeTheMap() {
    PlayLines("go to screen CampaignMap \n wait screen CampaignMap \n wait 8 \n key Escape \n wait screen Home");
}

// A new player leaves neither page of crates without the first.
void HaveFirstCrates() {
    SupplyRun::SetNextFreeSalvage();
    GameData::GetInstance().GetPlayerData().SetPurchasedFirstPremiumCrate();
}

void ChooseOffersFor(const std::string& page) {
    if (page == "Deal") IAPPackManager::CheckForUnlockedDeals();
    if (page != "ThemedSale") return;
    PlayLines("call sale pack_cos_ xj_customisation");
    UIScreen_ThemedSale::Init(IAPSaleManager::GetInstance().GetNextEndingSale(/*themedOnly*/ true, false));
}

// What a page shows is there, or was chosen, before it opens.
void ChooseFor(const std::string& page) {
    EventHost::ChooseFor(page);
    ChooseOffersFor(page);
}

// The listed ones, and those that only their loaded group knows of.
std::set<std::string> AllPages() {
    std::set<std::string> names;
    for (const ZRUIScreenGroupEntry& group : ZRUIScreenManager::GetScreenGroups()) {
        if (group.iUsageFlags == ZRUIScreenGroup::Usage_Game) continue;
        names.insert(group.astrScreens.begin(), group.astrScreens.end());
        for (const ZRUIScreen* screen : group.loadedScreens)
            if (!screen->As<UIScreen_Excursion>()) names.insert(screen->GetName());
    }
    names.erase("OpenSalvage");  // without crates it leads on at once
    names.erase("Story");        // without a story it goes back
    return names;
}

void ExpectButtonsToStandClear(const SceneObject& page) {
    int backButtons = 0;
    for (const UINavButton* button : page.GetAllBelow<UINavButton>()) {
        const auto* list = button->Object().GetAbove<ScrollArea>();
        SceneObject& seen = list && list->IsHorizontal() ? list->Object() : button->Object();
        const Rect area = UIRect::Of(seen).ScreenRect();
        EXPECT_TRUE(area.Min().x >= 0 && area.Max().x <= Screen::Width()) << button->Object().Path();
        if (list) continue;
        EXPECT_TRUE(area.Min().y >= 0 && area.Max().y <= Screen::Height()) << button->Object().Path();
        EXPECT_FALSE(button->IsButtonObscured()) << button->Object().Path();
        backButtons += button->HasBackText();
    }
    EXPECT_EQ(backButtons, page.Name() == "Home" ? 0 : 1) << page.Path();
}

// A misspelt one would leave the camera where the last page had it.
void ExpectItsViewToBeThere(const SceneObject& page) {
    const auto* screen = page.Get<UIFrontEndScreen>();
    if (!screen || screen->GetSceneCamera().empty()) return;
    EXPECT_TRUE(FrontEnd::GetInstance()->GetCameraPositionObject(screen->GetSceneCamera()))
        << page.Path() << " " << screen->GetSceneCamera();
}

// From where the selection stands by itself, by every way that the pad's cross offers.
void ExpectThePadToReachAllOf(const SceneObject& page) {
    ASSERT_TRUE(Selection::IsMarked() && Selection::Current()->IsWithin(page)) << page.Path();
    std::vector<SceneObject*> reached{Selection::Current()};
    for (size_t i = 0; i < reached.size(); ++i) {
        for (const char* press : {"pad Up", "pad Down", "pad Left", "pad Right"}) {
            Selection::Set(reached[i]);
            ASSERT_EQ(Session().Run(press), "");
            if (!std::ranges::count(reached, Selection::Current())) reached.push_back(Selection::Current());
        }
    }
    for (const Selectable* widget : page.GetAllBelow<Selectable>())
        EXPECT_EQ(std::ranges::count(reached, &widget->Object()), widget->CanAct() && widget->IsNavigable())
            << widget->Object().Path();
    Selection::Set(reached.front());  // on the currency bar it would stay when the page goes
}

std::vector<std::string> AllDialogs() {
    std::vector<std::string> names;
    for (const auto* definition : Scenes::FindAll<ZRUIDialogDefinition>(Hidden::Include))
        if (ZRUIDialogManager::GetListedDialogDef(definition->Object().Name()))
            names.push_back(definition->Object().Name());
    for (const auto* dialog : Scenes::FindAll<ZRUIDialogBase>(Hidden::Include))
        if (ZRUIDialogManager::GetListedDialog(dialog->Object().Name())) names.push_back(dialog->Object().Name());
    std::erase(names, "UIDialog_StoryPopup");           // without a story it closes at once
    std::erase(names, "UIDialog_DEVSeededPatrolTest");  // it opens for developers only
    std::erase(names, "UIDialog_PostPhoto");            // its question comes with the photo
    return names;
}

bool IsAskedToLeave() { return Session().Run("expect dialog DialogDef_ConfirmExitGame").empty(); }

// What has been painted is not dropped by the back key alone.
bool IsPainting() { return Session().Run("expect screen Customise \n expect no dialog").empty(); }

// The store writes down first how often something was bought, and the player's tokens say how often it has arrived.
struct PurchaseCount {
    static constexpr int kTokensEach = 1000;  // more than all that crates give

    PurchaseCount() {
        CoreValues& tuning = const_cast<CoreValues&>(CoreValues::Get());
        tuning.MonthlyPassBonuses.VIPTOKENS = kTokensEach;
        for (auto& level : tuning.VIPBens) level.UnlockAt *= kTokensEach;
        for (AS_IAPItem& pack : GameData::GetInstance().IAPCollection()->IAPList)
            pack.VIPTokens = pack.InGamePurchase || pack.Subscription ? 0 : kTokensEach;
    }
    static int Paid() {
        return std::atoi(Files::Read(ZRFile::GetSavePath("simulated-store.txt")).value_or("0").c_str());
    }
    static int Arrived() { return GameData::GetInstance().GetPlayerData().GetVIPTokens() / kTokensEach; }
};

void TapAtRandom(int taps) {
    for (int tap = 0; tap < taps; ++tap) {
        // Often in the middle of a fade.
        std::string act = RandomTap(tap % 4 != 0);
        if (tap % 9 == 0) act = "key Escape";
        // Neither the game nor the front end is to be left.
        if (IsAskedToLeave() || ZRUIScreenManager::GetInstance().GetCurrentScreenName() == "MissionDetails")
            act = "key Escape";
        if (tap % 50 == 0) act = "open dialog DialogDef_InventoryLimits \n raise toast UISimpleNotification";
        ASSERT_EQ(Session().Run(fmt::format("{} \n step {}", act, SharedRandom::Range(1, 30))), "");
        GameText::SetLanguage(ZRLanguage::en_GB);  // one after another, they would each bring glyphs of their own
    }

    constexpr int kLongestWayHome = 200;  // presses of the back key, of which each crate takes some
    for (int press = 0; press < kLongestWayHome && !IsAskedToLeave(); ++press)
        PlayLines(IsPainting() ? "tap Ways/Mode \n tap Finish \n wait 0.7" : "key Escape \n wait 0.7");
    PlayLines(
        "expect dialog DialogDef_ConfirmExitGame \n key Escape \n wait 1 \n expect screen Home \n expect no dialog");
    Assets::ReleaseUnused();
}

}  // namespace

struct FrontEndNews : TestGame {};

TEST_F(FrontEndNews, ThresholdsThatAnUpdateMovedCountFromTheNextStart) {
    Profile().AddVIPTokens(Tuning().VIPBens[2].UnlockAt - 1);
    SaveAndRestart();
    --Tuning().VIPBens[2].UnlockAt;
    EXPECT_EQ(Profile().GetVIPLevel(), 1);
    PlayLines("scene BootScene");
    EXPECT_EQ(Profile().GetVIPLevel(), 2);
}

TEST_F(FrontEndNews, WhatFellDueMeanwhileIsToldOnceTheFrontEndIsBack) {
    const struct {
        void (*begin)();
        const char* news;
    } cases[] = {
        {[] { SupplyRun::SetNextFreeSalvage(); }, "STR_SUPPLY_RUN_NOTIFICATION_SUBTEXT"},
        {[] { PlayLines("wear knight to 0.1"); }, "STR_REPAIR_NOTIFICATION_SUBTEXT"},
    };
    OpenFrontEnd();
    for (const auto& [begin, news] : cases) {
        SCOPED_TRACE(news);
        begin();
        PlayLines("wait 1 \n expect no toast \n scene Sample \n skip 48 hours");
        OpenFrontEnd();
        PlayLines(fmt::format("wait text \"{}\" \n wait no toast \n wait 1 \n expect no toast", GameText::Get(news)));
    }
}

TEST(FrontEnd, EveryGroupThatStaysLoadedArrivesUnderItsListedName) {
    TestWorld world;
    const size_t listed = ZRUIScreenManager::GetScreenGroups().size();
    OpenFrontEnd();
    EXPECT_EQ(ZRUIScreenManager::GetScreenGroups().size(), listed);
    for (const ZRUIScreenGroupEntry& group : ZRUIScreenManager::GetScreenGroups())
        EXPECT_EQ(group.groupRoot != nullptr, (group.iUsageFlags & ZRUIScreenGroup::Usage_FrontEnd) != 0)
            << group.strSceneName;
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

TEST(FrontEnd, EveryPageFitsEveryWindowInEveryLanguage) {
    TestWorld world;
    PlayLines("service store succeed");  // one that has deals
    OpenFrontEnd();
    const EventHost host;
    SeeTheMap();
    for (const std::string& name : AllPages()) {
        ChooseFor(name);
        ZRUIScreenManager::ActivateScreen(name, ZRUIScreenActivate::SkipFadeIn);
        ASSERT_EQ(Session().Run("wait screen " + name), "");
        const SceneObject& page = ZRUIScreenManager::GetInstance().GetCurrentScreen()->Object();
        ExpectItsViewToBeThere(page);
        for (const auto& [width, height] : {std::pair{2340, 1080}, {1280, 720}, {1024, 768}}) {
            SCOPED_TRACE(fmt::format("in a window of {} by {}", width, height));
            Screen::SetSize(width, height);
            world.Step(2);
            ExpectButtonsToStandClear(page);
        }
        ExpectInkOnAmber(page);
    }
    // The last window is the narrowest.
    for (const ZRLanguage language : GameText::s_supportedLanguages) {
        GameText::SetLanguage(language);
        for (const std::string& name : AllPages()) {
            ChooseFor(name);
            ZRUIScreenManager::ActivateScreen(name, ZRUIScreenActivate::SkipFadeIn);
            ASSERT_EQ(Session().Run(fmt::format("wait screen {} \n step 1", name)), "");
            ExpectTextsToFit(ZRUIScreenManager::GetInstance().GetCurrentScreen()->Object());
        }
    }
}

TEST(FrontEnd, APadReachesAllOfEveryPageAndLeavesIt) {
    TestWorld world;
    PlayLines("service store succeed");  // one that has deals
    OpenFrontEnd();
    const EventHost host;
    SeeTheMap();
    ASSERT_EQ(Session().Run("pad Down"), "");
    // Before the very first team, and the first crate, their screens have no way back.
    SupplyRun::SetNextFreeSalvage();
    GameData::GetInstance().GetPlayerData().SetPurchasedFirstPremiumCrate();
    for (const std::string& name : AllPages()) {
        ChooseFor(name);
        ZRUIScreenManager::ActivateScreen(name);
        ASSERT_EQ(Session().Run(fmt::format("wait screen {} \n wait 1.5", name)),
                  "");  // until a crate's doors are open
        const SceneObject& page = ZRUIScreenManager::GetInstance().GetCurrentScreen()->Object();
        ExpectThePadToReachAllOf(page);
        if (name == "Home") continue;
        EXPECT_EQ(Session().Run("pad B \n wait 0.25"), "");
        EXPECT_LT(CanvasGroup::AlphaOf(page), 0.5f) << "parts of it may stand until they vanish: " << name;
        EXPECT_EQ(Session().Run(fmt::format("wait 0.75 \n expect no screen {}", name)), "");
        ZRUIScreenManager::GoBackToScreen("Home");
        ASSERT_EQ(Session().Run("wait screen Home"), "");
    }
}

TEST(FrontEnd, EveryDialogFitsInEveryLanguageAndTakesThePad) {
    TestWorld world;
    OpenFrontEnd();
    ASSERT_EQ(Session().Run("size 1024 768 \n pad Down"), "");
    for (const ZRLanguage language : GameText::s_supportedLanguages) {
        GameText::SetLanguage(language);
        for (const std::string& name : AllDialogs()) {
            ASSERT_EQ(Session().Run(fmt::format("open dialog {0} \n wait dialog {0} \n wait 0.3", name)), "");
            const SceneObject& dialog = ZRUIDialogManager::GetActiveDialog()->Object();
            ExpectTextsToFit(dialog);
            if (language == ZRLanguage::en_GB) ExpectThePadToReachAllOf(dialog), ExpectInkOnAmber(dialog);
            ZRUIDialogManager::CloseCurrentDialogWrapper();
        }
    }
}

TEST(FrontEnd, EveryToastFitsInEveryLanguage) {
    TestWorld world;
    OpenFrontEnd();
    ASSERT_EQ(Session().Run("size 1024 768"), "");
    for (const auto* toast : Scenes::FindAll<ZRUINotification>(Hidden::Include)) {
        ASSERT_EQ(Session().Run(fmt::format("raise toast {0} \n wait toast {0}", toast->Object().Name())), "");
        for (const ZRLanguage language : GameText::s_supportedLanguages) {
            GameText::SetLanguage(language);
            GameText::RefreshAllTextInScene();
            world.Step(1);
            ExpectTextsToFit(toast->Object());
        }
    }
}

TEST(FrontEnd, TheTermsTheOpeningAndTheLoadingScreenFitInEveryLanguage) {
    TestWorld world;
    const auto expectToFit = [&](TextLabel& label, const std::vector<std::string>& ids) {
        for (const std::string& id : ids) {
            GameText::SetLanguage(ZRLanguage::en_GB);
            const std::string english = GameText::Get(id);
            for (const ZRLanguage language : GameText::s_supportedLanguages) {
                GameText::SetLanguage(language);
                GameText::RefreshAllTextInScene();
                label.SetText(GameText::Get(id));
                world.Step();
                EXPECT_EQ(label.Text() == english, language == ZRLanguage::en_GB) << id << " in " << EnumName(language);
                ExpectTextsToFit(label.Object());
            }
        }
        GameText::SetLanguage(ZRLanguage::en_GB);
    };
    const auto labelOf = [&](std::string_view path) -> TextLabel& { return world.Get<TextLabel>(path); };

    PlayLines("size 1024 768 \n scene Preloader \n wait text \"It is getting dark\"");
    expectToFit(labelOf("Splash/Motto"), {"STR_SPLASH_MOTTO"});
    PlayLines("wait reachable Accept");
    expectToFit(labelOf("Question/Panel/Body/Text"), {"STR_CONSENT_TEXT"});
    PlayLines("tap Terms \n wait 0.5");
    expectToFit(labelOf("Reading/View/Text"), {"STR_TERMS_TEXT", "STR_PRIVACY_TEXT", "STR_HELP_TEXT"});
    PlayLines("key Escape \n wait reachable Accept \n tap Accept \n wait reachable Skip");
    expectToFit(labelOf("TipBox/Tip"),
                {"STR_OPENING_1", "STR_OPENING_2", "STR_OPENING_3", "STR_OPENING_4", "STR_OPENING_5",
                 "STRL_TIP_FIRST_STEPS", "STRL_TIP_GUN", "STRL_TIP_CANNON", "STRL_TIP_COMBO", "STRL_TIP_SCENERY"});
}

TEST(FrontEnd, TheWalkThroughAllScreensHoldsInGerman) {
    TestWorld world;
    const std::string walk =
        Files::Read(fmt::format("{}/tests/sessions/screens.session", BuildInfo::kSourceFolder)).value();
    EXPECT_EQ(Session({.firstScene = "FrontEnd"})
                  .Run("set preference SA_Current_Language de_DE\n" + walk + "expect text Kampagne"),
              "");
}

TEST(FrontEnd, MinutesOfRandomTapsLockNothingAndLeaveNothingBehind) {
    constexpr int kTaps = 600;
    constexpr double kMegabytesOfSlack = 0.13;
    TestWorld world;
    OpenFrontEnd();
    HaveFirstCrates();
    // What is made once, such as glyphs, is made before the count begins.
    for (const std::string& name : AllPages()) {
        ZRUIScreenManager::GoBackToScreen(name, ZRUIScreenActivate::SkipFadeIn);
        ASSERT_EQ(Session().Run("wait screen " + name), "");
    }
    ZRUIScreenManager::GoBackToScreen("Home");
    // A helm or a page that is first met takes memory once, what is left behind takes it every time.
    constexpr int kMostRounds = 12;
    double growth = kMegabytesOfSlack;
    size_t components = 0, componentsBefore = 0;
    for (int round = 0; round < kMostRounds && (growth >= kMegabytesOfSlack || components != componentsBefore);
         ++round) {
        componentsBefore = Scenes::FindAll<Component>(Hidden::Include).size();
        growth = -HeapMegabytesInUse();
        TapAtRandom(kTaps);
        growth += HeapMegabytesInUse();
        components = Scenes::FindAll<Component>(Hidden::Include).size();
    }
    EXPECT_LT(growth, kMegabytesOfSlack);
    EXPECT_EQ(components, componentsBefore);
    for (const ZRUIScreenGroup* group : Scenes::FindAll<ZRUIScreenGroup>(Hidden::Include)) {
        const auto& entries = ZRUIScreenManager::GetScreenGroups();
        const auto entry = std::ranges::find(entries, group->ThisScene, &ZRUIScreenGroupEntry::strSceneName);
        EXPECT_TRUE(entry->iUsageFlags != 0 && entry->groupRoot == group) << group->ThisScene;
    }
}

TEST(FrontEnd, RandomTapsInAShopThatSellsLockNothingAndEachPurchaseArrivesOnce) {
    constexpr int kVisits = 40, kTapsEach = 50;
    constexpr const char* kPages[] = {"Shop", "ShopPackDetails", "Deal", "ThemedSale", "MonthlyPass",
                                      "VIP",  "SupplyRun"};
    constexpr const char* kOutcomes[] = {"succeed",         "succeed",           "ask",      "cancel",
                                         "PaymentDeclined", "fail-then-succeed", "pay-later"};
    TestWorld world;
    PlayLines("service store succeed");
    OpenFrontEnd();
    const PurchaseCount count;
    SeeTheMap();
    HaveFirstCrates();
    for (int visit = 0; visit < kVisits && !testing::Test::HasFailure(); ++visit) {
        const std::string page = kPages[visit % std::size(kPages)];
        const char* outcome = kOutcomes[SharedRandom::Range(0, static_cast<int>(std::size(kOutcomes)))];
        SCOPED_TRACE(fmt::format("visit {}, {}, {}", visit, page, outcome));
        ChooseOffersFor(page);
        // A page whose offers have all been bought leads on at once.
        PlayLines(fmt::format("service store {} \n go to screen {} \n wait 1", outcome, page));
        if (visit % 3 == 0) PlayLines("spend Hard 100000 \"Repair the knight at once?\" \n wait 1");
        TapAtRandom(kTapsEach);
        PlayLines("service store pay \n wait 3");  // what was left open
        EXPECT_EQ(PurchaseCount::Arrived(), PurchaseCount::Paid());
    }
    EXPECT_GT(PurchaseCount::Paid(), 0);
}
