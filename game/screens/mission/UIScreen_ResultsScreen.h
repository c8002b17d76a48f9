#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Color.h"
#include "game/mission/score/ScoreDataResults.h"
#include "game/ui/screens/UIScreen.h"

class GameDataChallenge;
class Image;
class RawImage;
class ResultsBoosterTweener;
class ResultsScreenMedalTweener;
class ResultsScreenPatrolMedalTweener;
class ScoreLineTweener;
class ScoreTotalTweener;
class Sprite;
class TextLabel;
class UINavButton;
class ZRTextCycler;
class ZRTweenSequencer;

// What a won mission has brought: figures count up, medals strike and the total lands. A tap shows all of it at once.
class UIScreen_ResultsScreen final : public UIScreen {
public:
    static constexpr std::string_view c_FEMusicID = "FE_Main";
    static constexpr float c_TimeToFadeOutGameMusic = 1;  // seconds
    static constexpr std::array m_patrolRankNameList = {"STR_RANK_1", "STR_RANK_2", "STR_RANK_3", "STR_RANK_4",
                                                        "STR_RANK_5"};
    static constexpr std::array m_patrolRankBuddyDialog = {
        "STR_RANK_1_DIALOG", "STR_RANK_2_DIALOG", "STR_RANK_3_DIALOG", "STR_RANK_4_DIALOG", "STR_RANK_5_DIALOG"};

    static void Describe(Fields<UIScreen_ResultsScreen>& f);
    // `percentage` is the time stood at a patrol's stops, of what was expected.
    static Color GetPatrolTimeBonusColor(float percentage, const std::vector<Color>& colors);

    void RestartButtonPressed();  // if the knight is fit for it
    void ContinueButtonPressed();

    void Process(float fTimeStep) override;
    void Enter() override;
    void Exit() override;

private:
    void ShowPatrol();
    void ShowMission(bool special);
    void ShowScore();
    void ShowGains();
    void ShowMedalNotes(const GameDataChallenge& challenge);
    void SilenceMission();
    void BeginSequence(ZRTweenSequencer* sequencer, bool firstTime);
    void OfferWayOut();
    void RestartMission();
    static void OnExitScreen();

    Ref<ZRTweenSequencer> m_MissionTweenSequencer, m_PatrolTweenSequencer, m_SpecialTweenSequencer;
    Ref<SceneObject> m_patrolMedalPanel, m_missionMedalPanel, m_specialMedalPanel;
    Ref<TextLabel> m_title;
    Ref<TextLabel> m_missionXPlabel, m_timeLabel;
    Ref<RawImage> m_specialMissionPic;
    Ref<ScoreLineTweener> m_baseScoreTweener, m_timeBonusTweener, m_healthBonusTweener, m_killsTweener;
    Ref<ScoreTotalTweener> m_totalScoreTweener;
    Ref<Image> m_rankImage;
    std::vector<std::shared_ptr<Sprite>> m_rankImageList;  // by rank
    Ref<TextLabel> m_rankName;                             // the rank's tweener writes it
    Ref<TextLabel> m_rankBuddyMessage;
    Ref<TextLabel> m_timeBonus;
    std::vector<Color> m_timeBonusColors;  // too late, as expected, in time
    Ref<ResultsScreenPatrolMedalTweener> m_patrolRankTweener, m_patrolMedalTweener;
    Ref<ResultsScreenMedalTweener> m_medalTweener;
    Ref<ZRTextCycler> m_medalInfoTextCycler;
    Ref<ScoreLineTweener> m_missionXPTweener, m_killXPTweener;
    Ref<ScoreTotalTweener> m_totalXPTweener;
    Ref<ScoreLineTweener> m_medalRewardTweener, m_salvagedOreTweener;
    Ref<ScoreTotalTweener> m_totalOreTweener;
    Ref<UINavButton> m_restartButton, m_continueButton;
    Ref<ResultsBoosterTweener> m_boostSalvagedOre, m_boostTotalXP;

    ScoreDataResults m_results;
    bool m_isPatrol = false;
    PatrolRank m_achievedPatrolRank = PatrolRank::Rank1;
    std::string m_InGameMusicID;  // the mission's, which goes on once all is shown
    float m_timeInGameMusicStopped = 0;
    Ref<ZRTweenSequencer> m_tweenSequencer;  // of the three
    bool m_startedTweenSequencer = false;
};
