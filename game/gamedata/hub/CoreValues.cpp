/*
 * Loads the tuning values and brings them into a state in which they can be indexed and divided
 * by. Get binds them on first use through Init, which falls back to a default object when the
 * resource is not found. PostLoad then guarantees a least length for the lists it names and a
 * positive value for the divisors it names, logging an error for each repair. The Describe
 * functions declare the fields of CoreValues and of its nested types.
 */
#include "game/gamedata/hub/CoreValues.h"

#include <fmt/format.h>
#include <algorithm>
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "game/foundation/data/ZRXmlResourceContainer.h"
#include "game/foundation/data/ZRXmlResources.h"
#include "game/gamedata/hub/GameDataLevelling.h"

namespace {

// Shares ownership, so the values stay valid for the run even if the resource container lets go of
// them. Another Init replaces them, so a reference from Get should not be kept across one.
struct BoundCoreValues {
    std::shared_ptr<CoreValues> s_data;
};

template <class T>
void RequireEntries(std::string_view name, std::vector<T>& list, int count) {
    // The count is a minimum: a longer list keeps all its entries.
    if (std::ssize(list) >= count) return;
    Log::Error(fmt::format("CoreValues: {} needs {} entries and has {}", name, count, list.size()));
    // Repeating the last entry carries a curve on at its final value: {10, 20} brought to four
    // entries becomes {10, 20, 20, 20}. An empty list is filled with default values instead.
    const T filler = list.empty() ? T{} : list.back();
    list.resize(count, filler);
}

void RequireDivisor(std::string_view name, float& value) {
    // Written as a test for what is valid, so that NaN fails it as well as zero and negative
    // values. The replacement 1 leaves whatever is divided by it unchanged.
    if (value > 0) return;
    Log::Error(fmt::format("CoreValues: {} must be above 0", name));
    value = 1;
}

}  // namespace

void CoreValues::Init() {
    // Must come before Find, which looks for the object under the same name.
    ZRXmlResourceContainer::Load("CoreValues");
    auto values = ZRXmlResources::Instance().Find<CoreValues>("CoreValues");
    if (!values) {
        Log::Error("CoreValues: the resource could not be loaded");
        values = std::make_shared<CoreValues>();
        // The default object has not come through the loader, so PostLoad is called by hand.
        // Without it, lists that start out empty would stay so, and GetVIPBenefits could not work.
        values->PostLoad();
    }
    PerRun<BoundCoreValues>().s_data = std::move(values);
}

const CoreValues& CoreValues::Get() {
    const BoundCoreValues& bound = PerRun<BoundCoreValues>();
    // The reference is to the slot of the run itself, so it sees what Init stores there. Init
    // binds an object in either case, the loaded or the default one, so the dereference below
    // cannot meet null.
    if (!bound.s_data) Init();
    return *bound.s_data;
}

