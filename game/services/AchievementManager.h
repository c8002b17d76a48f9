#pragma once

#include <string>
#include <string_view>

#include "engine/core/Service.h"

class InventoryItem;

class Achievement {
public:
    std::string m_strName;  // a text id
    bool m_isUnlocked = false;
};

// The player's achievements, where a subclass is kept alive.
class AchievementManager : public Service<AchievementManager> {
public:
    static AchievementManager* GetInstance() { return Exists() ? &Instance() : nullptr; }
    virtual ~AchievementManager() = default;

    virtual Achievement* GetAchievement(std::string_view /*gameID*/) { return nullptr; }
    virtual void OnItemEquipped(const InventoryItem&) {}
    virtual void ResetAchievements() {}
};
