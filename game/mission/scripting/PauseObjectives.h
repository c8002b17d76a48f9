#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "game/mission/scripting/ObjectiveEnums.h"

class TextLabel;

// The pause menu's list of the mission's goals, with a column that shows how each stands.
class PauseObjectives final : public Component {
public:
    static void Describe(Fields<PauseObjectives>& f);
    static std::string GetProgressText(EObjectiveState state, const std::string& progress);

    void Refresh();

private:
    Ref<TextLabel> m_missionTitle;
    Ref<TextLabel> m_mainObjective;
    Ref<TextLabel> m_mainObjectiveProgress;
    Ref<TextLabel> m_objectivesList;
    Ref<TextLabel> m_objectivesProgress;
};
