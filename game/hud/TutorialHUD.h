#pragma once

#include <memory>
#include <string>

#include "engine/math/Math.h"
#include "game/hud/TutorialBackgroundWithHole.h"
#include "game/hud/tutorials/TutorialWeaponType.h"
#include "game/ui/screens/ZRUIScreen.h"

class ClipPlayer;
class RawImage;
class Texture;
class TextLabel;

// All the aids that tutorials lay over a mission: texts, hands, pictures, and the backdrop with its hole. The
// tutorials' steps say when. Screen positions are pixels from the lower left.
//
// Each of its children is an aid that stays hidden until a step shows it.
// One ending in _3DT is for a screen that feels pressure, and one in _TVOS for a television's remote; where the
// scene has none, the plain one serves.
class TutorialHUD final : public ZRUIScreen {
public:
    static constexpr int kNoArgument = -1;

    static void Describe(Fields<TutorialHUD>& f);
    static TutorialHUD* GetInstance();  // the running mission's

    void LateInit();
    void Reset();  // hides every aid and the hole

    // Texts. The argument is their {0}.
    void ToggleLargeCentralDialog(bool shown, std::string_view textID = {}, int argument = kNoArgument);
    void ToggleMultilineBelowCentreDialog(bool shown, std::string_view textID = {}, int argument = kNoArgument);
    void ToggleLargeTopDialog(bool shown, std::string_view textID = {}, int argument = kNoArgument);
    static void ToggleUIText(SceneObject* target, bool shown, std::string_view textID, int argument = kNoArgument);
    void ToggleInfoDialogOverTarget(bool shown, Vec2 screenPos = {}, std::string_view textID = {});
    void ToggleFuryMeterTextBox(bool shown, std::string_view textID = {});
    void ToggleFullScreenVignette(bool shown, std::string_view textID = {});
    void ToggleDemoText(bool shown);  // or else "tap to continue"

    void ToggleBackgroundWithHole(bool shown, Vec2 screenPos = {},
                                  ETutorialBackgroundHoleScale scale = ETutorialBackgroundHoleScale::Big);

    // Weapons and shield.
    void ToggleWeaponFingerAnim(bool shown, Vec2 screenPos, TutorialWeaponType weapon);
    void ToggleShieldTapInfo(bool shown, Vec2 screenPos = {});
    void ToggleShieldTapInfoWithoutTarget(bool shown);

    // The duel.
    void SetLocalPositionTapOnMeleeIndicator(Vec2 fromCanvasCentre);
    void ToggleTapOnMeleeIndicator(bool shown);
    void ToggleAnimatedMeleeIndicatorAnim(bool shown);
    void ToggleMeleeBarInteraction(bool shown);
    void LoadMeleeKnightImg();
    void ToggleMeleeKnightImg(bool shown);

    // Zoom and controls.
    void LoadZoomKnightImg();
    void TogglePressureZoomTutorialElements(bool shown);
    void ToggleKeyboardZoomTutorialElements(bool shown);
    void TogglePencilVersusFingerPopup(bool shown);
    void ToggleMouseVersusFingerPopup(bool shown);
    void TogglePencilControlsReminder(bool shown);
    void ToggleBasicTouchControlsReminder(bool shown);

    // The steps move these clips themselves, since the game's time mostly stands still for them.
    void UpdateMeleeBarInteractionAnim(float timeStep);
    void UpdateShieldTapInfoWithoutTargetAnim(float timeStep);
    void UpdateCarapaceWeaponInteractionAnim(float timeStep);
    static void UpdateAnimation(ClipPlayer* animation, std::string_view clip, float timeStep);

    void OnLoaded() override;

private:
    SceneObject* FingerAnimOf(TutorialWeaponType weapon) const;

    Ref<SceneObject> m_LargeCentralDialog, m_MultilineBelowCentreDialog, m_LargeTopDialog, m_InfoPanelOverTarget;
    Ref<SceneObject> m_demoTextObj, m_tapToContinueObj, m_furyMetersTextBox;
    Ref<SceneObject> m_fullscreenVignette;  // with a ZRTweenAlpha
    Ref<TextLabel> m_fullschreenVignetteText;
    Ref<TutorialBackgroundWithHole> m_tutorialBackgroundWithHole;

    Ref<SceneObject> m_TapOnMeleeIndicator;  // its parent's origin is the middle of the canvas
    Ref<SceneObject> m_AnimatedMeleeIndicatorAnim;
    Ref<SceneObject> m_MeleeBarInteraction, m_MeleeBarInteraction_TVOS;
    std::string m_MeleeBarInteractionAnimName = "Tutorial_MeleeInputAnim", m_MeleeBarInteractionAnimName_TVOS;
    Ref<SceneObject> m_MeleeKnightImageRoot;
    Ref<RawImage> m_MeleeKnightRawImg;
    std::string m_MeleeKnightImageSrc;  // a texture's path

    Ref<SceneObject> m_ShieldInfo;
    Ref<SceneObject> m_ShieldInfoWithoutTarget, m_ShieldInfoWithoutTarget_TVOS;
    Ref<ClipPlayer> m_ShieldInfoWithoutTargetAnim, m_ShieldInfoWithoutTargetAnim_TVOS;
    std::string m_ShieldInfoWithoutTargetAnimName = "Tutorial_Shield_Finger", m_ShieldInfoWithoutTargetAnimName_TVOS;

    Ref<SceneObject> m_defaultGunAnimParent, m_defaultGunAnimParent_TVOS;
    Ref<SceneObject> m_BattleThermalCannonAnimParent, m_BattleThermalCannonAnimParent_3DT,
        m_BattleThermalCannonAnimParent_TVOS;
    Ref<SceneObject> m_GatlingCannonAnimParent, m_GatlingCannonAnimParent_3DT, m_GatlingCannonAnimParent_TVOS;
    Ref<SceneObject> m_CarapaceWeaponAnimPatrent, m_CarapaceWeaponAnimPatrent_TVOS;
    Ref<ClipPlayer> m_CarapaceWeaponInteractionAnim, m_CarapaceWeaponInteractionAnim_TVOS;
    std::string m_CarapaceWeaponInteractionAnimmName = "Tutorial_CarapaceWeapon_Finger",
                m_CarapaceWeaponInteractionAnimmName_TVOS;

    Ref<SceneObject> m_zoomTutorialArt_Pressure, m_zoomTutorialArt_Keyboard;
    Ref<RawImage> m_zoomKnightImg;
    std::string m_zoomKnightImgSource;
    std::vector<std::shared_ptr<Texture>> m_heldPictures;  // of these two paths
    Ref<SceneObject> m_pencilVsFingerPopup, m_mouseVsFingerPopup, m_pencilControlsReminder, m_touchControlsReminder;

    Ref<ClipPlayer> m_MeleeBarInteractionAnim;
    bool m_weaponFingerAnimShownInPressureMode = false;
};
