/*
 * Keeps the list of units in play and answers questions about it: how many there are, which match
 * an ID, a class or a side, and which is nearest to a point on screen. Units enter through
 * AddObject and leave through RemoveObject, which keep the list, the counts and the unit's shared
 * reference in step. ApplyDamage strikes the direct target first and then works through a list of
 * the units in the blast. AttackableHealthbarCandidate remembers the largest hit between two calls
 * of Process, which decides who gets the health bar.
 */
#include "game/combat/AttackableObjectManager.h"

#include <algorithm>
#include <limits>
#include <map>
#include <ranges>

#include "engine/core/PerRun.h"
#include "engine/core/SharedRandom.h"
#include "engine/data/ClassInfo.h"
#include "engine/render/Camera.h"
#include "game/combat/AttackInfo.h"
#include "game/combat/AttackableObject.h"
#include "game/mission/host/Game.h"
#include "game/mission/score/ScoreData.h"
#include "game/player/Player.h"
#include "game/player/PlayerShield.h"
#include "game/services/platform/AchievementManager.h"
#include "game/shell/Global.h"

namespace attackable_manager {
namespace {

using Units = AttackableObjectManager::Units;

constexpr float kShortestHealthBar = 0.35f;  // seconds before another unit may take the bar
constexpr float kLongestHealthBar = 2;       // seconds after the last hit
constexpr float kLongAgo = 100;              // seconds

struct BlastDamage {
    Ref<AttackableObject> unit;
    float factor;
};

// The functions below share one registry through State(). The list, both count maps and the
// validity of the units' references belong together, so a change to s_AllObjects has to go through
// AddObject, RemoveObject or Reset.
struct Registry {
    Units s_AllObjects;  // a unit leaves it when it is disabled, so none of these has been destroyed
    std::map<std::string, int, std::less<>> s_ObjectCountsByTag;
    std::map<ClassId, int> s_ObjectCountsByType;

    AttackableRef s_CurrentEnemyHealthBar;
    AttackableRef s_CandidateEnemyHealthBar;
    float s_fCandidateEnemyHealthBarDamage = 0;
    float s_fCurrentHealthBarTimer = 0;  // seconds

    // A stack: a blast that is set off inside another puts its units after that one's, and takes them away again.
    std::vector<BlastDamage> s_ObjectsHitByBlast;
};

Registry& State() { return PerRun<Registry>(); }

// Uses the unit's present tag and class, so AttackableTag must not change while the unit is
// listed; otherwise its removal would lower another tag's count. A count that falls to 0 keeps its
// entry.
void CountIn(const AttackableObject& unit, int change) {
    State().s_ObjectCountsByTag[unit.AttackableTag] += change;
    State().s_ObjectCountsByType[unit.Class().id] += change;
}

// Searches without adding a key, as operator[] would, so an unknown tag or class counts as 0. The
// tag map's std::less<> allows a search by string_view without building a string.
int CountOf(const auto& counts, const auto& key) {
    const auto found = counts.find(key);
    return found == counts.end() ? 0 : found->second;
}

void Append(Units& units, const auto& matches) {
    std::ranges::copy_if(State().s_AllObjects, std::back_inserter(units), matches);
}

// The result is a copy, so a caller can kill or remove units while going through it, which would
// upset a loop over s_AllObjects itself.
Units All(const auto& matches) {
    Units units;
    Append(units, matches);
    return units;
}

int Count(const auto& matches) { return static_cast<int>(std::ranges::count_if(State().s_AllObjects, matches)); }

// The predicate holds a view of the ID and not a copy, so the text must outlive it. The callers
// here use it up before they return.
auto WithID(std::string_view id) {
    return [id](const AttackableObject* unit) { return !id.empty() && unit->UnitID == id; };
}

bool IsHostileInView(const AttackableObject* unit) { return !unit->Friendly && unit->IsLookedAt(); }

// Units look for a target in every frame until they have one, so this makes no list.
AttackableRef AnyOf(const auto& matches) {
    // Two passes take the place of a list: one counts the matches, the other walks to the one that
    // was drawn. With 3 matches and a draw of 1, it steps past the first and returns the second.
    // The predicate must give the same answers in both passes.
    const int count = Count(matches);
    if (count == 0) return nullptr;
    auto found = State().s_AllObjects | std::views::filter(matches);
    return (*std::ranges::next(found.begin(), SharedRandom::Range(0, count)))->GetRef();
}

auto OfType(ClassId type, bool includeDerivedTypes) {
    return [=](const AttackableObject* unit) {
        return includeDerivedTypes ? unit->Class().IsA(type) : unit->Class().id == type;
    };
}

float SplashFactor(const AttackInfo& attack, float distance) {
    const float core = attack.BlastRadius * attack.FalloffPercentage;
    if (core <= 0 || distance <= core) return 1;
    return 1 - (distance - (attack.BlastRadius - core)) / core;
}

void ListUnitsInBlast(const AttackInfo& attack, const AttackableObject* directHit) {
    // The shield hands every attack on to the walker, which is not to be hurt twice by one blast.
    const bool walkerWasHit = directHit && directHit->As<PlayerShield>();
    Registry& state = State();
    // This loop makes a list and attacks nobody, because OnAttacked can change s_AllObjects under
    // it. Friendly units are listed like the rest.
    for (AttackableObject* unit : state.s_AllObjects) {
        // Measured to the unit's centre, whatever its radius: with a BlastRadius of 10, a centre
        // 9.9 away is reached and one at exactly 10 is not.
        const float distance = glm::distance(attack.HitPos, unit->GetCentre());
        if (distance >= attack.BlastRadius || unit == directHit) continue;
        if (unit->As<PlayerShield>() || (walkerWasHit && unit->As<Player>())) continue;
        state.s_ObjectsHitByBlast.push_back({unit, SplashFactor(attack, distance)});
    }
}

}  // namespace
}  // namespace attackable_manager

