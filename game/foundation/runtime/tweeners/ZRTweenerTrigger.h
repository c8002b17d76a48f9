#pragma once

#include <string>

#include "engine/scene/Component.h"

class ParticleEmitter;

// Something that a tweener sets off once a play, when its progress first reaches a point.
struct ZRTweenerTrigger {
    static void Describe(Fields<ZRTweenerTrigger>& f);
    virtual ~ZRTweenerTrigger() = default;
    virtual void TriggerNow() = 0;

    float AtProgress = 0;
    bool Pending = true;
};

struct ZRTweenerTriggerSFX : ZRTweenerTrigger {
    static void Describe(Fields<ZRTweenerTriggerSFX>& f);
    void TriggerNow() override;

    std::string m_clipID;
    float m_volume = 1;
};

struct ZRTweenerTriggerPFX : ZRTweenerTrigger {
    static void Describe(Fields<ZRTweenerTriggerPFX>& f);
    void TriggerNow() override;

    Ref<ParticleEmitter> m_particleSystem;
};
