/*
 * Runs the commands of the waypoints that a unit passes. OnSpawn makes a path tracker and shares
 * it with the movement handlers; OnFrame compares the tracker's furthest waypoint with its own
 * count, takes up the next waypoint and feeds its commands to RunCommand until one has to wait.
 * Orders that come in through OnProcessCommand first end the listening to the current waypoint's
 * key events.
 */
#include "game/enemies/AttackableWaypointNPC.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "game/enemies/BehaviourHandlerSpawnUnits.h"
#include "game/enemies/BehaviourHandlerWaypointMovement.h"
#include "game/mission/scripting/KeyEventListener.h"
#include "game/mission/scripting/Spawner.h"
#include "game/mission/scripting/SpawnerPathTracker.h"

void AttackableWaypointNPC::Describe(Fields<AttackableWaypointNPC>& f) {
    f.Base<AttackableObject>();
    OPERATION(OnStartMoving);
    OPERATION(AllowSpawnedUnitsToMove);
}

void AttackableWaypointNPC::Init(bool forceReinitMaterials) {
    AttackableObject::Init(forceReinitMaterials);
    m_iLastWaypointPassed = m_iLastWaypointCommandExecuted = -1;
}

void AttackableWaypointNPC::OnSpawn(Spawner& spawner) {
    AttackableObject::OnSpawn(spawner);
    // Without a tracker OnFrame does nothing, and the movement and unloading handlers are not told
    // of the spawn.
    if (spawner.GetWaypoints().size() < 2) return;
    m_PathTracker = std::make_shared<SpawnerPathTracker>();
    m_PathTracker->Init(spawner);
    for (BehaviourHandlerBase* handler : m_abBehaviourHandlerList) {
        if (auto* movement = handler->As<BehaviourHandlerWaypointMovement>()) {
            movement->SetSpawner(&spawner);
            // The handler gets a bare pointer, so the tracker lives only as long as a shared owner
            // such as m_PathTracker holds it.
            movement->SetPathTracker(m_PathTracker.get());
            movement->OnSpawned();
        }
        if (auto* hold = handler->As<BehaviourHandlerSpawnUnits>()) hold->OnSpawned(spawner);
    }
}

void AttackableWaypointNPC::OnReturnToPool() {
    AttackableObject::OnReturnToPool();
    // The cast limits the assignment to the progress part of the unit, and this also lets go of
    // the tracker.
    static_cast<WaypointProgress&>(*this) = {};
}

void AttackableWaypointNPC::OnFrame(float dt) {
    if (!m_PathTracker || !m_Spawner) return;
    const SpawnerWaypoint*& waypoint = m_SpawnerWaypointWithCommandsBeingProcessed;
    if (m_iLastWaypointPassed <
        m_PathTracker->GetFurthestWaypointPassed()) {  // what is left of the last list is dropped
        // One waypoint is taken up per frame, even if several were passed at once. If the count is
        // -1 and the furthest is 1, this frame begins waypoint 0 and the next frame waypoint 1, so
        // none is skipped.
        waypoint = m_Spawner->GetWayPoint(++m_iLastWaypointPassed);
        m_iLastWaypointCommandExecuted = 0;
        m_currentWaypointCommandSequencer = {};
    }
    if (!waypoint || m_iLastWaypointCommandExecuted >= std::ssize(waypoint->lWaypointCommand)) {
        waypoint = nullptr;
        return;
    }

    // A command can end the unit's life and so reset its progress, which clears the pointer behind
    // this reference. The count is compared after each command, so that the loop leaves before it
    // reads the waypoint again. A command that is not done also leaves, without moving the index,
    // and is run again next frame.
    const int life = m_livesEnded;
    for (; m_iLastWaypointCommandExecuted < std::ssize(waypoint->lWaypointCommand); ++m_iLastWaypointCommandExecuted)
        if (!RunCommand(waypoint->lWaypointCommand[m_iLastWaypointCommandExecuted], dt) || life != m_livesEnded) return;
    m_bCancelCommands = false;
}

