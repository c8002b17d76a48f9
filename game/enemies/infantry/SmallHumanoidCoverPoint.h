#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/math/Math.h"
#include "engine/scene/Component.h"
#include "game/mission/scripting/SpawnerEnums.h"

class AttackableSmallHumanoid;

// A place in a level where infantry takes cover, with a slot for each soldier. They are laid out where it stands
// whenever it is shown; scale its object to spread them. SmallHumanoidManager hands them out.
class SmallHumanoidCoverPoint final : public Component {
public:
    enum class EShape {
        Line,  // from -1 to 1 along its x axis
        Box,   // a square grid with a spacing of 1
    };
    friend ENUM_NAMES(EShape, Line, Box);

    static void Describe(Fields<SmallHumanoidCoverPoint>& f);

    bool IsFull() const;
    // The free slot nearest to `position`, which the next AddHumanoid fills. None when all are taken.
    std::optional<Vec3> SelectClosestAvailablePoint(Vec3 position);
    void AddHumanoid(const AttackableSmallHumanoid& unit);
    void Release(const AttackableSmallHumanoid& unit);
    std::optional<Vec3> GetTargetPoint(const AttackableSmallHumanoid& unit) const;  // of the unit's slot

    void OnEnabled() override;
    void OnFirstFrame() override;
    void OnDisabled() override;

    EShape Shape = EShape::Line;
    int Capacity = 1;  // slots; at least 1
    ECoverPointGroup Group = ECoverPointGroup::None;
    std::string ID;  // by which a waypoint command can send soldiers here

private:
    struct Slot {
        Vec3 position;
        Ref<const AttackableSmallHumanoid> occupier;
    };

    Vec3 LocalSlotPosition(int index, int count) const;

    std::vector<Slot> m_slots;
    int m_iSelectedClosest = -1;
};
