#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/screens/knight/photo/PhotoModeAR_Placement.h"
#include "game/services/platform/SocialNetwork.h"
#include "game/services/platform/ZRSocialBinding.h"
#include "game/shell/frontend/UIFrontEndScreen.h"

class AspectFitter;
class Graphic;
class KnightPhotoCameraPanWidget;
class RawImage;
class Slider;
class TextLabel;
class Texture;
class ZRPhotoCapture;
class ZRUIDialogDefinition;

// A hint that shows while the photo mode of the player's room is in that state.
struct ArSearchModeToHelperString {
    static void Describe(Fields<ArSearchModeToHelperString>& f);

    PhotoModeAR_PlacementReticle::ArSearchMode m_arSearchMode =
        PhotoModeAR_PlacementReticle::ArSearchMode::SearchingForPlane;
    std::string m_headerStringId, m_descStringId;  // empty: none
};

// The player poses the knight, frames it by zoom, roll and pan, takes its photo with a flash, and keeps or shares it.
// While the panel with the photo or the one with the help is open, time stands still.
class UIScreen_KnightPhoto final : public UIFrontEndScreen {
public:
    static constexpr int k_numPoses = 6;
    static constexpr float k_postingFailedTimeout = 15;  // seconds
    static constexpr float k_cameraPanAmountFar = 5;     // degrees at a full stick, zoomed out
    static constexpr float k_cameraPanAmountNear = 10;   // and zoomed in

    struct SocialObject {
        std::string filename;
        ZRSocialBinding::ZRSocialService serviceType = ZRSocialBinding::ZRSocialService::None;
    };

    static void Describe(Fields<UIScreen_KnightPhoto>& f);
    static UIScreen_KnightPhoto* GetInstance() { return s_instance; }  // only while it is entered
    static bool IsSharingPanelActive();
    static bool IsInteractionHelpPanelActive();
    static const std::string& GetSocialPlatform();  // with which the photo is being shared; else empty

    void BeginEnter() override;
    void Enter() override;
    void Exit() override;

    // Composing
    void IncPose() { TurnToPose(m_currentPose + 1); }
    void DecPose() { TurnToPose(m_currentPose - 1); }
    void SetPose(int index, bool instant);
    Vec2 UpdateCameraPanValue(float timeStep);  // degrees
    void TakePhoto();
    void ShowInteractionHelpTrigger() {
        if (m_flash <= 0) ShowInteractionHelpPanel(true);  // it stops time, and the flash would stay before it
    }
    void HideInteractionHelpTrigger() { ShowInteractionHelpPanel(false); }
    void ShowInteractionHelpPanel(bool enable);

    // The panel with the photo
    void ShowSharingPanel(bool enable, std::shared_ptr<Texture> picture);
    void NotNowButton() { ShowSharingPanel(false, nullptr); }
    void EnablePleaseWaitState(bool enable);
    void SavePhoto();
    void SaveToPhotoAlbumSuccessOK() { ShowSharingPanel(false, nullptr); }
    static void SaveToPhotoAlbumSuccess();
    static void SaveToPhotoAlbumFail(std::string_view fileName);

    void PostPhoto_Facebook();
    void PostPhoto_Facebook_Confirm();
    static void PostPhoto_Facebook_OnGetPermissions();
    static void PostPhoto_Facebook_PostCallback(const SocialNetwork::Result& result);
    void PostPhoto_Facebook_ResultDialogDone() { ShowSharingPanel(false, nullptr); }

    void PostPhoto_Generic();
    void PostPhoto_Twitter_Social();
    void PostPhoto_Facebook_Social();
    void PostPhoto_SinaWeibo_Social();
    void PostPhoto_TencentWeibo_Social();
    static void SendToSocialSuccess();

    // The player's room
    void SetModelScale_Small();
    void SetModelScale_Medium();
    void SetModelScale_Large();
    void ActivateArMode();
    void DeactivateArMode();
    void UpdateSearchModeInfo(const ArSearchModeToHelperString& row);

    ZRPhotoCapture* GetCapture() const { return m_capture; }

    void OnFrame(float dt) override;
    void OnLateFrame(float dt) override;

private:
    using Objects = std::vector<Ref<SceneObject>>;
    using SearchMode = PhotoModeAR_PlacementReticle::ArSearchMode;

    static void FilmForPhotos();
    void NonArInit();
    void TurnToPose(int index);
    void FollowControls(float dt);
    void FollowSearchMode();
    void FadeFlash(float dt);
    void SetFlashOpacity(float opacity);
    void TakeFrontEndsCapture();
    PhotoModeAR* GetPhotoModeAR() const;
    void PostPhoto_Social(ZRSocialBinding::ZRSocialService destination);
    static void ReportPictureQuest();
    static Routine CopyToPhotoAlbum(std::string fileName);
    static Routine SendToSocial(SocialObject photo);

    static inline Ref<UIScreen_KnightPhoto> s_instance;

    Ref<Graphic> m_photoFlash;
    Ref<SceneObject> m_photoFlashObject;
    Objects m_takePhotoRoots, m_sharingPanelRoots, m_interactionHelpPanelRoots;
    Ref<RawImage> m_captureDisplay;
    Ref<AspectFitter> m_aspectRatioFitter;
    Ref<Slider> m_zoomSlider, m_rollSlider;  // 0 to 1
    Ref<KnightPhotoCameraPanWidget> m_cameraPanWidget;
    Ref<TextLabel> m_poseLabel, m_poseLabelAR;
    Ref<SceneObject> m_sharingPanelNormal, m_sharingPanelPleaseWait;
    Ref<ZRUIDialogDefinition> m_saveSuccessDialog, m_postToFBConfirmDialog, m_postToFB_PhotoCompDialog,
        m_postToFBSuccessDialog, m_postFailDialog;
    Ref<SceneObject> m_photoCompetitionBranding;
    Ref<TextLabel> m_arInfoHeader, m_arInfoDescription;
    Ref<SceneObject> m_arInfoHeaderBackground, m_arInfoDescriptionBackground;
    std::vector<ArSearchModeToHelperString> m_arSearchModeToHelperStringList;

    float m_zoomValue = 0;     // 0 to 1
    float m_rollValue = 0.5f;  // 0 to 1; level in the middle
    Vec2 m_pan;                // -1 to 1 each
    float m_flash = 0;         // opacity; above 0 until the photo is there
    int m_currentPose = 0;
    float m_postingFailedTimeoutTimer = 0;  // seconds; 0: nobody is waited for
    Ref<ZRPhotoCapture> m_capture;
    SearchMode m_prevSearchMode = SearchMode::None;
};
