#pragma once

#include "game/foundation/runtime/ZRPoolable.h"
#include "game/presentation/rendering/ZRPointLightData.h"

// A light that follows its object while it runs.
class ZRPointLight final : public Component {
public:
    static void Describe(Fields<ZRPointLight>& f);

    void OnEnabled() override;
    void OnFirstFrame() override { OnEnabled(); }  // the manager may have been created after it
    void OnDisabled() override;
    void OnFrame(float dt) override;

    ZRPointLightData LightData;
};

// A pooled light that fades out and then returns to its pool.
class ZRPointLightFlash final : public ZRPoolable {
public:
    static void Describe(Fields<ZRPointLightFlash>& f);

    void OnAllocFromPool() override;
    void OnReturnToPool() override { OnDisabled(); }
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame(float dt) override;

    float Duration = 0.5f;  // seconds
    float Intensity = 2;    // at first
    ZRPointLightData LightData;

private:
    void Shine();

    float m_fTimer = 1;  // down to 0
};
