#pragma once

#include <string>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/core/Ref.h"
#include "game/mission/host/ActiveLevelActionList.h"

class GameSpline;
class KeyEventResponder;
class Player;
class SceneObject;
class WaypointCommand;

enum class LevelOutcome { None, Success, Failure };
ENUM_NAMES(LevelOutcome, None, Success, Failure);

// Starts the actions of each control point that the knight passes, and decides how the mission ends.
class LevelManager final : public Referable {
public:
    static constexpr float k_fEndOfLevelDelay = 3;  // seconds

    explicit LevelManager(Player& player);  // placed on its path; past the first point, a checkpoint is replayed

    void Process(float fTimeStep);
    void CheckpointReached();  // by an action of the list that is being processed
    void OnProcessCommand(SceneObject* target, const WaypointCommand* command);  // none: walk on

    // The first of these decides; later ones are ignored.
    void EndLevel(float fDelay);  // a success, unless an objective is unmet
    void ObjectiveFailed(const std::string& strFailureMsgID);
    void LevelSucceeded();
    void Settle();  // what the outcome brings; by itself after its delay

    int GetSplinePointReached() const { return m_iSplinePointReached; }  // -1: none yet
    LevelOutcome GetLevelOutcome() const { return m_eLevelOutcome; }
    bool IsLevelEnding() const { return m_bLevelEnding; }                         // the outcome is decided
    bool HasLevelEnded() const { return m_bLevelEnded; }                          // and its delay is over
    const std::string& GetFailureMessageID() const { return m_strFailureMsgID; }  // empty after the knight's death

private:
    void ReplayCheckpoint(int point);
    void ProcessPath(float fTimeStep);
    void SubscribeToKeyEvents(KeyEventResponder& responder);
    void CheckForEnd();
    void BeginEnding(LevelOutcome outcome, float delay);
    void HaltPlayer();

    Ref<Player> m_Player;
    Ref<GameSpline> m_CurrentSpline;
    int m_iSplinePointReached = -1;  // the furthest control point whose actions were started
    std::vector<ActiveLevelActionList> m_ActiveActionLists;
    const ActiveLevelActionList* m_CurrentActionList = nullptr;  // only while it is being processed
    bool m_bResumed = false;                                     // at a checkpoint, until its first frame

    bool m_bLevelEnding = false;
    bool m_bLevelEnded = false;
    float m_fEndOfLevelTimer = 0;  // seconds
    float m_fEndOfLevelDelay = 0;
    LevelOutcome m_eLevelOutcome = LevelOutcome::None;
    std::string m_strFailureMsgID;
};
