#include "game/hud/TutorialHUD.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/assets/Assets.h"
#include "engine/canvas/RawImage.h"
#include "engine/data/Fields.h"
#include "engine/render/Screen.h"
#include "engine/render/Texture.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/runtime/tweeners/ZRTweens.h"
#include "game/foundation/text/GameText.h"
#include "game/foundation/text/ZRTextStringID.h"
#include "game/hud/HUD.h"
#include "game/mission/host/Game.h"
#include "game/ui/input/ControlsManager.h"

namespace tutorial_hud {
namespace {

bool UsesRemote() { return ZR::ControlsManager::OnOrEmulatingTVOS(); }

SceneObject* FormInUse(SceneObject* touch, SceneObject* remote) { return UsesRemote() && remote ? remote : touch; }

void ToggleAt(SceneObject* aid, bool shown, Vec2 screenPos) {
    SceneUtil::SetActive(aid, shown);
    const HUD* hud = HUD::GetInstance();
    if (aid && shown && hud) UIRect::Of(*aid).SetAnchoredPosition(hud->ScreenCoordsToCanvasCoords(screenPos));
}

ZRTweenAlpha* FadeIfShown(const SceneObject& aid) {
    return aid.IsActiveInHierarchy() ? aid.Get<ZRTweenAlpha>() : nullptr;
}

void LoadPicture(RawImage* image, const std::string& path) {
    if (image) image->SetTexture(Assets::Exists<Texture>(path) ? Assets::Load<Texture>(path) : nullptr);
}

}  // namespace
}  // namespace tutorial_hud

void TutorialHUD::Describe(Fields<TutorialHUD>& f) {
    f.Base<ZRUIScreen>();
    FIELD(m_LargeCentralDialog);
    FIELD(m_MultilineBelowCentreDialog);
    FIELD(m_LargeTopDialog);
    FIELD(m_InfoPanelOverTarget);
    FIELD(m_demoTextObj).Required();
    FIELD(m_tapToContinueObj).Required();
    FIELD(m_furyMetersTextBox);
    FIELD(m_fullscreenVignette).Required();
    FIELD(m_fullschreenVignetteText).Required();
    FIELD(m_tutorialBackgroundWithHole).Required();
    FIELD(m_TapOnMeleeIndicator).Required();
    FIELD(m_AnimatedMeleeIndicatorAnim).Required();
    FIELD(m_MeleeBarInteraction).Required();
    FIELD(m_MeleeBarInteraction_TVOS);
    FIELD(m_MeleeBarInteractionAnimName);
    FIELD(m_MeleeBarInteractionAnimName_TVOS);
    FIELD(m_MeleeKnightImageRoot).Required();
    FIELD(m_MeleeKnightRawImg);
    FIELD(m_MeleeKnightImageSrc);
    FIELD(m_ShieldInfo);
    FIELD(m_ShieldInfoWithoutTarget).Required();
    FIELD(m_ShieldInfoWithoutTarget_TVOS);
    FIELD(m_ShieldInfoWithoutTargetAnim);
    FIELD(m_ShieldInfoWithoutTargetAnim_TVOS);
    FIELD(m_ShieldInfoWithoutTargetAnimName);
    FIELD(m_ShieldInfoWithoutTargetAnimName_TVOS);
    FIELD(m_defaultGunAnimParent);
    FIELD(m_defaultGunAnimParent_TVOS);
    FIELD(m_BattleThermalCannonAnimParent);
    FIELD(m_BattleThermalCannonAnimParent_3DT);
    FIELD(m_BattleThermalCannonAnimParent_TVOS);
    FIELD(m_GatlingCannonAnimParent);
    FIELD(m_GatlingCannonAnimParent_3DT);
    FIELD(m_GatlingCannonAnimParent_TVOS);
    FIELD(m_CarapaceWeaponAnimPatrent);
    FIELD(m_CarapaceWeaponAnimPatrent_TVOS);
    FIELD(m_CarapaceWeaponInteractionAnim);
    FIELD(m_CarapaceWeaponInteractionAnim_TVOS);
    FIELD(m_CarapaceWeaponInteractionAnimmName);
    FIELD(m_CarapaceWeaponInteractionAnimmName_TVOS);
    FIELD(m_zoomTutorialArt_Pressure);
    FIELD(m_zoomTutorialArt_Keyboard);
    FIELD(m_zoomKnightImg);
    FIELD(m_zoomKnightImgSource);
    FIELD(m_pencilVsFingerPopup);
    FIELD(m_mouseVsFingerPopup);
    FIELD(m_pencilControlsReminder);
    FIELD(m_touchControlsReminder);
}

TutorialHUD* TutorialHUD::GetInstance() {
    const Game* game = Game::GetInstance();
    return game ? game->GetTutorialHUD() : nullptr;
}

