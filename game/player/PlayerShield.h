#pragma once

#include <vector>

#include "game/combat/AttackableObject.h"
#include "game/player/PlayerCooldown.h"

class ZRTutorial;

enum class EShieldHitResult { Impacted, PassedThrough, Blocked, PartBlocked };

// A tap on a threat.
struct PlayerShieldBlock {
    float m_fAge = 0;  // seconds
    int m_iNPCAttackID = -1;
    int m_iChargesLeft = 0;  // before the tap spent one
};

// The field round the walker. A tap on a threat spends a charge, and weakens every shot of that attack that arrives
// within the next seconds; all other shots fly through. What hits it goes on to the walker.
class PlayerShield final : public AttackableObject {
public:
    static constexpr float k_fBlockTapValidTime = 8;  // seconds
    static constexpr const char* kBlocksStat = "ShieldThreatsBlockedTotalCount";

    static void Describe(Fields<PlayerShield>& f);

    void BlockNPCAttackID(int iID);
    EShieldHitResult TestForBlock(AttackInfo& atk);  // PassedThrough, or PartBlocked with the attack weakened
    bool IsAttackBlocked(int NPCAttackID) const;
    void OnFailedToBlockAttack();  // too many in a row bring up a tutorial

    bool IsOnCooldown() const { return m_CoolDown.GetNumCharges() <= 0; }
    PlayerCooldown& GetCooldown() { return m_CoolDown; }
    void SetTutorialShieldChargeReloadFactor(float factor) { m_tutorialShieldChargeReloadFactor = factor; }

    void OnAttacked(AttackInfo& atk) override;
    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    const PlayerShieldBlock* FindBlock(int attackID) const;
    void ShowImpact(const AttackInfo& atk) const;

    Ref<SceneObject> m_ImpactEffect;  // a template with a ShieldImpactEffect
    Ref<ZRTutorial> m_shieldMissTutorialTemplate;

    PlayerCooldown m_CoolDown;
    std::vector<PlayerShieldBlock> m_BlockTaps;  // the oldest first
    int m_iLastBlockedAttackID = 0;
    float m_tutorialShieldChargeReloadFactor = 1;
    Ref<ZRTutorial> m_shieldMissTutorialInst;
    bool m_showShieldTutorialWhenTooManyMisses = true;
    int m_shieldBlocksMissed = 0;  // in a row
};
