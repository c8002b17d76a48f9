/*
 * Follows the player along a spline and turns that progress into running action lists and, in the
 * end, an outcome. Process first lets ProcessPath start the list of a newly passed control point
 * and step those still running, then either looks for an ending or counts down to Settle.
 * Listeners call back through OnProcessCommand, and an action that reports a checkpoint is traced
 * to its point through m_CurrentActionList. Endings are decided in BeginEnding, and its callers
 * test m_bLevelEnding first, so the first outcome stands.
 */
#include "game/mission/host/LevelManager.h"

#include <fmt/format.h>

#include "engine/animation/Animator.h"
#include "engine/data/ClassInfo.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/foundation/data/ZRSettings.h"
#include "game/gamedata/hub/GameData.h"
#include "game/hud/HUD.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/GameSpline.h"
#include "game/mission/host/LevelActions.h"
#include "game/mission/score/ScoreData.h"
#include "game/mission/scripting/KeyEventListener.h"
#include "game/mission/scripting/KeyEventManager.h"
#include "game/mission/scripting/KeyEventSub.h"
#include "game/mission/scripting/ObjectiveManager.h"
#include "game/player/Player.h"
#include "game/player/PlayerCommand.h"
#include "game/player/PlayerMeleeWeapon.h"
#include "game/player/PlayerMovement.h"
#include "game/presentation/cameras/CameraManager.h"
#include "game/services/analytics/Analytics.h"

namespace level_manager {

constexpr float kMatchOutro = 2;  // seconds more before a multiplayer match ends

float WithOutro(float delay) { return delay + (Game::IsInMultiplayer() ? kMatchOutro : 0); }
HUD* Hud() { return Game::GetInstance() ? Game::GetInstance()->GetHUD() : nullptr; }

// The camera that was last chosen before that action of that point. A cinematic shot is over by then.
LevelAction* FindLastCamera(GameSpline& spline, int point, size_t actionsRun) {
    // Only the starting point is cut off at actionsRun; earlier points count in full. With point 4
    // and actionsRun 2, actions 1 and 0 of point 4 are looked at, then those of point 3 from the
    // last one back.
    for (; point >= 0; --point, actionsRun = SIZE_MAX) {
        const LevelActionList::Items& actions = spline.GetControlPoint(point)->GetLevelActions();
        for (size_t i = std::min(actionsRun, actions.size()); i-- > 0;) {
            auto* camera = dynamic_cast<LevelAction_Camera*>(actions[i].get());
            if (camera && camera->CamType != LevelAction_Camera::CameraType::Cinematic) return camera;
        }
    }
    return nullptr;
}

// None when the knight has no such handler.
KeyEventListener::OnNotify HandlerOf(Ref<Player> knight, const std::string& name) {
    const Argument shape[] = {static_cast<SceneObject*>(nullptr), ""};
    if (!knight->Class().FindOperation(name, shape)) return nullptr;
    // The listener keeps this beyond the call, so it holds its own copy of the name and tests the
    // Ref each time it is notified.
    return [knight, name](SceneObject* target, const std::string& data) {
        const Argument arguments[] = {target, data};
        if (knight) knight->Call(name, arguments);
    };
}

}  // namespace level_manager

// Starting at point 0 leaves -1 here, so point 0 still counts as newly passed. A later start is
// overwritten by ReplayCheckpoint with the point itself.
LevelManager::LevelManager(Player& player)
    : m_Player(&player), m_CurrentSpline(player.GetSpline()), m_iSplinePointReached(player.GetSplineStartPoint() - 1) {
    if (player.GetSplineStartPoint() > 0) ReplayCheckpoint(player.GetSplineStartPoint());
}

void LevelManager::ReplayCheckpoint(int point) {
    // ProcessPath starts only points beyond this one, so the checkpoint's own list is not started
    // a second time from its beginning.
    m_iSplinePointReached = point;
    m_bResumed = true;
    GameSplineControlPoint* checkpoint = m_CurrentSpline ? m_CurrentSpline->GetControlPoint(point) : nullptr;
    if (!checkpoint) return;
    ActiveLevelActionList list(checkpoint->GetLevelActions(), *m_CurrentSpline, point);
    if (list.SkipToCheckpoint()) m_ActiveActionLists.push_back(list);
    // The list was copied into the vector, so this local one still tells where it stopped. A step
    // of zero seconds applies the camera that was in force there.
    if (LevelAction* camera = level_manager::FindLastCamera(*m_CurrentSpline, point, list.GetCurrentAction()))
        camera->InternalProcess(0);
}

