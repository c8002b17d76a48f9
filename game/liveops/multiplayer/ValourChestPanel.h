#pragma once

#include <string_view>

#include "game/ui/actions/TimeBasedClickablePanel.h"

class TextLabel;
class ZRUIScreenButton;

// Leads from the supplies page to the valour chests. While they cannot be opened it is covered, and says why.
class ValourChestPanel final : public TimeBasedClickablePanel {
public:
    enum class EPCUnavailableReason {
        ActuallyAvailable,
        Disconnected,
        ProcessingReward,
        BlockedByProgress,
        Maintenance,
        Version,
        Default
    };

    static void Describe(Fields<ValourChestPanel>& f);

    void UpdateComponents() override;
    void EnablePanel();
    void DisablePanel();
    static EPCUnavailableReason GetPCUnavailableReason();
    static std::string_view GetUnavailableTextID(EPCUnavailableReason reason);

    void OnCreated() override;

private:
    Ref<SceneObject> m_overlayIfDisabled;
    Ref<TextLabel> m_textForDisabledOverlay;
    Ref<ZRUIScreenButton> m_zrScreenButton;
};