void AttackableObjectManager::Reset() {
    auto& state = attackable_manager::State();
    // Others may still hold these references, so they are told before the list is emptied. A unit
    // that is disabled later is no longer found by RemoveObject, which then leaves the fresh
    // counts alone.
    for (const AttackableObject* unit : state.s_AllObjects) unit->GetRef()->OnObjectRemoved();
    state.s_AllObjects.clear();
    state.s_ObjectCountsByTag.clear();
    state.s_ObjectCountsByType.clear();
    state.s_CurrentEnemyHealthBar = state.s_CandidateEnemyHealthBar = nullptr;
}

void AttackableObjectManager::Process(float dt) {
    using namespace attackable_manager;
    Registry& state = State();
    // The candidate is taken and its damage zeroed on each call, so a hit competes just with those
    // since the last call. One that cannot have the bar now is dropped and does not wait.
    AttackableRef candidate = std::move(state.s_CandidateEnemyHealthBar);
    state.s_fCandidateEnemyHealthBarDamage = 0;

    // In a duel the opponent holds the bar, whoever else is hit. The timer stands at 100
    // meanwhile, so the first call after the duel finds it beyond kLongestHealthBar and clears the
    // bar.
    if (const Player* walker = Game::GetWalker(); walker && walker->IsInMeleeMode()) {
        const AttackableObject* opponent = walker->GetMeleeOpponent();
        state.s_CurrentEnemyHealthBar = opponent ? opponent->GetRef() : nullptr;
        state.s_fCurrentHealthBarTimer = kLongAgo;  // the bar goes with the duel
        return;
    }
    // A bar taken 0.3 seconds ago stays where it is. At 1 second a candidate takes it, even if it
    // is the same unit again, and the timer restarts at 0. Past 2 seconds the bar is cleared.
    if (state.s_CurrentEnemyHealthBar) {
        state.s_fCurrentHealthBarTimer += dt;
        if (state.s_fCurrentHealthBarTimer <= kShortestHealthBar) return;
        if (state.s_fCurrentHealthBarTimer > kLongestHealthBar) return state.s_CurrentEnemyHealthBar.reset();
    }
    if (!candidate) return;
    state.s_CurrentEnemyHealthBar = std::move(candidate);
    state.s_fCurrentHealthBarTimer = 0;
}

void AttackableObjectManager::AttackableHealthbarCandidate(float damage, const AttackableObject& unit) {
    auto& state = attackable_manager::State();
    // The hit must be larger, so one of 0 damage does not count, and of two equal hits the first
    // keeps its place.
    if (damage <= state.s_fCandidateEnemyHealthBarDamage) return;
    state.s_CandidateEnemyHealthBar = unit.GetRef();
    state.s_fCandidateEnemyHealthBarDamage = damage;
}

const AttackableRef& AttackableObjectManager::GetCurrentEnemyForHealthBar() {
    return attackable_manager::State().s_CurrentEnemyHealthBar;
}

