#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "game/mission/patrol/PatrolPlan.h"

class GameSpline;
class PatrolSection;

struct PatrolModule {
    static void Describe(Fields<PatrolModule>& f);

    Ref<PatrolSection> m_moduleObject;
    bool m_containsGroundMelee = false;  // it can host an event's special knight
};

// Builds the patrol or event that is selected from its seed, and leads the knight from one section into the next.
class PatrolManager final : public Component {
public:
    static constexpr std::string_view k_strMeleeDefOveride = "MeleeDef_Early_Patrols";

    static void Describe(Fields<PatrolManager>& f);
    static PatrolManager* GetInstance() { return s_instance; }  // none outside patrols and events
    static bool HasFinishedLoading() { return !s_instance || s_instance->m_isInitialised; }
    static FactionType MissionFaction();  // of the latest patrol

    void Init();  // adds the GameplayRoot, and begins to load
    void Process();
    void OnRestartedFromCheckpoint(const GameSpline& startSpline);

    std::vector<GameSpline*> GetGameSplines() const;  // one for each section, in the order of the path
    int Seed() const { return m_seed; }
    const PatrolPlan& GetPlan() const { return m_plan; }
    bool HasDrawn(PatrolSpawnerTypes type) const;  // whether a unit of this type will come
    PatrolPools GetPools() const;
    bool isDebugPatrol() const { return m_debugPatrol; }
    std::string GetLevelIDFurthestCompleted() const;  // a debug patrol has a level of its own

    std::shared_ptr<PatrolEnemyDef> m_ulvekEnemyDef;
    std::shared_ptr<PatrolEnemyDef> m_zovovEnemyDef;
    std::vector<Ref<PatrolSection>> m_startSectionTemplates;
    std::vector<Ref<PatrolSection>> m_sectionTemplates;
    std::vector<PatrolModule> m_endSectionTemplates2;

private:
    void TakeEventTerms();
    void TakePatrolTerms();
    std::string GetCurrentChapterID() const;
    const PatrolSection& TemplateOf(const PatrolPlan::Section& section) const;
    Routine LoadLevel();
    void InitSpawners() const;
    void BatchScenery() const;

    static inline Ref<PatrolManager> s_instance;

    int m_seed = 0;
    bool m_debugPatrol = false;
    std::string m_debugProgressionMaxLevel;
    PatrolTerms m_terms;
    PatrolPlan m_plan;
    std::vector<Ref<PatrolSection>> m_patrolSequence;
    std::deque<Ref<GameSpline>> m_patrolSplines;  // those that are still to be walked
    bool m_isInitialised = false;
};
