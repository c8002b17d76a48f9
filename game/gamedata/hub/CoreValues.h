#pragma once

#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "game/foundation/data/ZRXmlResource.h"
#include "game/items/crafting/CraftingRecipe.h"

// The game's tuning, from assets/data/CoreValues.xml. H is hard currency (gold) and S soft currency (ore) throughout.
// A list that is too short for what indexes it is reported and filled up when it loads.
class CoreValues final : public ZRXmlResource {
public:
    struct Curr {
        static void Describe(Fields<Curr>& f);
        int H = 0;
        int S = 0;
    };

    struct CurrF {
        static void Describe(Fields<CurrF>& f);
        float H = 0;
        float S = 0;
    };

    // What opens a crafting pipeline.
    struct PUC {
        static void Describe(Fields<PUC>& f);
        int H = 0;  // its price, or the VIP level of a VIP pipeline
        bool VIP = false;
    };

    // What opens an ingredient slot.
    struct CS {
        static void Describe(Fields<CS>& f);
        int FL = 0;  // the crafting level, or the VIP level of a VIP slot
        bool VIP = false;
    };

    // What it costs to craft above one's ingredients.
    struct CPen {
        static void Describe(Fields<CPen>& f);
        float Band = 0;  // up to this fraction of the gear score missing
        float Mult = 0;
    };

    // Crafting and upgrading.
    struct CBV {
        static void Describe(Fields<CBV>& f);
        std::vector<float> Mods;      // by number of ingredients: levels above the best of them
        std::vector<float> CostMods;  // by number of ingredients
        std::vector<float> QPs;       // by quality: the points that an ingredient gives
        std::vector<float> QTs;       // by quality: the points that a result needs
        std::vector<float> IQCs;      // not used
        std::vector<CPen> CPens;
        float CPenMult = 0;
        float QRampPen = 0;       // cost factor for each quality step forced by a required gear score
        int CBT = 0;              // the cost band above which the player is warned
        std::vector<float> SCG;   // soft cost by level - 1
        std::vector<float> HCG;   // hard cost by level - 1
        CurrF TM;                 // S: seconds for each unit of SCG
        std::vector<CurrF> QCMs;  // by quality: cost factors
        std::vector<CurrF> QTMs;  // by quality: time factors
        int HT = 0;               // seconds of crafting above which it can be hurried
        int HCI = 0;              // seconds charged as one unit of hurrying
        float HCF = 0;            // hurrying costs this share of the price in gold; the ore paid the rest
        float SB = 0;             // how far a statistic must lead to bias the result
        int MinLMin = 0;          // not used
        int MaxLMax = 0;          // not used
        std::vector<float> UM;    // by upgrades made: cost factor of the next
    };

    // Structural integrity, 0 to 1.
    struct SI {
        static void Describe(Fields<SI>& f);
        float MH = 0;      // needed to start a mission
        float RAMINH = 0;  // lost by a mission that ends at health MH
        float RAMAXH = 0;  // lost by one that ends at full health
        float MaxIntegrityToUseAdvertRepair = 0;
        float TFP = 0;    // below it the knight is weakened
        float LM = 0;     // the knight's strength at integrity 0
        float RCPPP = 0;  // gold for each per cent of repair
        int RCMin = 0;    // the lowest price of a repair
        float RTPPP = 0;  // seconds for each per cent of repair
    };

    struct LootParams {
        static void Describe(Fields<LootParams>& f);
        float DropScale_Global = 0;
        float DropScale_Story_FirstTime = 0;
        float DropScale_Story_Replay = 0;
        float DropScale_Challenge_FirstTime = 0;
        float DropScale_Challenge_Replay = 0;
        float DropScale_Patrol = 0;
        float DropScale_Daily = 0;
        float PityTimerMin = 0;  // seconds
        float PityTimerMax = 0;
        std::vector<float> NamedItemChance;  // by quality
    };

    // The consumable boosts.
    struct CNS {
        static void Describe(Fields<CNS>& f);
        float XPMUL = 0;
        float CURMUL = 0;
        float LOOTRATEMUL = 0;
        float LOOTQUALBIAS = 0;  // the chance of one quality more
        float DMGMUL = 0;
        float HPMUL = 0;
    };

    // The monthly pass.
    struct MPB {
        static void Describe(Fields<MPB>& f);
        float PASSXPMUL = 0;
        float VALMEDALMUL = 0;
        float VIPTOKENS = 0;
    };

