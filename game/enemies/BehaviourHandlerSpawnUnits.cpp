/*
 * Lets a unit carry others: the passengers' spawners are run frame by frame and handed places on
 * board, and their units are held until they are allowed to move. The state goes from Not to
 * Spawning in BeginSpawning and to Spawned in ProcessSpawning, while OnFrame drives the spawning
 * and the closing countdown. The base class starts on the waypoint command. The visible variant
 * starts as soon as the carrier itself has spawned, and takes the command as leave to halt and
 * unload.
 */
#include "game/enemies/BehaviourHandlerSpawnUnits.h"

#include "engine/animation/Animator.h"
#include "engine/data/Fields.h"
#include "game/combat/AttackableObject.h"
#include "game/enemies/BehaviourHandlerWaypointMovement.h"
#include "game/mission/scripting/CustomSpawnLocationData.h"
#include "game/mission/scripting/SpawnSequencer.h"
#include "game/mission/scripting/Spawner.h"

namespace spawn_units {

// The spawner itself, or those of a sequence and of the sequences in it, in the order of their events.
void CollectSpawners(SpawnerBase* base, std::vector<Spawner*>& spawners) {
    // A null base adds nothing, so callers may pass a carrier without passengers or an event
    // without a spawner.
    if (!base) return;
    if (auto* spawner = base->As<Spawner>()) spawners.push_back(spawner);
    if (const auto* sequence = base->As<SpawnSequencer>())
        for (const SpawnSequenceEvent& event : sequence->Events) CollectSpawners(event.Spawner, spawners);
}

}  // namespace spawn_units

void BehaviourHandlerSpawnUnits::Describe(Fields<BehaviourHandlerSpawnUnits>& f) {
    f.Base<BehaviourHandlerBase>();
    FIELD(DeployAudioID);
    FIELD(CloseAudioID);
    FIELD(CloseTimer);
    FIELD(m_delayRemoveArmorBuffAfterSpawn);
    OPERATION(AllowSpawnedUnitsToMove);
}

// Null entries are skipped, and the first match wins if an id occurs twice. The result is null if
// no place has the id.
CustomSpawnLocationData* BehaviourHandlerSpawnUnits::GetCustomSpawnLocationDataByID(
    std::span<const Ref<CustomSpawnLocationData>> locations, int id) {
    for (CustomSpawnLocationData* location : locations)
        if (location && location->iID == id) return location;
    return nullptr;
}

// Has to run before OnSpawned: the visible variant begins spawning there, and this would put the
// state back to Not.
void BehaviourHandlerSpawnUnits::Init() {
    BehaviourHandlerBase::Init();
    m_spawningState = ESpawningState::Not;
    m_movementBH = Object().Get<BehaviourHandlerWaypointMovement>();
    m_bUnitsHaveMovedOut = false;
    CountdownTimer = CloseTimer;
}

// Assigning a fresh SpawnUnitsLife resets its fields in one go, so a field added to that struct
// needs no line here.
void BehaviourHandlerSpawnUnits::UnInit() {
    BehaviourHandlerBase::UnInit();
    SpawnUnitsLife::operator=({});
}

// The spawner must be stored first, since the search goes through its waypoints. A carrier without
// passengers gets no armour buff.
void BehaviourHandlerSpawnUnits::OnSpawned(Spawner& spawner) {
    m_thisUnitSpawner = &spawner;
    FindFirstSpawnerBase();
    if (m_SpawnerBase) m_Attackable->EnableArmorBuff();
}

void BehaviourHandlerSpawnUnits::FindFirstSpawnerBase() { m_SpawnerBase = FindSpawnerBaseAlongSpline(); }

// Takes the first SpawnUnits command on the route, even if that one names no spawner; later ones
// are not looked at.
SpawnerBase* BehaviourHandlerSpawnUnits::FindSpawnerBaseAlongSpline() const {
    if (!m_thisUnitSpawner) return nullptr;
    for (const SpawnerWaypoint& waypoint : m_thisUnitSpawner->GetWaypoints())
        for (const WaypointCommand& command : waypoint.lWaypointCommand)
            if (command.eWaypointCommand == EWPCommand::SpawnUnits) return command.GetObjParam<SpawnerBase>();
    return nullptr;
}

