#pragma once

#include <array>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/math/Curve.h"
#include "game/mission/patrol/PatrolWidgets.h"
#include "game/mission/score/ScoreDataResults.h"
#include "game/ui/screens/UIScreen.h"

class Image;
class Sprite;
class TextLabel;
class ZRTextStringID;

// A patrol's results on one still page, on which the salvage then grows by one factor after another. Nothing leads
// here: a patrol that is won shows the ResultsScreen.
class UIScreen_PatrolResultsScreen final : public UIScreen {
public:
    static constexpr std::string_view c_SuccessMusicID = "CM_Triumph";  // of music that is yet to be written
    static constexpr float c_TimeToFadeOutGameMusic = 1;                // seconds
    static constexpr std::array m_rankNameList = {"STR_RANK_1", "STR_RANK_2", "STR_RANK_3", "STR_RANK_4", "STR_RANK_5"};
    static constexpr std::array m_rankBuddyDialog = {"STR_RANK_1_DIALOG", "STR_RANK_2_DIALOG", "STR_RANK_3_DIALOG",
                                                     "STR_RANK_4_DIALOG", "STR_RANK_5_DIALOG"};

    static void Describe(Fields<UIScreen_PatrolResultsScreen>& f);

    void ContinueButtonPressed();

    void Process(float fTimeStep) override;
    void Enter() override;

private:
    void ShowFigures();
    int QueueMultipliers();
    void ShowSalvage(int amount);
    void AnimateMultipliers();
    void ShowMultiplierBadge(std::shared_ptr<Sprite> sprite);
    static void OnExitScreen();

    Ref<ZRTextStringID> m_performanceDialog;
    std::vector<Color> m_timeBonusColors;  // too late, as expected, in time
    Ref<TextLabel> m_timeBonusValue, m_healthBonusValue, m_killBonusValue;
    Ref<TextLabel> m_xpEarnedLabel, m_killsXpEarnedLabel, m_missionXpEarnedLabel;
    Ref<TextLabel> m_softCurrencyRewards, m_softCurrencySalvagedRewards;
    Ref<ZRTextStringID> m_rankTitle;
    Ref<Image> m_rankImage;
    std::vector<std::shared_ptr<Sprite>> m_rankImageList;  // by rank, as are the badges below
    Ref<Image> m_multiplierImgTransform;
    std::shared_ptr<Sprite> m_consumableCurrencyBoost;
    std::vector<std::shared_ptr<Sprite>> m_rankOreMultImg;
    Curve m_multiplierAnimCurve;  // size over seconds

    ScoreDataResults m_results;
    PatrolRank m_achievedPatrolRank = PatrolRank::Rank1;
    std::vector<PatrolMultiplierRewardAnimData> m_patrolRewardMultiplierDataList;
    float m_patrolRewardMultiplierAnimTimer = 0;  // seconds in the first of those
    float m_delayBeforeShowingRewardMultAnims = 1.5f;
    int m_CurrentAmountOfSalvagedSoftCurrency = 0;
};
