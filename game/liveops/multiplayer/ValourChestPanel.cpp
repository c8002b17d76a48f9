/*
 * Decides whether the panel to the valour chests can be pressed, and which text covers it if not.
 * UpdateComponents asks GetPCUnavailableReason for the state of feature, server and login, checks
 * the crate data as well, and then enables or disables the panel. The reason and its text are
 * static and need no panel.
 */
#include "game/liveops/multiplayer/ValourChestPanel.h"

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/online/calls/NManager.h"
#include "game/online/facade/BackEnd.h"
#include "game/ui/screens/ZRUIScreenButton.h"

void ValourChestPanel::Describe(Fields<ValourChestPanel>& f) {
    f.Base<TimeBasedClickablePanel>();
    FIELD(m_overlayIfDisabled).Required();
    FIELD(m_textForDisabledOverlay).Required();
}

// The button may be missing, so EnablePanel and DisablePanel check it before use.
void ValourChestPanel::OnCreated() { m_zrScreenButton = Object().Get<ZRUIScreenButton>(); }

ValourChestPanel::EPCUnavailableReason ValourChestPanel::GetPCUnavailableReason() {
    using enum EPCUnavailableReason;
    // The feature lock comes before the server state: a player who has not got that far is told
    // about progress, not about a connection.
    if (!GameData::GetInstance().IsFeatureUnlocked(FeatureAccess::Multiplayer)) return BlockedByProgress;
    switch (NManager::GetActivationStatus()) {
    // An active server is not enough; without a login the chests count as disconnected.
    case NakamaActivationStatus::Active: return BackEnd::IfLoggedIn() ? ActuallyAvailable : Disconnected;
    case NakamaActivationStatus::Blocked_ServerMaintenance: return Maintenance;
    case NakamaActivationStatus::Blocked_ClientTooOld: return Version;
    case NakamaActivationStatus::Blocked_FromUsingCachedServerSettings: return Disconnected;
    default: return Default;
    }
}

std::string_view ValourChestPanel::GetUnavailableTextID(EPCUnavailableReason reason) {
    switch (reason) {
    case EPCUnavailableReason::ActuallyAvailable: return "STR_OK";
    case EPCUnavailableReason::Disconnected: return "STR_TOOLTIP_PC_DISCONNECTED";
    case EPCUnavailableReason::ProcessingReward: return "STR_TOOLTIP_MP_PROCESSING_REWARDS";
    case EPCUnavailableReason::BlockedByProgress: return "STR_TOOLTIP_MP_BLOCKED_PROGRESS";
    case EPCUnavailableReason::Maintenance: return "STR_TOOLTIP_PC_MAINTENANCE";
    case EPCUnavailableReason::Version: return "STR_TOOLTIP_PC_VERSION";
    case EPCUnavailableReason::Default: break;
    }
    // Reached by Default only, since the other reasons return above. The switch has no default
    // label, which lets a compiler warn about a reason added without a text.
    return "STR_PC_UNAVAILABLE_DIALOG_HEADER";
}

void ValourChestPanel::UpdateComponents() {
    const EPCUnavailableReason reason = GetPCUnavailableReason();
    const bool available = reason == EPCUnavailableReason::ActuallyAvailable;
    // Being available online is not enough, the crate data must have arrived too. If only that is
    // lacking, the text below is the shop's, as the reason's own would be "STR_OK".
    if (available && GameData::GetInstance().GetMultiplayerData().IsValourCrateDataAvailable()) return EnablePanel();
    m_textForDisabledOverlay->SetText(
        GameText::Get(available ? "STR_SHOP_NOT_AVAILABLE" : GetUnavailableTextID(reason)));
    DisablePanel();
}

void ValourChestPanel::EnablePanel() {
    m_overlayIfDisabled->SetActive(false);
    if (m_zrScreenButton) m_zrScreenButton->SetInteractable(true);
}

void ValourChestPanel::DisablePanel() {
    m_overlayIfDisabled->SetActive(true);
    if (m_zrScreenButton) m_zrScreenButton->SetInteractable(false);
}
