#include "game/hud/HUDPause.h"

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/widgets/Button.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/LevelManager.h"

void HUDPause::Describe(Fields<HUDPause>& f) {
    f.Base<Component>();
    FIELD(m_button).Required();
    FIELD(m_ButtonImage).Required();
}

// From the menu a mission that is won could still be left or begun again, and the victory would be lost.
bool HUDPause::IsEnabled() const {
    return m_currentState == EHUDPauseState::Enabled && Game::GetLevelOutcome() != LevelOutcome::Success;
}

void HUDPause::ToggleButton(bool enable) {
    if (enable && m_currentState == EHUDPauseState::Disabled) {
        m_currentState = EHUDPauseState::Enabling;
        SetInteractable(true);
    } else if (!enable && m_currentState == EHUDPauseState::Enabled) {
        m_currentState = EHUDPauseState::Disabling;
    }
}

// Its collider keeps taps from the weapons, which only a button that can be tapped may do.
void HUDPause::SetInteractable(bool interactable) {
    m_button->SetInteractable(interactable);
    if (auto* collider = Object().Get<Collider>()) collider->SetEnabled(interactable);
}

void HUDPause::OnFrame(float) {
    WatchEscape();
    if (Game::GetLevelOutcome() == LevelOutcome::Success) ToggleButton(false);
    switch (m_currentState) {
    case EHUDPauseState::Enabled:
    case EHUDPauseState::Disabled: break;
    case EHUDPauseState::Enabling:
        m_ButtonImage->SetAlpha(1);
        m_currentState = EHUDPauseState::Enabled;
        break;
    case EHUDPauseState::Disabling:
        m_ButtonImage->SetAlpha(0);
        SetInteractable(false);
        m_currentState = EHUDPauseState::Disabled;
        break;
    }
}

// Game pauses as the key goes down. What is left is a press that began when it could not; but the one that closes the
// pause menu ends in play, and must not open it again.
void HUDPause::WatchEscape() {
    Game* game = Game::GetInstance();
    const bool inPlay = game && game->IsInActiveState();
    if (Input::WentDown(Key::Escape)) m_escapePressedInPlay = m_wasInPlay;
    if (!inPlay) m_escapePressedInPlay = false;
    m_wasInPlay = inPlay;
    if (Input::WentUp(Key::Escape) && m_escapePressedInPlay && IsEnabled() && !Game::IsLevelLoading())
        game->PauseButtonPressed();
}
