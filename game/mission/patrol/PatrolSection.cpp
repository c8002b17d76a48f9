/*
 * Places a patrol section at the end of the one before it and brings in its scenery. Init chooses
 * the layout, joins its entrance to the previous exit and starts the routine that loads the
 * environment scene. When that scene arrives, its tagged root is made a child of the section, so
 * it follows the placement already made.
 */
#include "game/mission/patrol/PatrolSection.h"

#include "engine/data/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Scenes.h"
#include "game/mission/host/GameSpline.h"
#include "game/mission/patrol/PatrolSpawner.h"
#include "game/presentation/rendering/LightmapTransferApply.h"

void PatrolGamePlay::Describe(Fields<PatrolGamePlay>& f) {
    f.Base<Component>();
    FIELD(m_startSpline);
    FIELD(m_entranceMarker);
    FIELD(m_exitMarker);
}

std::vector<PatrolSpawner*> PatrolGamePlay::GetSpawners() const {
    return Object().GetAllBelow<PatrolSpawner>(Hidden::Include);
}

void PatrolSection::Describe(Fields<PatrolSection>& f) {
    f.Base<Component>();
    FIELD(m_gameplayVariants);
    FIELD(m_environmentScene);
}

GameSpline* PatrolSection::Spline() const { return m_chosenGameplay ? m_chosenGameplay->m_startSpline.Get() : nullptr; }

// The previous section must have been through Init, as its chosen layout is read here. A layout
// out of range throws.
void PatrolSection::Init(const PatrolSection* previous, int layout) {
    m_chosenGameplay = m_gameplayVariants.at(layout);
    if (previous && previous->m_chosenGameplay->m_exitMarker) JoinTo(*previous->m_chosenGameplay->m_exitMarker);
    Object().SetActive(true);
    m_chosenGameplay->Object().SetActive(true);
    StartRoutine(LoadEnvironment(previous != nullptr));
}

void PatrolSection::JoinTo(const SceneObject& exit) {
    const SceneObject* entrance = m_chosenGameplay->m_entranceMarker;
    if (!entrance) return;
    // An entrance that faces 90 degrees to the exit's right is turned by -90, one to its left by
    // +90.
    const float side = glm::dot(entrance->Forward(), exit.Right()) >= 0 ? 1 : -1;
    Object().Turn(Math::AngleAxis(-side * Math::Angle(exit.Forward(), entrance->Forward()), Math::kUp));
    // Measured after the turn, which may have moved the entrance.
    Object().Move(exit.Position() - entrance->Position());
}

Routine PatrolSection::LoadEnvironment(bool appendLighting) {
    // The scenery is moved the moment it is there: later in that frame it would be batched and baked where it stands.
    Scenes::Instance().sceneLoaded.Listen(*this, [this, appendLighting](Scene& scene) {
        if (scene.Name() == m_environmentScene) AdoptScenery(appendLighting);
    });
    const std::shared_ptr<SceneLoad> load = Scenes::LoadAsync(m_environmentScene, LoadMode::Additive);
    co_await load;
    Scenes::Instance().sceneLoaded.RemoveListeners(*this);
    if (!m_scenery) Log::Slip(Object().AuthoredAt(), "no scenery came with the scene " + m_environmentScene);
    // Set even without scenery, so that whoever waits for it can go on.
    m_isDoneLoading = true;
}

void PatrolSection::AdoptScenery(bool appendLighting) {
    m_scenery = Scenes::FindByTag(kSceneryTag);
    if (!m_scenery) return;
    LightmapTransferApply::AssignLightmaps(m_environmentScene, appendLighting);
    // Otherwise the next section's search by tag could find this scenery again.
    m_scenery->SetTag("Untagged");
    m_scenery->SetActive(false);
    m_scenery->SetParent(&Object(), Keep::LocalPlace);
    m_scenery->SetActive(true);
}
