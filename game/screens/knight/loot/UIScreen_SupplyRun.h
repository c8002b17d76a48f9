#pragma once

#include <string>
#include <vector>

#include "game/gamedata/hub/GameDataEnums.h"
#include "game/gamedata/rewards/SupplyRun.h"
#include "game/shell/frontend/UIFrontEndScreen.h"

class SoundSource;
class TextLabel;
class UINavButton;
class UINavButtonTimer;
class UIRect;
class UISupplyRunLocatorManager;
class UISupplyRunReward;
class ScrollArea;
class ZRCollectableCounter;

// Sends salvage teams out for crates, or sells the season's valour chests: both draw from the rewards that it lists,
// one at a time. What is won is the player's at once; the scan of the map or the carrier with the chest only leads over
// to the crate-opening screen.
class UIScreen_SupplyRun final : public UIFrontEndScreen {
public:
    static void Describe(Fields<UIScreen_SupplyRun>& f);
    static UIScreen_SupplyRun* GetInstance() { return s_instance; }  // none while its screen group is not loaded

    static void SetMode(SingleCrateScreen mode) { Visits().m_screenMode = mode; }  // before it is opened
    static SingleCrateScreen GetCurrentMode() { return Visits().m_screenMode; }
    static bool HasBeenSeen() { return Visits().s_seen; }                 // in this run
    static bool RunningSequence() { return Visits().s_runningSequence; }  // a team is out, or a chest is being brought

    void SendFreeSalvageTeam();
    void DisplayAdvertDialog();
    void WatchAdForFreeSalvage();
    void BuyAdditionalSalvage();
    void BuyValourCrateWithGold(int amount);
    void BuyValourCrateWithValourMedals(int amount);

    void OnLoaded() override;
    void BeginEnter() override;
    void Enter() override;
    void Exit() override;
    void Process(float fTimeStep) override;

private:
    struct Seen {
        SingleCrateScreen m_screenMode = SingleCrateScreen::SupplyRun;
        bool s_seen = false;
        bool s_runningSequence = false;
    };
    static Seen& Visits();

    void SetUp();
    void SetUpFreeSalvage(bool available);
    void SetUpSupplyRun();
    void SetUpAllCollected(bool allCollected);
    void SetUpValourCrates();
    void SetUpTokenCounter();
    void Reset(SingleCrateScreen mode);
    void ShowCountdown();

    void ShowSupplyRunRewards();
    int ShowValourRewards();  // how many chests are left, or -1 when the player's counts are of another season
    void GenerateRewardListEntries(size_t count);
    RewardPtr CollectableTokenReward() const;
    int TokensLeft() const;
    RewardList RewardsOfRows() const;
    void ShowPurchaseLabels();
    void SetValourButtonsInteractable(int chestsLeft);

    void BuyValourCrates(int amount, ECurrencyType currency, int cost);
    std::string GetPurchaseString(int amount) const;
    static void OnPaid();
    static void OnAcknowledged();
    void PurchaseSuccessful();
    RewardPtr GiveReward(bool initial);
    RewardPtr GiveSupplyRunReward(bool initial);
    RewardPtr GiveValourReward();
    void SupplyRunAnalytics(const RewardList& rewards, ECurrencyType currency, SingleCrateScreen mode, int position,
                            int price, int amount) const;

    void ScanForSalvage();
    void StepSequence();
    void ShowDropsite();
    Routine LaunchSalvageTeam(Ref<SceneObject> dropsite);
    void BringValourChest();
    void OnValourCrateBringingAnimDone();
    void OpenCrates();

    static inline Ref<UIScreen_SupplyRun> s_instance;

    Ref<UINavButton> m_backButton, m_freeButton, m_advertButton, m_buyButton;
    Ref<UINavButtonTimer> m_timer;
    Ref<UIRect> m_rewardsPanel;
    Ref<TextLabel> m_noRewardsLabel, m_costLabel;
    Ref<SceneObject> m_subtitlePanel;
    Ref<UISupplyRunReward> m_rewardTemplate;
    Ref<UISupplyRunLocatorManager> m_map;
    Ref<ScrollArea> m_rewardsScroll;
    std::vector<Ref<SceneObject>> m_supplyRunObjects, m_valourObjects;  // shown in one mode only
    std::vector<Ref<UINavButton>> m_valourButtons;                      // six for gold, one and six for medals
    std::vector<Ref<TextLabel>> m_valourLabels;
    Ref<UINavButton> m_valourGuidanceButton;
    Ref<ZRCollectableCounter> m_tokenCounter;
    float m_mainPanelWidth_Supply = 0.45f;  // right edge of the rewards, as a share of the screen
    float m_mainPanelWidth_Valor = 0.38f;

    std::vector<Ref<UISupplyRunReward>> m_uiRewardEntries;
    int m_numOf_Real_ValorRewardEntries = 0;
    bool m_collectableTokenRewardActive = false;  // its row follows those

    int m_spinCost = 0;  // gold
    int m_spinIndex = 0;
    int m_valourCost = 0;
    ECurrencyType m_currencyType = ECurrencyType::Hard;
    int m_amountOfCratesToAward = 0;
    static constexpr int m_MAGICNUMBER_valorCrateBundleSize = 6;

    bool m_freeTeamIsShown = false;
    bool m_scanning = false;
    bool m_adReceivedReward = false;
    Ref<SceneObject> m_activeDropsite;
    Ref<SoundSource> m_audioSrc;
};
