#pragma once

#include "engine/core/EnumNames.h"
#include "engine/core/PerRun.h"

// Whether the game may use its server, or else why not.
enum class NakamaActivationStatus {
    Unset,
    Active,
    Blocked_FromServerSettings,
    Blocked_InvalidVersionOrNoServerSettings,
    Blocked_ServerMaintenance,
    Blocked_ClientTooOld,
    Blocked_FromProgress,
    Blocked_ByNewerServerSettingsVersion = 10,
    Blocked_FromBeingBanned,
    Blocked_FromUsingCachedServerSettings,
};
ENUM_NAMES(NakamaActivationStatus, Unset, Active, Blocked_FromServerSettings, Blocked_InvalidVersionOrNoServerSettings,
           Blocked_ServerMaintenance, Blocked_ClientTooOld, Blocked_FromProgress, Blocked_ByNewerServerSettingsVersion,
           Blocked_FromBeingBanned, Blocked_FromUsingCachedServerSettings);

// The connection to the game's server.
class NManager {
public:
    static NakamaActivationStatus GetActivationStatus() { return PerRun<NManager>().m_status; }
    static void SetActivationStatus(NakamaActivationStatus status) { PerRun<NManager>().m_status = status; }

private:
    NakamaActivationStatus m_status = NakamaActivationStatus::Unset;
};
