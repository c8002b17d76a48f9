/*
 * Turns a script's choice of place and duration into a message for one of three popups, which then
 * run by themselves. ShowDialog drops the message once the walker is dead or the level is lost,
 * while ClearDialogs and Reset reach all three popups.
 */
#include "game/hud/HUDMissionDialog.h"

#include "engine/data/Fields.h"
#include "game/hud/HUDMissionDialogPopup.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/LevelManager.h"
#include "game/player/Player.h"

void HUDMissionDialog::Describe(Fields<HUDMissionDialog>& f) {
    f.Base<Component>();
    FIELD(m_LeftMissionDialog).Required();
    FIELD(m_RightMissionDialog).Required();
    FIELD(m_BottomMissionDialog).Required();
}

void HUDMissionDialog::OnLoaded() {
    // One that loads while another is still held does not take its place.
    if (!s_Instance) s_Instance = this;
}

float HUDMissionDialog::GetTimeFromEnumDuration(EMissionDialogPositionTimeToLive duration) {
    switch (duration) {
    case EMissionDialogPositionTimeToLive::Short: return k_fShortTTL;
    case EMissionDialogPositionTimeToLive::Medium: return k_fMediumTTL;
    case EMissionDialogPositionTimeToLive::Long: return k_fLongTTL;
    // The popup compares a message's duration with this same constant to tell that more may
    // follow, so any other value would mark the message as final.
    case EMissionDialogPositionTimeToLive::None: return HUDMissionDialogPopup::k_durationCheck;
    }
    return 0;
}

HUDMissionDialogPopup* HUDMissionDialog::PopupAt(EMissionDialogPosition position) const {
    switch (position) {
    case EMissionDialogPosition::Left: return m_LeftMissionDialog;
    case EMissionDialogPosition::Right: return m_RightMissionDialog;
    case EMissionDialogPosition::Bottom: return m_BottomMissionDialog;
    }
    return nullptr;
}

void HUDMissionDialog::ShowDialog(EMissionDialogPosition position, std::shared_ptr<Sprite> portrait,
                                  std::string_view textID, EMissionDialogPositionTimeToLive duration) {
    const Player* walker = Game::GetWalker();
    HUDMissionDialogPopup* popup = PopupAt(position);
    // The script runs on after a defeat, and would praise it.
    if (!popup || (walker && walker->IsDead()) || Game::GetLevelOutcome() == LevelOutcome::Failure) return;
    popup->Show({.portrait = std::move(portrait), .textID = textID, .duration = GetTimeFromEnumDuration(duration)});
}

void HUDMissionDialog::ClearDialogs() {
    // Passing true marks the message as the last, so a popup that holds the volumes down gives
    // them back after sliding out.
    for (HUDMissionDialogPopup* popup : {m_LeftMissionDialog, m_RightMissionDialog, m_BottomMissionDialog})
        popup->Clear(true);
}

void HUDMissionDialog::Reset() {
    for (HUDMissionDialogPopup* popup : {m_LeftMissionDialog, m_RightMissionDialog, m_BottomMissionDialog})
        popup->Reset();
}
