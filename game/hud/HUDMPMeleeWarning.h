#pragma once

#include <vector>

#include "engine/math/Curve.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class CanvasGroup;
class Image;

// In a match, lines that close in on the opponent as it charges. Their colour says who leads in fury.
class HUDMPMeleeWarning final : public Component {
public:
    enum class AnimState { Off, WaitingForPadding, InProgress };

    static void Describe(Fields<HUDMPMeleeWarning>& f);

    void Init();
    // It sits on `highlight`, and runs as `moving` nears `endPoint`.
    void ShowAndAnimate(SceneObject* highlight, SceneObject* moving, Vec3 endPoint);
    void EndAndHideHUD();
    void EndAndHide() { EndAndHideHUD(); }
    void UpdateColor(float enemyFury, float playerFury);
    bool IsVisible() const;

    void OnLateFrame(float dt) override;

private:
    float Progress() const;  // below 0 until it is time to show
    void ShowUI(bool shown);
    void Animate(float progress, float dt);

    Ref<SceneObject> m_visibleRoot;  // with a CanvasGroup
    std::vector<Ref<Image>> m_lines, m_secondaryLines;
    Ref<CanvasGroup> m_secondaryLinesCanvas;
    Ref<SceneObject> m_rotationRoot;
    Ref<Image> m_centerIcon, m_centerGlow;
    float m_fractionPaddingStart = 0.4f;  // shares of the charge: before it shows, and after it is complete
    float m_fractionPaddingEnd = 0.015f;
    // Over its progress. Lengths are canvas units, the speed is degrees per second.
    Curve m_lineLengthCurve, m_lineWidthCurve, m_lineAlphaCurve, m_xPivotCurve, m_rotationSpeedCurve, m_iconScale,
        m_lineColorCurve, m_secondaryLinesLength, m_secondaryLinesAlpha;
    Curve m_keyColorBlendCurve;  // from the enemy's colour to the player's, over the player's share of all fury
    Color m_playerColor{0.08f, 0.47f, 0.74f};
    Color m_enemyColor{0.94f, 0.16f, 0.16f};

    Ref<CanvasGroup> m_alphaRoot;
    Ref<SceneObject> m_highlightTransform, m_targetRootTransform;
    Vec3 m_targetEndPoint;
    float m_initialSeparation = 0;  // metres
    bool m_initialised = false;
    AnimState m_animState = AnimState::Off;
    Color m_keyColor = Color::White();
};
