/*
 * Writes the tip once each time the component is enabled, then compares the button with the
 * feature's state in every frame.
 */
#include "game/shell/widgets/UIFeatureLock.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/gamedata/hub/GameData.h"
#include "game/shell/widgets/UIFeatureToolTip.h"
#include "game/ui/screens/ZRUIScreenButton.h"

void UIFeatureLock::Describe(Fields<UIFeatureLock>& f) {
    f.Base<Component>();
    FIELD(m_button).Required();
    FIELD(m_tip).Required();
    FIELD(m_feature);
}

void UIFeatureLock::OnEnabled() { m_tip->SetText(UIFeatureToolTip::WhenItOpens(m_feature)); }

void UIFeatureLock::OnFrame(float) {
    const bool open = GameData::GetInstance().IsFeatureUnlocked(m_feature);
    // Setting it only on a difference spares needless calls, and also overrides anyone else who
    // changes the flag.
    if (m_button->InteractableFlag() != open) m_button->SetInteractable(open);
}
