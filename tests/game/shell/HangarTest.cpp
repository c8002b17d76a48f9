#include <fmt/format.h>

#include <set>

#include "engine/data/ClassRegistry.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/text/TextLabel.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/items/Inventory.h"
#include "game/items/knight/KnightState.h"
#include "game/online/ServerRewardManager.h"
#include "game/online/ServerSettingsInterface.h"
#include "game/screens/knight/loot/UIScreen_OpenSalvage.h"
#include "game/screens/mission/rewards/UIDialog_GenericRewardsPending.h"
#include "game/services/ZRStoreManager.h"
#include "game/services/platform/ZRFacebook.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/Global.h"
#include "game/shell/frontend/UIScreen_GameServices.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "tests/support/ItemWorld.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestGame.h"

namespace {

struct Hangar : TestGame {
    static void Open(std::string_view screen = "Home") {
        PlayLines(fmt::format("set player past \n scene FrontEnd \n wait screen {} \n wait 1", screen));
    }
    static FrontEnd& Host() { return *FrontEnd::GetInstance(); }
    static Vec3 Eye() { return Host().Get3DCamera()->Object().Position(); }
    static bool IsAt(std::string_view position) {
        return glm::distance(Eye(), Host().GetCameraPositionObject(position)->Position()) < 0.01f;
    }
};

TEST_F(Hangar, OpensOnHomeWhenTheWishedScreenIsUnknown) {
    FrontEnd::SetReturnToFEScreen("Nowhere");
    Open();
    EXPECT_EQ(world.TakeWarnings().size(), 1u);
    EXPECT_GT(Profile().GetGearScore(), 0);

    FrontEnd::SetReturnToFEScreen("Settings");
    Open("Settings");
}

TEST_F(Hangar, TheCameraGlidesOrJumpsAndTakesTheNarrowViewOnANarrowScreen) {
    Open();
    ASSERT_TRUE(IsAt("FEScreen_Home"));
    Host().ChangeCamera("Nowhere", true);
    world.Play(1);
    EXPECT_TRUE(IsAt("FEScreen_Home"));

    Host().ChangeCamera("FEScreen_ViewKnight", false);
    world.Play(0.25f);
    EXPECT_FALSE(IsAt("FEScreen_Home") || IsAt("FEScreen_ViewKnight"));
    world.Play(0.3f);
    EXPECT_TRUE(IsAt("FEScreen_ViewKnight"));

    PlayLines("size 1024 768 \n step 2");
    Host().ChangeCamera("FEScreen_ViewKnight", true);
    EXPECT_TRUE(IsAt("FEScreen_ViewKnight_43"));
    PlayLines("size 2340 1080 \n step 2");
    EXPECT_LT(FrontEnd::GetAspectModifier(), 0);
}

TEST_F(Hangar, BetweenTwoPlacesTheCameraCutsWhenTheScreenChanges) {
    Open();
    Host().GetCameraPositionObject("FEScreen_Shop")->SetTag("Elsewhere");
    Host().ChangeCamera("FEScreen_Shop", false);
    world.Play(2);
    EXPECT_TRUE(IsAt("FEScreen_Home"));

    Host().ChangeCamera("FEScreen_Shop", true);  // an instant change waits for nothing
    world.Step();
    EXPECT_TRUE(IsAt("FEScreen_Shop"));

    ZRUIScreenManager::ActivateScreen("Settings");
    for (int frame = 0; frame < 60; ++frame) {
        world.Step();
        ASSERT_TRUE(IsAt("FEScreen_Shop") || IsAt("Default")) << frame;
    }
    EXPECT_TRUE(IsAt("Default"));
}

TEST_F(Hangar, ADragCirclesTheKnightUnlessItBeginsOnAButton) {
    Open();
    PlayLines("drag ToSettings 300 300 \n wait 0.5");
    EXPECT_TRUE(IsAt("FEScreen_Home"));

    const Vec3 chest = Host().GetActivePlayerKnight()->Position() + Math::kUp * 5.f;
    const float distance = glm::distance(Eye(), chest);
    PlayLines("drag 640 300 900 300 \n wait 1 \n expect screen Home");  // it is no tap on the knight
    EXPECT_GT(glm::distance(Eye(), Host().GetCameraPositionObject("FEScreen_Home")->Position()), 5);
    EXPECT_NEAR(glm::distance(Eye(), chest), distance, 0.01f);

    for (int swipe = 0; swipe < 5; ++swipe) PlayLines("swipe 640 500 640 150");
    EXPECT_GT(Eye().y, 0.5f) << "under the floor";
}

TEST_F(Hangar, TheCloudsGameBringsItsKnightAndOpensItsButtons) {
    PlayLines("set player past HB02");
    Profile().SetKnightName("Wayfarer");
    Hub().GetMainKnightState()->ApplySpecialLivery("LP47");
    PlayLines("scene Preloader \n wait screen Home \n wait 1");
    world.Restart();
    PlayLines(
        "set new device Tablet \n set player past \n scene Preloader \n wait dialog UIDialog_SaveConflict \n wait 0.5");
    const auto ostrevan = [] {
        return Host().GetKnightObject(KnightModel::MeshType::OstrevanKnight, {}, NPCType::PlayerKnight);
    };
    EXPECT_NE(Host().GetActivePlayerKnight(), ostrevan());
    PlayLines("tap Cloud/Choose \n wait dialog DialogDef_ConfirmCloudSave \n wait 0.5 \n tap ButtonA \n wait 2");
    EXPECT_EQ(Host().GetActivePlayerKnight(), ostrevan());
    PlayLines("expect text Wayfarer \n tap ToQuests \n wait screen Quests");
}

TEST_F(Hangar, LeavingSavesAndMinimisesOrQuits) {
    Open();
    Profile().SetKnightName("Kept");
    PlayLines("key Escape \n wait dialog DialogDef_ConfirmExitGame \n wait 0.5 \n tap ButtonA \n step 2");
    EXPECT_TRUE(world.GetEngine().IsPaused());
    PlayLines(
        "expect saved Player.KnightName Kept \n expect no quit \n resume \n wait 1 \n key Escape \n wait dialog \n"
        "wait 0.5 \n tap ButtonC \n expect quit");
}

TEST_F(Hangar, TheDevelopersScreensExistOnlyWithTheirOption) {
    Open();
    PlayLines("expect object ToDevMenu inactive");
    for (const char* screen : {"DevMenu", "DevMissions", "DevLoot", "ScreenIndex"}) {
        ZRUIScreenManager::ActivateScreen(screen);
        PlayLines(fmt::format("wait 1 \n expect no screen {}", screen));
    }
    world.TakeErrors();
    world.Restart();
    PlayLines("set option developer");
    Open();
    PlayLines("tap ToDevMenu \n wait screen DevMenu");
}

// What waits for the player at home

TEST_F(Hangar, CratesAndLooseRewardsOpenTheCrateScreenOnceNoDialogIsUp) {
    const std::function<void()> gains[] = {
        [] { Hub().GetInventory().AddItem(MakeCrate(ItemSlot::Shield, 1)); },
        [] {
            RewardSystem& rewards = Hub().GetRewardSystem();
            rewards.AddPendingReward(rewards.CreateRewardInstance("Mission_RepeatableReward", "Story", 1));
        },
    };
    for (const auto& gain : gains) {
        Open();
        int asked = 0;
        UIScreen_OpenSalvage::OnAskedFor().Listen(Host(), [&] { ++asked; });
        PlayLines("open dialog UIDialog_ScoringAdvice \n wait dialog");
        gain();
        world.Play(1);
        EXPECT_EQ(asked, 0);
        PlayLines("key Escape \n wait 1");
        EXPECT_GT(asked, 0);
        world.Restart();
    }
}

TEST_F(Hangar, ANewVersionIsAnnouncedOnceAfterAnIdleMoment) {
    Open();
    PlayLines("tap ToSettings \n wait screen Settings");
    ServerSettingsInterface::Set("LatestVersion", "99.0.0.0");
    PlayLines(
        "wait 1 \n key Escape \n wait screen Home \n wait 0.3 \n expect no dialog \n"
        "wait dialog DialogDef_NewVersion within 1 \n wait 0.5 \n key Escape \n wait 3 \n expect no dialog");
}

struct GiftDialog final : UIDialog_GenericRewardsPending {
    static void Describe(Fields<GiftDialog>& f) { f.Base<ZRUIDialogBase>(); }
    void SetUp(RewardList rewards, std::string_view) override { offered.push_back(std::move(rewards)); }
    std::vector<RewardList> offered;
};

TEST_F(Hangar, ThePassesRewardsComeOneAtATimeAndAreNotAlwaysTheSame) {
    ClassRegistry::Add<GiftDialog>();
    Open();
    SceneObject& holder = SceneObject::Create("UIDialog_GenericRewardsPending");
    holder.SetActive(false);
    GiftDialog& dialog = holder.Add<GiftDialog>();
    ZRUIDialogManager::AddAdditionalDialogs({&dialog}, {});
    ZRStoreManager::PendingLocalRewards() = {"Quest_Daily"};

    std::set<int> seeds{0};  // which would always give the least
    for (size_t gifts = 1; gifts <= 3; ++gifts) {
        world.Play(1);
        ASSERT_EQ(dialog.offered.size(), gifts);
        EXPECT_TRUE(seeds.insert(dialog.offered.back().front()->RandomSeed()).second);
        dialog.Close();
    }
}

TEST_F(Hangar, LoggingInPaysOnceOnSuccessAndTheServerStillHearsOfIt) {
    int heard = 0;
    auto& callback = ZRFacebookInterface::GetInstance().m_facebookLoginCallback;
    callback = [&](bool, bool) { ++heard; };
    auto& screen = SceneObject::Create("GameServices").Add<UIScreen_GameServices>();
    const auto goldFrom = [&](bool success) {
        const int before = Profile().GetCurrency(ECurrencyType::Hard);
        callback(success, true);
        return Profile().GetCurrency(ECurrencyType::Hard) - before;
    };
    screen.Enter();
    EXPECT_EQ(goldFrom(false), 0);
    screen.Exit();
    EXPECT_EQ(goldFrom(true), 0);
    screen.Enter();
    EXPECT_GT(goldFrom(true), 0);
    EXPECT_EQ(goldFrom(true), 0);
    EXPECT_EQ(heard, 4);
}

}  // namespace
