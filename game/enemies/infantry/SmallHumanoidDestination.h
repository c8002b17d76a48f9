#pragma once

#include <optional>
#include <string_view>

#include "engine/math/Math.h"
#include "game/mission/scripting/SpawnerEnums.h"

class AttackableSmallHumanoid;

// What kind of place a soldier asks for. The search treats them all alike.
enum class EDestination { AttackPlayer, NearestCover, MoveForward, PausePoint };

// A place with some slots, each for one soldier to stand in. SmallHumanoidManager hands them out.
class SmallHumanoidDestination {
public:
    virtual ~SmallHumanoidDestination() = default;

    virtual bool IsFull() const = 0;
    // The free slot nearest to `position`, which the next AddHumanoid fills. None when all are taken.
    virtual std::optional<Vec3> SelectClosestAvailablePoint(Vec3 position) = 0;
    virtual void AddHumanoid(const AttackableSmallHumanoid& unit) = 0;
    virtual void Release(const AttackableSmallHumanoid& unit) = 0;
    virtual std::optional<Vec3> GetTargetPoint(const AttackableSmallHumanoid& unit) const = 0;  // of the unit's slot
    virtual ECoverPointGroup GetCoverPointGroup() const = 0;
    virtual std::string_view GetID() const = 0;
};

// The ring round the walker. It has no slots, and so is never handed out.
class SmallHumanoidSurroundPlayer final : public SmallHumanoidDestination {
public:
    bool IsFull() const override { return true; }
    std::optional<Vec3> SelectClosestAvailablePoint(Vec3) override { return Vec3(); }
    void AddHumanoid(const AttackableSmallHumanoid&) override {}
    void Release(const AttackableSmallHumanoid&) override {}
    std::optional<Vec3> GetTargetPoint(const AttackableSmallHumanoid&) const override { return std::nullopt; }
    ECoverPointGroup GetCoverPointGroup() const override { return ECoverPointGroup::None; }
    std::string_view GetID() const override { return {}; }
};
