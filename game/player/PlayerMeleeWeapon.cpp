#include "game/player/PlayerMeleeWeapon.h"

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/render/Renderer.h"
#include "game/enemies/large/NPCKnight.h"
#include "game/enemies/large/NPCMeleeWeapon.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/items/knight/KnightModel.h"
#include "game/items/look/WargearItem.h"
#include "game/player/Player.h"
#include "game/presentation/audio/AudioBankSetup.h"
#include "game/screens/knight/photo/PhotoModeAR_DemoSequence.h"
#include "game/shell/Global.h"

void PlayerMeleeWeapon::Describe(Fields<PlayerMeleeWeapon>& f) {
    f.Base<Component>();
    FIELD(m_InactiveObject);
    FIELD(m_ActiveObject);
    FIELD(m_ExhaustSmoke);
    FIELD(m_UVScrollingBlade);
    FIELD(m_UVScrollRate);
    FIELD(m_PowerFistAnimation);
    FIELD(m_PowerFistAnimator);
    OPERATION(OnAttach);
}

void PlayerMeleeWeapon::OnCreated() {
    SetActive(false, 0);
    SwitchToAnimatorMode();
}

void PlayerMeleeWeapon::OnFirstFrame() {
    if (Global::IsInGame()) AudioBankSetup::InitializeOn(Object());
}

void PlayerMeleeWeapon::OnAttach(const WeaponWargearAttachData& data) {
    const SceneObject* knight = data.KnightRoot();
    if (!knight) return;
    if (data.KnightInstance() == KnightInstance::Player) {
        if (Player* walker = knight->Get<Player>()) walker->m_MeleeWeapon = this;
        return;
    }
    if (data.KnightInstance() != KnightInstance::Opponent) return;
    if (NPCKnight* opponent = knight->Get<NPCKnight>()) {  // the figures of the front end have none
        opponent->m_MeleeIndicatorAttach = &Object();
        if (auto* hand = knight->Get<NPCMeleeWeapon>())
            hand->SetWeapon(m_InactiveObject, m_ActiveObject, m_UVScrollingBlade);
        if (m_ExhaustSmoke) m_ExhaustSmoke->Object().SetActive(true);  // it is part of the drawn weapon
        SetEnabled(false);
    }
}

void PlayerMeleeWeapon::SetActive(bool enable, float delay) {
    m_delayedToggleState = enable;
    m_delayTimer = delay;
    if (delay > 0) return;

    SceneUtil::SetActive(m_ActiveObject, enable);
    SceneUtil::SetActive(m_InactiveObject, !enable);
    if (m_ExhaustSmoke) m_ExhaustSmoke->Object().SetActive(enable && !PhotoModeAR_DemoSequence::IsPlaying());
    m_weaponActive = enable;
}

void PlayerMeleeWeapon::HandFistToDuel(bool inDuel) {
    if (m_PowerFistAnimator) m_PowerFistAnimator->SetEnabled(!inDuel);
    if (m_PowerFistAnimation) m_PowerFistAnimation->SetEnabled(inDuel);
}

void PlayerMeleeWeapon::OnFrame(float dt) {
    if (m_weaponActive && m_UVScrollingBlade) m_vUVScroll.Advance(*m_UVScrollingBlade, m_UVScrollRate * dt);
    if (m_delayTimer <= 0) return;
    m_delayTimer -= dt;
    if (m_delayTimer <= 0) SetActive(m_delayedToggleState, 0);
}