void AttackableObjectManager::OnLevelFinished() {
    for (const AttackableObject* unit : GetAllObjects())
        if (!unit->ScoreDefID.empty()) ScoreData::GetInstance().OnAttackableMissed(unit->ScoreDefID);
}

void AttackableObjectManager::AddObject(AttackableObject& unit) {
    // A valid reference marks a unit that is already listed. Adding it again would count it twice
    // and let one blast strike it twice.
    if (unit.GetRef()->IsValid()) return;
    unit.GetRef()->OnObjectAdd(unit);
    auto& state = attackable_manager::State();
    state.s_AllObjects.push_back(&unit);
    // The unit keeps the same reference from life to life, so a bar left over from before would
    // otherwise show the newcomer as if it had just been hit.
    if (state.s_CurrentEnemyHealthBar == unit.GetRef()) state.s_CurrentEnemyHealthBar = nullptr;  // its last life's
    attackable_manager::CountIn(unit, 1);
}

void AttackableObjectManager::RemoveObject(AttackableObject& unit) {
    // A unit that is not listed ends here, so a second removal cannot push the counts below zero.
    if (std::erase(attackable_manager::State().s_AllObjects, &unit) == 0) return;
    unit.GetRef()->OnObjectRemoved();
    attackable_manager::CountIn(unit, -1);
}

void AttackableObjectManager::ApplyDamage(AttackInfo& attack, AttackableObject* directHit) {
    if (directHit) {
        attack.DirectHit = true;
        directHit->OnAttacked(attack);
    }
    if (attack.DamageType != AttackDamageType::AOE || attack.AoEPercentage <= 0) return;

    // Nested blasts share this vector, so a range of indices marks what belongs to this call. If
    // the outer blast holds entries 0 to 2, one set off inside it begins at 3 and cuts the vector
    // back to 3 when it is done.
    auto& reached = attackable_manager::State().s_ObjectsHitByBlast;
    const size_t first = reached.size();
    attackable_manager::ListUnitsInBlast(attack, directHit);
    const size_t end = reached.size();

    // Both values are saved because the loop overwrites Damage and HitPos for each unit. With a
    // Damage of 100 here and an AoEPercentage of 0.5, splash is 50, and a factor of 0.5 makes it
    // 25. Without the saved value, the next unit's share would be taken from those 25.
    const float splash = attack.Damage * attack.AoEPercentage;
    const Vec3 centre = attack.HitPos;
    int dead = 0;
    for (size_t i = first; i < end; ++i) {
        // Copied and not bound by reference, since a blast set off by OnAttacked may grow the
        // vector and move its entries.
        const auto [unit, factor] = reached[i];
        if (unit && unit->GetRef()->IsValid()) {  // a blast inside this one may have taken it
            attack.DirectHit = false;
            attack.Damage = splash * factor;
            attack.HitPos = unit->GetCentre();
            attack.HitNormal = Math::kUp;
            attack.HitCollider = nullptr;
            attack.SourcePos = centre;
            unit->OnAttacked(attack);
        }
        // Asked outside the validity test, so a unit that a nested blast killed and took off the
        // list still counts.
        if (unit && unit->IsDead()) ++dead;
    }
    reached.resize(first);

    if (attack.Source == AttackSource::Player && attack.Type == AttackType::BattleCannon)
        AchievementManager::GetInstance().OnBattleCannonBlastKills(dead);
}

void AttackableObjectManager::KillAllAttackableObjectsWithID(std::string_view id, AttackSource source) {
    // Goes through a copy, as Kill can shorten the real list. The validity test passes over units
    // that an earlier kill in this loop has already taken.
    for (AttackableObject* unit : GetActiveObjectsWithID(id))
        if (unit->GetRef()->IsValid()) unit->Kill(AttackType::Large, source);
}

void AttackableObjectManager::MarkAllHostilesAsDespawnable() {
    Units hostiles;
    // GetEnemyObjects also gives the units that are not looked at, which GetHostileObjects would
    // leave out.
    GetEnemyObjects(hostiles);
    for (AttackableObject* unit : hostiles) unit->MarkForDespawn();
}

int AttackableObjectManager::GetActiveObjectCount(std::string_view tag) {
    return attackable_manager::CountOf(attackable_manager::State().s_ObjectCountsByTag, tag);
}

