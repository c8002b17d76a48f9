#pragma once

#include <string>
#include <vector>

#include "game/foundation/runtime/ZRPoolable.h"

class ParticleEmitter;

// Pooled particles with a sound, such as the sparks of a hit. It goes back when they are over.
class ParticleObject final : public ZRPoolable {
public:
    static void Describe(Fields<ParticleObject>& f);

    void OnAllocFromPool() override;
    void OnFrame(float dt) override;

    std::vector<Ref<ParticleEmitter>> m_Particles;
    std::string ZRAudioID;
};