std::vector<Spawner*> BehaviourHandlerSpawnUnits::PassengerSpawners() const {
    std::vector<Spawner*> spawners;
    spawn_units::CollectSpawners(m_SpawnerBase, spawners);
    return spawners;
}

std::string BehaviourHandlerSpawnUnits::GetFirstSpawnerUnitID() {
    if (!m_SpawnerBase) FindFirstSpawnerBase();
    const std::vector<Spawner*> spawners = PassengerSpawners();
    return spawners.empty() ? "" : spawners.front()->GetUnitID();
}

void BehaviourHandlerSpawnUnits::ProcessCommand(const WaypointCommand& command) {
    BehaviourHandlerBase::ProcessCommand(command);
    if (command.eWaypointCommand == EWPCommand::SpawnUnits) HandleWaypointCommand_SpawnUnits(command);
}

// The places must be collected before BeginSpawning, which deals them out. The command's spawner
// replaces the one found along the route.
void BehaviourHandlerSpawnUnits::HandleWaypointCommand_SpawnUnits(const WaypointCommand& command) {
    CollectSpawnLocations();
    m_SpawnerBase = command.GetObjParam<SpawnerBase>();
    BeginSpawning();
    Halt();
}

void BehaviourHandlerSpawnUnits::CollectSpawnLocations() {
    const auto locations = Object().GetAllBelow<CustomSpawnLocationData>();
    m_aCustomSpawnLocData.assign(locations.begin(), locations.end());
}

// The state changes even without a spawner. ProcessSpawning then counts as finished on the next
// frame, so the carrier still goes through its "Spawn" clip.
void BehaviourHandlerSpawnUnits::BeginSpawning() {
    m_spawningState = ESpawningState::Spawning;
    if (!m_SpawnerBase) return;
    m_SpawnerBase->BeginSpawning();

    // Without a place on board they come in at their own spawner.
    const size_t places = m_aCustomSpawnLocData.size();
    // Places are dealt out in turn and used again when they run out: with 3 places, 5 spawners get
    // 0, 1, 2, 0, 1.
    size_t turn = 0;
    for (Spawner* spawner : PassengerSpawners())
        spawner->SetCustomSpawnLocationData(places > 0 ? m_aCustomSpawnLocData[turn++ % places] : nullptr);
}

void BehaviourHandlerSpawnUnits::Halt() {
    if (m_movementBH) m_movementBH->SetTargetSpeedMultiplier(0);
    PlaySound(DeployAudioID);
}

void BehaviourHandlerSpawnUnits::OnFrame(float dt) {
    BehaviourHandlerBase::OnFrame(dt);
    if (m_spawningState == ESpawningState::Spawning) Update_SpawnUnits();
    if (m_spawningState == ESpawningState::Spawned && !Closed) CountDownToClosing(dt);
}

// True on just one call, the one that moves the state to Spawned, so what callers hang on it
// happens once. The state is read after the spawner and the kills have run, so that a change they
// make to it counts.
bool BehaviourHandlerSpawnUnits::ProcessSpawning() {
    const bool finished = !m_SpawnerBase || m_SpawnerBase->ProcessSpawning();
    // Nobody would let out those who are placed in a wreck.
    if (m_killedBy) KillAllSpawnedUnits(m_killedBy->first, m_killedBy->second);
    if (!finished || m_spawningState != ESpawningState::Spawning) return false;
    m_spawningState = ESpawningState::Spawned;
    return true;
}

void BehaviourHandlerSpawnUnits::Update_SpawnUnits() {
    if (ProcessSpawning() && m_Animator) m_Animator->SetTrigger("Spawn");
}

// Starts in the same frame in which the last passenger is placed. With a CloseTimer of 2 the sound
// comes on the first frame that takes the countdown below 0, and Closed then stops the counting.
void BehaviourHandlerSpawnUnits::CountDownToClosing(float dt) {
    CountdownTimer -= dt;
    if (CountdownTimer >= 0 || CloseAudioID.empty()) return;
    PlaySound(CloseAudioID);
    Closed = true;
}

