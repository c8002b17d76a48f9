/*
 * Words the hint that names the mission which opens a feature, both for this tooltip and for other
 * widgets through WhenItOpens.
 */
#include "game/shell/widgets/UIFeatureToolTip.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"

void UIFeatureToolTip::Describe(Fields<UIFeatureToolTip>& f) {
    f.Base<ZRUIToolTip>();
    FIELD(m_feature);
}

std::string UIFeatureToolTip::WhenItOpens(FeatureAccess feature) {
    const GameData& data = GameData::GetInstance();
    const GameDataLevel* opensIt = data.GetLevel(data.GetFeatureUnlockAt(feature));
    // A feature for which no level is found gives an empty text.
    return opensIt ? GameText::Format("STR_OPENS_WITH_CAMPAIGN", opensIt->GetMissionTitle()) : "";
}

bool UIFeatureToolTip::SetUpPositionAndText() {
    // Once the feature is open there is nothing to tell, and the text is left untouched.
    if (GameData::GetInstance().IsFeatureUnlocked(m_feature)) return false;
    if (m_text) m_text->SetText(WhenItOpens(m_feature));
    return true;
}
