#pragma once

#include "engine/core/EnumNames.h"
#include "game/ui/actions/TimeBasedClickablePanel.h"

class TextLabel;
class ZRUIScreenButton;

// Shows which free supply drops are ready, or how long until the next, or why there are none.
class SupplyDropPanel final : public TimeBasedClickablePanel {
public:
    enum class PanelDisableReason { NoValidTimerDuration, FTUENotCompleted, InventoryFull };
    friend ENUM_NAMES(PanelDisableReason, NoValidTimerDuration, FTUENotCompleted, InventoryFull);

    static void Describe(Fields<SupplyDropPanel>& f);

    void UpdateComponents() override;
    void DisablePanel(PanelDisableReason reason);
    void EnableAndSetupPanel();
    void ShowCrates(bool showUncommon, bool showRare, bool showEpic);

    void OnCreated() override;

private:
    Ref<TextLabel> m_infoText;
    Ref<SceneObject> m_crateGreenUncommon, m_crateBlueRare, m_cratePurpleEpic;
    Ref<SceneObject> m_overlayIfDisabled;
    Ref<TextLabel> m_disablePanelText;

    Ref<ZRUIScreenButton> m_zrScreenButton;
};
