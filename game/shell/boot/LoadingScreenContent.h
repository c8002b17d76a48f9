#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"

class ClipPlayer;
class GameDataChallenge;
class GameDataLevel;
class RawImage;
class ReadAhead;
class SoundSource;
class TextLabel;
class UINavButton;
class ZRAudioBank;

// One slide of the opening.
struct PrePrologueImage {
    static void Describe(Fields<PrePrologueImage>& f);

    std::string imageFile;
    std::string textID;  // of the caption, and of the narrator's line
    float duration = 3;  // seconds
    float zoom = 1.3f;   // the picture's scale at the end
    float scrollX = 0;   // and its offset, in canvas units
    float scrollY = 0;
    std::vector<std::string> audioIDs;  // loops
};

// What a loading screen shows: a mission's title, objective, picture and tip, or the slides that open the game. The
// pre-mission screen has a copy of its own for restarts. It moves by the clips of the ClipPlayer beside it.
class LoadingScreenContent final : public Component {
public:
    static void Describe(Fields<LoadingScreenContent>& f);

    void SetUpForLevel();
    void SetUpForFrontEnd();
    void SetupCommon();

    // To the continue state the picture goes and the rest stays, until Continue.
    void Dismiss(bool toContinueState);
    void ContinueButtonPressed();
    bool WasContinueButtonPressed() const { return m_continueButtonPressed; }
    void Continue();

    void ShowButtons(bool show);
    void ShowVideoAdButton(bool enable);
    void SetVideoAdButtonCallback(std::function<void()> action) { m_adButtonCallback = std::move(action); }
    void VideoAdButtonPressed();

    void LoadImage(std::string_view name);  // in the background
    bool IsImageAwaited() const { return !m_awaitedImage.empty(); }
    void UnloadImage();
    void SwitchToMainUILayer();

    bool IsAnimActive() const;
    bool IsFinished() const { return m_isFinished; }
    void TurnPage();  // to the next slide, once this one has had a moment
    bool IsInPrePrologueSequence() const { return m_isInPrePrologueSequence; }

    void OnFrame(float dt) override;
    void OnDestroyed() override;

private:
    void ShowHeading(const GameDataLevel* level, const GameDataChallenge& challenge);
    void ShowTip(const GameDataLevel* level, const GameDataChallenge* challenge);
    void ShowImage(std::string_view name);
    void ShowImageOnceRead();
    void StandHalfOff();
    void PlayClip(std::string_view name);
    ClipPlayer* Clips() const;

    void BeginSlideshow();
    void StartSlide();
    void Narrate(std::string_view textID);
    void StopAmbience();
    void StepSlideshow(float dt);
    void DuckMusicUnderNarrator();

    bool m_isRestartMissionInstance = false;
    Ref<TextLabel> m_missionTitle;
    Ref<SceneObject> m_missionTitleBanner;
    Ref<SceneObject> m_buttonsWithVideoAd, m_buttonsWithoutVideoAd;
    Ref<UINavButton> m_videoAdButton;
    Ref<TextLabel> m_bottomOfScreenTitle;
    Ref<TextLabel> m_missionObjectives;
    Ref<TextLabel> m_tipText;
    Ref<SceneObject> m_tipBox;
    Ref<RawImage> m_missionImage;
    Ref<SceneObject> m_loadingIcon;
    Ref<TextLabel> m_continueButtonText;
    std::vector<PrePrologueImage> m_prePrologueImages;
    Ref<SceneObject> m_leftAudioTransform, m_rightAudioTransform;
    std::shared_ptr<ZRAudioBank> m_audioBank;  // of the slides

    std::shared_ptr<ReadAhead> m_imageReading, m_nextSlide;
    std::string m_awaitedImage;
    std::shared_ptr<ZRAudioBank> m_audioBankVO;
    Ref<SoundSource> m_audioSrcVO;
    std::vector<Ref<SoundSource>> m_audioSrcs;
    bool m_VOActive = false;
    bool m_musicPlaying = false;  // the opening's music has struck up
    bool m_isInPrePrologueSequence = false;
    bool m_isFinished = false;
    bool m_isFinishedWhenAnimEnds = false;
    bool m_hideImageWhenAnimEnds = false;
    bool m_continueButtonPressed = false;
    float m_prePrologueTimer = 0;  // seconds left of this slide
    size_t m_prePrologueImage = 0;
    std::function<void()> m_adButtonCallback;
};
