#pragma once

#include <string_view>

#include "engine/core/EnumNames.h"
#include "game/ui/dialogs/ZRUIToolTip.h"

// Says why the events or the duels cannot be entered, on their button.
class UIPeriodicChallengeButtonToolTip final : public ZRUIToolTip {
public:
    enum class PCTooltipUnavailableForProgressMsg { Events, Multiplayer };
    friend ENUM_NAMES(PCTooltipUnavailableForProgressMsg, Events, Multiplayer);
    enum class EPCUnavailableReason {
        Disconnected,
        ProcessingReward,
        BlockedByProgress,
        Maintenance,
        Version,
        Default
    };

    static void Describe(Fields<UIPeriodicChallengeButtonToolTip>& f);

    EPCUnavailableReason GetPCUnavailableReason() const;
    std::string_view GetUnavailableTextID(EPCUnavailableReason reason) const;

protected:
    bool SetUpPositionAndText() override;

private:
    PCTooltipUnavailableForProgressMsg m_unavailableForProgressType = PCTooltipUnavailableForProgressMsg::Events;

    EPCUnavailableReason m_reason = EPCUnavailableReason::Default;
};
