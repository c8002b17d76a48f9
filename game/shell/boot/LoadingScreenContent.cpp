#include "game/shell/boot/LoadingScreenContent.h"

#include <fmt/format.h>
#include <algorithm>

#include "engine/animation/ClipPlayer.h"
#include "engine/app/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/assets/ReadAhead.h"
#include "engine/audio/SoundSource.h"
#include "engine/canvas/RawImage.h"
#include "engine/core/LetterCase.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/KeyNavigation.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChallenge.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/audio/ZRAudioBank.h"
#include "game/presentation/audio/ZRMusic.h"
#include "game/services/analytics/Analytics.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/UINavButton.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace loading_content {

constexpr std::string_view kClipOff = "LoadingScreen_TransitionOff";
constexpr std::string_view kClipHalfOff = "LoadingScreen_TransitionHalfOff";
constexpr std::string_view kClipRestOff = "LoadingScreen_TransitionHalfOffPart2";
constexpr std::string_view kLevelWithSlides = "FD01";

constexpr std::string_view k_musicPrePrologueID = "CM_Sorrow";
constexpr std::string_view k_strLoadingMusicID = "FE_Customisation";
constexpr float k_musicPrePrologueVolumeDefault = 0.6f;
constexpr float k_musicPrePrologueVolumeDecreased = 0.2f;
constexpr float k_TimeToFadeOutGameMusic = 1;  // seconds
constexpr float kDuckRate = 1;                 // volume per second
constexpr float kWaitWithoutSlides = 10;       // seconds

void Write(TextLabel* label, std::string_view text) {
    SceneUtil::SetActive(label, true);
    SceneUtil::SetText(label, text);
}

void PlayMusic(std::string_view id, float volume) {
    if (ZRMusic* music = ZRMusic::GetInstance()) music->PlayMusic(id, true, volume, k_TimeToFadeOutGameMusic);
}

std::string ObjectiveOf(const GameDataChallenge& challenge) {
    if (challenge.GetID() == "Story") return GameText::Get(challenge.GetShortDesc());
    const std::string id = "STRL_OBJECTIVE_" + UpperCase(challenge.GetID());
    return Culture::ToUpper(GameText::Get(id)) + ": " + GameText::Get(id + "_DESC_SHORT");
}

}  // namespace loading_content

void PrePrologueImage::Describe(Fields<PrePrologueImage>& f) {
    FIELD(imageFile);
    FIELD(textID);
    FIELD(duration);
    FIELD(zoom);
    FIELD(scrollX);
    FIELD(scrollY);
    FIELD(audioIDs);
}

void LoadingScreenContent::Describe(Fields<LoadingScreenContent>& f) {
    f.Base<Component>();
    FIELD(m_isRestartMissionInstance);
    FIELD(m_missionTitle);
    FIELD(m_missionTitleBanner);
    FIELD(m_buttonsWithVideoAd);
    FIELD(m_buttonsWithoutVideoAd);
    FIELD(m_videoAdButton);
    FIELD(m_bottomOfScreenTitle);
    FIELD(m_missionObjectives);
    FIELD(m_tipText);
    FIELD(m_tipBox);
    FIELD(m_missionImage);
    FIELD(m_loadingIcon);
    FIELD(m_continueButtonText);
    FIELD(m_prePrologueImages);
    FIELD(m_leftAudioTransform);
    FIELD(m_rightAudioTransform);
    FIELD(m_audioBank);
    OPERATION(ContinueButtonPressed);
    OPERATION(VideoAdButtonPressed);
    OPERATION(TurnPage);
}

// What is shown

void LoadingScreenContent::SetUpForLevel() {
    using namespace loading_content;
    m_isInPrePrologueSequence = false;
    const GameDataLevel* level = GameData::GetInstance().GetSelectedLevel();
    const GameDataChallenge* challenge = GameData::GetInstance().GetSelectedChallenge();
    if (challenge) ShowHeading(level, *challenge);
    SceneUtil::SetActive(m_bottomOfScreenTitle, false);
    SceneUtil::SetActive(m_loadingIcon, true);

    const bool hasSlides = level && level->GetID() == kLevelWithSlides;
    SceneUtil::SetActive(m_missionTitleBanner, !hasSlides);
    SceneUtil::SetActive(m_tipBox, !hasSlides);
    if (hasSlides) {
        SceneUtil::SetActive(m_missionObjectives, false);
        BeginSlideshow();
    } else {
        ShowTip(level, challenge);
        PlayMusic(k_strLoadingMusicID, 1);
    }

    ShowButtons(m_isRestartMissionInstance);
    if (m_isRestartMissionInstance)
        StandHalfOff();
    else if (level && !hasSlides)
        LoadImage(level->GetImage());
    SetupCommon();
    if (m_videoAdButton) m_videoAdButton->SetInteractable(true);
}

