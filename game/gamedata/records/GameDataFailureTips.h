#pragma once

#include <string>
#include <string_view>

#include "game/gamedata/hub/ISaveGameHandler.h"

// Chooses the advice on the failure screen from what went wrong, and counts failures in a row.
class GameDataFailureTips final : public ISaveGameHandler {
public:
    GameDataFailureTips();
    void Load(const ZRKeyValueStore& store) override;
    void Save(ZRKeyValueStore& store) override;

    void OnMissionEnded(bool completed);
    std::string GetTip();  // a text id; ask while the failed mission's scene is still there
    const std::string& GetTipPortraitID() const { return m_tipPortraitID; }

    static bool IsStructuralIntegrityLow();
    static bool CheckTriggeredManyOutOfAmmo(int count);
    static bool CheckForLowLevelShield(int levelsBelow);
    static bool CheckEnemyHealthPercentageUnder(float healthFraction, int unitCount);
    static bool IsLevelUnlocked(std::string_view levelID);

private:
    void VisitKeys(const auto& visit);
    std::string NextGenericTip();

    std::string m_lastMissionFailed;  // "RS01-Story"; empty after a success
    int m_sameMissionFailedCount = 0;
    int m_anyMissionFailedCount = 0;
    int m_genericTipCycleIdx = 0;
    std::string m_tipPortraitID;
};
