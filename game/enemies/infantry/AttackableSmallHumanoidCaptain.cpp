#include "game/enemies/infantry/AttackableSmallHumanoidCaptain.h"

#include <utility>

#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/physics/RigidBody.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/combat/UnitHighlightManager.h"
#include "game/combat/effects/Disappearing_PoolObject.h"
#include "game/combat/effects/Effects.h"
#include "game/foundation/runtime/animation/ZRKeyframeAnim.h"
#include "game/mission/scripting/WaypointCommand.h"
#include "game/presentation/audio/ZRAudio.h"

namespace {
constexpr float kLongestTaunt = 10;    // seconds that he holds when no clip ends it
constexpr Vec3 kBannerToss{4, 2, -5};  // newton seconds: at most so much either way in x and y
}  // namespace

void AttackableSmallHumanoidCaptain::Describe(Fields<AttackableSmallHumanoidCaptain>& f) {
    f.Base<AttackableSmallHumanoid>();
    FIELD(flagInCaptain);
    FIELD(flagTemplate);
    FIELD(m_delayBuffApply);
    FIELD(FlagAttachBone);
    FIELD(flagPosOffset);
    FIELD(flagRotationOffset);
    FIELD(BuffAudioID);
}

void AttackableSmallHumanoidCaptain::Init(bool forceReinitMaterials) {
    AttackableSmallHumanoid::Init(forceReinitMaterials);
    m_command = {};
    m_bannerBone = m_Animation->FindTrackedBone(FlagAttachBone);
    if (m_bannerBone < 0 || m_Animation->FindClip("Taunt") == kNoClip)
        Log::Slip(Object().AuthoredAt(), "a captain's clip set needs \"Taunt\" and his FlagAttachBone");
    if (flagInCaptain) flagInCaptain->SetActive(true);
}

void AttackableSmallHumanoidCaptain::ProcessCommand(const WaypointCommand& command) {
    AttackableSmallHumanoid::ProcessCommand(command);
    if (!IsGone() && command.eWaypointCommand == EWPCommand::Captain_SetUnitID) Rally(command.sCommandObjParam);
}

void AttackableSmallHumanoidCaptain::Rally(std::string unitID) {
    m_command.unitIDToProtect = std::move(unitID);
    m_command.timeToBuff = m_delayBuffApply;
    if (m_command.taunt != Taunt::None) return;  // or he would take his standing still for what he was doing before

    m_command.speedMultiplierBeforeTaunt = m_soldier.speedMultiplier;
    m_command.stateBeforeTaunt = m_soldier.movement;
    const int clip = m_Animation->CurrentIndex;
    if (clip == m_clips.walk) {
        m_soldier.speedMultiplier = 0;
        EnterTaunt(Taunt::Playing);
    } else if (const Stance& stance = AimingStance();
               clip != kNoClip && (clip == stance.attackIdle || clip == stance.attack || clip == stance.flinch ||
                                   clip == m_clips.secondaryAttack)) {
        EnterTaunt(Taunt::GettingUp);
    }
    EnterMovement(EMovementState::Holding);
    m_soldier.timeToPause = kLongestTaunt;
}

void AttackableSmallHumanoidCaptain::EnterTaunt(Taunt taunt) {
    m_command.taunt = taunt;
    switch (taunt) {
    case Taunt::GettingUp: return PlayClip(AimingStance().walkToAttack, 1, /*reversed*/ true);
    case Taunt::Playing:
        PlayClip(m_Animation->FindClip("Taunt"), 1);
        return ZRAudio::Play(BuffAudioID, Object().Position());
    case Taunt::None:
        m_soldier.speedMultiplier = m_command.speedMultiplierBeforeTaunt;
        // One who goes on holding must not run on the spot.
        if (m_soldier.speedMultiplier > 0 && m_command.stateBeforeTaunt != EMovementState::Holding)
            PlayClip(m_clips.walk, 1);
        m_soldier.timeToPause = 0;
        return EnterMovement(m_command.stateBeforeTaunt);
    }
}

// Fire returned in mid-taunt would cut it short, and leave him standing halfway along his path.
bool AttackableSmallHumanoidCaptain::IsFreeToAttack() const {
    return m_command.taunt == Taunt::None && AttackableSmallHumanoid::IsFreeToAttack();
}

void AttackableSmallHumanoidCaptain::OnFrame(float dt) {
    // Asked before the soldier's step, which starts the next clip as soon as none is playing.
    if (!IsGone() && !m_Animation->IsPlaying() && m_command.taunt != Taunt::None)
        EnterTaunt(m_command.taunt == Taunt::GettingUp ? Taunt::Playing : Taunt::None);
    AttackableSmallHumanoid::OnFrame(dt);
    if (IsGone()) return;

    // Or he would take the buff from another squad's soldier, into whom one of his own had been made.
    std::erase_if(m_command.squad, [](const AttackableRef& unit) { return !unit->IsValid(); });
    if (m_command.timeToBuff > 0) {
        m_command.timeToBuff -= dt;
        if (m_command.timeToBuff <= 0) BuffSquad();
    }
    CarryBanner();
}

void AttackableSmallHumanoidCaptain::BuffSquad() {
    if (m_command.unitIDToProtect.empty()) return;
    for (AttackableObject* unit : AttackableObjectManager::GetActiveObjectsWithID(m_command.unitIDToProtect)) {
        unit->EnableWeaponBuff();
        unit->EnableArmorBuff();
        UnitHighlightManager::Add(unit->GetRef(), BuffHighlight());
        m_command.squad.push_back(unit->GetRef());
    }
}

EUnitHighlightType AttackableSmallHumanoidCaptain::BuffHighlight() const {
    return IsFriendly() ? EUnitHighlightType::BuffFriendly : EUnitHighlightType::BuffEnemy;
}

void AttackableSmallHumanoidCaptain::CarryBanner() const {
    if (!flagInCaptain || !m_Animation->IsPlaying()) return;
    const ZRKeyframeAnimBoneTranform bone = m_Animation->GetTrackedBoneTransform(m_bannerBone);
    flagInCaptain->SetLocalPosition(bone.vPos + flagPosOffset);
    flagInCaptain->SetLocalRotation(bone.qOrient * Math::FromEuler(flagRotationOffset));
}

// Banner and squad come first: the soldier's death may put him back into the pool at once.
void AttackableSmallHumanoidCaptain::OnKilled(const AttackInfo* attack) {
    if (flagInCaptain && flagTemplate) {
        const SceneObject* banner =
            Effects::Spawn(&flagTemplate->Object(), flagInCaptain->Position(), flagInCaptain->Rotation());
        if (auto* body = banner->Get<RigidBody>())
            body->AddImpulse(kBannerToss * Vec3(SharedRandom::Range(-1.f, 1.f), SharedRandom::Range(-1.f, 1.f), 1));
    }
    if (flagInCaptain) flagInCaptain->SetActive(false);

    for (const AttackableRef& member : std::exchange(m_command.squad, {})) {
        AttackableObject* unit = UnitOf(member);
        if (!unit) continue;
        unit->DisableWeaponBuff();
        unit->DisableArmorBuff();
        UnitHighlightManager::Remove(member, BuffHighlight());
    }
    AttackableSmallHumanoid::OnKilled(attack);
}
