#pragma once

#include <string_view>
#include <vector>

#include "engine/core/ClassId.h"
#include "engine/math/Math.h"
#include "game/combat/AttackSource.h"
#include "game/combat/AttackableObjectReference.h"

struct AttackInfo;

// The units on the field, in the order in which they came: who is there, whom a blast reaches, and whose health bar
// the HUD shows. Hostile means not friendly. An empty unit ID names nobody.
class AttackableObjectManager {
public:
    using Units = std::vector<AttackableObject*>;

    // For the mission's host.
    static void Init() {}
    static void Reset();
    static void Process(float dt);
    static void OnLevelFinished();  // whoever is left counts as missed

    static void AddObject(AttackableObject& unit);
    static void RemoveObject(AttackableObject& unit);

    // Attacks the unit that was struck, if any, and then all that the splash reaches. `attack` is left as the last of
    // them left it.
    static void ApplyDamage(AttackInfo& attack, AttackableObject* directHit);
    static void KillAllAttackableObjectsWithID(std::string_view id, AttackSource source);
    static void MarkAllHostilesAsDespawnable();

    static void AttackableHealthbarCandidate(float damage, const AttackableObject& unit);
    static const AttackableRef& GetCurrentEnemyForHealthBar();  // may be none, or invalid

    static int GetActiveObjectCount(std::string_view tag);
    static int GetActiveObjectCount(ClassId exactClass);  // kClassId<AttackableStaticObject>
    static int GetTotalActiveObjectCount(bool hostileOnly);
    static int GetActiveObjectCountWithFlags(bool hostileOnly, int flags);  // with all of those spawner flags
    static int GetActiveObjectCountWithID(std::string_view id);

    static const Units& GetAllObjects();  // changes when a unit comes, dies or goes
    static Units GetActiveObjectsWithID(std::string_view id);
    static Units GetActiveObjectsByType(ClassId type, bool includeDerivedTypes);
    // None when there is no such unit.
    static AttackableRef GetRandomObjectRefWithID(std::string_view id);
    static AttackableRef GetFirstActiveObjectRefWithID(std::string_view id);
    static AttackableRef GetRandomAttackableOfType(ClassId type, bool hostile, bool allowSubtypes);
    // Within `helperRange` of the point, both in shares of the main camera's picture.
    static AttackableObject* GetHostileObjectClosestToViewportPoint(Vec2 point, float helperRange);

    // These append.
    static void GetHostileObjects(Units& hostiles);  // those that are looked at
    static void GetEnemyObjects(Units& enemies);     // looked at or not
    static void GetFriendlyObjects(Units& friends);
    // Of the hostiles that are looked at. Without one, `minY` is the largest float and `maxY` its negative.
    static void GetHostileObjectPositions(std::vector<Vec3>& points, float& minY, float& maxY);
};
