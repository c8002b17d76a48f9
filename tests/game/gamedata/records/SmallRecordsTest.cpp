/*
 * Checks the small records that hang on the hub: consumables, failure tips, advert allowances,
 * notifications, settings, news, statistics, collections and wargear. Each test starts from a new
 * game, changes a record through its own methods, and often sends it through the key-value store
 * by saving and loading, by a restart, or by clearing the store and loading into the same hub. The
 * clock is moved by hand, so limits in time are tested to the second. Several tests build on state
 * step by step, so the order of their lines is part of what they check.
 */
#include "engine/data/ClassRegistry.h"
#include "engine/data/Fields.h"
#include "engine/platform/Device.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/data/ZRXmlResources.h"
#include "game/gamedata/records/GameDataAdvertising.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/gamedata/records/GameDataFailureTips.h"
#include "game/gamedata/records/GameDataNotifications.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/gamedata/records/GameDataSimpleCollectionsManager.h"
#include "game/gamedata/records/GameDataStatTracker.h"
#include "game/gamedata/records/GameDataTutorials.h"
#include "game/gamedata/records/GameDataWargear.h"
#include "game/gamedata/rewards/SupplyRun.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/liveops/guidance/NewsData.h"
#include "game/liveops/guidance/ZRCollectablesManager.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/GameFeatures.h"
#include "game/mission/host/GameSpline.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/player/Player.h"
#include "game/presentation/audio/ZRMusic.h"
#include "game/screens/mission/rewards/UIDialog_CollectionCampaign.h"
#include "game/services/adverts/AdvertisingData.h"
#include "tests/support/FakeNotifications.h"
#include "tests/support/TestGame.h"

using Records = TestGame;

// Stands in for the campaign dialog and notes each request as "campaign reward" instead of showing
// anything. It does nothing else, so a test has to mark the campaign as rewarded itself.
struct CollectionDialogProbe : UIDialog_CollectionCampaign {
    static void Describe(Fields<CollectionDialogProbe>& f) { f.Base<ZRUIDialogBase>(); }
    void SetupAndQueueDialog(std::string_view campaign, std::string_view reward) override {
        shown.push_back(std::string(campaign).append(" ").append(reward));
    }

    std::vector<std::string> shown;
};

TEST_F(Records, ABoostIsSpentAtEachMissionStartWhileAnyRemain) {
    GameDataConsumables& stock = Hub().GetConsumables();
    stock.AddConsumables(EConsumable::BoostXP, 2);
    // Two boosts last two missions: the first start leaves 1 and the second leaves 0, both with
    // the boost active. The third finds none, so the count stays at 0 and the boost is off.
    for (const auto& [left, active] : {std::pair{1, true}, {0, true}, {0, false}}) {
        stock.OnMissionStart();
        EXPECT_EQ(stock.Get(EConsumable::BoostXP)->GetCount(), left);
        EXPECT_EQ(stock.IsCurrentlyActive(EConsumable::BoostXP), active);
    }
    EXPECT_EQ(stock.Get(EConsumable::Revive)->GetCount(), 1);
    // Taking more than there are stops at 0 and does not go negative.
    stock.Get(EConsumable::Revive)->Consume(3);
    EXPECT_EQ(stock.Get(EConsumable::Revive)->GetCount(), 0);
    EXPECT_FALSE(stock.IsCurrentlyActive(EConsumable::Random));
}

TEST_F(Records, OnlyBoostsInStockCanBeSwitchedOn) {
    GameDataConsumables& stock = Hub().GetConsumables();
    stock.AddConsumables(EConsumable::BoostLoot, 1);
    stock.ToggleOffAllConsumables();
    // The boost is in stock but switched off, so the mission start must neither activate nor use
    // it up; the check after switching on relies on it still being there.
    stock.OnMissionStart();
    EXPECT_FALSE(stock.IsCurrentlyActive(EConsumable::BoostLoot));
    stock.ToggleOnAllConsumables();
    // A new game has one Revive, yet it stays off because it is not a boost, and BoostXP stays off
    // because there is none.
    for (const EConsumable kind : {EConsumable::Revive, EConsumable::BoostXP, EConsumable::BoostLoot})
        EXPECT_EQ(stock.Get(kind)->IsToggledOn(), kind == EConsumable::BoostLoot);
}

