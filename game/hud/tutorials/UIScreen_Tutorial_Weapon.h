#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Math.h"
#include "game/hud/TutorialBackgroundWithHole.h"
#include "game/ui/screens/UIScreen.h"

class AnimationClip;
class ClipPlayer;
class Image;
class ParticleEmitter;
class RawImage;
class Texture;
class UIRect;
class ZRTextStringID;
class ZRUIKeepOnScreen;

enum class ECrossHairColor { Original, GrayedOut };

// A weapon lesson's screen: a hand that shows the gesture at the target, and a text for each stage. The
// TutorialScreenManager drives it. Since the game stands still meanwhile, it moves its hand and ripples itself.
class UIScreen_Tutorial_Weapon final : public UIScreen {
public:
    // What differs on a screen that feels pressure.
    struct ForceTouchBits {
        static void Describe(Fields<ForceTouchBits>& f);
        Ref<ZRTextStringID> m_mainInstructionalString;
        std::string m_stringIDForOther = "NO_ID", m_stringIDFor3DTouch = "NO_ID";
        Ref<ClipPlayer> m_Anim_3DTouch;
        Ref<SceneObject> m_fingers_3DTouch;
    };

    struct TvosStringOverrides {
        static void Describe(Fields<TvosStringOverrides>& f);
        Ref<ZRTextStringID> m_localisationRef;
        std::string m_locOverrideID = "NO_ID";
    };

    // What differs with a television's remote.
    struct TvosRemoteAssetContainer {
        static void Describe(Fields<TvosRemoteAssetContainer>& f);
        Event<> OnActivate;
        std::vector<TvosStringOverrides> m_locOverrides;
        std::vector<Ref<SceneObject>> m_itemsToEnable, m_itemsToDisable;
    };

    static void Describe(Fields<UIScreen_Tutorial_Weapon>& f);
    static UIScreen_Tutorial_Weapon* Current();   // none while another screen, or none, is current
    static UIScreen_Tutorial_Weapon* Upcoming();  // the one that is coming, or is up and not leaving

    void SetTargetScreenPos(Vec2 screenPos, ETutorialBackgroundHoleScale scale, bool forceBlurredBackground);
    void ShowFingers();
    void HideFingers();
    void ShowWeaponKnightImage();
    void HideWeaponKnightImage();
    void ShowInfoText(int index);
    void SetCrossHairPosition(Vec2 canvasPos);
    void ResetCrosshairPosition();
    void SetCrossHairColor(ECrossHairColor color);
    void RefreshScreen() { SetupScreen(); }

    static bool UseMouseAnims();
    static bool UsePressureGridAnims();
    bool UseTvosRemoteSetup() const;

    void Enter() override;
    void Process(float fTimeStep) override;
    void InternalBeginExit(ZRUIScreenActivate eScreenActivate, ZRUIScreen* nextScreen) override;
    void OnApplicationResumed() override {
        if (Upcoming() == this) Enter();  // or nobody would fade out its background any more
    }

    void OnLoaded() override;

private:
    bool ShowsPressureVariant() const { return m_use3DTouchAlternatives && UsePressureGridAnims(); }
    void SetupScreen();
    void SetupTvosAssets();
    void SetupDefaultOrForceTouchAssets();
    void ApplyTextVariants();

    Ref<UIRect> TutorialNodeHandTransform;  // both are anchored at the lower left
    Ref<ZRUIKeepOnScreen> TutorialNodeTextTransform;
    bool m_AnimationActive = false;
    Ref<ClipPlayer> m_Anim;
    std::shared_ptr<AnimationClip> m_AnimClip;
    std::string m_AnimName;
    Ref<SceneObject> m_fingers;
    bool m_ShowFingersOnEnable = true;
    std::vector<Ref<ParticleEmitter>> m_RippleAnims;
    std::vector<Ref<SceneObject>> m_infoTexts;  // by stage
    Ref<SceneObject> m_infoTextsFrame;
    bool m_useBlurredBackground = true;
    Ref<SceneObject> m_CrosshairRectTransform;  // below the hand's node; may be missing
    std::vector<Ref<Image>> m_aCrossHairImageBits;
    Color m_CrosshairOriginalColor{1, 0, 0};
    Ref<RawImage> m_WeaponKnightImage;
    std::string m_weaponKnightImagePath;
    std::shared_ptr<Texture> m_heldPicture;
    bool m_use3DTouchAlternatives = false;
    ForceTouchBits m_3DTouchBits;
    bool m_useTvosRemoteAlternative = false;
    TvosRemoteAssetContainer m_tvosAssets;

    bool m_animCurrentlyActive = true;
};