    struct RGBA {
        static void Describe(Fields<RGBA>& f);
        operator Color() const { return {r, g, b, a}; }
        float r = 0, g = 0, b = 0, a = 0;
    };

    // The benefits of one VIP level.
    struct VIPBen {
        static void Describe(Fields<VIPBen>& f);
        int UnlockAt = 0;  // tokens
        float LDQ = 0;     // factor on the loot quality roll
        float CuRe = 0;    // factor on currency rewards
        float RR = 0;      // factor on the repair rate
        float CrSp = 0;    // divides crafting time; above 0
        int PInc = 0;      // patrol slots that this level adds
        float PReg = 0;    // divides the patrol recharge time; above 0
        RGBA Colour;
        bool LoyaltyCrates = false;
    };

    struct PatrolsCV {
        static void Describe(Fields<PatrolsCV>& f);
        std::vector<int> PointsForRank;
        std::vector<float> SoftCurrencyMult;     // by rank
        std::vector<int> BonusHealthPercentage;  // these three: thresholds between 1 and 5 rank points
        std::vector<int> BonusKillsPercentage;
        std::vector<float> BonusTimeDiffPercentage;
        std::vector<int> EnemyLevel;                   // the highest, by crafting level
        std::vector<float> EnemyPatrolDamageModifier;  // at each of the next two levels
        std::vector<std::string> EnemyPatrolDamageModifierLevelCompleted;
        int RechargeTime = 0;  // seconds
        int RechargeCost = 0;  // gold
        int ThreatMultiplier = 0;
        float ThreatBandMultiplier = 0;
        int PatrolSoftCurrencyRewardLevelOffset = 0;
        int InitialPatrolSoftCurrencyRewardLevelOffset = 0;
        int PatrolBonusItemRewardLevelOffset = 0;
        int InitialPatrolBonusItemRewardLevelOffset = 0;
        int InitialPatrolEnemyLevel = 0;
        int AmountOfInitialPatrols = 0;
        float TwoMidSectionCountChanceChapter1 = 0;
        float TwoMidSectionCountChanceChapter2 = 0;
        float TwoMidSectionCountChanceChapter3 = 0;
        float TwoMidSectionCountChanceChapter4 = 0;
        float TwoMidSectionCountChanceChapter5 = 0;
        float TwoMidSectionCountChanceChapter6 = 0;
        float TwoMidSectionCountChanceChapter7 = 0;
        float TwoMidSectionCountChanceChapter8Plus = 0;
        std::string FirstProgressionPatrolSlotLevelID;
        std::string SecondProgressionPatrolSlotLevelID;
    };

    // When the hints in missions stop. The texts are level IDs.
    struct TutorialsCV {
        static void Describe(Fields<TutorialsCV>& f);
        int DynamicShieldConcecutiveBlockFailCount = 0;
        float DynamicShieldTutorialDisplayTime = 0;  // seconds
        std::string DynamicShieldSpawnLevelCap;
        int DynamicShieldMaxPlayerLevel = 0;
        int DynamicShieldMaxShieldBlocks = 0;
        std::string DynamicCarapaceWeaponAllowFromLvlCompleted;
        std::string DynamicMeleeSpawnLevelCap;
        std::string CutsceneAndMeleeWeaponLockoutInfoLevelCap;
        std::string StopShowingAmmoHintLevel;
    };

    // The item counts at which each grade of a full inventory begins.
    struct InventoryLimitsCV {
        static void Describe(Fields<InventoryLimitsCV>& f);
        int Low = 0;
        int Mid = 0;
        int Hard = 0;
        int SuperHard = 0;
        int UltraHard = 0;
        int NumToScrap = 0;  // by "scrap the worst", whose button names the number
    };

    struct ReviewGameCV {
        static void Describe(Fields<ReviewGameCV>& f);
        int AskToReviewMaxCount = 0;
        int AskToReviewMinMissionCountSinceLast = 0;
        int AskToReviewMaxReviveTokensUsed = 0;
        std::string AskToReviewMinQualityItemLooted;  // an ItemQuality
        int MaxShowCountWithoutNeverOption = 0;
    };

    struct SocialValuesCV {
        static void Describe(Fields<SocialValuesCV>& f);
        int MaxRewardedFBInvite = 0;
        int HardCurrencyPerRewardedFBInvite = 0;
    };

    struct FailureTipsCV {
        static void Describe(Fields<FailureTipsCV>& f);
        int OutOfAmmoCount = 0;
        float EnemiesHealthPercentage = 0;  // 0 to 1
        int EnemiesHealthPercentageUnitCount = 0;
    };