bool AttackableWaypointNPC::RunCommand(const WaypointCommand& command, float dt) {
    if (command.eWaypointCommand == EWPCommand::Despawn) {
        HandleWaypointCommand_Despawn(command);
    } else if (command.eWaypointCommand != EWPCommand::WaypCommSequence) {
        // The base is called by name, since this class's own override would unsubscribe the unit
        // from the waypoint's key events.
        AttackableObject::OnProcessCommand(nullptr, &command);
    } else if (const auto* sequencer = command.GetObjParam<WaypointCommandSequencer>()) {
        // A sequence can take many frames, so it is set up on the first call and then only
        // advanced. A command without a sequencer object counts as done.
        if (!m_currentWaypointCommandSequencer.IsInitialised())
            m_currentWaypointCommandSequencer.Init(*sequencer, *this);
        return m_currentWaypointCommandSequencer.Process(dt);
    }
    return true;
}

void AttackableWaypointNPC::HandleWaypointCommand_Despawn(const WaypointCommand& command) {
    if (command.fCommandParam == 0) MarkForDespawn();
    if (command.fCommandParam == 1) DespawnNow();
}

void AttackableWaypointNPC::OnProcessCommand(SceneObject* target, const WaypointCommand* command) {
    // Done before the base acts on the order, while the tracker still points at the waypoint whose
    // events are to be dropped.
    OnUnregisterCurrentWaypointEvents();
    AttackableObject::OnProcessCommand(target, command);
}

void AttackableWaypointNPC::ListenToWaypoint(int index) {
    SpawnerWaypoint* waypoint = m_Spawner ? m_Spawner->GetWayPoint(index) : nullptr;
    if (!waypoint) return;
    KeyEventResponder& responder = waypoint->GetKeyEventResponder();
    Prepare_KeyEvents(responder.GetListenerID(), responder.GetKeyEventSubs());
}

void AttackableWaypointNPC::OnUnregisterCurrentWaypointEvents() {
    if (!m_PathTracker || !m_Spawner) return;
    // A furthest index below 0 is taken as the first waypoint.
    SpawnerWaypoint* waypoint = m_Spawner->GetWayPoint(std::max(0, m_PathTracker->GetFurthestWaypointPassed()));
    if (!waypoint) return;
    KeyEventResponder& responder = waypoint->GetKeyEventResponder();
    if (KeyEventListener* listener = responder.FindListener()) listener->MarkUnsubscribe(responder, m_sKeyEventRefID);
}

void AttackableWaypointNPC::AllowSpawnedUnitsToMove() {
    constexpr float kWaitForPassengers = 3;  // seconds
    for (BehaviourHandlerBase* handler : m_abBehaviourHandlerList)
        if (handler->Class().id == kClassId<BehaviourHandlerSpawnUnits>)
            handler->As<BehaviourHandlerSpawnUnits>()->AllowSpawnedUnitsToMove();
    if (auto* movement = Object().Get<BehaviourHandlerWaypointMovement>())
        movement->StartMovingAfterDelay(kWaitForPassengers);
}

std::string AttackableWaypointNPC::GetSpawnerName() const { return m_Spawner ? m_Spawner->Object().Name() : ""; }

WaypointCommandSequencer::Run* AttackableWaypointNPC::GetWaypointCommandSequencer() {
    // The pointer leads to a member that OnFrame overwrites at the next waypoint, so it is not for
    // keeping.
    return m_currentWaypointCommandSequencer.IsInitialised() ? &m_currentWaypointCommandSequencer : nullptr;
}

void AttackableAnimationEventDoNothing::Describe(Fields<AttackableAnimationEventDoNothing>& f) {
    f.Base<Component>();
    OPERATION(OnAttackAnimFinished);
}
