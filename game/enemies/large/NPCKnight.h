#pragma once

#include "game/enemies/large/AttackableLargeEnemy.h"

class BehaviourHandlerAttack;
enum class EBHWeaponType;
struct KnightWeaponEffects;

// An enemy that is a walker like the player's. In a match it wears the opponent's wargear, whose weapons hand
// themselves over to it, and both players' multiplayer statistics count against it.
class NPCKnight final : public AttackableLargeEnemy {
public:
    static void Describe(Fields<NPCKnight>& f);

    void Dress();  // as the opponent's dresser says. In a match each spawn does it
    // The cannon goes into the first slot, the gun into the second and the shoulder weapon into the third.
    void SetNPCWeapon(NPCWeapon& weapon, EBHWeaponType slot, const KnightWeaponEffects& effects);
    float GetFuryPercentage() const override;
    bool IsCharging() const { return m_match.charges; }

    // The totals of the selected opponent's knight; 1 without one.
    static float GetMultiplayerWargearStatOpponentDmgMultiplier();
    static float GetMultiplayerWargearStatOpponentDmgResistance();
    static float GetMultiplayerWargearStatFuryBuildupMultiplier();
    static float GetMultiplayerWargearStatFuryBuildupResistance();

    bool IsEnemyKnight() const override { return true; }
    void Init(bool forceReinitMaterials) override;
    void OnSpawn(Spawner& spawner) override;
    void OnKilled(const AttackInfo* attack) override;
    void ProcessCommand(const WaypointCommand& command) override;
    void OnAttacked_Internal(AttackInfo& attack, bool bAllowHitFlash, bool ResistancesAlreadyApplied,
                             bool ignoreArmorBuff) override;
    void ApplyArmorBuff(AttackInfo& attack) override;

    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame(float dt) override;
    void OnReturnToPool() override;

private:
    // Set by each spawn, and left alone by the Init that follows the first.
    struct Match {
        Ref<HUDFuryMeter> furyMeter;
        float playerWargearStatDmgMultiplier = 1;  // both on the walker's damage
        float npcKnightWargearStatDmgResistance = 1;
        bool charges = false;  // past all halts, to the duel
    };

    void Charge();

    std::vector<Ref<BehaviourHandlerAttack>> m_AttackBehaviours;  // by EBHWeaponType

    Match m_match;
};
