#pragma once

#include "engine/core/EnumNames.h"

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
