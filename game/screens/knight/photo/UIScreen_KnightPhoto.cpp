#include "game/screens/knight/photo/UIScreen_KnightPhoto.h"

#include <algorithm>
#include <cmath>
#include <filesystem>

#include "engine/canvas/LayoutElements.h"
#include "engine/canvas/RawImage.h"
#include "engine/core/PerRun.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/Slider.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/runtime/ZRInternet.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/items/look/WargearManager.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/online/facade/NakamaSalesManager.h"
#include "game/presentation/rendering/ZRPhotoCapture.h"
#include "game/screens/knight/photo/DetectTouchMovement.h"
#include "game/screens/knight/photo/KnightPhotoCameraPanWidget.h"
#include "game/screens/knight/photo/KnightPhotoOverlay.h"
#include "game/screens/knight/photo/KnightPhotoStanceCameraManager.h"
#include "game/screens/knight/photo/PhotoModeAR.h"
#include "game/screens/knight/photo/PhotoModeAR_DemoSequence.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/platform/NativeBridges.h"
#include "game/services/platform/PhotoGallery.h"
#include "game/services/platform/ZRFacebookInterface.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/widgets/CommentEntry.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/input/ZRMouse.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace knight_photo {

constexpr float kFirstZoom = 0.25f;
constexpr float kLevel = 0.5f;
constexpr float kFlashRate = 2;          // opacity per second
constexpr float kStillFlashing = 0.01f;  // while the photo is not there yet
constexpr float kSliderPace = 8;         // share of the distance, per second
constexpr float kPanPace = 4;
constexpr float kRollSnap = 0.05f;
constexpr float kTurnForRoll = -100;  // of the fingers' turn
constexpr float kPinchForZoom = 400;  // pixels

// The pose and the camera of each stance, in the order in which the player sees them.
constexpr std::array<int, UIScreen_KnightPhoto::k_numPoses> kStances = {0, 1, 5, 3, 4, 2};

struct Panels {
    bool s_sharingPanelActive = false;
    bool s_interactionHelpPanelActive = false;
    std::string s_socialPlatform;
};

void Ask(ZRUIDialogDefinition* dialog) {
    ZRUIDialogManager::QueueDialog(dialog, ZRUIDialogManager::BackgroundMode::Blur, 0);
}

bool IsContestRunning() {
    return NakamaSalesManager::IsServerTimedEventActive(NakamaSalesManager::TimedEventTypes::XJPhotoComp) ||
           NakamaSalesManager::IsServerTimedEventActive(NakamaSalesManager::TimedEventTypes::XJPhotoCompAR);
}

// A hint without a text has no background either.
void ShowHint(TextLabel* label, SceneObject* background, const std::string& stringId) {
    if (label) label->SetText(stringId.empty() ? "" : GameText::Get(stringId));
    SceneUtil::SetActive(background, !stringId.empty());
}

void Nudge(Slider* slider, float step) {
    if (slider && std::isfinite(step)) slider->SetValue(slider->Value() + step);
}

}  // namespace knight_photo

void ArSearchModeToHelperString::Describe(Fields<ArSearchModeToHelperString>& f) {
    FIELD(m_arSearchMode);
    FIELD(m_headerStringId);
    FIELD(m_descStringId);
}

