#include "game/shell/widgets/UIFeatureLock.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/ui/screens/ZRUIScreenButton.h"

void UIFeatureLock::Describe(Fields<UIFeatureLock>& f) {
    f.Base<Component>();
    FIELD(m_button).Required();
    FIELD(m_tip).Required();
    FIELD(m_feature);
}

void UIFeatureLock::OnEnabled() {
    const GameData& data = GameData::GetInstance();
    const GameDataLevel* opensIt = data.GetLevel(data.GetFeatureUnlockAt(m_feature));
    if (opensIt) m_tip->SetText(GameText::Format("STR_OPENS_WITH_CAMPAIGN", opensIt->GetMissionTitle()));
}

void UIFeatureLock::OnFrame(float) {
    const bool open = GameData::GetInstance().IsFeatureUnlocked(m_feature);
    if (m_button->InteractableFlag() != open) m_button->SetInteractable(open);
}
