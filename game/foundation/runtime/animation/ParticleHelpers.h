#pragma once

#include <vector>

#include "engine/scene/Component.h"

class ParticleEmitter;

// Plays its object's particles so that they also show, and move, while the game is paused.
class ZRPauseFriendlyParticleSystem : public Component {
public:
    static void Describe(Fields<ZRPauseFriendlyParticleSystem>& f);

    void Play();
    bool IsPlaying() const;  // it has particles

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    Ref<ParticleEmitter> m_pfx;
    bool m_playing = false;
};

// Holds emitters back for some frames after each enabling, until their object has been put in its place.
class ZRDelayParticleEmission : public Component {
public:
    static void Describe(Fields<ZRDelayParticleEmission>& f);
    void OnEnabled() override;

private:
    Routine EmitLater();

    std::vector<Ref<ParticleEmitter>> m_particleSystems;
    int m_delayFrameCount = 3;
};
