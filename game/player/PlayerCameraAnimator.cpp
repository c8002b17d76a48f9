#include "game/player/PlayerCameraAnimator.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/data/Fields.h"
#include "engine/physics/Physics.h"
#include "game/foundation/runtime/LayerHelper.h"

namespace player_camera_animator {

constexpr float kBetweenLooks = 0.35f;  // seconds
constexpr float kHalfStage = 4.5f;      // metres from the middle of a duel to either fighter
constexpr float kElbowRoom = 1.5f;      // metres behind the eye

}  // namespace player_camera_animator

void PlayerCameraAnimator::Describe(Fields<PlayerCameraAnimator>& f) {
    f.Base<Component>();
    FIELD(m_CameraPosObj);
    FIELD(m_Animation);
    FIELD(m_FoV);
}

void PlayerCameraAnimator::ResetAnimations() {
    SceneObject& owner = m_Animation ? m_Animation->Object() : Object();
    if (m_Animation) m_Animation->DestroyNow();
    m_Animation = &owner.Add<ClipPlayer>();
}

void PlayerCameraAnimator::ResetNodeThatShouldntReallyHaveBeenAnimated() {
    SceneObject* node = m_CameraPosObj ? m_CameraPosObj->Parent() : nullptr;
    if (!node) return;
    node->SetLocalRotation({});
    node->SetLocalPosition({});
}

int PlayerCameraAnimator::CountBlockedLooks(const std::shared_ptr<AnimationClip>& clip, float fromTime) const {
    using namespace player_camera_animator;
    if (!clip || !m_Animation || !m_CameraPosObj || !m_CameraPosObj->Parent()) return 0;
    m_Animation->Stop();  // or the last exchange's clip would be mixed in
    ClipState& state = m_Animation->AddClip(clip, "Probe");
    state.enabled = true;
    // What breaks stands in the way as well: a lorry before the lens hides both fighters.
    const LayerMask scenery = LayerMask::Of(LayerHelper::GetSceneryLayer()) | LayerHelper::StaticEnvLayerMask();
    int blocked = 0;
    for (state.time = fromTime; state.time <= clip->length; state.time += kBetweenLooks) {
        m_Animation->Sample();
        const Vec3 eye = m_CameraPosObj->Position() + m_CameraPosObj->Forward() * kElbowRoom;
        // Towards the eye, since a ray that starts inside a house does not meet its walls.
        for (const float ahead : {-kHalfStage, 0.f, kHalfStage}) {
            const Vec3 subject = m_CameraPosObj->Parent()->Position() + Object().Forward() * ahead;
            blocked += Physics::RaycastBetween(subject, eye, scenery).has_value();
        }
    }
    m_Animation->Stop();
    return blocked;
}
