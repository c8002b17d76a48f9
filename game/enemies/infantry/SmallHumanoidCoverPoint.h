#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "game/enemies/infantry/SmallHumanoidDestination.h"

// A place in a level where infantry takes cover. Its slots are laid out where it stands whenever it is shown;
// scale its object to spread them.
class SmallHumanoidCoverPoint final : public Component, public SmallHumanoidDestination {
public:
    enum class EShape {
        Line,  // from -1 to 1 along its x axis
        Box,   // a square grid with a spacing of 1
    };
    friend ENUM_NAMES(EShape, Line, Box);

    static void Describe(Fields<SmallHumanoidCoverPoint>& f);

    bool IsFull() const override;
    std::optional<Vec3> SelectClosestAvailablePoint(Vec3 position) override;
    void AddHumanoid(const AttackableSmallHumanoid& unit) override;
    void Release(const AttackableSmallHumanoid& unit) override;
    std::optional<Vec3> GetTargetPoint(const AttackableSmallHumanoid& unit) const override;
    ECoverPointGroup GetCoverPointGroup() const override { return Group; }
    std::string_view GetID() const override { return ID; }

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
