#pragma once

#include <memory>
#include <vector>

#include "game/player/melee/MeleeAnimator.h"

class MeleeDef;
class MeleeSequence;

// The opponent's side of a duel: it owns the sequences and the definition, and picks what is played next.
class MeleeEnemy final : public MeleeAnimator {
public:
    using Sequence = std::shared_ptr<MeleeSequence>;

    static void Describe(Fields<MeleeEnemy>& f);

    void Init();                                      // by its unit, for each life
    void SetMeleeDef(std::shared_ptr<MeleeDef> def);  // none changes nothing
    const std::shared_ptr<MeleeDef>& GetMeleeDef() const { return m_MeleeDef; }

    bool CanFight(bool isJoustingMelee) const;  // it has a definition, and a sequence for that kind of duel
    void SetupIntroSequence(bool isJoustingMelee);
    Sequence SelectNextSequence();
    float GetMeleeRange() const;  // metres from which an opening plays whole
    float GetAttackDamage(int iEnemyLevel) const;

    // What the level asks of the cameras.
    int GetRequestedCameraIdx() const { return m_iRequestedCameraIdx; }
    void SetRequestedCameraIdx(int cam) { m_iRequestedCameraIdx = cam; }  // 0 to 2, or -1 for any
    bool GetConfinedSpace() const { return m_bConfinedSpace; }
    void SetConfinedSpace(bool confined) { m_bConfinedSpace = confined; }

    SceneObject* GetChestTransform() const { return ChestTransform; }
    SceneObject* GetWeaponTransform() const { return WeaponTransform; }
    SceneObject* GetCustomTransform(int index) const;
    SceneObject* GetHipsTransform() const { return m_Hips; }

    ClipPlayer& SwitchToMelee() override;
    void ResetParticlesOnCameraCut();

    std::vector<Sequence> DefaultSequences;  // the opening, then the follow-ups
    std::vector<Sequence> AlternativeIntroSequences;
    std::vector<Sequence> JoustingSequences;
    std::shared_ptr<MeleeDef> DefaultMeleeDefintion;
    Ref<SceneObject> WeaponTransform, ChestTransform;  // where its sounds come from
    std::vector<Ref<SceneObject>> CustomTransform;

    Sequence CurrentSequence;

private:
    int m_iRequestedCameraIdx = -1;
    bool m_bConfinedSpace = false;
    std::vector<Sequence> m_Sequences, m_AlternativeIntroSequences, m_JoustingSequences;
    std::shared_ptr<MeleeDef> m_MeleeDef;
    Ref<SceneObject> m_Hips;
};
