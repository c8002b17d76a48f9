/*
 * Plays baked clips by swapping meshes. Play picks a clip and shows its first pose at once; from
 * then on OnLateFrame moves the timer and hands it to Set, which turns time into a frame and a
 * blend towards the next. These two values drive the renderer, the materials and the tracked bones
 * alike, so they stay in step. A clip that does not loop is dropped in Set on reaching its end,
 * and IsPlaying turns false.
 */
#include "game/foundation/runtime/animation/ZRKeyframeAnim.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/animation/MorphRenderer.h"
#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "game/presentation/audio/ZRAudio.h"

namespace {
int IndexOfKeyframeID(const std::vector<std::string>& ids, std::string_view id) {
    const auto found = std::ranges::find(ids, id);
    return found == ids.end() ? -1 : static_cast<int>(found - ids.begin());
}
}  // namespace

void ZRKeyframeAnim::Describe(Fields<ZRKeyframeAnim>& f) {
    f.Base<Component>();
    FIELD(m_AnimSet);
    FIELD(Speed);
    FIELD(ManuallySetMaterials);
    FIELD(m_FootstepAudioID);
}

void ZRKeyframeAnim::OnCreated() {
    m_Renderer = Object().Get<MorphRenderer>();
    if (m_Renderer && !ManuallySetMaterials) m_MtlInstances = m_Renderer->OwnMaterials();
}

void ZRKeyframeAnim::Play(int iClipIdx, bool bReversed) {
    if (!m_AnimSet || iClipIdx < 0 || iClipIdx >= std::ssize(m_AnimSet->Clips) || !m_AnimSet->Clips[iClipIdx]) {
        Log::Error(fmt::format("{} has no keyframe clip number {}", Object().Path(), iClipIdx));
        return Stop();
    }
    CurrentIndex = iClipIdx;
    m_CurrentClip = m_AnimSet->Clips[iClipIdx];
    m_bPaused = false;
    m_fTimer = bReversed ? 1 : 0;
    m_fDirection = bReversed ? -1 : 1;
    Set(m_CurrentClip, m_fTimer);
}

// The renderer is left untouched, so the last pose stays on its mesh.
void ZRKeyframeAnim::Stop() {
    m_CurrentClip = nullptr;
    CurrentIndex = -1;
}

void ZRKeyframeAnim::JumpToRandomPos() {
    if (m_CurrentClip) m_fTimer = SharedRandom::Range(0.f, m_CurrentClip->Duration);
}

float ZRKeyframeAnim::GetTimeAsPercentage() const {
    return m_CurrentClip && m_CurrentClip->Duration > 0 ? m_fTimer / m_CurrentClip->Duration : 0;
}

int ZRKeyframeAnim::FindClip(std::string_view strID, bool) const {
    return m_AnimSet ? IndexOfKeyframeID(m_AnimSet->ClipIDs, strID) : -1;
}

int ZRKeyframeAnim::FindTrackedBone(std::string_view strID, bool) const {
    return m_AnimSet ? IndexOfKeyframeID(m_AnimSet->TrackedBoneIDs, strID) : -1;
}

// Uses the frame and blend of the last Set, so a jump of the timer shows here only after the next
// late frame.
ZRKeyframeAnimBoneTranform ZRKeyframeAnim::GetTrackedBoneTransform(int iBoneIdx) const {
    return m_CurrentClip ? m_CurrentClip->GetBoneTransform(iBoneIdx, m_iFrame, m_fLerp) : ZRKeyframeAnimBoneTranform();
}

void ZRKeyframeAnim::OnLateFrame(float dt) {
    if (!m_CurrentClip) return;
    if (!m_bPaused) m_fTimer += dt * Speed * m_fDirection;
    Set(m_CurrentClip, m_fTimer);
}

// The clip comes by value: callers pass m_CurrentClip itself, and with a reference, clearing that
// member below would leave the rest of the method with a null clip.
void ZRKeyframeAnim::Set(std::shared_ptr<const ZRKeyframeAnimClip> clip, float time) {
    const int count = clip->GetNumFrames();
    const float rounds = clip->Duration > 0 ? time / clip->Duration : 1;
    const float progress = clip->Looping ? Math::Repeat(rounds, 1) : Math::Clamp01(rounds);
    // Without a duration, a clip that does not loop has a progress of 1, which in reverse would
    // never count as the end; hence the extra test.
    const bool atItsEnd = m_fDirection > 0 ? progress >= 1 : progress <= 0 || clip->Duration <= 0;
    if (count == 0 || (!clip->Looping && atItsEnd)) m_CurrentClip = nullptr;
    if (count == 0) return;

    // Ten frames at progress 0.37 give 3.7: frame 3, blend 0.7. At progress 1 the cap holds frame
    // 9 with a blend of 1.
    m_iFrame = std::min(Math::FloorToInt(progress * count), count - 1);
    m_fLerp = progress * count - m_iFrame;
    // In every frame that shows it: the sound's own least interval keeps it from repeating.
    if (clip->FootstepAudio(m_iFrame)) ZRAudio::Play(m_FootstepAudioID, Object().Position());
    if (m_Renderer) {
        m_Renderer->mesh = clip->GetFrame(m_iFrame);
        m_Renderer->nextMesh =
            clip->GetFrame(clip->Looping ? (m_iFrame + 1) % count : std::min(m_iFrame + 1, count - 1));
        m_Renderer->blend = m_fLerp;
    }
    for (const auto& material : m_MtlInstances)
        if (material) material->SetFloat("_AnimBlend", m_fLerp);
}
