/*
 * Puts large enemies before the walker and plays duels with them. Spawn brings a unit in, Begin
 * opens the duel, and TapAt and FinishExchange then take it through one exchange after another.
 */
#include "tests/support/DuelStage.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/scene/Template.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/mission/scripting/Spawner.h"

AttackableLargeEnemy& DuelStage::Spawn(std::string_view kind, Vec3 position, std::string_view points) {
    SceneObject& path = world.Load(fmt::format(R"(<object position="{} {} {}" rotation="0 180 0">
        <Spawner m_bSnapToGround="false">{}</Spawner></object>)",
                                               position.x, position.y, position.z, points));
    // A kind with a slash is already a whole path, while a bare name gets the folder of the
    // spawnables.
    const SceneObject& source =
        *Template::Find(kind.find('/') == kind.npos ? fmt::format("Templates/Spawnables/{}", kind) : std::string(kind));
    SceneObject& object =
        ZRPoolManager::AllocFromPool(source, ZRPoolManager::EObjectType::Attackable, position, path.Rotation());
    auto& unit = *object.Get<AttackableLargeEnemy>();
    unit.OnSpawn(*path.Get<Spawner>());
    Step(2);
    return unit;
}

void DuelStage::Shoot(AttackableObject& unit, float damage) {
    AttackInfo shell(AttackType::BattleCannon, AttackSource::Player, damage);
    shell.SourceFaction = FactionType::Duskwarden;
    unit.OnAttacked(shell);
}

void DuelStage::SetHitPoints(AttackableObject& unit, float hitPoints) {
    unit.m_fCurrentHP = hitPoints;
    // The initial value only ever rises: with 100, setting 40 leaves it at 100 and setting 250
    // makes it 250.
    unit.m_fInitialHP = std::max(unit.m_fInitialHP, hitPoints);
}

bool DuelStage::Begin(AttackableLargeEnemy& opponent, bool forced, bool joust) {
    Duel().m_meleeInteractionTutorialTemplate = nullptr;  // it needs the HUD
    return Walker().BeginMelee(opponent, *opponent.GetMeleeEnemy(), forced, joust);
}

void DuelStage::TapAt(float secondsEarly) {
    // A window that never opens fails the test here, but the tap is still sent.
    EXPECT_TRUE(PlayUntil([&] {
        return Duel().GetActionState() == MeleePlayer::EMeleeActionState::Active &&
               Duel().GetActionTimeOffset() <= secondsEarly;
    }));
    Duel().OnTap();
}

void DuelStage::FinishExchange() {
    using enum MeleePlayer::EMeleeActionState;
    const auto resolved = [&] { return Duel().GetActionState() == Success || Duel().GetActionState() == Failure; };
    EXPECT_TRUE(PlayUntil(resolved));
    // The result stays for some frames, so a second wait is needed to get past it. A duel that
    // ends has no opponent any more.
    EXPECT_TRUE(PlayUntil([&] { return !Duel().GetOpponent() || !resolved(); }));
}