// Repairs the object in place, so it has to run before anyone reads the values. The numbers here
// are the lengths that readers may count on: code that indexes further into a list needs a higher
// count here first.
void CoreValues::PostLoad() {
    constexpr int kQualities = static_cast<int>(ItemQuality::Count);
    // Lists of this length are only guaranteed to reach the last quality but one, so an index for
    // the last quality needs a check of its own.
    constexpr int kCraftableQualities = kQualities - 1;
    constexpr int kMostIngredients = 6;
    constexpr int kMostUpgrades = 6;                                                     // of a Mythical item
    // If the cap were 50, this would be 50 + 6 - 1 = 55. SCG is held to this length, HCG to the
    // cap alone.
    constexpr int kItemLevels = GameDataLevelling::k_iItemLevelCap + kMostUpgrades - 1;  // at which one can be bought
    constexpr int kPatrolRanks = 5;

// Turns the expression into the name for the log as it is written, so that an error reads
// "CoreValues: CrBase.Mods needs 7 entries and has 5".
#define REQUIRE_ENTRIES(list, count) RequireEntries(#list, list, count)
    REQUIRE_ENTRIES(FacilityGL, 1);
    REQUIRE_ENTRIES(PUCSlots, 1);
    REQUIRE_ENTRIES(CrSlots, kMostIngredients);
    // Seven entries cover the indexes 0 to 6, so a number of ingredients can serve as the index,
    // zero included.
    REQUIRE_ENTRIES(CrBase.Mods, kMostIngredients + 1);
    REQUIRE_ENTRIES(CrBase.CostMods, kMostIngredients + 1);
    REQUIRE_ENTRIES(CrBase.QPs, kQualities);
    REQUIRE_ENTRIES(CrBase.QTs, kCraftableQualities);
    REQUIRE_ENTRIES(CrBase.CPens, 1);
    REQUIRE_ENTRIES(CrBase.SCG, kItemLevels);
    REQUIRE_ENTRIES(CrBase.HCG, GameDataLevelling::k_iItemLevelCap);
    REQUIRE_ENTRIES(CrBase.QCMs, kQualities);
    REQUIRE_ENTRIES(CrBase.QTMs, kCraftableQualities);
    REQUIRE_ENTRIES(CrBase.UM, kMostUpgrades);
    REQUIRE_ENTRIES(CrRe, 1);
    REQUIRE_ENTRIES(Loot.NamedItemChance, kQualities);
    REQUIRE_ENTRIES(SupplyRunCosts, 1);
    REQUIRE_ENTRIES(SupplyRunChances, 4);
    // GetVIPBenefits depends on this entry: with an empty list its upper bound would be -1, below
    // the lower bound 0, which std::clamp does not allow.
    REQUIRE_ENTRIES(VIPBens, 1);
    REQUIRE_ENTRIES(Patrols.PointsForRank, kPatrolRanks);
    REQUIRE_ENTRIES(Patrols.SoftCurrencyMult, kPatrolRanks);
    REQUIRE_ENTRIES(Patrols.BonusHealthPercentage, 4);
    REQUIRE_ENTRIES(Patrols.BonusKillsPercentage, 4);
    REQUIRE_ENTRIES(Patrols.BonusTimeDiffPercentage, 5);
    REQUIRE_ENTRIES(Patrols.EnemyLevel, 1);
    REQUIRE_ENTRIES(Patrols.EnemyPatrolDamageModifier, 2);
    REQUIRE_ENTRIES(Patrols.EnemyPatrolDamageModifierLevelCompleted, 2);
    REQUIRE_ENTRIES(ScrappingRates, kQualities);
    REQUIRE_ENTRIES(DailyChallengeBonusHealthPercentage, 2);
    REQUIRE_ENTRIES(DailyChallengeBonusTimeDiffPercentage, 5);
    REQUIRE_ENTRIES(DailyChallengeTimeBonusPercentage, 5);
    REQUIRE_ENTRIES(MeleeSequenceFailVals, 4);
#undef REQUIRE_ENTRIES

    RequireDivisor("StrInt.RTPPP", StrInt.RTPPP);
    // Has to follow the padding of VIPBens, so that an entry added there is checked too. The name
    // in the log is the same for every level, so one message does not tell which level it came
    // from.
    for (VIPBen& benefits : VIPBens) {
        RequireDivisor("VIPBens.RR", benefits.RR);
        RequireDivisor("VIPBens.CrSp", benefits.CrSp);
        RequireDivisor("VIPBens.PReg", benefits.PReg);
    }
}

// Levels outside the list take the nearest entry: with four entries, -2 gives the first and 9
// gives VIPBens[3]. The reference points into this object and is valid no longer than the object
// is.
const CoreValues::VIPBen& CoreValues::GetVIPBenefits(int vipLevel) const {
    return VIPBens[std::clamp(vipLevel, 0, static_cast<int>(VIPBens.size()) - 1)];
}