void UIScreen_KnightPhoto::Describe(Fields<UIScreen_KnightPhoto>& f) {
    f.Base<UIFrontEndScreen>();
    FIELD(m_photoFlash);
    FIELD(m_photoFlashObject);
    FIELD(m_takePhotoRoots);
    FIELD(m_sharingPanelRoots);
    FIELD(m_interactionHelpPanelRoots);
    FIELD(m_captureDisplay).Required();
    FIELD(m_aspectRatioFitter);
    FIELD(m_zoomSlider).Required();
    FIELD(m_rollSlider).Required();
    FIELD(m_cameraPanWidget).Required();
    FIELD(m_poseLabel);
    FIELD(m_poseLabelAR);
    FIELD(m_sharingPanelNormal);
    FIELD(m_sharingPanelPleaseWait);
    FIELD(m_saveSuccessDialog);
    FIELD(m_postToFBConfirmDialog);
    FIELD(m_postToFB_PhotoCompDialog);
    FIELD(m_postToFBSuccessDialog);
    FIELD(m_postFailDialog);
    FIELD(m_photoCompetitionBranding);
    FIELD(m_arInfoHeader);
    FIELD(m_arInfoDescription);
    FIELD(m_arInfoHeaderBackground);
    FIELD(m_arInfoDescriptionBackground);
    FIELD(m_arSearchModeToHelperStringList);
    OPERATION(IncPose);
    OPERATION(DecPose);
    OPERATION(TakePhoto);
    OPERATION(NotNowButton);
    OPERATION(SavePhoto);
    OPERATION(SaveToPhotoAlbumSuccessOK);
    OPERATION(PostPhoto_Facebook);
    OPERATION(PostPhoto_Facebook_Confirm);
    OPERATION(PostPhoto_Facebook_ResultDialogDone);
    OPERATION(PostPhoto_Generic);
    OPERATION(PostPhoto_Twitter_Social);
    OPERATION(PostPhoto_Facebook_Social);
    OPERATION(PostPhoto_SinaWeibo_Social);
    OPERATION(PostPhoto_TencentWeibo_Social);
    OPERATION(ShowInteractionHelpTrigger);
    OPERATION(HideInteractionHelpTrigger);
    OPERATION(SetModelScale_Small);
    OPERATION(SetModelScale_Medium);
    OPERATION(SetModelScale_Large);
    OPERATION(ActivateArMode);
    OPERATION(DeactivateArMode);
}

bool UIScreen_KnightPhoto::IsSharingPanelActive() { return PerRun<knight_photo::Panels>().s_sharingPanelActive; }
bool UIScreen_KnightPhoto::IsInteractionHelpPanelActive() {
    return PerRun<knight_photo::Panels>().s_interactionHelpPanelActive;
}
const std::string& UIScreen_KnightPhoto::GetSocialPlatform() { return PerRun<knight_photo::Panels>().s_socialPlatform; }

// Coming and going

void UIScreen_KnightPhoto::BeginEnter() {
    UIFrontEndScreen::BeginEnter();
    FilmForPhotos();  // while the last page still fades, or the camera would stop on its way and set out again
}

void UIScreen_KnightPhoto::FilmForPhotos() {
    FrontEnd* frontEnd = FrontEnd::GetInstance();
    if (!frontEnd) return;
    frontEnd->EnablePhotoModeCamera(true, "FEScreen_KnightPhoto_Zoomed", "FEScreen_KnightPhoto_ZoomedPivot");
    frontEnd->SetPhotoModeCameraParams(knight_photo::kFirstZoom, 0, {});
}

void UIScreen_KnightPhoto::Enter() {
    s_instance = this;
    const AVCapturePermission camera = AVPermissionBridge::GetAVCapturePermission(AVCaptureType::VideoCapture);
    PhotoModeAR::SetArEnabled(PhotoModeAR::GetArAvailable() && camera != AVCapturePermission::Denied);
    TakeFrontEndsCapture();
    m_prevSearchMode = SearchMode::None;
    m_zoomSlider->SetValue(0);
    if (FrontEnd* frontEnd = FrontEnd::GetInstance())
        frontEnd->SetupKnight(FEKnightLocation::OtherKnightProfile, nullptr, true);
    if (!PhotoModeAR::GetArEnabled()) NonArInit();
    PhotoModeAR::SetPhotoSceneLoaded(true);
    SceneUtil::SetActive(m_photoCompetitionBranding, NakamaSalesManager::IsServerTimedEventActive(
                                                         NakamaSalesManager::TimedEventTypes::XJPhotoComp));
    UIFrontEndScreen::Enter();
    m_currentPose = 0;
    SetPose(0, false);
}

