/*
 * Shows its sign only while the selected mission exists and has a challenge whose ID is
 * m_objective. Refresh has to be called again when the selection changes, as nothing here watches
 * it.
 */
#include "game/screens/mission/UIObjective.h"

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/ui/actions/UIActions_Missions.h"

void UIObjective::Describe(Fields<UIObjective>& f) {
    f.Base<Component>();
    FIELD(m_objective);
    OPERATION(Refresh);
    OPERATION(Select);
}

void UIObjective::Refresh() {
    const GameDataLevel* level = GameData::GetInstance().GetLevel(UIActions_Missions::GetSelectedMissionIndex());
    Object().SetActive(level && level->GetChallenge(m_objective));
}
