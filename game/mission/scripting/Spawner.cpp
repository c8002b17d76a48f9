/*
 * Spawns a set number of units from one template, spaced by random delays, and holds the path laid
 * out for them. BeginSpawning resets the count, and ProcessSpawning, called once a frame, releases
 * at most one unit at a time until it returns true. SpawnUnit places each unit around the spawner
 * or in a carrier and lists it, so that later calls can reach those which still belong here.
 * BuildPoints turns the waypoints into the finer points that the sampling methods convert to world
 * space.
 */
#include "game/mission/scripting/Spawner.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/SharedRandom.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/scene/Template.h"
#include "game/combat/AttackableObject.h"
#include "game/enemies/infantry/AttackableSmallHumanoid.h"
#include "game/enemies/large/NPCKnight.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/mission/host/Game.h"
#include "game/mission/scripting/CustomSpawnLocationData.h"

void Spawner::Describe(Fields<Spawner>& f) {
    f.Base<SpawnerBase>();
    f.Field("point", &Spawner::m_Waypoints).Unwrapped();
    FIELD(m_iSubdivSteps);
    FIELD(m_eSmoothing);
    FIELD(m_bSnapToGround);
    FIELD(m_ObjectNameToSpawn);
    FIELD(m_ObjectToSpawn);
    FIELD(m_fHalfWidth);
    FIELD(m_iNumToSpawn);
    FIELD(m_fMinSpawnDelay);
    FIELD(m_fMaxSpawnDelay);
    FIELD(m_iSpawnerFlags);
    FIELD(m_eCoverPointGroup);
    FIELD(m_sUnitID);
    FIELD(m_bFriendly);
    f.Shorthand("units", &Spawner::ReadUnits);
    f.Shorthand("every", &Spawner::ReadDelay);
    f.Shorthand("path", &Spawner::ReadPath);
}

// "6 UlvekGrunt", or only one of the two.
bool Spawner::ReadUnits(std::string_view text) {
    const std::vector<std::string_view> words = Strings::Words(text);
    // The order of the words does not matter, since whatever does not parse as a number is taken
    // as the name.
    for (std::string_view word : words)
        if (!ParseValue(word, m_iNumToSpawn)) m_ObjectNameToSpawn = word;
    return words.size() == 1 || words.size() == 2;
}

bool Spawner::ReadDelay(std::string_view text) {
    Vec2 range;
    if (!ParseValue(text, range)) return false;
    m_fMinSpawnDelay = range.x;
    m_fMaxSpawnDelay = range.y;
    return true;
}

bool Spawner::ReadPath(std::string_view text) {
    m_Waypoints.clear();
    return std::ranges::all_of(Strings::Words(text, ","), [&](std::string_view position) {
        return ParseValue(position, m_Waypoints.emplace_back().m_vPos);
    });
}

SceneObject* Spawner::FindSpawnable(std::string_view name) {
    return name.empty() ? nullptr : Template::Find(fmt::format("{}{}", kSpawnablesFolder, name));
}

SceneObject* Spawner::Opponent() {
    const NPCKnight* knight = Game::GetInstance() ? Game::GetInstance()->GetNPCKnight() : nullptr;
    return knight ? &knight->Object() : nullptr;
}

bool Spawner::SelectTemplate() {
    if (m_iSpawnerFlags.Has(ESpawnerFlags::NPCKnight) && Opponent()) m_ObjectToSpawn = Opponent();
    // A name takes precedence over the object, even over the opponent set just above. A missing
    // template is logged only if a name was given.
    m_SelectedObjectTemplate = m_ObjectNameToSpawn.empty() ? m_ObjectToSpawn.Get() : FindSpawnable(m_ObjectNameToSpawn);
    if (!m_SelectedObjectTemplate && !m_ObjectNameToSpawn.empty())
        Log::Slip(Object().AuthoredAt(), fmt::format("no such unit: {}", m_ObjectNameToSpawn));
    return m_SelectedObjectTemplate != nullptr;
}

void Spawner::BeginSpawning() {
    if (!m_SelectedObjectTemplate) SelectTemplate();  // it may be begun before its first frame
    m_iNumSpawned = 0;
    m_fSpawnDelay = 0;
    // With 6 units the step is 60 degrees; a count of zero is kept away from the division.
    if (m_iNumToSpawn > 0) {
        m_fSpawnAngle = SharedRandom::Range(0.f, 2 * Math::kPi);
        m_fSpawnStep = 2 * Math::kPi / m_iNumToSpawn;
        m_aSpawnShuffle = ShuffledNumbers(m_iNumToSpawn);
    }
    m_eState = ESpawnerState::Spawning;
}

