#pragma once

#include "engine/math/Math.h"
#include "game/foundation/runtime/ZRPoolable.h"
#include "game/items/Forward.h"

class AttackableObject;

// A crate of loot in a mission. It leaps from the wreck to the side of the knight's path, waits there, and flies to the
// knight when that comes near, when it is tapped, or at last by itself. The templates are "LootCrateQ0" to
// "LootCrateQ5".
class LootCrate final : public ZRPoolable {
public:
    enum class EState { Spawning, Waiting, Collecting };

    static constexpr float k_fRotSpeed = 120;      // degrees per second
    static constexpr float k_fCollectRadius = 10;  // metres
    static constexpr float k_fMaxWaitTime = 8;     // seconds

    static void Describe(Fields<LootCrate>& f);

    void Spawn(ItemPtr itm, const AttackableObject& spawnedBy);
    static Vec3 FindLootCrateLandingPos(Vec3 spawnPos);
    void Collect();  // its contents join the mission's loot, once
    bool IsActive() const { return m_life.state != EState::Collecting; }
    bool TakesPresses() const;  // not before anybody can mean it
    bool WasJustCollected() const;
    Vec3 CollectedAt() const { return m_life.srcPos; }
    EState GetState() const { return m_life.state; }

    void OnFrame(float dt) override;

private:
    void Enter(EState state);
    void Leap(float dt);
    void Wait(float dt);
    void FlyToKnight(float dt);

    Ref<SceneObject> m_CrateMesh;  // spins; may be none
    float m_fHeight = 4;           // metres; of the leap

    struct Life {
        EState state = EState::Spawning;
        Vec3 srcPos;  // the wreck; once it is collected, the place where it was
        Vec3 dstPos;
        float lerp = 1;            // the share of the way that is left
        float rotation = 0;        // degrees
        float waitTimer = 0;       // seconds
        double lateTapsUntil = 0;  // unscaled time, once it is collected
        ItemPtr contents;
    } m_life;
};
