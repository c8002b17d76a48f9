/*
 * Holds the opponent's choice of what a duel plays. Init copies the authored lists into working
 * lists without their null entries, applies the default definition and picks an opening, so the
 * authored lists stay intact for the next life. A definition that brings its own sequences
 * replaces the ordinary list but not the jousting or alternative ones. CurrentSequence is the
 * shared result: SetupIntroSequence sets it for the opening, SelectNextSequence for each
 * follow-up, and GetMeleeRange measures whichever is current.
 */
#include "game/player/melee/MeleeEnemy.h"

#include <limits>

#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "game/combat/AttackDef.h"
#include "game/combat/AttackInfo.h"
#include "game/enemies/large/AttackableLargeEnemy.h"
#include "game/enemies/large/BehaviourHandlerNPCKnightWeaponBase.h"
#include "game/player/melee/MeleeDef.h"
#include "game/player/melee/MeleeSequence.h"

namespace melee_enemy {

// A sequence that could not be loaded has been reported, and must not come up in a duel.
std::vector<MeleeEnemy::Sequence> Loaded(std::vector<MeleeEnemy::Sequence> sequences) {
    std::erase(sequences, nullptr);
    return sequences;
}

MeleeEnemy::Sequence AnyFrom(const std::vector<MeleeEnemy::Sequence>& sequences, int first) {
    // The upper bound is exclusive, so first must be below the size of a list that is not empty.
    return sequences.empty() ? nullptr : sequences[SharedRandom::Range(first, static_cast<int>(sequences.size()))];
}

}  // namespace melee_enemy

void MeleeEnemy::Describe(Fields<MeleeEnemy>& f) {
    f.Base<MeleeAnimator>();
    FIELD(DefaultSequences);
    FIELD(AlternativeIntroSequences);
    FIELD(JoustingSequences);
    FIELD(DefaultMeleeDefintion);
    FIELD(WeaponTransform);
    FIELD(ChestTransform);
    FIELD(CustomTransform);
}

void MeleeEnemy::Init() {
    // One that was killed in a duel comes back from its pool still held by the duel's clips.
    if (GetAnimMode() == ECharacterAnimMode::Legacy_Melee) SwitchFromMelee(false);
    EndBlend();
    m_iRequestedCameraIdx = -1;
    m_bConfinedSpace = false;

    m_Sequences = melee_enemy::Loaded(DefaultSequences);
    m_AlternativeIntroSequences = melee_enemy::Loaded(AlternativeIntroSequences);
    m_JoustingSequences = melee_enemy::Loaded(JoustingSequences);
    // SetMeleeDef ignores null, so without this reset a unit with no default would keep the
    // definition of its previous life.
    m_MeleeDef = nullptr;
    SetMeleeDef(DefaultMeleeDefintion);
    // Picked only now, because the definition may just have replaced m_Sequences.
    SetupIntroSequence(false);
    m_Hips = Object().FindDescendant("Hips");
}

void MeleeEnemy::SetMeleeDef(std::shared_ptr<MeleeDef> def) {
    if (!def) return;
    m_MeleeDef = std::move(def);
    // An override whose entries are all null counts as none, and the sequences in use stay.
    auto sequences = melee_enemy::Loaded(m_MeleeDef->m_SequenceOverride);
    if (sequences.empty()) return;
    m_Sequences = std::move(sequences);
    CurrentSequence = m_Sequences.front();
}

bool MeleeEnemy::CanFight(bool isJoustingMelee) const {
    return m_MeleeDef && !(isJoustingMelee ? m_JoustingSequences : m_Sequences).empty();
}

void MeleeEnemy::SetupIntroSequence(bool isJoustingMelee) {
    if (isJoustingMelee) {
        CurrentSequence = melee_enemy::AnyFrom(m_JoustingSequences, 0);
        return;
    }
    const int alternatives = static_cast<int>(m_AlternativeIntroSequences.size());
    // Zero stands for the usual opening. With 2 alternatives the draw is 0, 1 or 2, and 1 or 2
    // picks alternative 0 or 1.
    const int drawn = alternatives > 0 ? SharedRandom::Range(0, alternatives + 1) : 0;
    CurrentSequence = drawn > 0             ? m_AlternativeIntroSequences[drawn - 1]
                      : m_Sequences.empty() ? nullptr
                                            : m_Sequences.front();
}

MeleeEnemy::Sequence MeleeEnemy::SelectNextSequence() {
    // Entry 0 is the opening and is left out when there are follow-ups. A list of one repeats its
    // only entry.
    return CurrentSequence = melee_enemy::AnyFrom(m_Sequences, m_Sequences.size() > 1 ? 1 : 0);
}

float MeleeEnemy::GetMeleeRange() const {
    // With nothing to play, the largest float is returned rather than 0.
    if (m_Sequences.empty() || !CurrentSequence) return std::numeric_limits<float>::max();
    const MeleeSequence& sequence = *CurrentSequence;
    return sequence.EnemyChargeDistance + sequence.PlayerChargeDistance + sequence.IdleSeparation;
}

float MeleeEnemy::GetAttackDamage(int iEnemyLevel) const {
    if (!m_MeleeDef || !m_MeleeDef->m_AttackDefiniton) return 0;
    AttackInfo blow;
    m_MeleeDef->m_AttackDefiniton->GetAttackInfo(blow, iEnemyLevel);
    return blow.Damage;
}

SceneObject* MeleeEnemy::GetCustomTransform(int index) const {
    return index >= 0 && index < std::ssize(CustomTransform) ? CustomTransform[index].Get() : nullptr;
}

ClipPlayer& MeleeEnemy::SwitchToMelee() {
    for (auto* weapon : Object().GetAll<BehaviourHandlerNPCKnightWeaponBase>()) weapon->OnEnteredMelee();
    return MeleeAnimator::SwitchToMelee();
}

void MeleeEnemy::ResetParticlesOnCameraCut() {
    if (auto* large = Object().Get<AttackableLargeEnemy>()) large->ResetParticlesOnMeleeCameraCut();
}
