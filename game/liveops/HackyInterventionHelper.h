#pragma once

// Whether the player is yet to be shown round a part of the map. Without interventions, never.
class HackyInterventionHelper {
public:
    static bool IsChapterGateInterventionPending() { return false; }
    static bool IsPatrolsMapInterventionPending() { return false; }
    static bool IsObjectivesMapInterventionPending() { return false; }
};
