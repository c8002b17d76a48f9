#pragma once

#include "game/mission/patrol/PatrolEnemyDef.h"
#include "game/mission/scripting/Spawner.h"

// A spawner of a patrol's layout. It asks for a type of unit, and stays idle if the patrol has drawn none of that type.
class PatrolSpawner final : public Spawner {
public:
    static void Describe(Fields<PatrolSpawner>& f);

    bool Init(std::string_view templateName) { return Init(FindSpawnable(templateName)); }  // whether it has a unit
    bool Init(SceneObject* unit) { return (m_SelectedObjectTemplate = unit) != nullptr; }
    bool SelectTemplate() override { return false; }
    void SetMeleeDef(const std::shared_ptr<DataAsset>& def);  // for every duel that its units offer

    PatrolSpawnerTypes m_spawnerType = PatrolSpawnerTypes::Human_Assault;
    bool IsEndMelee = false;  // an event's special knight comes from here
};
