#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

class ClipPlayer;
class Image;
class SoundSource;
class Sprite;
class TextLabel;
class UIRect;

// One message with its speaker's face and name, in a mission or in the front end's story. While a voice is heard it
// holds the music and all other sounds down.
class HUDMissionDialogPopup final : public Component {
public:
    enum class EState { AnimIn, Waiting, AnimOut, Idle };

    static constexpr float k_durationCheck = -1;  // as a duration: until it is cleared

    struct Message {
        std::shared_ptr<Sprite> portrait;  // a friend's has "Friendly" in its name
        std::string_view textID;
        float duration = k_durationCheck;  // seconds
        bool useRealTime = false;
        std::string_view audioBank = {};  // of the voice, unless the mission has its own; may be empty
        bool voWaitsForAnimOut = false;   // the music stays down until the popup has left
    };

    static void Describe(Fields<HUDMissionDialogPopup>& f);

    void Show(const Message& message);  // takes the place of the one that is up
    void Clear(bool isFinal);           // the last of a conversation gives the music back
    void Reset();
    void PlayAudio();
    void FadeVOAudio();
    bool IsIdle() const { return m_state == EState::Idle; }
    bool IsWaiting() const { return m_state == EState::Waiting; }
    bool HasWrittenAll() const { return IsWaiting() && m_revealTimer >= 1; }

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    void Enter(EState state);
    void ChooseVoiceOver(const Message& message);
    void ShowSpeaker(const Sprite* portrait);
    void UpdateWaiting(float dt);
    void UpdateVOFade();
    void LowerVolumes();
    void RestoreVolumes();

    Ref<Image> m_image;
    Ref<TextLabel> m_text;
    Ref<TextLabel> m_characterName;  // may be missing; its parent is the name plate
    Ref<ClipPlayer> m_anim;
    std::string m_inClip, m_outClip;
    std::vector<Ref<Image>> m_colorableImages;
    Color m_hostileColor, m_friendlyColor;
    bool m_useLongCharacterName = false;
    float m_revealRate = 2;  // share of the text, per second

    EState m_state = EState::Idle;
    float m_timer = 0;  // seconds left
    int m_totalChars = 0;
    float m_revealTimer = 0;
    float m_characterNameAlpha = 0;
    bool m_useRealTime = false;
    bool m_bFinalDialog = false;

    std::string m_audioID = "UI_Terminal";
    Ref<SoundSource> m_audioSrc;
    bool m_audioIsVO = false;
    bool m_bVOPlaying = false, m_bVOFading = false;
    bool m_bVOWaitForAnimOut = false;
    bool m_bMusicDecreasingOrMin = false;  // since it last slid in
    bool m_holdsVolumesDown = false;       // since it last gave them back
};

// Narrows the story's popup to its portrait while nothing is said.
class HUDMissionDialogPopupAdjuster final : public Component {
public:
    static void Describe(Fields<HUDMissionDialogPopupAdjuster>& f);

    void SetDialogueOn(bool on);

private:
    Ref<UIRect> m_line1, m_line2;
    Ref<SceneObject> m_dialogueBox;
};