void UIScreen_KnightPhoto::NonArInit() {
    using namespace knight_photo;
    m_zoomValue = kFirstZoom;
    m_rollValue = kLevel;
    m_pan = {};
    FilmForPhotos();
    ShowSharingPanel(false, nullptr);
    SetFlashOpacity(0);
    m_rollSlider->SetValue(kLevel);
    m_zoomSlider->SetValue(kFirstZoom);
}

void UIScreen_KnightPhoto::Exit() {
    if (PhotoModeAR_DemoSequence* show = PhotoModeAR_DemoSequence::Instance()) show->ResetDemoSequence();
    // Either of them would leave the front end without time.
    ShowInteractionHelpPanel(false);
    ShowSharingPanel(false, nullptr);
    PhotoModeAR::SetPhotoSceneLoaded(false);
    DeactivateArMode();
    m_currentPose = 0;
    SetPose(0, true);
    if (FrontEnd* frontEnd = FrontEnd::GetInstance()) {
        frontEnd->SetupKnight(FEKnightLocation::Default, nullptr, true);
        frontEnd->EnablePhotoModeCamera(false, "", "");
    }
    m_flash = 0;
    SceneUtil::SetActive(m_photoFlashObject, false);
    if (m_capture) m_capture->Discard();
    UIFrontEndScreen::Exit();
    s_instance = nullptr;
}

void UIScreen_KnightPhoto::TakeFrontEndsCapture() {
    const FrontEnd* frontEnd = m_capture ? nullptr : FrontEnd::GetInstance();
    if (frontEnd) m_capture = frontEnd->GetPhotoCapture();
}

// Composing

void UIScreen_KnightPhoto::OnFrame(float dt) {
    if (PhotoModeAR::GetArEnabled())
        FollowSearchMode();
    else
        FollowControls(dt);
    FadeFlash(dt);
    if (m_postingFailedTimeoutTimer <= 0) return;
    m_postingFailedTimeoutTimer -= RealTime::deltaTime();
    if (m_postingFailedTimeoutTimer <= 0) EnablePleaseWaitState(false);
}

void UIScreen_KnightPhoto::FollowControls(float dt) {
    using namespace knight_photo;
    const float pace = Math::Clamp01(dt * kSliderPace);
    m_zoomValue = Math::Lerp(m_zoomValue, m_zoomSlider->Value(), pace);
    m_rollValue = Math::Lerp(m_rollValue, m_rollSlider->Value(), pace);
    const Vec2 pan = UpdateCameraPanValue(dt);
    if (FrontEnd* frontEnd = FrontEnd::GetInstance())
        frontEnd->SetPhotoModeCameraParams(m_zoomValue, (m_rollValue - kLevel) * 2, pan);
    if (!ZRMouse::GetButton(0) && std::abs(m_rollSlider->Value() - kLevel) < kRollSnap) m_rollSlider->SetValue(kLevel);
}

void UIScreen_KnightPhoto::OnLateFrame(float) {
    // Two fingers on the photo that was taken do not mean the view behind it.
    if (PhotoModeAR::GetArEnabled() || IsSharingPanelActive() || IsInteractionHelpPanelActive()) return;
    DetectTouchMovement::Calculate();
    knight_photo::Nudge(m_rollSlider, DetectTouchMovement::turnAngleDelta / knight_photo::kTurnForRoll);
    knight_photo::Nudge(m_zoomSlider, DetectTouchMovement::pinchDistanceDelta / knight_photo::kPinchForZoom);
}

Vec2 UIScreen_KnightPhoto::UpdateCameraPanValue(float timeStep) {
    m_pan += (m_cameraPanWidget->GetValue() - m_pan) * Math::Clamp01(timeStep * knight_photo::kPanPace);
    return m_pan * Math::Lerp(k_cameraPanAmountFar, k_cameraPanAmountNear, m_zoomValue);
}

void UIScreen_KnightPhoto::TurnToPose(int index) {
    m_currentPose = (index + k_numPoses) % k_numPoses;
    SetPose(m_currentPose, false);
}

