#pragma once

#include <vector>

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class Animator;
class ClipPlayer;

enum class ECharacterAnimMode { Animator_Shooting, Legacy_Melee };

// One joint of a fighter, and a pose of it to ease out of.
struct MeleeTransform {
    void Capture();
    void Blend(float fWeight) const;  // from where it stands towards what was captured

    Ref<SceneObject> t;
    Vec3 localPosition;
    Vec3 localScale{1};
    Quat localRotation;
};

// What both sides of a duel share: it hands the figure from its Animator to a ClipPlayer, which the duel samples by
// hand, and back again.
class MeleeAnimator : public Component {
public:
    static void Describe(Fields<MeleeAnimator>& f);

    virtual ClipPlayer& SwitchToMelee();  // and puts the figure at its melee origin
    void SwitchFromMelee(bool bWithBlend);
    void FlushAnimations();  // a fresh ClipPlayer, without clips
    void CaptureTransforms();

    void SetMeleeOrigin(Vec3 position, Quat rotation);
    Vec3 GetMeleeOrigin() const { return m_vMeleeOriginPos; }
    Vec3 GetPreMeleePos() const { return m_vPreMeleePos; }
    ClipPlayer* GetAnimation() const { return m_Animation; }
    ECharacterAnimMode GetAnimMode() const { return m_eAnimMode; }

    void OnCreated() override;
    void OnLateFrame(float dt) override;

protected:
    void EndBlend() { m_fAnimModeBlend = 0; }

private:
    static constexpr float m_fBlendSpeed = 1.5f;  // weight per second

    void Enter(ECharacterAnimMode mode);
    void ListTransformsBelow(const SceneObject& parent);

    std::vector<MeleeTransform> m_Transforms;
    ECharacterAnimMode m_eAnimMode = ECharacterAnimMode::Animator_Shooting;
    float m_fAnimModeBlend = 0;  // how much of the duel's last pose still shows
    Ref<Animator> m_Animator;
    Ref<ClipPlayer> m_Animation;
    Vec3 m_vPreMeleePos;
    Vec3 m_vMeleeOriginPos;
    Quat m_qMeleeOriginRotation;
};