// Passengers and carrier get the same delay, so both are told to drop their protection after the
// same time. HasFinishedSpawning turns true at once, without waiting for that delay.
void BehaviourHandlerSpawnUnits::AllowSpawnedUnitsToMove() {
    for (Spawner* spawner : PassengerSpawners())
        spawner->AllowUnitsSpawnedInVehicleToMove(m_delayRemoveArmorBuffAfterSpawn);
    m_Attackable->DisableArmorBuffAfterDelay(m_delayRemoveArmorBuffAfterSpawn);
    m_bUnitsHaveMovedOut = true;
}

// The cause is kept because spawning may still be going on: ProcessSpawning calls this again with
// it, so passengers placed after the carrier's death die as well.
void BehaviourHandlerSpawnUnits::KillAllSpawnedUnits(AttackType type, AttackSource source) {
    m_killedBy = {type, source};
    std::vector<AttackableRef> onBoard;  // by their handles, since one's death may take the next with it
    for (const Spawner* spawner : PassengerSpawners())
        for (const AttackableObject* unit : spawner->GetUnitsStuckAtSpawn()) onBoard.push_back(unit->GetRef());
    for (const AttackableRef& passenger : onBoard)
        if (AttackableObject* unit = UnitOf(passenger)) unit->Kill(type, source);
}

void BehaviourHandlerSpawnVisibleUnits::Describe(Fields<BehaviourHandlerSpawnVisibleUnits>& f) {
    f.Base<BehaviourHandlerSpawnUnits>();
    FIELD(m_fVehicleUnitsArmorBuff);
    FIELD(m_StopAudioID);
}

// This flag is not part of SpawnUnitsLife, so the base class does not reset it. Left set, it would
// let the next life's passengers out before any command.
void BehaviourHandlerSpawnVisibleUnits::UnInit() {
    BehaviourHandlerSpawnUnits::UnInit();
    m_unitsAllowedToMoveOut = false;
}

// The buff is written to the places before BeginSpawning hands them to the spawners. Without
// passengers the state stays Not, and a later command never triggers the clip.
void BehaviourHandlerSpawnVisibleUnits::OnSpawned(Spawner& spawner) {
    BehaviourHandlerSpawnUnits::OnSpawned(spawner);
    CollectSpawnLocations();
    if (!m_SpawnerBase) return;
    for (CustomSpawnLocationData* location : m_aCustomSpawnLocData)
        location->fVehicleUnitArmorBuff = m_fVehicleUnitsArmorBuff;
    BeginSpawning();
}

// Replaces the base version, which would play the "Spawn" clip here and so unload the passengers
// at the start of the ride.
void BehaviourHandlerSpawnVisibleUnits::Update_SpawnUnits() {
    if (!ProcessSpawning()) return;
    for (Spawner* spawner : PassengerSpawners()) spawner->EnableVehicleUnitsArmorBuff();
}

// The command's own spawner is ignored, since the passengers are already on board or on their way
// there. Spawning must not begin a second time.
void BehaviourHandlerSpawnVisibleUnits::HandleWaypointCommand_SpawnUnits(const WaypointCommand&) {
    m_unitsAllowedToMoveOut = true;
    Halt();
    PlaySound(m_StopAudioID);
}

// Unloading waits for three things, in whatever order they come: the last passenger is placed, the
// command has arrived, and the carrier has stopped. Clearing the flag keeps the trigger from
// firing again on the next frame.
void BehaviourHandlerSpawnVisibleUnits::OnFrame(float dt) {
    BehaviourHandlerSpawnUnits::OnFrame(dt);
    if (m_spawningState != ESpawningState::Spawned || !m_unitsAllowedToMoveOut) return;
    if (m_movementBH && m_movementBH->IsUnderWay()) return;
    if (m_Animator) m_Animator->SetTrigger("Spawn");
    m_unitsAllowedToMoveOut = false;
}
