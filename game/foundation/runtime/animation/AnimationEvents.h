#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "game/presentation/audio/ZRAnimSFX.h"

class Image;
class NPCMissileLauncher;

// The receivers of the events that clips carry.

// On an enemy's model: effects, props that break, sounds and weapon cues, each chosen by its number in a list.
class ZRAnimationEventTrigger : public Component {
public:
    static void Describe(Fields<ZRAnimationEventTrigger>& f);

    void ActivateVFX(int vfx);
    void TriggerDestructable(int i);
    void DestroyMe();
    void AnimEventAudio(int i);
    void WeaponFire(const std::string& str);

    void OnCreated() override;

private:
    bool HasEntry(const char* list, size_t size, int index) const;

    std::vector<Ref<SceneObject>> m_VFX;
    std::vector<Ref<SceneObject>> m_destructibles;
    std::vector<ZRAnimSFX> m_SFX;

    Ref<NPCMissileLauncher> m_Carapace;
};

class ZRAnimationEventToggle : public Component {
public:
    static void Describe(Fields<ZRAnimationEventToggle>& f);

    void Toggle();
    void InverseToggle();

private:
    std::vector<Ref<SceneObject>> m_toggleOn;
    std::vector<Ref<SceneObject>> m_toggleOff;
};

// Hands a clip's end event to code.
class ZRAnimationFinishedEvent : public Component {
public:
    static void Describe(Fields<ZRAnimationFinishedEvent>& f);

    void SetFinishedCallback(std::function<void(int)> callback, bool clearCallbackAfterUse);
    void OnAnimFinishedEvent(int intParam);

private:
    std::function<void(int)> m_onAnimFinishedCallback;
    bool m_clearCallbackAfterUse = false;
};

// Has images drawn anew, on a clip's event or in every frame.
class ZRAnimEvent_UpdateSprites : public Component {
public:
    static void Describe(Fields<ZRAnimEvent_UpdateSprites>& f);

    void AnimEvent_UpdateSprites();
    void OnFrame(float dt) override;

private:
    std::vector<Ref<Image>> m_animatedImages;
    bool m_runEveryFrame = false;
};
