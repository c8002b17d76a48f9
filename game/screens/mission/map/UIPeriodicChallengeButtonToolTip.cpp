#include "game/screens/mission/map/UIPeriodicChallengeButtonToolTip.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/ZRInternet.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/liveops/multiplayer/UIScreen_SocialLogin.h"
#include "game/online/calls/NManager.h"
#include "game/online/facade/BackEnd.h"

void UIPeriodicChallengeButtonToolTip::Describe(Fields<UIPeriodicChallengeButtonToolTip>& f) {
    f.Base<ZRUIToolTip>();
    FIELD(m_unavailableForProgressType);
}

bool UIPeriodicChallengeButtonToolTip::SetUpPositionAndText() {
    m_reason = GetPCUnavailableReason();
    if (m_text) m_text->SetText(GameText::Get(GetUnavailableTextID(m_reason)));
    return true;
}

UIPeriodicChallengeButtonToolTip::EPCUnavailableReason UIPeriodicChallengeButtonToolTip::GetPCUnavailableReason()
    const {
    using enum EPCUnavailableReason;
    const bool isMultiplayer = m_unavailableForProgressType == PCTooltipUnavailableForProgressMsg::Multiplayer;
    const FeatureAccess feature = isMultiplayer ? FeatureAccess::Multiplayer : FeatureAccess::DailyChallenge;
    if (!GameData::GetInstance().IsFeatureUnlocked(feature)) return BlockedByProgress;
    const bool isLockedOut = BackEnd::GetInstance() && BackEnd::GetInstance()->IsNakamaLockedOut();
    if (!isLockedOut && !BackEnd::IfLoggedIn()) return Disconnected;

    const NakamaActivationStatus status = NManager::GetActivationStatus();
    if (status == NakamaActivationStatus::Blocked_ServerMaintenance) return Maintenance;
    if (status == NakamaActivationStatus::Blocked_ClientTooOld) return Version;
    if (status == NakamaActivationStatus::Blocked_FromUsingCachedServerSettings) return Disconnected;
    return Default;
}

std::string_view UIPeriodicChallengeButtonToolTip::GetUnavailableTextID(EPCUnavailableReason reason) const {
    using enum EPCUnavailableReason;
    const bool isMultiplayer = m_unavailableForProgressType == PCTooltipUnavailableForProgressMsg::Multiplayer;
    switch (reason) {
    case Disconnected:
        return ZRInternet::IsConnected() && UIScreen_SocialLogin::RequiresLoginPopup() ? "STR_SOCIAL_GPGS_CONNECT"
                                                                                       : "STR_TOOLTIP_PC_DISCONNECTED";
    case ProcessingReward:
        return isMultiplayer ? "STR_TOOLTIP_MP_PROCESSING_REWARDS" : "STR_TOOLTIP_PC_PROCESSING_REWARDS";
    case BlockedByProgress:
        return isMultiplayer ? "STR_TOOLTIP_MP_BLOCKED_PROGRESS" : "STR_TOOLTIP_PC_BLOCKED_PROGRESS";
    case Maintenance: return "STR_TOOLTIP_PC_MAINTENANCE";
    case Version: return "STR_TOOLTIP_PC_VERSION";
    case Default: break;
    }
    return "STRDLG_NETWORKPROBLEM_GENERIC";
}
