/*
 * Runs the screen of a weapon lesson and fits it to the way the player gives input: ordinary touch
 * or mouse, a pressed screen, or a television's remote. Enter and RefreshScreen both go through
 * SetupScreen, which puts up the hand, the first text, the picture and the objects of the right
 * variant. Process then moves the hand's clip and the ripples on each frame, and InternalBeginExit
 * fades the background out again. The setters in between place the hand, text, hole and crosshair.
 * The input method is asked afresh at each use, so the variant can differ from one call to the
 * next.
 */
#include "game/hud/tutorials/UIScreen_Tutorial_Weapon.h"

#include "engine/animation/AnimationClip.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/assets/Assets.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/RawImage.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/render/Screen.h"
#include "engine/render/Texture.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/ZRTextStringID.h"
#include "game/hud/TutorialHUD.h"
#include "game/presentation/input/ForceTouchProcessor.h"
#include "game/ui/input/ControlsManager.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "game/ui/widgets/ZRUIKeepOnScreen.h"

void UIScreen_Tutorial_Weapon::ForceTouchBits::Describe(Fields<ForceTouchBits>& f) {
    FIELD(m_mainInstructionalString);
    FIELD(m_stringIDForOther);
    FIELD(m_stringIDFor3DTouch);
    FIELD(m_Anim_3DTouch);
    FIELD(m_fingers_3DTouch);
}

void UIScreen_Tutorial_Weapon::TvosStringOverrides::Describe(Fields<TvosStringOverrides>& f) {
    FIELD(m_localisationRef);
    FIELD(m_locOverrideID);
}

void UIScreen_Tutorial_Weapon::TvosRemoteAssetContainer::Describe(Fields<TvosRemoteAssetContainer>& f) {
    FIELD(OnActivate);
    FIELD(m_locOverrides);
    // The loops over the lists marked Required use their entries without a null test. m_infoTexts
    // is not marked, and ShowInfoText skips its gaps.
    FIELD(m_itemsToEnable).Required();
    FIELD(m_itemsToDisable).Required();
}

void UIScreen_Tutorial_Weapon::Describe(Fields<UIScreen_Tutorial_Weapon>& f) {
    f.Base<UIScreen>();
    FIELD(TutorialNodeHandTransform);
    FIELD(TutorialNodeTextTransform);
    FIELD(m_AnimationActive);
    FIELD(m_Anim);
    FIELD(m_AnimClip);
    FIELD(m_AnimName);
    FIELD(m_fingers);
    FIELD(m_ShowFingersOnEnable);
    FIELD(m_RippleAnims).Required();
    FIELD(m_infoTexts);
    FIELD(m_infoTextsFrame);
    FIELD(m_useBlurredBackground);
    FIELD(m_CrosshairRectTransform);
    FIELD(m_aCrossHairImageBits).Required();
    FIELD(m_CrosshairOriginalColor);
    FIELD(m_WeaponKnightImage);
    FIELD(m_weaponKnightImagePath);
    FIELD(m_use3DTouchAlternatives);
    FIELD(m_3DTouchBits);
    FIELD(m_useTvosRemoteAlternative);
    FIELD(m_tvosAssets);
}

// As gives null for a screen of another class, so a caller has to test the result even while some
// screen is up.
UIScreen_Tutorial_Weapon* UIScreen_Tutorial_Weapon::Current() {
    const ZRUIScreen* screen = ZRUIScreenManager::GetInstance().GetCurrentScreen();
    return screen ? screen->As<UIScreen_Tutorial_Weapon>() : nullptr;
}

UIScreen_Tutorial_Weapon* UIScreen_Tutorial_Weapon::Upcoming() {
    const ZRUIScreen* screen = ZRUIScreenManager::GetInstance().GetNextScreen();
    return screen ? screen->As<UIScreen_Tutorial_Weapon>() : nullptr;
}

bool UIScreen_Tutorial_Weapon::UseMouseAnims() { return ZR::ControlsManager::State().MouseInUse(); }

// A mouse in use overrides the pressure variant, even where pressing is possible.
bool UIScreen_Tutorial_Weapon::UsePressureGridAnims() {
    return ZR::ControlsManager::OnOrEmulatingIOS() && ForceTouchProcessor::ForceTouchActive() && !UseMouseAnims();
}

bool UIScreen_Tutorial_Weapon::UseTvosRemoteSetup() const {
    return m_useTvosRemoteAlternative && ZR::ControlsManager::OnOrEmulatingTVOS();
}

void UIScreen_Tutorial_Weapon::Enter() {
    UIScreen::Enter();
    SetupScreen();
}