void LoadingScreenContent::ShowHeading(const GameDataLevel* level, const GameDataChallenge& challenge) {
    using namespace loading_content;
    if (!challenge.IsPeriodicChallenge()) {
        if (level) Write(m_missionTitle, level->GetMissionTitle());
        Write(m_missionObjectives, ObjectiveOf(challenge));
    } else if (const GameDataPeriodicChallengeBase* event = GameData::GetInstance().GetActivePeriodicChallenge()) {
        Write(m_missionTitle, event->GetFormattedEventName());
        Write(m_missionObjectives, event->GetFormattedEventInfo());
    }
}

void LoadingScreenContent::ShowTip(const GameDataLevel* level, const GameDataChallenge* challenge) {
    GameData& data = GameData::GetInstance();
    std::string tipID = level ? level->GetTipOverride() : "";
    if (challenge && challenge->IsPeriodicChallenge() && data.IsMultiplayerActive())
        tipID = data.GetRandomMultiplayerTipStrID();
    const bool anyWillDo = tipID.empty() || (challenge && challenge->GetBestStars() > 0);
    loading_content::Write(m_tipText, anyWillDo ? data.GetRandomLoadingTip() : GameText::Get(tipID, true));
}

void LoadingScreenContent::StandHalfOff() {
    SceneUtil::SetActive(m_missionImage, false);
    ClipPlayer* clips = Clips();
    if (!clips || !clips->Restart(loading_content::kClipHalfOff)) return;
    ClipState& state = *clips->State(loading_content::kClipHalfOff);
    state.SetNormalizedTime(1);
    state.weight = 1;
    clips->Sample();
}

void LoadingScreenContent::SetUpForFrontEnd() {
    using namespace loading_content;
    const bool returning = GameData::GetInstance().HaveBeenInFrontEnd();
    SceneUtil::SetActive(m_bottomOfScreenTitle, false);
    SceneUtil::SetActive(m_missionTitleBanner, !returning);
    if (returning) {
        Write(m_bottomOfScreenTitle, GameText::Get("STR_RETURN_TO_FE"));
    } else {
        Write(m_missionTitle, GameText::Get("STR_FE_FIRST_TIME"));
        Write(m_missionObjectives, GameText::Get("STR_FE_FIRST_TIME_STORY"));
    }
    SceneUtil::SetActive(m_tipBox, false);
    LoadImage("Fist_of_morvessa");
    ShowButtons(false);
    SetupCommon();
}

void LoadingScreenContent::SetupCommon() {
    m_isFinished = m_isFinishedWhenAnimEnds = m_hideImageWhenAnimEnds = m_continueButtonPressed = false;
    Object().SetActive(true);
}

void LoadingScreenContent::LoadImage(std::string_view name) {
    if (name.empty() || !m_missionImage) return;
    m_awaitedImage = name;
    m_imageReading = std::make_shared<ReadAhead>(std::vector{m_awaitedImage});
    ShowImageOnceRead();
}

void LoadingScreenContent::ShowImageOnceRead() {
    if (!IsImageAwaited() || !m_imageReading->Advance()) return;
    ShowImage(std::exchange(m_awaitedImage, {}));
    m_imageReading = nullptr;
}

void LoadingScreenContent::ShowImage(std::string_view name) {
    if (name.empty() || !m_missionImage) return;
    m_missionImage->SetTexture(Assets::Load<Texture>(name));
    m_missionImage->Object().SetActive(m_missionImage->GetTexture() != nullptr);  // without one it would be white
}

void LoadingScreenContent::UnloadImage() {
    m_awaitedImage.clear();
    if (!m_missionImage) return;
    if (const auto& texture = m_missionImage->GetTexture()) Assets::Release(texture->AssetPath());
    m_missionImage->SetTexture(nullptr);
    m_missionImage->Object().SetActive(false);
}