    struct AnalyticsCV {
        static void Describe(Fields<AnalyticsCV>& f);
        int MinutesUntilNewSessionAfterResume = 0;
    };

    struct NotificationSnds {
        static void Describe(Fields<NotificationSnds>& f);
        std::string TestNotif;
        std::string SupplyRun;
        std::string Hour48Notif;
        std::string OneWeekNotif;
        std::string KnightRepairNotif;
        std::string PatrolAvailableNotif;
        std::string ForgingDoneNotif;
        std::string DailyRewardDue;
    };

    struct MultiplayerCV {
        static void Describe(Fields<MultiplayerCV>& f);
        float TimeBeforeFuryMeterLoss = 0;  // seconds
        float FuryLossPerSeconds = 0;
        float DammageFuryDecreaseMultiplier = 0;
        float FuryDamageMultiplier = 0;
        float FuryGainForKill_Assault = 0;
        float FuryGainForKill_Grenadiers = 0;
        float FuryGainForKill_RocketLauncher = 0;
        float FuryGainForKill_Captain = 0;
        float FuryGainForKill_Choppers = 0;
        float FuryGainForKill_Plane = 0;
        float FuryGainForKill_Skyrazor = 0;
        float FuryGainForKill_DropPod = 0;
        float FuryGainForKill_Biker = 0;
        float FuryGainForKill_Warbuggy = 0;
        float FuryGainForKill_Default = 0;
        int MultiplayerValuesEnemyLevelOffset = 0;
        int MaxLevelDiffSinceLastFullRescan = 0;
        float LightningCannonBlastRadiusMultiplier = 0;
    };

    static void Describe(Fields<CoreValues>& f);
    static void Init();              // loads and binds the resource
    static const CoreValues& Get();  // after Init, which it calls if nobody has
    void PostLoad() override;

    const VIPBen& GetVIPBenefits(int vipLevel) const;  // of the nearest level that exists

    // The price in gold of opening a chapter early.
    int ChapMin = 0;
    int ChapMultStars = 0;
    int ChapMultPatrols = 0;
    float ScrapS = 0;  // for each point of a scrapped item's gear score
    float ScrapH = 0;
    Curr FBR;                     // for the first social login from the game-services screen
    std::vector<int> FacilityGL;  // by crafting level: the highest item level made
    float FacilityTestPerc = 0;
    std::vector<PUC> PUCSlots;
    std::vector<CS> CrSlots;
    CBV CrBase;
    std::vector<CraftingRecipe> CrRe;
    int ConsecutiveMissionFails_Limit = 0;
    int TimeWindowMissionFails_TimeInMinutes = 0;
    int TimeWindowMissionFails_Limit = 0;
    SI StrInt;
    LootParams Loot;
    CNS Consumables;
    MPB MonthlyPassBonuses;
    int EnemyLevelOffset = 0;           // of events that bring their own knight
    std::vector<int> SupplyRunCosts;    // by spin; the last repeats
    std::vector<int> SupplyRunChances;  // four rising thresholds in per cent, between the words for a chance
    int SupplyRunInterval = 0;          // hours
    int SupplyRunFreeRewardIndex = 0;   // counted from the end
    int VIPCM = 0;                      // not used
    std::vector<VIPBen> VIPBens;        // by VIP level, from 0
    PatrolsCV Patrols;
    TutorialsCV Tutorials;
    InventoryLimitsCV InventoryLimits;
    std::vector<float> ScrappingRates;                         // by quality: how fast holding the scrap button confirms
    std::vector<int> DailyChallengeReplayRates;                // not used
    std::vector<float> DailyChallengeBonusHealthPercentage;    // at no health and at full health
    std::vector<float> DailyChallengeBonusTimeDiffPercentage;  // five thresholds, per cent of the expected time
    std::vector<float> DailyChallengeTimeBonusPercentage;      // the bonus at each of them
    std::vector<float> OfferPanelWeights;                      // not used
    ReviewGameCV ReviewGame;
    std::vector<float> MeleeSequenceFailVals;  // four falling thresholds for a tap that comes too early
    int FacebookIncentiveHardCurrency = 0;
    SocialValuesCV SocialValues;
    FailureTipsCV FailureTips;
    AnalyticsCV Analytics;                // not used
    NotificationSnds NotificationSounds;  // not used
    MultiplayerCV MultiplayerValues;
};
