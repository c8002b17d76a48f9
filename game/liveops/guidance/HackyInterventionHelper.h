#pragma once

// Whether the player is yet to be shown round a part of the map. Cards of the home screen that lead there wait for it,
// or lead to the map as a whole. Where nobody is guided, nothing is pending.
class HackyInterventionHelper {
public:
    static constexpr int c_firstPatrolsIntroInterventionID = 48;
    static constexpr int c_firstObjectivesIntroInterventionID = 57;
    static constexpr int c_chapterLockedIntroInterventionID = 60;

    static bool IsObjectivesMapInterventionPending();
    static bool IsPatrolsMapInterventionPending();
    static bool IsChapterGateInterventionPending();
    static bool PlayerIsBlockedAtChapterGate();  // by the stars or medals that it asks for
};
