#pragma once

#include <memory>
#include <vector>

#include "game/combat/AttackableObject.h"

class AnimationClip;

// A prop that breaks as a whole: its model gives way to one in pieces, which a clip throws apart.
class AttackableSceneryItem : public AttackableObject {
public:
    static void Describe(Fields<AttackableSceneryItem>& f);

    // Shows it breaking. Without an attack that is all: it stays on the field and can still be killed.
    virtual void Trigger(const AttackInfo* attack);
    void PlayRandomDefaultDamageAnim() { PlayRandomClip(m_DefaultDamageAnimClips); }
    void PlayRandomHeavyDamageAnim() { PlayRandomClip(m_HeavyDamageAnimClips); }

    AttackableLockType BaseType() const override { return m_CarapaceLockType; }
    void OnKilled(const AttackInfo* attack) override;

    void OnFirstFrame() override;
    void OnFrame(float dt) override;

    Ref<SceneObject> m_SwapMesh;         // the whole one
    Ref<SceneObject> m_LeaveBehindMesh;  // what stays
    Ref<SceneObject> m_ChunksTemplate;   // the one in pieces, with a ClipPlayer
    std::vector<std::shared_ptr<AnimationClip>> m_DefaultDamageAnimClips;
    std::vector<std::shared_ptr<AnimationClip>> m_HeavyDamageAnimClips;  // for attacks that splash
    bool m_dissolveChunks = false;
    float m_minDissolveDelay = 2;  // seconds, both
    float m_maxDissolveDelay = 6;
    std::vector<Ref<SceneObject>> m_explosionTemplates;
    std::vector<Ref<SceneObject>> m_explosionLocations;  // for each of those; without one, its own place
    AttackableLockType m_CarapaceLockType = AttackableLockType::Default;

private:
    struct SceneryDebrisChunk {
        Ref<Renderer> m_renderer;
        float m_timeToLive = 0;  // seconds
    };

    void SetUp();
    void ShowBroken(bool broken) const;
    void FindChunksRecursive(const SceneObject& root);
    void PlayRandomClip(const std::vector<std::shared_ptr<AnimationClip>>& clips) const;

    bool m_setUp = false;
    bool m_triggered = false;
    std::vector<SceneryDebrisChunk> m_chunks;
};