void UIScreen_KnightPhoto::SetPose(int index, bool instant) {
    const std::string text = GameText::Format("STR_STANCE_X_OF_Y", index + 1, k_numPoses);
    for (TextLabel* label : {m_poseLabel.Get(), m_poseLabelAR.Get()})
        if (label) label->SetText(text);

    WargearManager& dresser = WargearManagers::Get(KnightInstance::Player);
    KnightPhotoStanceCameraManager* cameras = KnightPhotoStanceCameraManager::GetInstance();
    const int stance = knight_photo::kStances.at(static_cast<size_t>(index));
    if (index == 0 && instant)
        dresser.ClearStanceAnim();
    else
        dresser.SetStanceAnim(stance);
    if (cameras) cameras->SetStance(stance, instant);
}

void UIScreen_KnightPhoto::ShowInteractionHelpPanel(bool enable) {
    PerRun<knight_photo::Panels>().s_interactionHelpPanelActive = enable;
    Time::SetScale(enable ? 0 : 1);
    SceneUtil::SetActive(m_takePhotoRoots, !enable);
    SceneUtil::SetActive(m_interactionHelpPanelRoots, enable);
}

void UIScreen_KnightPhoto::TakePhoto() {
    if (m_flash > 0) return;
    if (m_capture) {
        if (KnightPhotoOverlay* overlay = m_capture->GetOverlay())
            overlay->Setup(m_capture->GetCaptureWidth(), m_capture->GetCaptureHeight());
        m_capture->Discard();  // or the last photo could be taken for this one
        m_capture->DoCapture(m_aspectRatioFitter);
    }
    SceneUtil::SetActive(m_photoFlashObject, true);
    m_flash = 1;
    SetFlashOpacity(1);
}

void UIScreen_KnightPhoto::FadeFlash(float dt) {
    using namespace knight_photo;
    if (m_flash <= 0) return;
    m_flash -= kFlashRate * dt;
    if (m_flash <= 0) {
        m_flash = 0;
        SceneUtil::SetActive(m_photoFlashObject, false);
        // On the way to another page the panel would only flash up.
        const bool isLeaving =
            GetState() != ZRUIScreenState::Active || ZRUIScreenManager::GetInstance().IsLoadingNextScreen();
        if (!isLeaving && m_capture && m_capture->GetCapturedTexture())
            ShowSharingPanel(true, m_capture->GetCapturedTexture());
        else
            m_flash = kStillFlashing;
    }
    SetFlashOpacity(m_flash);
}

void UIScreen_KnightPhoto::SetFlashOpacity(float opacity) {
    if (m_photoFlash) m_photoFlash->SetColor(Color::White().WithAlpha(opacity));
}

// The photo

void UIScreen_KnightPhoto::ShowSharingPanel(bool enable, std::shared_ptr<Texture> picture) {
    PerRun<knight_photo::Panels>().s_sharingPanelActive = enable;
    Time::SetScale(enable ? 0 : 1);
    m_captureDisplay->SetTexture(std::move(picture));
    EnablePleaseWaitState(false);
    SceneUtil::SetActive(m_takePhotoRoots, !enable);
    SceneUtil::SetActive(m_sharingPanelRoots, enable);
}

void UIScreen_KnightPhoto::EnablePleaseWaitState(bool enable) {
    SceneUtil::SetActive(m_sharingPanelNormal, !enable);
    SceneUtil::SetActive(m_sharingPanelPleaseWait, enable);
    m_postingFailedTimeoutTimer = enable ? k_postingFailedTimeout : 0;
}

void UIScreen_KnightPhoto::SavePhoto() {
    if (m_capture) StartRoutine(CopyToPhotoAlbum(m_capture->SaveImage()));
}

