#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/math/Curve.h"
#include "engine/scene/Component.h"
#include "game/combat/AttackInfo.h"

class AttackDef;
class ParticleEmitter;

// Watches the feet of a large walker: plays their sounds, raises dust where they land, and crushes what is underfoot.
class FootstepAudio final : public Component {
public:
    static void Describe(Fields<FootstepAudio>& f);

    // Steps grow quieter as a march goes on. This takes them back to the start of the volume curve within a second.
    void ResetAudioToMax();
    void ApplyStompDamage(Vec3 footPos, int playerLevel);
    void SetThresholds(float down, float up) { m_DownThreshold = down, m_UpThreshold = up; }  // metres above the body

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    struct FootstepState {
        bool m_bUp = false;
    };

    void WatchFoot(int index);
    void Stomp(float dt);
    Routine RewindVolume();

    std::string m_StepDownSoundID = "Player_StepDown";
    std::string m_StepUpSoundID = "Player_StepUp";
    std::vector<Ref<SceneObject>> m_Feet;
    std::vector<Ref<ParticleEmitter>> m_stompParticles;  // one for each foot; there may be gaps
    float m_DownThreshold = 0.15f;                       // metres above the body's origin
    float m_UpThreshold = 0.3f;                          // metres above the body's origin
    Curve m_VolumeCurve = Curve::Constant(1);            // over the progress
    float m_VolCurveStep = 0.07f;                        // progress for each step
    float m_cameraDip = 0;                               // metres by which a step jolts the camera down
    std::shared_ptr<AttackDef> m_FootImpactDamage;
    FactionType m_footFaction = FactionType::Duskwarden;
    float m_timeBetweenDamageTicks = 0.1f;  // seconds

    std::vector<FootstepState> m_State;
    bool m_bMelee = false;
    float m_VolCurrentProgr = 0;
    AttackInfo m_attackInfo;
    int m_iAdvancingFoot = 0;
    float m_timeToNextDamageTick = 0;
    int m_footOwnerLevel = 0;
};