void TutorialHUD::LateInit() {
    Object().SetActive(true);
    Reset();  // a scene that is loaded over a running mission has not tidied up
    m_MeleeBarInteractionAnim =
        tutorial_hud::FormInUse(m_MeleeBarInteraction, m_MeleeBarInteraction_TVOS)->Get<ClipPlayer>();
}

void TutorialHUD::Reset() {
    if (ZRTweenAlpha* fade = tutorial_hud::FadeIfShown(*m_fullscreenVignette)) fade->Reset();
    for (SceneObject* aid : Object().Children()) aid->SetActive(false);
    ToggleBackgroundWithHole(false);
}

// Texts

void TutorialHUD::ToggleUIText(SceneObject* target, bool shown, std::string_view textID, int argument) {
    SceneUtil::SetActive(target, shown);
    ZRTextStringID* text = target && shown ? target->GetBelow<ZRTextStringID>() : nullptr;
    if (!text) return;
    text->SetStringID(textID);
    text->RefreshTextFromStringID();
    if (TextLabel* label = text->StyledTextObject(); label && argument != kNoArgument)
        label->SetText(Culture::Format(label->Text(), argument));
}

void TutorialHUD::ToggleLargeCentralDialog(bool shown, std::string_view textID, int argument) {
    ToggleUIText(m_LargeCentralDialog, shown, textID, argument);
}

void TutorialHUD::ToggleMultilineBelowCentreDialog(bool shown, std::string_view textID, int argument) {
    ToggleUIText(m_MultilineBelowCentreDialog, shown, textID, argument);
}

void TutorialHUD::ToggleLargeTopDialog(bool shown, std::string_view textID, int argument) {
    ToggleUIText(m_LargeTopDialog, shown, textID, argument);
}

void TutorialHUD::ToggleInfoDialogOverTarget(bool shown, Vec2 screenPos, std::string_view textID) {
    ToggleUIText(m_InfoPanelOverTarget, shown, textID);
    tutorial_hud::ToggleAt(m_InfoPanelOverTarget, shown, screenPos);
}

void TutorialHUD::ToggleFuryMeterTextBox(bool shown, std::string_view textID) {
    ToggleUIText(m_furyMetersTextBox, shown, textID);
}

void TutorialHUD::ToggleFullScreenVignette(bool shown, std::string_view textID) {
    if (shown) {
        m_fullscreenVignette->SetActive(true);
        m_fullschreenVignetteText->SetText(textID.empty() ? "" : GameText::ReplaceTokens(GameText::Get(textID)));
    }
    if (ZRTweenAlpha* fade = tutorial_hud::FadeIfShown(*m_fullscreenVignette)) fade->Play(shown);
}

void TutorialHUD::ToggleDemoText(bool shown) {
    m_demoTextObj->SetActive(shown);
    m_tapToContinueObj->SetActive(!shown);
}

void TutorialHUD::ToggleBackgroundWithHole(bool shown, Vec2 screenPos, ETutorialBackgroundHoleScale scale) {
    if (!shown) return m_tutorialBackgroundWithHole->Reset();
    m_tutorialBackgroundWithHole->SetHolePos(screenPos / Screen::Size(), scale);
    m_tutorialBackgroundWithHole->FadeIn();
}

// Weapons and shield

SceneObject* TutorialHUD::FingerAnimOf(TutorialWeaponType weapon) const {
    using tutorial_hud::FormInUse;
    const auto byPressure = [this](SceneObject* touch, SceneObject* pressure) {
        return m_weaponFingerAnimShownInPressureMode && pressure ? pressure : touch;
    };
    switch (weapon) {
    case TutorialWeaponType::ScorvaGun: return FormInUse(m_defaultGunAnimParent, m_defaultGunAnimParent_TVOS);
    case TutorialWeaponType::GatlingCannon:
        return FormInUse(byPressure(m_GatlingCannonAnimParent, m_GatlingCannonAnimParent_3DT),
                         m_GatlingCannonAnimParent_TVOS);
    case TutorialWeaponType::ThermalCannon:
    case TutorialWeaponType::BattleCannon:
        return FormInUse(byPressure(m_BattleThermalCannonAnimParent, m_BattleThermalCannonAnimParent_3DT),
                         m_BattleThermalCannonAnimParent_TVOS);
    case TutorialWeaponType::CarapaceWeapon:
        return FormInUse(m_CarapaceWeaponAnimPatrent, m_CarapaceWeaponAnimPatrent_TVOS);
    case TutorialWeaponType::Brennet: break;
    }
    return nullptr;
}

void TutorialHUD::ToggleWeaponFingerAnim(bool shown, Vec2 screenPos, TutorialWeaponType weapon) {
    if (shown) m_weaponFingerAnimShownInPressureMode = ZR::ControlsManager::State().TouchPressureActive();
    tutorial_hud::ToggleAt(FingerAnimOf(weapon), shown, screenPos);
}