// May run again on a screen that is already up, through RefreshScreen or a resumed application. It
// then goes back to the first text, whatever stage was showing.
void UIScreen_Tutorial_Weapon::SetupScreen() {
    if (m_ShowFingersOnEnable) ShowFingers();
    ShowInfoText(0);
    ShowWeaponKnightImage();
    if (UseTvosRemoteSetup())
        SetupTvosAssets();
    else
        SetupDefaultOrForceTouchAssets();
    if (auto* hole = TutorialBackgroundWithHole::GetInstance(); hole && m_useBlurredBackground) hole->FadeIn();
}

// Disabling comes first, so an object on both lists ends up active. OnActivate is sent last, when
// its listeners find the objects already switched.
void UIScreen_Tutorial_Weapon::SetupTvosAssets() {
    for (SceneObject* item : m_tvosAssets.m_itemsToDisable) item->SetActive(false);
    for (SceneObject* item : m_tvosAssets.m_itemsToEnable) item->SetActive(true);
    m_tvosAssets.OnActivate.Emit();
}

void UIScreen_Tutorial_Weapon::SetupDefaultOrForceTouchAssets() {
    // False whenever m_use3DTouchAlternatives is off, so a screen without alternatives keeps its
    // ordinary clip even on a device that feels pressure.
    const bool byPressure = ShowsPressureVariant();
    if (m_use3DTouchAlternatives) {
        SceneUtil::SetActive(m_fingers, !byPressure);
        if (m_CrosshairRectTransform) m_CrosshairRectTransform->SetActive(!byPressure);
        if (m_3DTouchBits.m_Anim_3DTouch) m_3DTouchBits.m_Anim_3DTouch->Object().SetActive(byPressure);
    }
    if (!m_Anim) return;
    m_Anim->SetEnabled(m_AnimationActive && !byPressure);
    // The clip is added under m_AnimName before Play asks for that name. Process passes the same
    // name on to keep it moving.
    if (!m_Anim->IsEnabled() || !m_AnimClip) return;
    m_Anim->AddClip(m_AnimClip, m_AnimName);
    m_Anim->Play(m_AnimName);
}

void UIScreen_Tutorial_Weapon::InternalBeginExit(ZRUIScreenActivate eScreenActivate, ZRUIScreen* nextScreen) {
    UIScreen::InternalBeginExit(eScreenActivate, nextScreen);
    // The counterpart of the FadeIn in SetupScreen, under the same condition: a screen that did
    // not ask for the background leaves it alone.
    if (auto* hole = TutorialBackgroundWithHole::GetInstance(); hole && m_useBlurredBackground) hole->FadeOut();
}

void UIScreen_Tutorial_Weapon::Process(float fTimeStep) {
    UIScreen::Process(fTimeStep);
    // HideFingers stops the clip through m_animCurrentlyActive without touching the
    // m_AnimationActive setting. The ripples below go on regardless.
    if (m_AnimationActive && m_animCurrentlyActive && !UseTvosRemoteSetup())
        TutorialHUD::UpdateAnimation(m_Anim, m_AnimName, fTimeStep);
    for (ParticleEmitter* ripple : m_RippleAnims) ripple->Advance(fTimeStep);
}

// Takes pixels from the lower left and converts them twice. The hole wants shares of the screen:
// (960, 540) on 1920 by 1080 becomes (0.5, 0.5). The hand and text want canvas units: at 2 pixels
// per unit the same point is (480, 270). The hole is set first, so it moves even on a screen
// without those nodes.
void UIScreen_Tutorial_Weapon::SetTargetScreenPos(Vec2 screenPos, ETutorialBackgroundHoleScale scale,
                                                  bool forceBlurredBackground) {
    TutorialBackgroundWithHole* hole = TutorialBackgroundWithHole::GetInstance();
    if (hole && (m_useBlurredBackground || forceBlurredBackground)) hole->SetHolePos(screenPos / Screen::Size(), scale);
    if (!TutorialNodeHandTransform || !TutorialNodeTextTransform) return;
    const Vec2 place = screenPos / Canvas::RootOf(Object())->PixelsPerUnit();
    TutorialNodeHandTransform->SetAnchoredPosition(place);
    TutorialNodeTextTransform->SetDesiredPosition(place.x, place.y);
}

// Shows one of the two hands and puts the other away, so that a change of input method since the
// last call does not leave both up.
void UIScreen_Tutorial_Weapon::ShowFingers() {
    SceneUtil::SetActive(m_fingers, !ShowsPressureVariant());
    SceneUtil::SetActive(m_3DTouchBits.m_fingers_3DTouch, ShowsPressureVariant());
    m_animCurrentlyActive = true;
}