TEST_F(Records, GeneralAdviceCyclesAndSkipsRevivesThatAreNotThere) {
    GameDataFailureTips& tips = Hub().GetFailureTips();
    for (const std::string tip : {"RELOAD", "TARGETS", "REVIVE", "ARMOUR", "WEAPONS"})
        EXPECT_EQ(tips.GetTip(), "STR_FAILURETIP_" + tip + "_01");
    // Using up the only revive takes its tip out of the cycle, which starts over after WEAPONS and
    // now goes from TARGETS straight to ARMOUR.
    Hub().GetConsumables().Get(EConsumable::Revive)->Consume(1);
    for (const std::string tip : {"RELOAD", "TARGETS", "ARMOUR"})
        EXPECT_EQ(tips.GetTip(), "STR_FAILURETIP_" + tip + "_01");
    EXPECT_EQ(tips.GetTipPortraitID(), "corwen");
}

// Causes are added one after another and none is taken away, so each expected tip has to win
// against those set up before it. A new cause belongs at the place in this order that matches its
// rank.
TEST_F(Records, EachCauseOfAFailureOutranksTheOnesBefore) {
    Reach("HB01");
    GameDataFailureTips& tips = Hub().GetFailureTips();
    Game game;
    Game::s_Instance = &game;
    // Failing another mission starts the count again: RS01 brings it to 2, then RS02 puts it back
    // to 1.
    for (const char* level : {"RS01", "RS01", "RS02"}) {
        Hub().SetSelectedChallenge(Level(level).GetChallenge(0));
        tips.OnMissionEnded(false);
    }
    Hub().SaveGameNow();
    EXPECT_EQ(Store().GetString("FailureTips.LastMissionFailed"), "RS02-Story");
    EXPECT_EQ(Store().GetInt("FailureTips.SameMissionFailed"), 1);
    EXPECT_EQ(tips.GetTip(), "STR_FAILURETIP_BETTERGEAR_01");

    // The check at the head of the loop sees one tank fewer than the turn will leave, so the tip
    // must hold until the last tank is there. Unhurt units and fences must not count: if the
    // fences did, a limit of 4 would be reached after two turns and the third check would fail.
    for (int i = 0; i < Tuning().FailureTips.EnemiesHealthPercentageUnitCount; ++i) {
        EXPECT_EQ(tips.GetTip(), "STR_FAILURETIP_BETTERGEAR_01");
        SceneObject::Create("Tank").Add<AttackableObject>().m_fInitialHP = 100;
        SceneObject::Create("Unhurt").Add<AttackableObject>();
        auto& fence = SceneObject::Create("Fence").Add<AttackableObject>();
        fence.Faction = FactionType::DestructibleObject;
        fence.m_fInitialHP = 100;
    }
    // Only the start is compared, as the tip may come in several numbered variants.
    EXPECT_TRUE(tips.GetTip().starts_with("STR_FAILURETIP_TARGETS_0"));
    Hub().GetInventory().ReplaceItem(ItemSlot::Shield,
                                     std::make_shared<InventoryItem>(ItemSlot::Shield, ItemQuality::Common, 1));
    // Level 7 enemies against a level 1 shield make the shield the cause.
    Hub().GetSelectedChallenge()->SetTemporaryEnemyLevel(7);
    EXPECT_EQ(tips.GetTip(), "STR_FAILURETIP_BETTERSHIELD_01");
    // Reaching the limit exactly is enough.
    game.m_globalOutOfAmmoCounter = Tuning().FailureTips.OutOfAmmoCount;
    EXPECT_EQ(tips.GetTip(), "STR_FAILURETIP_RELOAD_01");
    Profile().SetStructuralIntegrity(0.1f);
    EXPECT_EQ(tips.GetTip(), "STR_FAILURETIP_INTEGRITY_01");
    // The tips above were chosen before this test gave the game a player, so GetTip has to manage
    // without one.
    game.m_Player = &SceneObject::Create("Walker").Add<Player>();
    const SceneObject& path = world.Load(R"(<object><GameSpline>
        <point at="0 0 -30"/><point at="0 0 -20"><LevelAction_Checkpoint/></point><point at="0 0 -10"/><point at="0 0 10"/>
        </GameSpline></object>)");
    game.m_Player->SetGameSpline(path.Get<GameSpline>(), true, 3);
    EXPECT_EQ(tips.GetTip(), "STR_FAILURETIP_KNIGHTPOWER_01");
}