// Melee holds up the path and its lists, but not the countdown of an ending that is already
// decided.
void LevelManager::Process(float fTimeStep) {
    if (!m_Player->IsInMeleeMode()) ProcessPath(fTimeStep);
    if (!m_bLevelEnding) return CheckForEnd();
    if ((m_fEndOfLevelTimer += fTimeStep) > m_fEndOfLevelDelay) Settle();
}

void LevelManager::Settle() {
    // Process comes here in each frame after the delay, and others may call it earlier; the score
    // must hear of the end just once.
    if (std::exchange(m_bLevelEnded, true)) return;
    ScoreData::GetInstance().OnLevelEnded(m_eLevelOutcome == LevelOutcome::Success);
}

void LevelManager::ProcessPath(float fTimeStep) {
    // On a new path the count starts again, so its point 0 can trigger. Lists begun on the old
    // path stay in the vector and run on.
    if (m_CurrentSpline != m_Player->GetSpline()) {
        m_CurrentSpline = m_Player->GetSpline();
        m_iSplinePointReached = -1;
    }
    GameSplineControlPoint* reached = nullptr;
    if (const int point = m_Player->GetFurthestSplinePointPassed(); point > m_iSplinePointReached) {
        m_iSplinePointReached = point;
        reached = m_CurrentSpline->GetControlPoint(point);
        if (reached && !reached->GetLevelActions().empty())
            m_ActiveActionLists.emplace_back(reached->GetLevelActions(), *m_CurrentSpline, point);
    }

    // A list whose Process returns true is finished and leaves. m_CurrentActionList points into
    // the vector, so nothing called from a list may add to or erase from m_ActiveActionLists
    // during this loop.
    for (auto list = m_ActiveActionLists.begin(); list != m_ActiveActionLists.end();) {
        m_CurrentActionList = &*list;
        list = list->Process(fTimeStep) ? m_ActiveActionLists.erase(list) : list + 1;
    }
    m_CurrentActionList = nullptr;

    if (HUD* hud = level_manager::Hud(); hud && ZRSettings::GetInstance().GameSplineDebug)
        hud->SetDebugText(fmt::format("Spline '{}', {}/{}", m_CurrentSpline->Object().Name(), m_iSplinePointReached + 1,
                                      m_CurrentSpline->GetControlPoints().size()));
    // The first frame after a replay cuts to the restored camera instead of blending. It also
    // supplies the checkpoint as the point reached, as its key events would otherwise not be
    // subscribed to, unless a further point was passed in this very frame.
    if (std::exchange(m_bResumed, false)) {
        Game::GetInstance()->GetCameraManager()->SkipCameraBlend();
        if (!reached) reached = m_CurrentSpline->GetControlPoint(m_iSplinePointReached);
    }
    if (reached) SubscribeToKeyEvents(reached->GetKeyEventResponder());
}

void LevelManager::SubscribeToKeyEvents(KeyEventResponder& responder) {
    using namespace level_manager;
    KeyEventListener* listener = KeyEventManager::GetInstance().GetListenerToAwait(responder.GetListenerID());
    if (!listener) return;
    const KeyEventListener::OnCommandNotify onCommand = [self = Ref(this)](SceneObject* target,
                                                                           const WaypointCommand* command) {
        if (self) self->OnProcessCommand(target, command);
    };
    for (const auto& sub : responder.GetKeyEventSubs()) {
        std::string refID = "Main_Player";
        // A sub without a function name is answered by OnProcessCommand through both callbacks. A
        // named one goes to the knight's own operation, with StartDefaultBehaviour as the second
        // callback.
        if (sub->GetFunctionName().empty()) {
            listener->Subscribe(*sub, onCommand, onCommand, refID);
        } else if (const KeyEventListener::OnNotify handler = HandlerOf(m_Player, sub->GetFunctionName())) {
            listener->Subscribe(*sub, handler, HandlerOf(m_Player, "StartDefaultBehaviour"), refID);
        } else {
            Log::Slip(m_CurrentSpline->Object().AuthoredAt(), "the knight has no handler " + sub->GetFunctionName());
        }
        m_Player->m_sKeyEventRefID = refID;
    }
}