void LoadingScreenContent::SwitchToMainUILayer() {
    if (const Camera* camera = ZRUIScreenManager::GetMainCamera())
        SceneUtil::SetLayerRecursive(Object(), camera->Object().Layer());
}

// Buttons and leaving

void LoadingScreenContent::ShowButtons(bool show) {
    SceneUtil::SetActive(Object().FindDescendant("ContinueButtonGroup"), show);
}

void LoadingScreenContent::ShowVideoAdButton(bool enable) {
    SceneUtil::SetActive(m_buttonsWithVideoAd, enable);
    SceneUtil::SetActive(m_buttonsWithoutVideoAd, !enable);
}

void LoadingScreenContent::VideoAdButtonPressed() {
    if (m_adButtonCallback) m_adButtonCallback();
}

void LoadingScreenContent::Dismiss(bool toContinueState) {
    ShowButtons(toContinueState);
    PlayClip(toContinueState ? loading_content::kClipHalfOff : loading_content::kClipOff);
    (toContinueState ? m_hideImageWhenAnimEnds : m_isFinishedWhenAnimEnds) = true;
}

void LoadingScreenContent::ContinueButtonPressed() {
    if (IsAnimActive()) return;
    m_continueButtonPressed = true;
    if (m_videoAdButton) m_videoAdButton->SetInteractable(false);
}

void LoadingScreenContent::Continue() {
    m_continueButtonPressed = false;
    PlayClip(loading_content::kClipRestOff);
    m_isFinishedWhenAnimEnds = true;
}

ClipPlayer* LoadingScreenContent::Clips() const { return Object().Get<ClipPlayer>(); }

void LoadingScreenContent::PlayClip(std::string_view name) {
    if (Clips()) Clips()->Play(name);
}

bool LoadingScreenContent::IsAnimActive() const {
    return Clips() && std::ranges::any_of(Clips()->States(), [](const ClipState& state) {
               return state.enabled && state.NormalizedTime() < 1;
           });
}

void LoadingScreenContent::OnFrame(float dt) {
    ShowImageOnceRead();
    if (m_nextSlide) m_nextSlide->Advance();
    const bool moving = IsAnimActive();
    if (moving && Time::Scale() <= 0) Clips()->Advance(Time::UnscaledDelta());
    if (!moving && std::exchange(m_isFinishedWhenAnimEnds, false)) m_isFinished = true;
    if (!moving && std::exchange(m_hideImageWhenAnimEnds, false)) SceneUtil::SetActive(m_missionImage, false);
    if (m_isInPrePrologueSequence) StepSlideshow(dt);
    DuckMusicUnderNarrator();
}

void LoadingScreenContent::OnDestroyed() { StopAmbience(); }

// The opening

void LoadingScreenContent::BeginSlideshow() {
    using namespace loading_content;
    m_audioBankVO = Assets::Load<ZRAudioBank>("Audio/AudioBanks/VO/VO_Narrator_en_GB");
    if (m_audioBankVO) ZRAudio::LoadAudioBank(m_audioBankVO);
    if (m_audioBank) ZRAudio::LoadAudioBank(m_audioBank);
    m_isInPrePrologueSequence = true;
    m_prePrologueTimer = kWaitWithoutSlides;
    m_prePrologueImage = 0;
    SceneUtil::SetActive(m_loadingIcon, false);

    GameDataSettings& settings = GameData::GetInstance().GetSettings();
    const ZRLanguage language = ZRLanguages::GetCurrentLanguage();
    if (language == ZRLanguage::en_GB || language == ZRLanguage::en_US) settings.VOVolume = 1;
    if (ZRAudio* audio = ZRAudio::GetInstance()) audio->ToggleMuteTaggedAudioSources("VO", settings.VOVolume == 0);

    StartSlide();
    ShowVideoAdButton(false);
    PlayMusic(k_musicPrePrologueID, k_musicPrePrologueVolumeDefault);
}