void CoreValues::Curr::Describe(Fields<Curr>& f) {
    FIELD(H);
    FIELD(S);
}

void CoreValues::CurrF::Describe(Fields<CurrF>& f) {
    FIELD(H);
    FIELD(S);
}

void CoreValues::PUC::Describe(Fields<PUC>& f) {
    FIELD(H);
    FIELD(VIP);
}

void CoreValues::CS::Describe(Fields<CS>& f) {
    FIELD(FL);
    FIELD(VIP);
}

void CoreValues::CPen::Describe(Fields<CPen>& f) {
    FIELD(Band);
    FIELD(Mult);
}

// PostLoad sets least lengths for Mods, CostMods, QPs, QTs, CPens, SCG, HCG, QCMs, QTMs and UM.
// The other fields keep what was loaded.
void CoreValues::CBV::Describe(Fields<CBV>& f) {
    FIELD(Mods);
    FIELD(CostMods);
    FIELD(QPs);
    FIELD(QTs);
    FIELD(IQCs);
    FIELD(CPens);
    FIELD(CPenMult);
    FIELD(QRampPen);
    FIELD(CBT);
    FIELD(SCG);
    FIELD(HCG);
    FIELD(TM);
    FIELD(QCMs);
    FIELD(QTMs);
    FIELD(HT);
    FIELD(HCI);
    FIELD(HCF);
    FIELD(SB);
    FIELD(MinLMin);
    FIELD(MaxLMax);
    FIELD(UM);
}

// RTPPP is the one field here that PostLoad checks: it has to be above 0 and is set to 1
// otherwise.
void CoreValues::SI::Describe(Fields<SI>& f) {
    FIELD(MH);
    FIELD(RAMINH);
    FIELD(RAMAXH);
    FIELD(MaxIntegrityToUseAdvertRepair);
    FIELD(TFP);
    FIELD(LM);
    FIELD(RCPPP);
    FIELD(RCMin);
    FIELD(RTPPP);
}

// NamedItemChance is brought to one entry for each quality by PostLoad; the other fields are left
// as loaded.
void CoreValues::LootParams::Describe(Fields<LootParams>& f) {
    FIELD(DropScale_Global);
    FIELD(DropScale_Story_FirstTime);
    FIELD(DropScale_Story_Replay);
    FIELD(DropScale_Challenge_FirstTime);
    FIELD(DropScale_Challenge_Replay);
    FIELD(DropScale_Patrol);
    FIELD(DropScale_Daily);
    FIELD(PityTimerMin);
    FIELD(PityTimerMax);
    FIELD(NamedItemChance);
}

void CoreValues::CNS::Describe(Fields<CNS>& f) {
    FIELD(XPMUL);
    FIELD(CURMUL);
    FIELD(LOOTRATEMUL);
    FIELD(LOOTQUALBIAS);
    FIELD(DMGMUL);
    FIELD(HPMUL);
}

void CoreValues::MPB::Describe(Fields<MPB>& f) {
    FIELD(PASSXPMUL);
    FIELD(VALMEDALMUL);
    FIELD(VIPTOKENS);
}

void CoreValues::RGBA::Describe(Fields<RGBA>& f) {
    FIELD(r);
    FIELD(g);
    FIELD(b);
    FIELD(a);
}

// RR, CrSp and PReg have to be above 0, and PostLoad sets them to 1 in any entry where they are
// not.
void CoreValues::VIPBen::Describe(Fields<VIPBen>& f) {
    FIELD(UnlockAt);
    FIELD(LDQ);
    FIELD(CuRe);
    FIELD(RR);
    FIELD(CrSp);
    FIELD(PInc);
    FIELD(PReg);
    FIELD(Colour);
    FIELD(LoyaltyCrates);
}