void LevelManager::OnProcessCommand(SceneObject*, const WaypointCommand* command) {
    PlayerMovement& movement = m_Player->GetMovement();
    // The cast also gives null for a null command, so both that and a command of another kind make
    // the knight walk forwards.
    const auto* order = dynamic_cast<const PlayerCommand*>(command);
    if (!order) {
        movement.RequestSpeed(EPlayerMovementSpeed::Walk);
        return movement.SetDirection(1);
    }
    if (order->eWaypointCommand == EWPCommand::SetDirection) movement.SetDirection(order->fCommandParam);
    if (order->eWaypointCommand == EWPCommand::SetMovementSpeed) movement.RequestSpeed(order->MovementSpeed());
    if (order->eWaypointCommand != EWPCommand::AnimTrigger) return;
    // The power fist has an animator of its own, which must get the same trigger as the body.
    Animator* fist = m_Player->HasPowerFist() ? m_Player->m_MeleeWeapon->GetPowerFistAnimatorComponent() : nullptr;
    for (Animator* animator : {m_Player->GetAnimator(), fist})
        if (animator) animator->SetTrigger(order->AnimTrigger());
}

void LevelManager::CheckpointReached() {
    if (m_bLevelEnding) return;  // lists run on after a defeat, and a revive would take up its failed objectives
    if (!m_CurrentActionList) return Log::Error("a checkpoint must be an action of a control point");
    // Place and point come from the list, not from m_CurrentSpline and m_iSplinePointReached: a
    // list can still be running when the knight has passed further points or changed paths.
    ScoreData::GetInstance().OnCheckpointReached(m_CurrentActionList->GetSpline()->Object().Name(),
                                                 m_CurrentActionList->GetSplineControlPoint());
    ObjectiveManager::GetInstance().OnCheckpointReached();
    Analytics::GetStatsTracker().OnCheckpointReached();
    Analytics::GetCastedInstance().RecordEvent_MissionCheckpoint();
    if (HUD* hud = level_manager::Hud(); hud && !GameData::GetInstance().IsPeriodicChallengeActive())
        hud->ShowCheckpointReached();
}

void LevelManager::CheckForEnd() {
    if (m_Player->IsInMeleeMode()) return;
    if (m_Player->IsDead()) {
        // The defeat is fixed before the others are told, so an ObjectiveFailed that comes out of
        // these calls is ignored. Death is tested before the end of the path, and so wins if both
        // fall in one frame.
        BeginEnding(LevelOutcome::Failure, level_manager::WithOutro(k_fEndOfLevelDelay));
        ObjectiveManager::GetInstance().OnPlayerDead();
        GameData::GetInstance().GetQuestSystem().OnDeath();
    } else if (m_Player->GetSplineTracker().EndReached() && m_ActiveActionLists.empty()) {
        EndLevel(k_fEndOfLevelDelay);
    }
}

void LevelManager::EndLevel(float fDelay) {
    if (m_bLevelEnding || m_Player->HasFallen()) return;  // whoever falls with the last enemy has lost
    AttackableObjectManager::OnLevelFinished();
    ObjectiveManager::GetInstance().OnLevelFinished();
    // OnLevelFinished may fail an unmet objective, which decides the outcome through
    // ObjectiveFailed; success is set only if that has not happened. A delay of 3 becomes 5 in
    // multiplayer.
    if (!m_bLevelEnding) BeginEnding(LevelOutcome::Success, level_manager::WithOutro(fDelay));
}

void LevelManager::ObjectiveFailed(const std::string& strFailureMsgID) {
    if (m_bLevelEnding) return;
    m_strFailureMsgID = strFailureMsgID;
    BeginEnding(LevelOutcome::Failure, k_fEndOfLevelDelay);
    ObjectiveManager::GetInstance().ApplyReviveBodgeToAll();
    HaltPlayer();
}

void LevelManager::LevelSucceeded() {
    if (m_bLevelEnding || m_Player->HasFallen()) return;
    // With no delay, the next positive time step is enough for Process to settle the level. Unlike
    // EndLevel, this does not consult the objectives.
    BeginEnding(LevelOutcome::Success, 0);
    HaltPlayer();
}

// Does not check for an earlier outcome, so callers must. The timer is not reset, as it starts at
// 0 and runs only once an ending has begun.
void LevelManager::BeginEnding(LevelOutcome outcome, float delay) {
    m_bLevelEnding = true;
    m_eLevelOutcome = outcome;
    m_fEndOfLevelDelay = delay;
}

void LevelManager::HaltPlayer() {
    m_Player->m_bEnableShooting = false;
    m_Player->GetMovement().RequestSpeed(EPlayerMovementSpeed::Pause);
}