TEST_F(Records, FreePatrolsComeBackAtMidnightAsTheCountdownSays) {
    AdvertisingData::Get().PatrolsPerDay = 1;
    // The next midnight also begins a new month, so a check that merely looked for a higher day
    // number would fail.
    Pass(TimeSpan::FromDays(29));  // noon of the last day of June
    GameDataAdvertising& adverts = Hub().GetAdvertisingData();
    EXPECT_TRUE(adverts.IsFreePatrolAvailable());
    adverts.IncrementUsedFreePatrolsCounter();
    EXPECT_EQ(adverts.GetFreePatrolsLeftTime(), TimeSpan::FromHours(12));
    // One second before midnight the patrol is still used up; the second that follows lands
    // exactly on midnight, which already counts as the new day.
    Pass(TimeSpan(11, 59, 59));
    EXPECT_FALSE(adverts.IsFreePatrolAvailable());
    Pass(TimeSpan::FromSeconds(1));
    EXPECT_TRUE(adverts.IsFreePatrolAvailable());
    EXPECT_EQ(adverts.GetFreePatrolsLeftTime(), TimeSpan::Zero());
}

TEST_F(Records, AClockThatWasYearsAheadHoldsNothingUp) {
    constexpr int kDays = 1200;
    constexpr float kWorn = 0.3f;
    Reach("HB01");
    Profile().SetCurrentLevel(20);
    // Everything stamped from here to the restart lies 1200 days in the future once the clock is
    // put back.
    Pass(TimeSpan::FromDays(kDays));
    Hub().GetAdvertisingData().IncrementUsedFreePatrolsCounter();
    // Updated before the wear is set, so that this update cannot alter kWorn.
    Profile().UpdateStructuralIntegrity(true);
    Profile().SetStructuralIntegrity(kWorn);
    SupplyRun::Reset(SingleCrateScreen::SupplyRun);
    Hub().GetQuestSystem().Process();

    SaveAndRestart(TimeSpan::FromDays(-kDays));
    AdvertisingData::Get().PatrolsPerDay = 1;
    EXPECT_TRUE(Hub().GetAdvertisingData().IsFreePatrolAvailable());
    EXPECT_TRUE(SupplyRun::CanReset(SingleCrateScreen::SupplyRun));
    // The first update meets a stamp from the future. The second comes ten minutes later and must
    // find time to repair in, which it could not if the old stamp were kept.
    Profile().UpdateStructuralIntegrity(true);
    Pass(TimeSpan::FromMinutes(10));
    Profile().UpdateStructuralIntegrity(true);
    EXPECT_GT(Profile().GetStructuralIntegrity(), kWorn);
    Hub().GetQuestSystem().Process();
    Hub().SaveGameNow();
    // An expiry drawn up 1200 days ahead must have been replaced by one within a day.
    EXPECT_LE(Store().GetDateTime("Quests.Daily.expiry"), DateTime::UtcNow().AddDays(1));
}

