#pragma once

#include "engine/core/Signal.h"
#include "engine/scene/Component.h"

// Gives a frame step to code that has no scene object of its own. Exactly one lives in the persistent scene; what is
// registered is static and outlives scene changes.
class ZRGameUpdate final : public Component {
public:
    using Action = std::function<void()>;

    static void Describe(Fields<ZRGameUpdate>& f);
    static constexpr int kStepOrder = -200;

    static void RunOnMainThread(Action action);  // from any thread; it runs once, at the next step
    static Signal<>& OnUpdate();                 // every frame, after the handed-over work
    // Once, in the first frame by which more than that much unscaled time has passed. It cannot be cancelled, so the
    // action holds Refs, not pointers.
    static void In(float seconds, Action action);

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    static inline Ref<ZRGameUpdate> s_Instance;
};
