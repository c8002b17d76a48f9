#pragma once

// Counts and times what the player does, for Analytics to report. Without an analytics service it keeps nothing.
class AnalyticsStatsTracker {
public:
    static void OnFrontEndEntered() {}
    static void OnMissionLoadingStart() {}
    static void OnMissionLoadingComplete() {}
    static void OnLevelStarted() {}
    static void OnLevelEnded() {}
    static void OnApplicationQuit() {}
};
