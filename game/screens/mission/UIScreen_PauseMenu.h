#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/ui/screens/UIScreen.h"

class LostLootDisplay;
class TextLabel;
class UINavButton;
class ZRUIDialogDefinition;
enum class ELootNagFunction;

// A mission stands still: what it is about and what it has brought so far, the switches of the sound, and the ways out.
// Leaving early wears the knight down by the health it has left. The pause menu of events derives from it.
class UIScreen_PauseMenu : public UIScreen {
public:
    static constexpr std::string_view c_PauseMusicID = "CM_Briefing";
    static constexpr float c_TimeToFadeOutGameMusic = 1;  // seconds

    static void Describe(Fields<UIScreen_PauseMenu>& f);

    void ResumeButtonPressed();
    virtual void RestartButtonPressed();  // if the knight is fit for it
    virtual void ExitButtonPressed();
    void ToggleSFX();
    void ToggleMusic();
    void ToggleVO();

    // For developers; they do nothing yet.
    void CheatyIWinButtonPressed(bool /*win*/) {}
    void CheatyToggleWinStars() {}
    void ShowExitGameDialog() {}
    void ExitGame() {}

    void Enter() override;
    void Exit() override;

protected:
    void OnLeavePauseMenu();
    static void ReduceStructuralIntegrity(bool onlyPreview);

private:
    void ShowMission();
    void PlayPauseMusic();
    void UpdateAudioToggles();
    bool DoLootReviveNag(ELootNagFunction function);
    void RequestRestartMission();
    void RestartMission();
    void ExitMission();

    Ref<SceneObject> m_cheatButtons;
    Ref<TextLabel> m_cheatStarsText;
    std::vector<Ref<SceneObject>> m_hideDuringPrologue;
    std::vector<Ref<SceneObject>> m_hideDuringCutscenes;  // nobody can pause in one
    Ref<TextLabel> m_SFXButtonText, m_musicButtonText, m_VOButtonText;
    Ref<UINavButton> m_SFXButton, m_MusicButton, m_VOButton;  // selected while they are on
    Ref<TextLabel> m_missionName;
    Ref<TextLabel> m_missionObjective;
    Ref<TextLabel> m_exitButtonText;
    Ref<ZRUIDialogDefinition> m_lootReviveNag;
    Ref<LostLootDisplay> m_lootCrates;              // may be none
    Ref<ZRUIDialogDefinition> m_exitGameDialogDef;  // for ShowExitGameDialog

    std::string m_InGameMusicID;  // the mission's, as it was when the player paused
    float m_prevClipVol = 1;
    float m_timeInGameMusicStopped = 0;
};