Routine UIScreen_KnightPhoto::CopyToPhotoAlbum(std::string fileName) {
    while (!fileName.empty() && !std::filesystem::exists(fileName)) co_await Wait::NextFrame();
    co_await Wait::NextFrame();
    if (!fileName.empty() && PhotoGallery::AddImage(fileName))
        SaveToPhotoAlbumSuccess();
    else
        SaveToPhotoAlbumFail(fileName);
}

void UIScreen_KnightPhoto::SaveToPhotoAlbumSuccess() {
    if (s_instance && IsSharingPanelActive()) knight_photo::Ask(s_instance->m_saveSuccessDialog);
}

void UIScreen_KnightPhoto::SaveToPhotoAlbumFail(std::string_view /*fileName*/) {
    if (s_instance && IsSharingPanelActive()) s_instance->ShowSharingPanel(false, nullptr);
}

void UIScreen_KnightPhoto::PostPhoto_Facebook() {
    if (!ZRInternet::IsConnected())
        return knight_photo::Ask(ZRUIDialogManager::GetListedDialogDef("DialogDef_NoConnectionToFacebook"));
    ZRUIDialogDefinition* question =
        knight_photo::IsContestRunning() ? m_postToFB_PhotoCompDialog : m_postToFBConfirmDialog;
    if (question) question->SetDialog(ZRUIDialogManager::GetListedDialog("UIDialog_PostPhoto"));  // asks for a caption
    knight_photo::Ask(question);
}

void UIScreen_KnightPhoto::PostPhoto_Facebook_Confirm() {
    Analytics::GetCastedInstance().RecordEvent_PhotoModePhotoShareInit("Facebook");
    ZRFacebookInterface::GetInstance().CheckLoginStatusAndShare(PostPhoto_Facebook_OnGetPermissions);
    EnablePleaseWaitState(true);
}

void UIScreen_KnightPhoto::PostPhoto_Facebook_OnGetPermissions() {
    if (!s_instance) return;
    Analytics::GetCastedInstance().RecordEvent_PhotoModePhotoShareSuccess("Facebook");
    if (!s_instance->m_capture || !SocialNetwork::Exists()) return;
    SocialNetwork::Instance().Send({.method = SocialNetwork::Method::Post,
                                    .path = "me/photos",
                                    .fields = {{"caption", CommentEntry::GetComment()}},
                                    .fileField = "image",
                                    .fileName = "Ashreaver.jpg",
                                    .file = s_instance->m_capture->GetCaptureAsJPG()},
                                   PostPhoto_Facebook_PostCallback);
}

void UIScreen_KnightPhoto::PostPhoto_Facebook_PostCallback(const SocialNetwork::Result& result) {
    if (!s_instance) return;
    if (!result.error.empty()) {
        Analytics::GetCastedInstance().RecordEvent_PhotoModePhotoShareFailure("Facebook", result.error);
        knight_photo::Ask(s_instance->m_postFailDialog);
    } else {
        Analytics::GetCastedInstance().RecordEvent_PhotoModePhotoShareSuccess("Facebook");
        knight_photo::Ask(s_instance->m_postToFBSuccessDialog);
        ReportPictureQuest();
    }
    s_instance->EnablePleaseWaitState(false);
}

void UIScreen_KnightPhoto::ReportPictureQuest() {
    GameData::GetInstance().GetQuestSystem().HandleQuestEvent(EQuestEvent::Complete, EQuestAct::TakePicture);
}

void UIScreen_KnightPhoto::PostPhoto_Social(ZRSocialBinding::ZRSocialService destination) {
    if (!ZRInternet::IsConnected())
        return knight_photo::Ask(ZRUIDialogManager::GetListedDialogDef("DialogDef_NoConnectionGeneric"));
    if (m_capture) StartRoutine(SendToSocial({m_capture->SaveImage(), destination}));
}

