#pragma once

#include <functional>
#include <vector>

#include "game/combat/AttackInfo.h"
#include "game/items/Forward.h"
#include "game/items/ItemStats.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"
#include "tests/support/TestWorld.h"

// A box to shoot at, which notes what hits it.
struct Dummy : AttackableObject {
    static void Describe(Fields<Dummy>& f);

    AttackableLockType BaseType() const override { return kind; }
    void OnAttacked(AttackInfo& attack) override;
    float DamageTaken() const { return GetInitialHP() - GetHP(); }

    AttackableLockType kind = AttackableLockType::LargeUnit;
    std::vector<AttackInfo> hits;
};

// A new player's walker, standing at the origin of a plain in an active mission that has no script and no HUD. Its path
// "Main" leads 100 m along +z, and then bends to the right and uphill. No hit is critical.
class WalkerStage {
public:
    explicit WalkerStage(float framesPerSecond = 60);

    void SpawnWalker(std::string_view templatePath = "Player/Player");  // in place of the one that is there
    void Arm(ItemSubType weapon, int level = 1);                        // a common one of that level
    void Arm(ItemSubType weapon, const ItemStats& stats);
    void Disarm(ItemSlot slot);
    Dummy& AddDummy(Vec3 position, float hitPoints = 1e6f, Vec3 size = Vec3(6));
    static void Order(AttackableObject& unit, std::string_view command);  // as a waypoint would: "PrimaryWeapon 2"

    void Step(int frames = 1);
    void Play(float seconds) { Step(Math::RoundToInt(seconds / m_frameTime)); }
    bool PlayUntil(const std::function<bool()>& condition, float atMostSeconds = 20);
    void SetPaused(bool paused);

    // Hands. Each lets a frame pass. The mouse is finger 0.
    static Vec2 ScreenPointOf(const AttackableObject& unit);
    void Press(Vec2 pixels);
    void Release();
    void FireGun(const AttackableObject& at, float seconds);
    void FireCannon(const AttackableObject& at);
    void BeginLocking(Vec2 pixels);  // a double click, held

    static int CountSounds(std::string_view clipName);  // playing, of clips whose path contains it
    static bool Hears(std::string_view clipName) { return CountSounds(clipName) > 0; }
    Player& Walker() const { return *game.m_Player; }

    TestWorld world;
    Game game;

private:
    void Wear(ItemSlot slot, const ItemPtr& item);

    float m_frameTime;
};
