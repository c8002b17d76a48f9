#pragma once

#include <string>
#include <vector>

#include "game/combat/shots/Projectile.h"

class Material;

// A bolt whose far end races out from the muzzle until it strikes or is out of range; then it fades.
class ProjectileBeam final : public Projectile {
public:
    static void Describe(Fields<ProjectileBeam>& f);

    void Launch(AttackableObject& parent, const Shot& shot) override;
    void SetVisible(bool enable);
    void UpdateBeam(Vec3 vFrom, Vec3 vTo);

    void OnCreated() override;
    void OnFrame(float dt) override;

    Ref<SceneObject> MainObject;  // stretched along its x
    std::vector<Ref<Renderer>> Renderers;
    float Speed = 10;      // metres per second
    float MaxRange = 500;  // metres
    float FadeSpeed = 2;   // of its full brightness, per second
    std::string ZRAudioID;

private:
    void OnReached(Vec3 hitPoint) override { UpdateBeam(m_flight.from, hitPoint); }
    void Grow(float dt);
    void Paint() const;

    struct Bolt {
        Vec3 head;
        float intensity = 1;
        Vec4 shaderControl{10, 2, 20, 0};
    } m_bolt;
    std::shared_ptr<Material> m_MtlInst;
};