bool Spawner::ProcessSpawning() {
    // Without a template there is nothing to wait for, and returning true lets a sequence go on.
    if (!m_SelectedObjectTemplate) return true;
    m_fSpawnDelay -= Time::Delta();
    if (m_fSpawnDelay <= 0 && m_iNumSpawned < m_iNumToSpawn) {
        SpawnUnit();
        ++m_iNumSpawned;
        // Adding to the remainder instead of overwriting it carries the overshoot on: 0.1 seconds
        // late with a delay of 1 leaves 0.9 to wait.
        m_fSpawnDelay += SharedRandom::Range(m_fMinSpawnDelay, m_fMaxSpawnDelay);
    }
    if (m_iNumSpawned < m_iNumToSpawn) return false;
    m_eState = ESpawnerState::Done;
    return true;
}

void Spawner::SpawnUnit() {
    SceneObject& source = *m_SelectedObjectTemplate;
    // A match has its one opponent, dressed and known to the host.
    SceneObject& object =
        &source == Opponent()
            ? source
            : ZRPoolManager::AllocFromPool(source, ZRPoolManager::EObjectType::Attackable, Object().Position(), {});
    AttackableObject* unit = object.Get<AttackableObject>();
    const Vec3 offset = NextOffset() * m_fHalfWidth * (m_aPoints.empty() ? 1 : m_aPoints[0].m_fWidthScale);
    if (m_cCustomSpawnLocation) {
        PlaceInCarrier(object);
    } else {
        object.SetPlace(Object().Position() + Object().DirectionToWorld(offset), Object().Rotation());
    }
    object.SetActive(true);
    if (!unit) return;
    // The fields are filled before OnSpawn, so that it finds them set. The group number is the
    // count before this unit, so the first one gets 0.
    unit->UnitID = m_sUnitID;
    unit->m_GroupNumber = m_iNumSpawned;
    unit->SetSpawnerFlags(m_iSpawnerFlags.bits);
    OnDespawn(*unit);  // it may still be listed from an earlier life
    m_ActiveSpawnedAttackables.push_back(unit);
    unit->OnSpawn(*this);
}

void Spawner::PlaceInCarrier(SceneObject& object) const {
    CustomSpawnLocationData& location = *m_cCustomSpawnLocation;
    const float zOffset = SharedRandom::Range(location.fZoffsetMin, location.fZoffsetMax);
    object.SetPlace(location.GetWorldPositionOfSpawnLocation(location.SlotOf(m_iNumSpawned)) +
                        location.Object().Forward() * zOffset,
                    location.Object().Rotation());
    auto* soldier = object.Get<AttackableSmallHumanoid>();
    if (!soldier) return;
    soldier->SetUnitToWaitAtSpawn(location, m_iNumSpawned, zOffset);
    soldier->SetArmorBuffFactorValue(location.fVehicleUnitArmorBuff);
}

Vec3 Spawner::NextOffset() {
    // A lone unit stands in the centre; the second test keeps the index inside the shuffle.
    if (m_iNumToSpawn <= 1 || m_iNumSpawned >= std::ssize(m_aSpawnShuffle)) return {};
    if (m_fMaxSpawnDelay > 0) {
        // With delays, 5 units take the side offsets -1, -0.5, 0, 0.5 and 1 in shuffled order,
        // which SpawnUnit multiplies by the half width.
        m_vSpawnOfs = Math::kRight * Math::Lerp(-1.f, 1.f, m_aSpawnShuffle[m_iNumSpawned] / (m_iNumToSpawn - 1.f));
    } else {
        // Without delays the units form a ring instead, each one step further round and at 0.5 to
        // 1 of the half width, so those released in successive frames are kept apart.
        m_vSpawnOfs = Vec3(std::sin(m_fSpawnAngle), 0, std::cos(m_fSpawnAngle)) * SharedRandom::Range(0.5f, 1.f);
    }
    m_fSpawnAngle += m_fSpawnStep;
    return m_vSpawnOfs;
}

void Spawner::OnDespawn(const AttackableObject& unit) {
    std::erase_if(m_ActiveSpawnedAttackables,
                  [&](const AttackableObject* listed) { return !listed || listed == &unit; });
}

// Not those that another spawner has since taken from the pool.
template <class Unit>
std::vector<Unit*> Spawner::ActiveUnits() const {
    std::vector<Unit*> units;
    for (const AttackableObject* listed : m_ActiveSpawnedAttackables)
        if (Unit* unit = listed && listed->m_Spawner == this ? listed->As<Unit>() : nullptr) units.push_back(unit);
    return units;
}

void Spawner::EnableVehicleUnitsArmorBuff() {
    for (AttackableObject* unit : ActiveUnits<AttackableObject>()) unit->EnableArmorBuff();
}