void TutorialHUD::ToggleShieldTapInfo(bool shown, Vec2 screenPos) {
    tutorial_hud::ToggleAt(m_ShieldInfo, shown, screenPos);
}

void TutorialHUD::ToggleShieldTapInfoWithoutTarget(bool shown) {
    tutorial_hud::FormInUse(m_ShieldInfoWithoutTarget, m_ShieldInfoWithoutTarget_TVOS)->SetActive(shown);
}

// The duel

void TutorialHUD::SetLocalPositionTapOnMeleeIndicator(Vec2 fromCanvasCentre) {
    m_TapOnMeleeIndicator->SetLocalPosition(Vec3(fromCanvasCentre, 0));
}

void TutorialHUD::ToggleTapOnMeleeIndicator(bool shown) { m_TapOnMeleeIndicator->SetActive(shown); }

void TutorialHUD::ToggleAnimatedMeleeIndicatorAnim(bool shown) {
    ToggleDemoText(shown);
    m_AnimatedMeleeIndicatorAnim->SetActive(shown);
}

void TutorialHUD::ToggleMeleeBarInteraction(bool shown) {
    tutorial_hud::FormInUse(m_MeleeBarInteraction, m_MeleeBarInteraction_TVOS)->SetActive(shown);
}

// Lessons come up in the middle of a fight, where nothing may wait for the disk.
void TutorialHUD::OnLoaded() {
    m_heldPictures = {Assets::Load<Texture>(m_MeleeKnightImageSrc), Assets::Load<Texture>(m_zoomKnightImgSource)};
}

void TutorialHUD::LoadMeleeKnightImg() { tutorial_hud::LoadPicture(m_MeleeKnightRawImg, m_MeleeKnightImageSrc); }

void TutorialHUD::ToggleMeleeKnightImg(bool shown) { m_MeleeKnightImageRoot->SetActive(shown); }

// Zoom and controls

void TutorialHUD::LoadZoomKnightImg() { tutorial_hud::LoadPicture(m_zoomKnightImg, m_zoomKnightImgSource); }

void TutorialHUD::TogglePressureZoomTutorialElements(bool shown) {
    SceneUtil::SetActive(m_zoomTutorialArt_Pressure, shown);
}

void TutorialHUD::ToggleKeyboardZoomTutorialElements(bool shown) {
    SceneUtil::SetActive(m_zoomTutorialArt_Keyboard, shown);
}

void TutorialHUD::TogglePencilVersusFingerPopup(bool shown) { SceneUtil::SetActive(m_pencilVsFingerPopup, shown); }

void TutorialHUD::ToggleMouseVersusFingerPopup(bool shown) { SceneUtil::SetActive(m_mouseVsFingerPopup, shown); }

void TutorialHUD::TogglePencilControlsReminder(bool shown) { SceneUtil::SetActive(m_pencilControlsReminder, shown); }

void TutorialHUD::ToggleBasicTouchControlsReminder(bool shown) { SceneUtil::SetActive(m_touchControlsReminder, shown); }

// Clips

void TutorialHUD::UpdateAnimation(ClipPlayer* animation, std::string_view clip, float timeStep) {
    ClipState* state = animation ? animation->State(clip) : nullptr;
    if (!state) return;
    state->time += timeStep;
    state->enabled = true;
    animation->Sample();
    state->enabled = false;
}

void TutorialHUD::UpdateMeleeBarInteractionAnim(float timeStep) {
    const bool remote = tutorial_hud::UsesRemote();
    UpdateAnimation(m_MeleeBarInteractionAnim,
                    remote ? m_MeleeBarInteractionAnimName_TVOS : m_MeleeBarInteractionAnimName, timeStep);
}

void TutorialHUD::UpdateShieldTapInfoWithoutTargetAnim(float timeStep) {
    if (tutorial_hud::UsesRemote())
        UpdateAnimation(m_ShieldInfoWithoutTargetAnim_TVOS, m_ShieldInfoWithoutTargetAnimName_TVOS, timeStep);
    else
        UpdateAnimation(m_ShieldInfoWithoutTargetAnim, m_ShieldInfoWithoutTargetAnimName, timeStep);
}

void TutorialHUD::UpdateCarapaceWeaponInteractionAnim(float timeStep) {
    if (!tutorial_hud::UsesRemote())
        UpdateAnimation(m_CarapaceWeaponInteractionAnim, m_CarapaceWeaponInteractionAnimmName, timeStep);
    else if (!m_CarapaceWeaponInteractionAnimmName_TVOS.empty())
        UpdateAnimation(m_CarapaceWeaponInteractionAnim_TVOS, m_CarapaceWeaponInteractionAnimmName_TVOS, timeStep);
}
