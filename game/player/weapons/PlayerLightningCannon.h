#pragma once

#include <string>

#include "game/player/weapons/PlayerCannon.h"

// Each charge is a salvo of lightning pulses, which stay joined to the barrel while a light flickers there.
class PlayerLightningCannon final : public PlayerBurstCannon {
public:
    static constexpr int s_pulsesPerCharge = 6;

    static void Describe(Fields<PlayerLightningCannon>& f);

private:
    void Init(int capacity, float timePerShotReloaded) override;
    void FireShot() override;
    void UpdateBurst(float dt) override;

    void FirePulse();
    void UpdateLightSource();

    std::string m_FirePulseID;  // a sound
    Ref<ZRPointLight> m_LightSource;
    Ref<SceneObject> m_multiplayerProjectileTemplate;
    float m_fChargeDuration = 1;  // seconds of one salvo

    int m_pulsesRemaining = 0;
    float m_timeToNextPulse = 0;
    float m_lightFlickerTimer = 0;
    float m_baseLightIntensity = 1;
    float m_lightIntensity = 0;  // 0 to 1
    bool m_isMultiplayer = false;
};
