#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"

class GameSpline;
class PatrolSpawner;

// One layout of a section: its path, spawners and script. It is authored switched off.
class PatrolGamePlay final : public Component {
public:
    static void Describe(Fields<PatrolGamePlay>& f);

    std::vector<PatrolSpawner*> GetSpawners() const;  // in the order of the hierarchy

    Ref<GameSpline> m_startSpline;
    Ref<SceneObject> m_entranceMarker;  // these two stand on the ends of the path, and face along it
    Ref<SceneObject> m_exitMarker;
};

// A stretch of a patrol: a scene of scenery, and the layouts that can be played in it.
class PatrolSection final : public Component {
public:
    static constexpr std::string_view kSceneryTag = "PatrolModule";

    static void Describe(Fields<PatrolSection>& f);

    // Joins itself to the previous section, shows that layout, and begins to load its scenery.
    void Init(const PatrolSection* previous, int layout);
    bool IsDoneLoading() const { return m_isDoneLoading; }
    PatrolGamePlay* GameplayVariant() const { return m_chosenGameplay; }
    GameSpline* Spline() const;
    SceneObject* Scenery() const { return m_scenery; }

    std::vector<Ref<PatrolGamePlay>> m_gameplayVariants;
    std::string m_environmentScene;  // no other section's; its one root has the tag

private:
    void JoinTo(const SceneObject& exit);
    Routine LoadEnvironment(bool appendLighting);
    void AdoptScenery(bool appendLighting);

    Ref<PatrolGamePlay> m_chosenGameplay;
    Ref<SceneObject> m_scenery;
    bool m_isDoneLoading = false;
};