TEST_F(Records, AdvertAllowancesRunOutAndReturnWithTheirPeriods) {
    AdvertisingData& allowances = AdvertisingData::Get();
    // Two revives in three hours and one payment of soft currency in four; the integrity repair
    // gets one use in its period.
    allowances.ReviveAmount = 2, allowances.ReviveHours = 3, allowances.FreeSoftCurrencyHours = 4;
    ServerSettingsInterface::Set("Gameplay.IntegrityAdUsesPerPeriod", "1");
    GameDataAdvertising& adverts = Hub().GetAdvertisingData();
    // The order is revive, soft currency, integrity repair, and the arrays below rely on it.
    const auto open = [&] {
        return std::array{adverts.IsFreeReviveAvailable(), adverts.IsFreeSoftCurrencyAvailable(),
                          adverts.IsAdBasedIntegrityRepairAvailable()};
    };
    adverts.IncrementUsedFreeReviveCounter();
    EXPECT_EQ(open(), (std::array{true, true, true}));
    adverts.SetFreeSoftCurrencyTime();
    adverts.FinishedWatchingIntegrityRepairAdvert();
    Pass(TimeSpan::FromHours(1));
    adverts.IncrementUsedFreeReviveCounter();
    adverts.SetIsDebug(true);
    Hub().SaveGameNow();
    Hub().LoadGame();
    EXPECT_EQ(open(), (std::array{false, false, false}));
    // The three hours run from the first revive, not from the second an hour later, so two are
    // left.
    EXPECT_EQ(adverts.GetFreeRevivesLeftTime(), TimeSpan::FromHours(2));
    Pass(TimeSpan::FromHours(2));
    // Three hours after the start the revives are back, but the soft currency needs one hour more.
    // At twelve hours the repair has returned too.
    EXPECT_EQ(open(), (std::array{true, false, false}));
    Pass(TimeSpan::FromHours(9));
    EXPECT_EQ(open(), (std::array{true, true, true}));
}

TEST_F(Records, ASoftReminderSavesButSchedulesNothing) {
    FakeNotifications device;
    // Clears earlier save requests, so that the one found below comes from the reminder.
    Hub().SaveGameNow();
    Hub().GetNotifications().DoSoftNotificationRequest(GameDataNotifications::SoftNotificationMessage::Patrol, "Slot");
    EXPECT_TRUE(device.pending.empty());
    EXPECT_TRUE(Hub().IsSaveRequested());
    // The counter is that of Repairs, although the reminder was for Patrol: an entry does not wait
    // for its own message to be requested.
    EXPECT_TRUE(Store().ContainsKey("Notifications[].Repairs.callsSinceLastDisplayed"));
}

TEST_F(Records, SettingsComeBackAndGraphicsStayWithTheirDevice) {
    // The name becomes part of a store key, so apostrophe, brackets, hyphen and dot are dropped,
    // while letters, digits, space and underscore stay.
    Device::Facts().name = "Jo's [work]-tab_2.0";
    GameDataSettings& settings = Hub().GetSettings();
    settings.MusicVolume = 0.75f;
    settings.UserFacingResolutionLevel = 2;
    settings.CombatDamageTextEnabled = true;
    Hub().SaveGameNow();
    EXPECT_EQ(Store().GetInt("Settings.UsrResLvl[Jos worktab_20]"), 2);

    SaveAndRestart();
    EXPECT_EQ(ZRMusic::GetMasterVolume(), 0.75f);
    EXPECT_TRUE(GameFeatures::GetInstance().IsDamageTextEnabled());
    // The resolution belongs to the device it was saved for, so here it reads as -1, while volume
    // and damage text come back on any device.
    EXPECT_EQ(Hub().GetSettings().UserFacingResolutionLevel, -1);
    EXPECT_TRUE(Hub().GetSettings().RewardedInvitedFBFriendID.empty());
    // Saving under the present name must leave the other device's entry alone, since it is read
    // again below. The cleaned name leads to the same key as the original.
    Hub().SaveGameNow();
    Device::Facts().name = "Jos worktab_20";
    Hub().LoadGame();
    EXPECT_EQ(Hub().GetSettings().UserFacingResolutionLevel, 2);
}

TEST_F(Records, NewsIsCountedFromItsFirstPage) {
    GameDataSettings& settings = Hub().GetSettings();
    const auto news = std::make_shared<NewsData>();
    // Takes the place of any news already loaded; the test keeps its pointer and fills the list
    // later.
    ZRXmlResources::Instance().Remove("NewsData");
    ZRXmlResources::Instance().Add("NewsData", news);
    EXPECT_EQ(settings.GetNumberOfNewNewsItems(), 0);
    news->NewsSceneList = {{5}, {9}};
    EXPECT_EQ(settings.GetNumberOfNewNewsItems(), 5);
    // Counting also moves the read mark to 4, just before the first page, 5. Up to page 9 that
    // makes 9 - 4 = 5 new items.
    EXPECT_EQ(settings.NewsIndexRead, 4);
}

