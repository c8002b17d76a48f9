#pragma once

#include <string>
#include <vector>

#include "engine/math/Curve.h"
#include "engine/math/Math.h"
#include "game/foundation/runtime/ZRPoolable.h"

class CanvasGroup;
class Image;
class TextLabel;

// The mark at the aim point. It closes in as the aim settles, takes a colour for the state of its weapon, and fades
// back into its pool when it is switched off. It moves in unscaled time.
class BaseCrosshair : public ZRPoolable {
public:
    struct State {
        bool active = false;
        Vec2 position;  // its local position, in canvas units
        bool showSurround = false;
        float colorLerp = 0;       // along the gradient; 1 also shows the label
        float overheatFactor = 0;  // 0 to 1: the spin slows and stutters
        float zoomTimer = -1;      // 0 large and clear to 1 small and solid
        std::string_view noAmmoID;
        bool deactivateImmediately = false;
    };

    static void Describe(Fields<BaseCrosshair>& f);

    void SetState(const State& state);
    virtual void SwitchOffBehaviour(bool immediate);

    void OnReturnToPool() override { m_life = {}; }
    void OnEnabled() override;
    void OnFrame(float dt) override;

protected:
    bool IsSwitchedOn() const { return m_life.active; }

private:
    struct Life {
        bool active = false;
        bool switchingOff = false;
        Vec2 position;
        float colorLerp = 0;
        float overheatFactor = 0;
        float zoomTimer = -1;
        float alpha = 0;
        float scale = 0;
        float rot = 0;       // degrees
        float rotSpeed = 0;  // half turns per second
    };

    void UpdateRotation(float dt);
    void Tint();

    Ref<CanvasGroup> m_CanvasGroup;
    Ref<Image> m_surroundWidget;  // shown while the cannon has a charge
    std::vector<Ref<Image>> m_aImages;
    ColorGradient m_Grad;
    Ref<TextLabel> m_NoAmmoText;
    bool Spin = false;
    Ref<SceneObject> RotationParent;
    float m_maxRotSpeed = 1.4f;  // half turns per second
    float m_minRotSpeed = 0.3f;  // half turns per second
    float m_fMaxRotJigger = 3;   // half turns per second
    float m_fRotAccel = 5;       // half turns per second squared

    Life m_life;
    std::string m_noAmmoID;  // that the label shows
};