// Hides both hands, because the variant may have changed since one of them was shown.
void UIScreen_Tutorial_Weapon::HideFingers() {
    SceneUtil::SetActive(m_fingers, false);
    SceneUtil::SetActive(m_3DTouchBits.m_fingers_3DTouch, false);
    m_animCurrentlyActive = false;
}

// The lesson comes up in the middle of a fight, where nothing may wait for the disk.
void UIScreen_Tutorial_Weapon::OnLoaded() { m_heldPicture = Assets::Load<Texture>(m_weaponKnightImagePath); }

void UIScreen_Tutorial_Weapon::ShowWeaponKnightImage() {
    if (!m_WeaponKnightImage) return;
    m_WeaponKnightImage->SetEnabled(true);
    // A texture that is already set stays, so showing the picture again after
    // HideWeaponKnightImage loads nothing here.
    if (!m_WeaponKnightImage->GetTexture())
        m_WeaponKnightImage->SetTexture(Assets::Load<Texture>(m_weaponKnightImagePath));
}

void UIScreen_Tutorial_Weapon::HideWeaponKnightImage() {
    if (m_WeaponKnightImage) m_WeaponKnightImage->SetEnabled(false);
}

// Shows the text at this index and hides the others: with three texts, index 1 leaves the second
// one up. An index outside the list, such as -1, or one that meets a gap hides them all, and the
// frame with them, so no empty frame remains.
void UIScreen_Tutorial_Weapon::ShowInfoText(int index) {
    bool anyShown = false;
    for (int i = 0; i < std::ssize(m_infoTexts); ++i) {
        if (!m_infoTexts[i]) continue;
        m_infoTexts[i]->SetActive(i == index);
        anyShown |= i == index;
    }
    if (m_infoTextsFrame) m_infoTextsFrame->SetActive(anyShown);
    ApplyTextVariants();
}

void UIScreen_Tutorial_Weapon::ApplyTextVariants() {
    const auto rewrite = [](ZRTextStringID* text, const std::string& id) {
        // An empty id means that the text keeps the one it has.
        if (!text || id.empty()) return;
        text->SetStringID(id);
        text->RefreshTextFromStringID();
    };
    if (UseTvosRemoteSetup()) {
        for (const TvosStringOverrides& text : m_tvosAssets.m_locOverrides)
            rewrite(text.m_localisationRef, text.m_locOverrideID);
        return;
    }
    const ForceTouchBits& bits = m_3DTouchBits;
    if (!m_use3DTouchAlternatives || !bits.m_mainInstructionalString) return;
    // Both ids are needed. With one of them empty the text could be switched one way but not back,
    // so it is left as it is.
    if (bits.m_stringIDFor3DTouch.empty() || bits.m_stringIDForOther.empty()) return;
    // Set before rewrite, so that it already holds when the text is refreshed there. The pressure
    // text goes without input method variants.
    bits.m_mainInstructionalString->SetUseInputMethodVariants(!UsePressureGridAnims());
    rewrite(bits.m_mainInstructionalString,
            UsePressureGridAnims() ? bits.m_stringIDFor3DTouch : bits.m_stringIDForOther);
}

void UIScreen_Tutorial_Weapon::SetCrossHairPosition(Vec2 canvasPos) {
    if (!m_CrosshairRectTransform || !TutorialNodeHandTransform) return;
    m_CrosshairRectTransform->SetActive(true);
    // The crosshair hangs below the hand's node, so its local place is the distance from the hand.
    // With the hand at (400, 300), a target at (450, 280) gives (50, -20). The hand therefore has
    // to be placed first; moving it later carries the crosshair along.
    m_CrosshairRectTransform->SetLocalPosition(Vec3(canvasPos - TutorialNodeHandTransform->AnchoredPosition(), 0));
}

void UIScreen_Tutorial_Weapon::ResetCrosshairPosition() {
    if (!m_CrosshairRectTransform) return;
    SetCrossHairColor(ECrossHairColor::Original);
    m_CrosshairRectTransform->SetLocalPosition({});
    // SetCrossHairPosition switches the crosshair on in any variant; here the pressure variant,
    // which starts without one, loses it again.
    if (ShowsPressureVariant()) m_CrosshairRectTransform->SetActive(false);
}

void UIScreen_Tutorial_Weapon::SetCrossHairColor(ECrossHairColor color) {
    constexpr Color kGrey{0.5f, 0.5f, 0.5f};
    for (Image* image : m_aCrossHairImageBits)
        image->SetColor(color == ECrossHairColor::GrayedOut ? kGrey : m_CrosshairOriginalColor);
}