Routine UIScreen_KnightPhoto::SendToSocial(SocialObject photo) {
    std::string& platform = PerRun<knight_photo::Panels>().s_socialPlatform;
    platform = EnumName(photo.serviceType);
    Analytics::GetCastedInstance().RecordEvent_PhotoModePhotoShareInit(platform);
    while (!photo.filename.empty() && !std::filesystem::exists(photo.filename)) co_await Wait::NextFrame();
    co_await Wait::NextFrame();
    if (!photo.filename.empty() && PhotoGallery::Share(photo.filename)) co_return SendToSocialSuccess();
    Analytics::GetCastedInstance().RecordEvent_PhotoModePhotoShareFailure(platform, "the device could not share it");
    platform.clear();
}

void UIScreen_KnightPhoto::SendToSocialSuccess() {
    std::string& platform = PerRun<knight_photo::Panels>().s_socialPlatform;
    Analytics::GetCastedInstance().RecordEvent_PhotoModePhotoShareSuccess(platform);
    platform.clear();
}

// The one way to share that every player has, so it must do for the quest.
void UIScreen_KnightPhoto::PostPhoto_Generic() {
    PostPhoto_Social(ZRSocialBinding::ZRSocialService::None);
    ReportPictureQuest();
}

void UIScreen_KnightPhoto::PostPhoto_Twitter_Social() {
    PostPhoto_Social(ZRSocialBinding::ZRSocialService::Twitter);
    ReportPictureQuest();
}

void UIScreen_KnightPhoto::PostPhoto_Facebook_Social() { PostPhoto_Social(ZRSocialBinding::ZRSocialService::Facebook); }

void UIScreen_KnightPhoto::PostPhoto_SinaWeibo_Social() {
    PostPhoto_Social(ZRSocialBinding::ZRSocialService::SinaWeibo);
    ReportPictureQuest();
}

void UIScreen_KnightPhoto::PostPhoto_TencentWeibo_Social() {
    PostPhoto_Social(ZRSocialBinding::ZRSocialService::TencentWeibo);
    ReportPictureQuest();
}

// The player's room

PhotoModeAR* UIScreen_KnightPhoto::GetPhotoModeAR() const { return m_capture ? m_capture->GetPhotoModeAR() : nullptr; }

void UIScreen_KnightPhoto::SetModelScale_Small() {
    if (PhotoModeAR* room = GetPhotoModeAR()) room->SetModelScale_Small();
}

void UIScreen_KnightPhoto::SetModelScale_Medium() {
    if (PhotoModeAR* room = GetPhotoModeAR()) room->SetModelScale_Medium();
}

void UIScreen_KnightPhoto::SetModelScale_Large() {
    if (PhotoModeAR* room = GetPhotoModeAR()) room->SetModelScale_Large();
}

void UIScreen_KnightPhoto::ActivateArMode() {
    TakeFrontEndsCapture();
    if (PhotoModeAR* room = GetPhotoModeAR()) room->ActivateArMode();
}

void UIScreen_KnightPhoto::DeactivateArMode() {
    m_currentPose = 0;
    SetPose(0, true);
    if (PhotoModeAR::GetPhotoSceneLoaded()) NonArInit();
    TakeFrontEndsCapture();
    if (PhotoModeAR* room = GetPhotoModeAR()) room->DeactivateArMode();
}

void UIScreen_KnightPhoto::FollowSearchMode() {
    const PhotoModeAR* room = GetPhotoModeAR();
    const PhotoModeAR_PlacementReticle* reticle = room ? room->GetPlaneDetectorReticle() : nullptr;
    if (!reticle || reticle->GetSearchModeInfo() == m_prevSearchMode) return;
    m_prevSearchMode = reticle->GetSearchModeInfo();
    for (const ArSearchModeToHelperString& row : m_arSearchModeToHelperStringList)
        if (row.m_arSearchMode == m_prevSearchMode) UpdateSearchModeInfo(row);
}

void UIScreen_KnightPhoto::UpdateSearchModeInfo(const ArSearchModeToHelperString& row) {
    knight_photo::ShowHint(m_arInfoHeader, m_arInfoHeaderBackground, row.m_headerStringId);
    knight_photo::ShowHint(m_arInfoDescription, m_arInfoDescriptionBackground, row.m_descStringId);
}
