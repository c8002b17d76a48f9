#pragma once

#include <array>
#include <string>
#include <vector>

#include "game/combat/shots/Projectile.h"

// A beam that its weapon holds: each launch moves its ends, and it hurts what it meets in every frame.
class ProjectileLaser final : public Projectile {
public:
    static void Describe(Fields<ProjectileLaser>& f);

    void Launch(AttackableObject& parent, const Shot& shot) override;
    void StopFiring();  // back to the pool at once: forget it
    void SetVisible(bool enable);
    void UpdateBeam(Vec3 vFrom, Vec3 vTo);

    void OnFrame(float dt) override;

    Ref<SceneObject> MainObject;  // stretched along its x
    std::vector<Ref<Renderer>> Renderers;
    // The base speeds of its two layers, and the metres that one repeat of each covers.
    std::array<float, 4> DefaultFloatValues{0, 0, 10, 10};
    std::string ZRAudioID;
    // At this many frames per second a frame deals the attack's damage; shorter frames deal less. 0: every frame alike.
    float TunedFrameRate = 0;

private:
    HitRules GetHitRules() const override { return {.endsOnHit = false}; }
    void OnReached(Vec3 hitPoint) override { UpdateBeam(m_flight.from, hitPoint); }
    void SetUpMaterials(float length) const;

    Vec3 m_vAt;
    std::optional<float> m_defaultXScale;  // as authored
};