// The fields from PointsForRank to EnemyPatrolDamageModifierLevelCompleted are the lists that
// PostLoad pads, to at least one entry for EnemyLevel and five for PointsForRank and
// SoftCurrencyMult.
void CoreValues::PatrolsCV::Describe(Fields<PatrolsCV>& f) {
    FIELD(PointsForRank);
    FIELD(SoftCurrencyMult);
    FIELD(BonusHealthPercentage);
    FIELD(BonusKillsPercentage);
    FIELD(BonusTimeDiffPercentage);
    FIELD(EnemyLevel);
    FIELD(EnemyPatrolDamageModifier);
    FIELD(EnemyPatrolDamageModifierLevelCompleted);
    FIELD(RechargeTime);
    FIELD(RechargeCost);
    FIELD(ThreatMultiplier);
    FIELD(ThreatBandMultiplier);
    FIELD(PatrolSoftCurrencyRewardLevelOffset);
    FIELD(InitialPatrolSoftCurrencyRewardLevelOffset);
    FIELD(PatrolBonusItemRewardLevelOffset);
    FIELD(InitialPatrolBonusItemRewardLevelOffset);
    FIELD(InitialPatrolEnemyLevel);
    FIELD(AmountOfInitialPatrols);
    // Chapters 1 to 7 have a field each and the last field covers 8 and later. These are separate
    // members, so a chapter number cannot index them directly.
    FIELD(TwoMidSectionCountChanceChapter1);
    FIELD(TwoMidSectionCountChanceChapter2);
    FIELD(TwoMidSectionCountChanceChapter3);
    FIELD(TwoMidSectionCountChanceChapter4);
    FIELD(TwoMidSectionCountChanceChapter5);
    FIELD(TwoMidSectionCountChanceChapter6);
    FIELD(TwoMidSectionCountChanceChapter7);
    FIELD(TwoMidSectionCountChanceChapter8Plus);
    FIELD(FirstProgressionPatrolSlotLevelID);
    FIELD(SecondProgressionPatrolSlotLevelID);
}

// PostLoad checks neither these fields nor those of the nested types that follow, so readers get
// them as loaded.
void CoreValues::TutorialsCV::Describe(Fields<TutorialsCV>& f) {
    FIELD(DynamicShieldConcecutiveBlockFailCount);
    FIELD(DynamicShieldTutorialDisplayTime);
    FIELD(DynamicShieldSpawnLevelCap);
    FIELD(DynamicShieldMaxPlayerLevel);
    FIELD(DynamicShieldMaxShieldBlocks);
    FIELD(DynamicCarapaceWeaponAllowFromLvlCompleted);
    FIELD(DynamicMeleeSpawnLevelCap);
    FIELD(CutsceneAndMeleeWeaponLockoutInfoLevelCap);
    FIELD(StopShowingAmmoHintLevel);
}

void CoreValues::InventoryLimitsCV::Describe(Fields<InventoryLimitsCV>& f) {
    FIELD(Low);
    FIELD(Mid);
    FIELD(Hard);
    FIELD(SuperHard);
    FIELD(UltraHard);
    FIELD(NumToScrap);
}

void CoreValues::ReviewGameCV::Describe(Fields<ReviewGameCV>& f) {
    FIELD(AskToReviewMaxCount);
    FIELD(AskToReviewMinMissionCountSinceLast);
    FIELD(AskToReviewMaxReviveTokensUsed);
    FIELD(AskToReviewMinQualityItemLooted);
    FIELD(MaxShowCountWithoutNeverOption);
}

void CoreValues::SocialValuesCV::Describe(Fields<SocialValuesCV>& f) {
    FIELD(MaxRewardedFBInvite);
    FIELD(HardCurrencyPerRewardedFBInvite);
}

void CoreValues::FailureTipsCV::Describe(Fields<FailureTipsCV>& f) {
    FIELD(OutOfAmmoCount);
    FIELD(EnemiesHealthPercentage);
    FIELD(EnemiesHealthPercentageUnitCount);
}

void CoreValues::AnalyticsCV::Describe(Fields<AnalyticsCV>& f) { FIELD(MinutesUntilNewSessionAfterResume); }

