#pragma once

class AttackableObject;
struct AttackInfo;

// Counts and times what the player does, for Analytics to report. Without an analytics service it keeps nothing.
class AnalyticsStatsTracker {
public:
    static void OnAttackableKilled(const AttackInfo*, const AttackableObject&) {}
    enum class ECount { ShieldUses, CannonUses, CannonUsesDualTouch, CannonUsesForceTouch, CarapaceUses };

    static void Count(ECount) {}
    static bool HasVideoAdFinished() { return false; }  // the last one reported its end
    static void OnEndBasicShooting() {}
    static void OnOverheat() {}
    static void OnTutorialStarted() {}
    static void OnTutorialCompleted() {}
    static void OnFrontEndEntered() {}
    static void OnMissionLoadingStart() {}
    static void OnMissionLoadingComplete() {}
    static void OnLevelStarted() {}
    static void OnCheckpointReached() {}
    static void AddFramerateSample(float /*framesPerSecond*/) {}
    static void OnLevelEnded() {}
    static void OnApplicationQuit() {}
};
