#pragma once

#include <string>
#include <string_view>

#include "engine/core/Service.h"

class AttackableObject;
class GameDataStatTracker;
class InventoryItem;
enum class EChallengeType;
struct AttackInfo;

class Achievement {
public:
    void DisplayFinishedCallback() { m_unlockDisplayed = true; }

    std::string m_strName;    // a text id
    std::string Description;  // a text id
    bool m_isUnlocked = false;
    bool m_unlockDisplayed = false;  // its toast has been shown
};

// The player's achievements, where a subclass is kept alive.
class AchievementManager : public Service<AchievementManager> {
public:
    static AchievementManager* GetInstance() { return Exists() ? &Instance() : nullptr; }
    virtual ~AchievementManager() = default;

    virtual Achievement* GetAchievement(std::string_view /*gameID*/) { return nullptr; }
    virtual void OnItemEquipped(const InventoryItem&) {}
    virtual void OnItemCrafted(bool /*qualityHigherThanExpected*/) {}
    virtual void OnAttackableKilled(const AttackInfo*, const AttackableObject&) {}
    virtual void OnBattleCannonBlastKills(int /*count*/) {}
    virtual void ResetAchievements() {}
    virtual void SynchroniseOnlineIfRequired() {}
    virtual void OnPrologueCompleted() {}
    virtual void OnMissionCompleted(EChallengeType) {}
    virtual void OnNewLevelReached(int /*level*/) {}
    virtual void OnCombo(int /*multiplier*/) {}
    virtual void OnMassacre() {}
    virtual int UpdateKillsAchievements(const GameDataStatTracker&) { return 0; }  // gives the kills in all
    virtual void ShowAchievements() {}
    virtual void IncrementCounter(std::string_view /*gameID*/, int /*amount*/) {}
    virtual void ReportFirstLockedAsUnlocked() {}  // for developers
};