int AttackableObjectManager::GetActiveObjectCount(ClassId exactClass) {
    return attackable_manager::CountOf(attackable_manager::State().s_ObjectCountsByType, exactClass);
}

int AttackableObjectManager::GetTotalActiveObjectCount(bool hostileOnly) {
    // With flags of 0 the flag test holds for any unit, which leaves the choice to hostileOnly.
    return GetActiveObjectCountWithFlags(hostileOnly, 0);
}

int AttackableObjectManager::GetActiveObjectCountWithFlags(bool hostileOnly, int flags) {
    return attackable_manager::Count([&](const AttackableObject* unit) {
        // All the bits asked for must be set: for flags of 6, a unit with 7 passes and one with 2
        // does not.
        return !(hostileOnly && unit->Friendly) && (unit->GetSpawnerFlags() & flags) == flags;
    });
}

int AttackableObjectManager::GetActiveObjectCountWithID(std::string_view id) {
    return attackable_manager::Count(attackable_manager::WithID(id));
}

const AttackableObjectManager::Units& AttackableObjectManager::GetAllObjects() {
    return attackable_manager::State().s_AllObjects;
}

AttackableObjectManager::Units AttackableObjectManager::GetActiveObjectsWithID(std::string_view id) {
    return attackable_manager::All(attackable_manager::WithID(id));
}

AttackableObjectManager::Units AttackableObjectManager::GetActiveObjectsByType(ClassId type, bool includeDerivedTypes) {
    return attackable_manager::All(attackable_manager::OfType(type, includeDerivedTypes));
}

AttackableRef AttackableObjectManager::GetRandomObjectRefWithID(std::string_view id) {
    return attackable_manager::AnyOf(attackable_manager::WithID(id));
}

AttackableRef AttackableObjectManager::GetFirstActiveObjectRefWithID(std::string_view id) {
    const Units& units = GetAllObjects();
    // The list is in order of arrival, and std::erase keeps that order, so this is the
    // longest-listed unit with the ID.
    const auto found = std::ranges::find_if(units, attackable_manager::WithID(id));
    return found == units.end() ? nullptr : (*found)->GetRef();
}

AttackableRef AttackableObjectManager::GetRandomAttackableOfType(ClassId type, bool hostile, bool allowSubtypes) {
    const auto isOfType = attackable_manager::OfType(type, allowSubtypes);
    return attackable_manager::AnyOf(
        [&](const AttackableObject* unit) { return isOfType(unit) && unit->Friendly != hostile; });
}

AttackableObject* AttackableObjectManager::GetHostileObjectClosestToViewportPoint(Vec2 point, float helperRange) {
    const Camera* camera = Global::GetMainCamera();
    if (!camera) return nullptr;
    AttackableObject* closest = nullptr;
    // The search starts from the allowed range, so a unit at that distance or farther is not
    // taken, and of two equally near the earlier one stays.
    float least = helperRange;
    for (AttackableObject* unit : GetAllObjects()) {
        if (unit->Friendly || !unit->LookedAt) continue;
        const float distance = glm::distance(Vec2(camera->WorldToViewport(unit->GetPosition())), point);
        if (distance >= least) continue;
        least = distance;
        closest = unit;
    }
    return least != 0 ? closest : nullptr;
}

void AttackableObjectManager::GetHostileObjects(Units& hostiles) {
    attackable_manager::Append(hostiles, attackable_manager::IsHostileInView);
}

void AttackableObjectManager::GetEnemyObjects(Units& enemies) {
    attackable_manager::Append(enemies, std::not_fn(&AttackableObject::IsFriendly));
}

void AttackableObjectManager::GetFriendlyObjects(Units& friends) {
    attackable_manager::Append(friends, &AttackableObject::IsFriendly);
}

void AttackableObjectManager::GetHostileObjectPositions(std::vector<Vec3>& points, float& minY, float& maxY) {
    // The limits start inverted so that the first unit replaces both. Units at heights 2 and 4
    // with an ApproxHeight of 5 and 1 give a minY of 2 and a maxY of 7. Points already in the
    // vector do not affect them.
    minY = std::numeric_limits<float>::max();
    maxY = -minY;
    for (const AttackableObject* unit : GetAllObjects()) {
        if (!attackable_manager::IsHostileInView(unit)) continue;
        const Vec3 base = points.emplace_back(unit->GetPosition());
        minY = std::min(minY, base.y);
        maxY = std::max(maxY, base.y + unit->ApproxHeight);
    }
}