TEST_F(Records, StatisticsSurviveARestartAndAreSummedByPartsOfTheirNames) {
    for (const char* name : {"KillUlvekInfantry", "ulvek_tank_KILLS", "KillZovovInfantry", "KillUlvekInfantry"})
        Hub().GetStatTracker().Increment(name, 2);
    SaveAndRestart();
    // Case and the order of the parts do not matter: KillUlvekInfantry counts 4 and
    // ulvek_tank_KILLS 2, while the Zovov kills are left out.
    EXPECT_EQ(Hub().GetStatTracker().GetTotalCountContaining("Ulvek", "Kill"), 6);
}

// Loading has to put a default wherever the store has no key, or a value of the first game would
// live on in the second. Each record in saveInto is changed below, so a record added there needs a
// change of its own for the test to say anything about it.
TEST_F(Records, ASecondLoadKeepsNothingOfTheFirstGame) {
    ZRKeyValueStore fresh, reloaded;
    const auto saveInto = [](ZRKeyValueStore& store) {
        for (ISaveGameHandler* record : std::initializer_list<ISaveGameHandler*>{
                 &Hub().GetStatTracker(), &Hub().GetAdvertisingData(), &Hub().GetSettings(), &Hub().GetTutorials(),
                 &Hub().GetConsumables(), &Hub().GetWargearData(), &Hub().GetSimpleCollectionsData()})
            record->Save(store);
    };
    saveInto(fresh);
    Hub().GetStatTracker().Increment("PlayerDeaths", 1);
    Hub().GetAdvertisingData().IncrementUsedFreePatrolsCounter();
    Hub().GetAdvertisingData().IncrementUsedFreeReviveCounter();
    Hub().GetAdvertisingData().SetFreeSalvageAvailable(true);
    Hub().GetSettings().NewsIndexRead = 3;
    Hub().GetTutorials().ShieldTutorial_RS02ShowCount = 2;
    Hub().GetConsumables().AddConsumables(EConsumable::BoostXP, 1);
    Hub().GetWargearData().GetStoredCustomisableLivery().m_currentEmblem = "emblem_2";
    ZRCollectablesManager::Instance().OnCollectTokens("OstrevanKnight_S", 1);

    // The hub and its records stay the same objects; only the store is empty.
    Store().ClearAll();
    Hub().OnLoadSuccess();
    saveInto(reloaded);
    EXPECT_EQ(reloaded.ConvertKeyValueDataToMemoryStream(), fresh.ConvertKeyValueDataToMemoryStream());
}

TEST_F(Records, ACompleteCollectionShowsItsDialogUntilRewardedAlsoAfterAReset) {
    ClassRegistry::Add<CollectionDialogProbe>();
    SceneObject::Create("Dialogs").Add<ZRUIDialogManager>();
    auto& dialog = SceneObject::Create("UIDialog_CollectionEvent_Thessyn").Add<CollectionDialogProbe>();
    ZRUIDialogManager::AddAdditionalDialogs({&dialog}, {});
    const auto collect = [](int tokens) {
        ZRCollectablesManager::Instance().OnCollectTokens("OstrevanKnight_S", tokens);
        GameDataSimpleCollectionsManager::AwardItemsForCompleteCollections();
    };
    Hub().ResetToDefaults();

    // The collection is complete at 12 tokens: 11 show nothing, and 3 more make 14, which does.
    collect(11);
    EXPECT_TRUE(dialog.shown.empty());
    collect(3);
    Hub().GetSimpleCollectionsData().GetCollectableCampaign(SimpleCampaignType::OstrevanKnight_S)->Rewarded = true;
    collect(1);
    EXPECT_EQ(dialog.shown, std::vector<std::string>{"SC_OstrevanKnight_S premiumlivery_47"});
    Hub().SaveGameNow();
    // The last token came after the reward and is not counted, so this is 14 and not 15.
    EXPECT_EQ(Store().GetInt("SimpleCollection.OstrevanKnight_STokensCollected"), 14);

    // Must clear both the tokens and the reward: with old tokens the 11 would already show the
    // dialog, and with the old reward the twelfth would not.
    Hub().GetSimpleCollectionsData().DEV_ResetEntireCollectionEvent(SimpleCampaignType::OstrevanKnight_S);
    collect(11);
    EXPECT_EQ(dialog.shown.size(), 1u);
    collect(1);
    EXPECT_EQ(dialog.shown.size(), 2u);
}

