/*
 * Draws a warning that follows a charge. ShowAndAnimate stores the distance at the start, and each
 * late frame turns the distance left into a progress that drives the curves. Init has to run
 * first, since it finds the canvas group that Animate fades, and until then OnLateFrame does
 * nothing. UpdateColor only stores the key colour, which the next Animate applies. The warning
 * ends through EndAndHideHUD, called from outside or once either side has fallen.
 */
#include "game/hud/HUDMPMeleeWarning.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "game/combat/AttackableObject.h"
#include "game/hud/HUD.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"
#include "game/presentation/audio/ZRAudio.h"

void HUDMPMeleeWarning::Describe(Fields<HUDMPMeleeWarning>& f) {
    f.Base<Component>();
    FIELD(m_visibleRoot).Required();
    FIELD(m_lines).Required();
    FIELD(m_secondaryLines).Required();
    FIELD(m_secondaryLinesCanvas).Required();
    FIELD(m_rotationRoot).Required();
    FIELD(m_centerIcon).Required();
    FIELD(m_centerGlow).Required();
    FIELD(m_fractionPaddingStart);
    FIELD(m_fractionPaddingEnd);
    FIELD(m_lineLengthCurve);
    FIELD(m_lineWidthCurve);
    FIELD(m_lineAlphaCurve);
    FIELD(m_xPivotCurve);
    FIELD(m_rotationSpeedCurve);
    FIELD(m_iconScale);
    FIELD(m_lineColorCurve);
    FIELD(m_secondaryLinesLength);
    FIELD(m_secondaryLinesAlpha);
    FIELD(m_keyColorBlendCurve);
    FIELD(m_playerColor);
    FIELD(m_enemyColor);
}

void HUDMPMeleeWarning::Init() {
    UIRect::Of(Object()).SetAnchors({}, {});
    m_alphaRoot = m_visibleRoot->Get<CanvasGroup>();
    ShowUI(false);
    m_initialised = true;
}

void HUDMPMeleeWarning::ShowAndAnimate(SceneObject* highlight, SceneObject* moving, Vec3 endPoint) {
    m_highlightTransform = highlight;
    m_targetRootTransform = moving;
    m_targetEndPoint = endPoint;
    // Without a moving object the 0 is never used, because OnLateFrame returns before it asks for
    // progress.
    m_initialSeparation = moving ? glm::distance(endPoint, moving->Position()) : 0;
    m_animState = AnimState::WaitingForPadding;
    Object().SetActive(true);
    if (const Player* walker = Game::GetWalker(); walker && UnitOf(walker->GetRef()))
        ZRAudio::Play("Player_DmgImminent", walker->GetPosition());
}

void HUDMPMeleeWarning::EndAndHideHUD() {
    m_animState = AnimState::Off;
    if (m_initialised) ShowUI(false);
}

void HUDMPMeleeWarning::ShowUI(bool shown) {
    m_visibleRoot->SetActive(shown);
    for (Image* line : m_lines) line->SetEnabled(shown);
}

bool HUDMPMeleeWarning::IsVisible() const { return m_visibleRoot->IsActiveInHierarchy(); }

void HUDMPMeleeWarning::UpdateColor(float enemyFury, float playerFury) {
    constexpr float kWhiteWhenEven = 0.4f;
    const float all = enemyFury + playerFury;
    // No fury on either side counts as an even share, which also avoids a division by zero.
    const float share = all > 0 ? Math::Clamp01(playerFury / all) : 0.5f;
    const Color color = Math::Lerp(m_enemyColor, m_playerColor, m_keyColorBlendCurve.Evaluate(share));
    // White is strongest when both are even: a share of 0.5 takes 0.4 of white, 0.75 takes 0.2,
    // and 0 or 1 takes none.
    m_keyColor = Math::Lerp(color, Color::White(), (1 - 2 * std::abs(share - 0.5f)) * kWhiteWhenEven);
}

float HUDMPMeleeWarning::Progress() const {
    const float left = glm::distance(m_targetEndPoint, m_targetRootTransform->Position());
    // A charge from 20 metres with 10 left has covered 0.5. With paddings of 0.4 and 0.015 that
    // gives 0.1 / 0.585, a progress of about 0.17.
    const float covered = Math::InverseLerp(m_initialSeparation, 0, left);
    if (covered < m_fractionPaddingStart) return -1;
    return Math::InverseLerp(m_fractionPaddingStart, 1 - m_fractionPaddingEnd, covered);
}

void HUDMPMeleeWarning::OnLateFrame(float dt) {
    if (!m_initialised || !m_targetRootTransform || !m_highlightTransform) return;
    // Once either has been felled, no duel follows, and perhaps no order that ends the charge.
    const auto* rival = m_targetRootTransform->Get<AttackableObject>();
    const Player* knight = Game::GetWalker();
    if ((rival && rival->IsDead()) || (knight && knight->HasFallen())) return EndAndHideHUD();
    switch (m_animState) {
    case AnimState::Off: return;
    case AnimState::WaitingForPadding:
        // Leaves the switch but not the method, so the position is kept up while the lines are
        // still hidden.
        if (Progress() < 0) break;
        ShowUI(true);
        m_animState = AnimState::InProgress;
        // The frame that first shows the lines must also animate them, or they would appear with
        // the sizes and colours of the last charge.
        [[fallthrough]];
    case AnimState::InProgress: Animate(Progress(), dt); break;
    }
    UIRect::Of(Object()).SetAnchoredPosition(HUD::WorldToCanvas(m_highlightTransform->Position()));
}

void HUDMPMeleeWarning::Animate(float progress, float dt) {
    constexpr float kPaleShare = 0.7f;  // of the key colour, in the secondary lines and the glow
    const Color pale = Math::Lerp(Color::White(), m_keyColor, kPaleShare);
    for (Image* line : m_lines) {
        UIRect& rect = line->GetRect();
        rect.SetPivot({m_xPivotCurve.Evaluate(progress), rect.Pivot().y});
        rect.SetSizeDelta({m_lineLengthCurve.Evaluate(progress), m_lineWidthCurve.Evaluate(progress)});
        line->SetColor(Math::Lerp(Color::White(), m_keyColor, m_lineColorCurve.Evaluate(progress)));
    }
    for (Image* line : m_secondaryLines) {
        line->GetRect().SetSize(Axis::Horizontal, m_secondaryLinesLength.Evaluate(progress));
        line->SetColor(pale);
    }
    // The turn adds up from frame to frame, hence the dt. Everything else here is set anew from
    // the progress and the key colour.
    m_rotationRoot->Turn(Math::AngleAxis(m_rotationSpeedCurve.Evaluate(progress) * dt, Math::kForward));
    m_secondaryLinesCanvas->SetAlpha(m_secondaryLinesAlpha.Evaluate(progress));
    m_alphaRoot->SetAlpha(m_lineAlphaCurve.Evaluate(progress));
    m_centerIcon->Object().SetLocalScale(Vec3(Vec2(m_iconScale.Evaluate(progress)), 1));
    m_centerIcon->SetColor(m_keyColor);
    m_centerGlow->SetColor(pale);
}
