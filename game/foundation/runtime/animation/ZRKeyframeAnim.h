#pragma once

#include "engine/scene/Component.h"
#include "game/foundation/runtime/animation/ZRKeyframeAnimSet.h"

class Material;
class MorphRenderer;

// Animates one of a crowd without joints: it swaps its object's mesh for each baked keyframe, and tells the material
// by "_AnimBlend" how far it is towards the next.
class ZRKeyframeAnim : public Component {
public:
    static void Describe(Fields<ZRKeyframeAnim>& f);

    void Play(int iClipIdx, bool bReversed = false);  // reversed, it starts at one second, whatever its length
    void Stop();
    void Pause(bool bPaused) { m_bPaused = bPaused; }
    bool IsPlaying() const { return m_CurrentClip != nullptr; }
    void JumpToRandomPos();
    float GetTimeAsPercentage() const;  // 1 at the clip's length

    // -1 for an id that the set lacks.
    int FindClip(std::string_view strID, bool bAssertIfNotFound = false) const;
    int FindTrackedBone(std::string_view strID, bool bAssertIfNotFound = false) const;
    ZRKeyframeAnimBoneTranform GetTrackedBoneTransform(int iBoneIdx) const;  // in the object's own space

    void SetMaterials(std::vector<std::shared_ptr<Material>> materials) { m_MtlInstances = std::move(materials); }

    void OnCreated() override;
    void OnLateFrame(float dt) override;

    std::shared_ptr<ZRKeyframeAnimSet> m_AnimSet;
    float Speed = 1;
    bool ManuallySetMaterials = false;
    std::string m_FootstepAudioID;

    int CurrentIndex = -1;  // of the clip last started

private:
    void Set(std::shared_ptr<const ZRKeyframeAnimClip> clip, float time);

    std::shared_ptr<const ZRKeyframeAnimClip> m_CurrentClip;
    Ref<MorphRenderer> m_Renderer;
    std::vector<std::shared_ptr<Material>> m_MtlInstances;
    float m_fTimer = 0;  // seconds
    float m_fDirection = 1;
    int m_iFrame = 0;
    float m_fLerp = 0;
    bool m_bPaused = false;
};