void Spawner::AllowUnitsSpawnedInVehicleToMove(float removeArmorBuffDelay) {
    for (AttackableSmallHumanoid* soldier : ActiveUnits<AttackableSmallHumanoid>()) {
        soldier->SetAllowedToStartMovingFromSpawn(true);
        soldier->DisableArmorBuffAfterDelay(removeArmorBuffDelay);
    }
}

std::vector<AttackableObject*> Spawner::GetUnitsStuckAtSpawn() const {
    std::vector<AttackableObject*> stuck;
    for (AttackableSmallHumanoid* soldier : ActiveUnits<AttackableSmallHumanoid>())
        if (!soldier->GetAllowedToStartMovingFromSpawn()) stuck.push_back(soldier);
    return stuck;
}

void Spawner::SnapToGround() {
    if (m_bSnapToGround) BuildPoints(&Object());
}

void Spawner::BuildPoints(const SceneObject* ground) {
    m_iSubdivSteps = std::max(1, m_iSubdivSteps);
    std::vector<Vec3> corners;
    for (const SpawnerWaypoint& waypoint : m_Waypoints) corners.push_back(waypoint.m_vPos);

    m_aPoints.clear();
    for (const PathPoint& point : Path::Smooth(corners, m_iSubdivSteps, m_eSmoothing, ground)) {
        // The size so far is the index of the point about to be added. With 3 waypoints and 4
        // steps, point 5 lies one step past waypoint 1 and takes a width a quarter of the way to
        // waypoint 2. The last point, 8, is waypoint 2 at step 0, so no waypoint beyond the end is
        // read; this needs Smooth to return exactly that many points.
        const auto [waypoint, step] = std::div(static_cast<int>(m_aPoints.size()), m_iSubdivSteps);
        const float width = m_Waypoints[waypoint].m_fWidthScale;
        const float nextWidth = step == 0 ? width : m_Waypoints[waypoint + 1].m_fWidthScale;
        m_aPoints.push_back({point, waypoint, Math::Lerp(width, nextWidth, static_cast<float>(step) / m_iSubdivSteps)});
        // The waypoint takes over the point built for it; its width stays the same, as step 0 uses
        // the waypoint's own.
        if (step == 0) static_cast<SpawnerPathPoint&>(m_Waypoints[waypoint]) = m_aPoints.back();
    }
}

SpawnerWaypoint* Spawner::GetWayPoint(int index) {
    return index >= 0 && index < std::ssize(m_Waypoints) ? &m_Waypoints[index] : nullptr;
}

int Spawner::WaypointToPathPoint(int index) const {
    // The lower bound is applied last, so an empty path gives 0 and not -1. With 4 steps, waypoint
    // 2 is point 8.
    return std::max(0, std::min(index * m_iSubdivSteps, static_cast<int>(m_aPoints.size()) - 1));
}

// Unlike the object's rotation, this follows a path that is mirrored by a negative scale.
Vec3 Spawner::PathDirectionToWorld(Vec3 direction) const {
    // Normalizing takes the object's scale out again, and the multiplication restores the length
    // the direction had.
    return Math::Normalized(Math::TransformVector(Object().LocalToWorld(), direction)) * glm::length(direction);
}

SpawnerPathSample Spawner::SampleAtPoint(int index) const {
    // Outside the path, or with none built, the spawner's own place and width stand in.
    if (index < 0 || index >= std::ssize(m_aPoints)) return {Object().Position(), Object().Forward(), m_fHalfWidth};
    const SpawnerPathPoint& point = m_aPoints[index];
    return {Object().PointToWorld(point.m_vPos), PathDirectionToWorld(point.m_vDir),
            m_fHalfWidth * point.m_fWidthScale};
}

SpawnerPathSample Spawner::SampleAtDistance(float distance, Vec3 spawnOffset) const {
    if (m_aPoints.empty()) return SampleAtPoint(0);
    const auto place = Path::PlaceAt(m_aPoints, distance);
    const Vec3 direction = PathDirectionToWorld(place.Direction());
    const float halfWidth = m_fHalfWidth * Math::Lerp(place.from.m_fWidthScale, place.to.m_fWidthScale, place.share);
    // The vector is the direction turned to its right in the ground plane: (0, 0, 1) gives (1, 0,
    // 0). The offset's x is a share of the half width, so a half width of 4 scaled by 0.5 and an x
    // of 0.5 move the point 1 unit aside. Its y is added as it is, and its z is not used.
    const Vec3 aside = Vec3(direction.z, 0, -direction.x) * (m_fHalfWidth > 0 ? spawnOffset.x * halfWidth : 0);
    return {Object().PointToWorld(place.Position()) + aside + Math::kUp * spawnOffset.y, direction, halfWidth};
}