void LoadingScreenContent::StartSlide() {
    if (m_prePrologueImage >= m_prePrologueImages.size()) return;
    const PrePrologueImage& slide = m_prePrologueImages[m_prePrologueImage];
    m_prePrologueTimer = slide.duration;
    UnloadImage();
    if (m_prePrologueImage == 0) {
        LoadImage(slide.imageFile);
    } else {
        ShowImage(slide.imageFile);  // it was read during the slide before
    }
    if (m_prePrologueImage + 1 < m_prePrologueImages.size())
        m_nextSlide = std::make_shared<ReadAhead>(std::vector{m_prePrologueImages[m_prePrologueImage + 1].imageFile});
    if (!slide.textID.empty()) Narrate(slide.textID);

    StopAmbience();
    for (const std::string& id : slide.audioIDs)
        for (SceneObject* side : {m_leftAudioTransform.Get(), m_rightAudioTransform.Get()})
            if (side) m_audioSrcs.push_back(ZRAudio::Play(id, side->Position(), 1, true, side));

    if (!m_missionImage) return;
    m_missionImage->Object().SetLocalPosition({});
    m_missionImage->Object().SetLocalScale(Vec3(1));
}

void LoadingScreenContent::Narrate(std::string_view textID) {
    using namespace loading_content;
    SceneUtil::SetActive(m_tipBox, true);
    Write(m_tipText, GameText::Get(textID));
    if (!m_audioBankVO) return;
    SoundSource* voice = ZRAudio::Play(fmt::format("{}_{}", m_audioBankVO->m_AudioBankName, textID),
                                       Object().Position(), 1, false, &Object(), true);
    if (!voice) return;  // voices are off, as they are at first in every language but English
    m_audioSrcVO = voice;
    m_VOActive = true;
    ZRMusic* music = ZRMusic::GetInstance();
    if (music && music->IsMusicPlaying()) music->DecreaseVolume(k_musicPrePrologueVolumeDecreased, kDuckRate);
}

void LoadingScreenContent::StopAmbience() {
    for (SoundSource* source : std::exchange(m_audioSrcs, {}))
        if (source) ZRAudio::StopLoopingSound(source);
}

void LoadingScreenContent::TurnPage() {
    constexpr float kShortestSlide = 0.5f;  // seconds; the second tap of a double click must not turn the next page too
    if (!m_isInPrePrologueSequence || m_prePrologueImage >= m_prePrologueImages.size()) return;
    if (m_prePrologueImages[m_prePrologueImage].duration - m_prePrologueTimer >= kShortestSlide) m_prePrologueTimer = 0;
}

void LoadingScreenContent::StepSlideshow(float dt) {
    // Whoever looks at another window misses nothing.
    const bool isWatched = !ZRUIDialogManager::IsDialogActive() && !Engine::Instance().IsPaused();
    if (isWatched) m_prePrologueTimer -= dt;
    if (isWatched && KeyNavigation::SubmitWentDown()) TurnPage();  // as a tap does
    if (m_prePrologueImage < m_prePrologueImages.size() && m_missionImage) {
        const PrePrologueImage& slide = m_prePrologueImages[m_prePrologueImage];
        const float played = slide.duration > 0 ? Math::Clamp01(1 - m_prePrologueTimer / slide.duration) : 1;
        m_missionImage->Object().SetLocalPosition(Vec3(slide.scrollX, slide.scrollY, 0) * played);
        m_missionImage->Object().SetLocalScale(Vec3(Math::Lerp(1.f, slide.zoom, played)));
    }
    if (m_prePrologueTimer > 0) return;

    if (++m_prePrologueImage >= m_prePrologueImages.size()) {
        SceneUtil::SetActive(m_loadingIcon, true);
        m_isInPrePrologueSequence = false;
    }
    StartSlide();
    Analytics::GetCastedInstance().RecordEvent_PrePrologue(static_cast<int>(m_prePrologueImage));
}

void LoadingScreenContent::DuckMusicUnderNarrator() {
    using namespace loading_content;
    ZRMusic* music = ZRMusic::GetInstance();
    if (!music) return;
    if (m_VOActive && m_audioSrcVO && !m_audioSrcVO->IsPlaying()) {
        music->IncreaseVolume(k_musicPrePrologueVolumeDefault, kDuckRate);
        m_VOActive = false;
    }
    const bool strikesUp =
        music->GetCurrentClipMusicID() == k_musicPrePrologueID && !std::exchange(m_musicPlaying, true);
    if (strikesUp && m_VOActive) music->DecreaseVolume(k_musicPrePrologueVolumeDecreased, kDuckRate);
}
