#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/math/Math.h"
#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

class Font;
class ZRKeyframeAnim;

// Each of these tries one feature of the engine by itself, in its scene of assets/scenes/dev/.

// Gives a clean start, and copies texts that were drawn wrongly so that the two can be compared.
class QXTest final : public Component {
public:
    static void Describe(Fields<QXTest>& f);

    void SaveBadText(SceneObject* text) { badTextObject.emplace_back(text); }

    void OnCreated() override;
    void OnFrame(float dt) override;

    bool copyBadText = false;  // acts once

private:
    static inline Ref<QXTest> instance;

    std::vector<Ref<SceneObject>> badTextObject;
    bool testingInProgress = false;
    bool deleteBadFiles = false;  // the saved game among them
    std::shared_ptr<Font> backupFont;
};

// Sets off a pooled effect again and again.
class EffectTestWorld final : public Component {
public:
    static void Describe(Fields<EffectTestWorld>& f);

    void OnFirstFrame() override;
    void OnFrame(float dt) override;

private:
    Ref<SceneObject> m_explosionPrefab;
    Vec3 m_spawnPos{0};
    float m_loopTime = 5;  // seconds

    float m_timer = 0;
};

// Follows a tracked bone of a keyframe animation, whose first clip it starts if none is playing.
class AttachmentTest final : public Component {
public:
    static constexpr int kStepOrder = 1;  // after the animation
    static void Describe(Fields<AttachmentTest>& f);

    void OnFirstFrame() override;
    void OnLateFrame(float dt) override;

private:
    std::string BoneID;
    Ref<ZRKeyframeAnim> KFAnimation;
};

// Marks a place in its scene, and does nothing.
class Demo_AimingBlur final : public Component {
public:
    static void Describe(Fields<Demo_AimingBlur>& f);
};

namespace dev {

// A record with a field of each plain kind, to try reading and writing on.
struct Test {
    static void Describe(Fields<Test>& f);

    int x = 10;
    float y = 20.56f;
    std::string s = "Hello World";
};

}  // namespace dev