TEST_F(Records, TheKnightsMeshIsReadFromEitherKey) {
    const auto load = [] {
        Hub().GetWargearData().Load(Store());
        return Hub().GetMainKnightState()->m_knightMesh;
    };
    // A name that matches no mesh falls back to a default; the next one matches although it is in
    // lower case.
    Store().SetString("Wargear.KnightModelMesh", "nonsense");
    EXPECT_EQ(load(), KnightModel::MeshType::ZerazoduRadove);
    Store().SetString("Wargear.KnightModelMesh", "ostrevanknight");
    EXPECT_EQ(load(), KnightModel::MeshType::OstrevanKnight);
    // The flag wins over the name, which is still in the store. Saving drops the flag and must
    // keep the mesh under the other key.
    Store().SetBool("Wargear.HasVezidIverodLivery", true);
    EXPECT_EQ(load(), KnightModel::MeshType::VezidIverod);
    Hub().SaveGameNow();
    EXPECT_FALSE(Store().ContainsKey("Wargear.HasVezidIverodLivery"));
    EXPECT_EQ(load(), KnightModel::MeshType::VezidIverod);
}

TEST_F(Records, ASpecialLiveryGrantsItsBonusAndGivesThePlayersLookBack) {
    GameDataWargear& wargear = Hub().GetWargearData();
    KnightState& knight = *Hub().GetMainKnightState();
    // Only the text is looked at; the other three are unset before the call and are not used after
    // it.
    const auto bonus = [&] {
        EItemEffectType effect;
        float percent, duration;
        std::string text;
        return wargear.GetCustomisationBonus(effect, percent, text, duration) ? text : "none";
    };
    Hub().GetInventory().ReplaceItem(ItemSlot::Chest,
                                     std::make_shared<InventoryItem>(ItemSlot::Chest, ItemQuality::Common, 1));
    knight.GetSlot(ItemSlot::Chest).m_colA = "oathblood_red";
    knight.m_currentEmblem = "emblem_1";
    knight.MarkAsPainted(ItemSlot::None);
    wargear.ApplyAutomatedColoring();
    wargear.ReapplyCurrentCustomisation();
    EXPECT_EQ(bonus(), "STR_EMBLEMBONUS");

    // The livery's bonus replaces that of the emblem, and the player's own colours must be kept
    // for later, through the save and load too.
    knight.ApplySpecialLivery("LP1");
    wargear.ReapplyCurrentCustomisation();
    EXPECT_EQ(bonus(), "STR_LIVERYBONUS");
    Hub().SaveGameNow();
    Hub().LoadGame();
    // An unknown livery gives no bonus at all and does not fall back to the emblem's.
    knight.m_currentSpecialLivery = "unknown";
    EXPECT_EQ(bonus(), "none");

    wargear.ApplyStoredCustomisableLivery();
    EXPECT_EQ(knight.GetSlot(ItemSlot::Chest).m_colA, "oathblood_red");
    InventoryItem spare(ItemSlot::Helm, ItemQuality::Common, 1);
    // The knight wears its own colours again, so an item still painted for a special livery has to
    // lose that paint when it is put on.
    spare.SetPaintState(ItemPaintState::SpecialLivery);
    wargear.OnItemEquipped(spare);
    EXPECT_EQ(spare.GetPaintState(), ItemPaintState::Unpainted);
    EXPECT_EQ(spare.GetMainColor(), "clerkhall_grey");
}