void CoreValues::NotificationSnds::Describe(Fields<NotificationSnds>& f) {
    FIELD(TestNotif);
    FIELD(SupplyRun);
    FIELD(Hour48Notif);
    FIELD(OneWeekNotif);
    FIELD(KnightRepairNotif);
    FIELD(PatrolAvailableNotif);
    FIELD(ForgingDoneNotif);
    FIELD(DailyRewardDue);
}

void CoreValues::MultiplayerCV::Describe(Fields<MultiplayerCV>& f) {
    FIELD(TimeBeforeFuryMeterLoss);
    FIELD(FuryLossPerSeconds);
    FIELD(DammageFuryDecreaseMultiplier);
    FIELD(FuryDamageMultiplier);
    // One member for each kind and not a list, so a further kind needs a member of its own and a
    // line here.
    FIELD(FuryGainForKill_Assault);
    FIELD(FuryGainForKill_Grenadiers);
    FIELD(FuryGainForKill_RocketLauncher);
    FIELD(FuryGainForKill_Captain);
    FIELD(FuryGainForKill_Choppers);
    FIELD(FuryGainForKill_Plane);
    FIELD(FuryGainForKill_Skyrazor);
    FIELD(FuryGainForKill_DropPod);
    FIELD(FuryGainForKill_Biker);
    FIELD(FuryGainForKill_Warbuggy);
    FIELD(FuryGainForKill_Default);
    FIELD(MultiplayerValuesEnemyLevelOffset);
    FIELD(MaxLevelDiffSinceLastFullRescan);
    FIELD(LightningCannonBlastRadiusMultiplier);
}

// A new list that is read at fixed indexes needs two entries: its line here and its least length
// in PostLoad.
void CoreValues::Describe(Fields<CoreValues>& f) {
    f.Base<ZRXmlResource>();
    FIELD(ChapMin);
    FIELD(ChapMultStars);
    FIELD(ChapMultPatrols);
    FIELD(ScrapS);
    FIELD(ScrapH);
    FIELD(FBR);
    FIELD(FacilityGL);
    FIELD(FacilityTestPerc);
    FIELD(PUCSlots);
    FIELD(CrSlots);
    FIELD(CrBase);
    FIELD(CrRe);
    FIELD(ConsecutiveMissionFails_Limit);
    FIELD(TimeWindowMissionFails_TimeInMinutes);
    FIELD(TimeWindowMissionFails_Limit);
    FIELD(StrInt);
    FIELD(Loot);
    FIELD(Consumables);
    FIELD(MonthlyPassBonuses);
    FIELD(EnemyLevelOffset);
    FIELD(SupplyRunCosts);
    FIELD(SupplyRunChances);
    FIELD(SupplyRunInterval);
    FIELD(SupplyRunFreeRewardIndex);
    FIELD(VIPCM);
    FIELD(VIPBens);
    FIELD(Patrols);
    FIELD(Tutorials);
    FIELD(InventoryLimits);
    // PostLoad brings this to one entry for each quality, whereas DailyChallengeReplayRates below
    // is not among the values it pads.
    FIELD(ScrappingRates);
    FIELD(DailyChallengeReplayRates);
    FIELD(DailyChallengeBonusHealthPercentage);
    FIELD(DailyChallengeBonusTimeDiffPercentage);
    FIELD(DailyChallengeTimeBonusPercentage);
    FIELD(OfferPanelWeights);
    FIELD(ReviewGame);
    // Holds at least four entries after PostLoad, so the indexes 0 to 3 can be read without a
    // check.
    FIELD(MeleeSequenceFailVals);
    FIELD(FacebookIncentiveHardCurrency);
    FIELD(SocialValues);
    FIELD(FailureTips);
    FIELD(Analytics);
    FIELD(NotificationSounds);
    FIELD(MultiplayerValues);
}
