/*
 * Draws a patrol from a seed, builds it from copies of section templates and leads the knight
 * through it. Init gathers seed and terms, lets PatrolPlan::Draw choose, and starts LoadLevel,
 * which readies the sections over several frames, then fills the spawners and batches the scenery.
 * The plan's sections and m_patrolSequence share their indices, and a section's units follow the
 * order of its spawners. In play, Process takes the next path from m_patrolSplines whenever the
 * current one ends.
 */
#include "game/mission/patrol/PatrolManager.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/animation/AnimationPlayer.h"
#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/render/BakedLight.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Routine.h"
#include "game/enemies/large/NPCKnight.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChapter.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/records/GameDataPatrol.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/items/InventoryItem.h"
#include "game/items/knight/KnightState.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/GameSpline.h"
#include "game/mission/host/GameplayRoot.h"
#include "game/mission/patrol/PatrolSection.h"
#include "game/mission/patrol/PatrolSpawner.h"
#include "game/player/Player.h"

namespace patrol_manager {

// The level on which it depends, in TakePatrolTerms, whether a patrol draws its faction.
constexpr std::string_view kZovovAppearAfter = "HB02";

// Kept apart from the manager, so the static MissionFaction can answer without an instance; it
// says Ulvek until an Init has drawn a plan.
struct Latest {
    FactionType s_missionFaction = FactionType::Ulvek;
};

PatrolPools::Section PoolEntryOf(const PatrolSection* section, bool containsGroundMelee = false) {
    PatrolPools::Section entry{.containsGroundMelee = containsGroundMelee};
    // A missing section, or one with a missing variant, still gets an entry, only without layouts.
    // Leaving it out would shift the indices that TemplateOf uses to find the templates.
    if (!section || std::ranges::count(section->m_gameplayVariants, nullptr, &Ref<PatrolGamePlay>::Get) > 0)
        return entry;
    for (const PatrolGamePlay* layout : section->m_gameplayVariants) {
        // Slots are listed in the order of GetSpawners, the same order in which InitSpawners later
        // hands out the units.
        auto& slots = entry.layouts.emplace_back();
        for (const PatrolSpawner* spawner : layout->GetSpawners())
            slots.push_back({spawner->m_spawnerType, spawner->IsEndMelee});
    }
    return entry;
}

EPatrolSpecialKnightType SpecialKnightOf(PeriodicChallengeSpecialType type) {
    using enum PeriodicChallengeSpecialType;
    if (type == Renegade) return EPatrolSpecialKnightType::RenegadeKnight;
    if (type == CustomPlayerPatrol || type == Multiplayer) return EPatrolSpecialKnightType::CustomPlayer;
    return type == Demon ? EPatrolSpecialKnightType::Demon : EPatrolSpecialKnightType::None;
}

// An item whose subtype is in the table counts as that attack type, and any other item as the
// usual one of its slot. An empty gun or cannon slot keeps the default of Weapons, whereas an
// empty carapace slot stays without a value.
PatrolTerms::Weapons GetAttackTypesForWeapons() {
    constexpr std::pair<ItemSubType, AttackType> kCounted[] = {
        {ItemSubType::Scorva, AttackType::ScorvaGun},
        {ItemSubType::Rovededu, AttackType::Rovededu},
        {ItemSubType::ThermalCannon, AttackType::ThermalCannon},
        {ItemSubType::GatlingCannon, AttackType::GatlingCannon},
        {ItemSubType::MissileLauncher, AttackType::MissileLauncher},
        {ItemSubType::AutoCannon, AttackType::AutoCannon}};
    const auto typeIn = [&](ItemSlot slot, AttackType usual) -> std::optional<AttackType> {
        const ItemPtr item = GameData::GetInstance().GetActiveKnightState()->GetEquippedItem(slot);
        if (!item) return std::nullopt;
        for (const auto& [subType, attackType] : kCounted)
            if (item->GetSubType() == subType) return attackType;
        return usual;
    };
    PatrolTerms::Weapons weapons;
    weapons.gun = typeIn(ItemSlot::Weapon_Gun, weapons.gun).value_or(weapons.gun);
    weapons.cannon = typeIn(ItemSlot::Weapon_Cannon, weapons.cannon).value_or(weapons.cannon);
    weapons.carapace = typeIn(ItemSlot::Weapon_Carapace, AttackType::RocketLauncher);
    return weapons;
}

float TwoMidSectionChanceIn(std::string_view chapterID) {
    const CoreValues::PatrolsCV& tuning = CoreValues::Get().Patrols;
    int chapter = 0;
    for (float chance : {tuning.TwoMidSectionCountChanceChapter1, tuning.TwoMidSectionCountChanceChapter2,
                         tuning.TwoMidSectionCountChanceChapter3, tuning.TwoMidSectionCountChanceChapter4,
                         tuning.TwoMidSectionCountChanceChapter5, tuning.TwoMidSectionCountChanceChapter6,
                         tuning.TwoMidSectionCountChanceChapter7})
        if (chapterID == fmt::format("Chapter{:02}", ++chapter)) return chance;
    return tuning.TwoMidSectionCountChanceChapter8Plus;
}

}  // namespace patrol_manager

void PatrolModule::Describe(Fields<PatrolModule>& f) {
    FIELD(m_moduleObject);
    FIELD(m_containsGroundMelee);
}

void PatrolManager::Describe(Fields<PatrolManager>& f) {
    f.Base<Component>();
    FIELD(m_ulvekEnemyDef);
    FIELD(m_zovovEnemyDef);
    FIELD(m_startSectionTemplates);
    FIELD(m_sectionTemplates);
    FIELD(m_endSectionTemplates2);
}

FactionType PatrolManager::MissionFaction() { return PerRun<patrol_manager::Latest>().s_missionFaction; }

PatrolPools PatrolManager::GetPools() const {
    using patrol_manager::PoolEntryOf;
    PatrolPools pools{m_ulvekEnemyDef.get(), m_zovovEnemyDef.get()};
    for (const PatrolSection* section : m_startSectionTemplates) pools.starts.push_back(PoolEntryOf(section));
    for (const PatrolSection* section : m_sectionTemplates) pools.middles.push_back(PoolEntryOf(section));
    // Only end sections carry the ground melee flag; for the other two pools it stays false.
    for (const PatrolModule& end : m_endSectionTemplates2)
        pools.ends.push_back(PoolEntryOf(end.m_moduleObject, end.m_containsGroundMelee));
    return pools;
}

bool PatrolManager::HasDrawn(PatrolSpawnerTypes type) const {
    const PatrolEnemyDef* table = (m_plan.faction == FactionType::Ulvek ? m_ulvekEnemyDef : m_zovovEnemyDef).get();
    // The plan holds unit names, not types, so the type's names are looked up in the faction's
    // table and searched for in all sections. A name listed under two types counts for both. Empty
    // names are free places and must not match.
    return table && std::ranges::any_of(table->GetEnemies(type), [&](const PatrolEnemyDef::PatrolEnemyEntry& enemy) {
               return !enemy.m_name.empty() &&
                      std::ranges::any_of(m_plan.sections, [&](const PatrolPlan::Section& section) {
                          return std::ranges::count(section.units, enemy.m_name) > 0;
                      });
           });
}

// The index counts within the pool as GetPools filled it. The template there must exist, since it
// is dereferenced unchecked.
const PatrolSection& PatrolManager::TemplateOf(const PatrolPlan::Section& section) const {
    if (section.pool == PatrolPlan::Pool::End) return *m_endSectionTemplates2[section.index].m_moduleObject;
    return *(section.pool == PatrolPlan::Pool::Start ? m_startSectionTemplates : m_sectionTemplates)[section.index];
}

void PatrolManager::Init() {
    s_instance = this;
    if (GameData::GetInstance().GetSelectedChallenge()->IsPeriodicChallenge()) {
        TakeEventTerms();
    } else {
        TakePatrolTerms();
    }
    m_plan = PatrolPlan::Draw(m_seed, GetPools(), m_terms);
    PerRun<patrol_manager::Latest>().s_missionFaction = m_plan.faction;
    // Start, middle and end make at least three sections. With fewer, the slip is logged and the
    // patrol is built from what there is.
    if (m_plan.sections.size() < 3) Log::Slip(Object().AuthoredAt(), "a pool of the patrol has no section to draw");

    // Copies are made only after s_instance and m_plan are set: OnlyAgainst and OnlyIfDrawn ask
    // the manager for the plan when they load, and would otherwise decide by an empty one.
    for (const PatrolPlan::Section& section : m_plan.sections) m_patrolSequence.push_back(&CopyOf(TemplateOf(section)));
    StartRoutine(LoadLevel());
    Object().Add<GameplayRoot>().StartGameSpline = m_patrolSequence.empty() ? nullptr : m_patrolSequence[0]->Spline();
}

void PatrolManager::TakeEventTerms() {
    using namespace patrol_manager;
    const GameData& data = GameData::GetInstance();
    const GameDataPeriodicChallengeBase* event = data.GetActivePeriodicChallenge();
    m_seed = data.GetPeriodicChallengeTestSeed();
    // A test seed goes before the event's own. Without an active event, the value from
    // GetPeriodicChallengeTestSeed is used as it is.
    if (event && m_seed == GameData::NO_PC_TEST_SEED) m_seed = event->Seed();
    // This replaces the whole struct, so the special knight must be set afterwards. Having a value
    // in event is also how InitSpawners recognises an event.
    m_terms = {.event = GetAttackTypesForWeapons(), .drawsFaction = true};
    if (event) m_terms.specialKnight = SpecialKnightOf(event->GetSpecialType());
}

void PatrolManager::TakePatrolTerms() {
    using namespace patrol_manager;
    const GameData& data = GameData::GetInstance();
    if (const GameDataPatrol* patrol = data.GetSelectedChallenge()->AsPatrol()) {
        m_seed = patrol->GetSeed();
        m_debugPatrol = patrol->GetIsDebugPatrol();
        m_debugProgressionMaxLevel = patrol->GetDebugProgressionMaxLevel();
    }
    const GameDataLevel* gate = data.GetLevelByID(kZovovAppearAfter);
    const int order = GameDataUnlocking::CheckWhichLevelIsFirst(kZovovAppearAfter, m_debugProgressionMaxLevel);
    // A debug patrol goes by its pretended progress, a normal one by whether any challenge of the
    // gate level has been cleared. If that level is not found, a normal patrol does not draw its
    // faction.
    m_terms = {.drawsFaction = m_debugPatrol ? order == -1 || order == 0 : gate && gate->IsAnyChallengeCleared(),
               .referenceLevel = GetLevelIDFurthestCompleted(),
               .twoMidSectionChance = TwoMidSectionChanceIn(GetCurrentChapterID())};
}

std::string PatrolManager::GetLevelIDFurthestCompleted() const {
    return m_debugPatrol ? m_debugProgressionMaxLevel : GameDataUnlocking::GetLevelIDFurthestCompleted();
}

// Empty when the next level to play lies in no chapter.
std::string PatrolManager::GetCurrentChapterID() const {
    const GameData& data = GameData::GetInstance();
    // The debug level counts as completed, so the one after it is taken: index 4 leads to the
    // chapter of level 5. Otherwise the furthest unlocked level is already the next to play.
    const int level = m_debugPatrol ? data.GetLevelIndexByID(m_debugProgressionMaxLevel) + 1
                                    : data.GetLevelIndexByID(GameDataUnlocking::GetLevelIDFurthestUnlocked());
    const int chapter = data.GetChapterIndexFromLevel(level);
    return chapter >= 0 && chapter < data.GetNumChapters() ? data.GetChapter(chapter).GetID() : "";
}

Routine PatrolManager::LoadLevel() {
    // A copy, taken before any section loads. Only the probes and their origin are put back at the
    // end; the rest of the baked light stays as the sections left it.
    const BakedLight before = BakedLight::Current();
    for (size_t i = 0; i < m_patrolSequence.size(); ++i) {
        // Each section is given its predecessor, so they load strictly in turn, and the next one
        // waits until this one is done.
        m_patrolSequence[i]->Init(i > 0 ? m_patrolSequence[i - 1].Get() : nullptr, m_plan.sections[i].layout);
        // The first path is not queued, because the knight starts on it through StartGameSpline.
        if (i > 0) m_patrolSplines.push_back(m_patrolSequence[i]->Spline());
        while (!m_patrolSequence[i]->IsDoneLoading()) co_await Wait::NextFrame();
    }
    InitSpawners();
    BatchScenery();
    BakedLight::Current().probes = before.probes;
    BakedLight::Current().probesFrom = before.probesFrom;
    m_isInitialised = true;
}

void PatrolManager::InitSpawners() const {
    // Events leave the chapter empty, so the gentler melee definition is never loaded for them.
    const std::string chapter = m_terms.event ? "" : GetCurrentChapterID();
    const auto gentleDuel = chapter == "Chapter01" || chapter == "Chapter02"
                                ? Assets::Load<DataAsset>(fmt::format("Assets/{}", k_strMeleeDefOveride))
                                : nullptr;
    const NPCKnight* opponent = Game::GetInstance()->GetNPCKnight();
    for (size_t i = 0; i < m_patrolSequence.size(); ++i) {
        auto unit = m_plan.sections[i].units.begin();
        for (PatrolSpawner* spawner : m_patrolSequence[i]->GameplayVariant()->GetSpawners()) {
            // Units and spawners advance together without a check, so the plan must hold one unit
            // for each spawner of the chosen layout, free places included.
            spawner->Init(*unit++);
            const bool onFoot = spawner->m_spawnerType == PatrolSpawnerTypes::Melee;
            // The final duel on foot is fought against another player's knight if there is one;
            // this second Init then takes the place of the drawn unit.
            if (onFoot && spawner->IsEndMelee && opponent &&
                m_terms.specialKnight == EPatrolSpecialKnightType::CustomPlayer)
                spawner->Init(&opponent->Object());
            if (gentleDuel && (onFoot || spawner->m_spawnerType == PatrolSpawnerTypes::Melee_APC))
                spawner->SetMeleeDef(gentleDuel);
        }
    }
}

// All that neither breaks nor moves.
void PatrolManager::BatchScenery() const {
    // Renderers of all sections are gathered for a single Batch call, which is why LoadLevel comes
    // here only after the last section is done.
    std::vector<MeshRenderer*> renderers;
    for (const PatrolSection* section : m_patrolSequence) {
        if (!section->Scenery()) continue;
        for (MeshRenderer* renderer : section->Scenery()->GetAllBelow<MeshRenderer>()) {
            const SceneObject& object = renderer->Object();
            if (!renderer->IsBatched() && !object.GetAbove<AttackableObject>() && !object.GetAbove<AnimationPlayer>())
                renderers.push_back(renderer);
        }
    }
    MeshRenderer::Batch(renderers);
}

// Unlike m_patrolSplines, this includes the first path and those already walked.
std::vector<GameSpline*> PatrolManager::GetGameSplines() const {
    std::vector<GameSpline*> splines;
    for (const PatrolSection* section : m_patrolSequence)
        if (section && section->Spline()) splines.push_back(section->Spline());
    return splines;
}

void PatrolManager::OnRestartedFromCheckpoint(const GameSpline& startSpline) {
    const auto start = std::ranges::find(m_patrolSplines, &startSpline, &Ref<GameSpline>::Get);
    // Drops the paths up to and including the one he restarts on: with B, C and D queued, a
    // restart on C leaves D. The first section's path is not in the queue, so a restart there
    // drops nothing.
    if (start != m_patrolSplines.end()) m_patrolSplines.erase(m_patrolSplines.begin(), start + 1);
}

void PatrolManager::Process() {
    Player* knight = Game::GetWalker();
    // While paths remain, the end of one is only a join. The switch has to come before
    // LevelManager::CheckForEnd sees EndReached with no list running, as that would end the level
    // there.
    if (!knight || m_patrolSplines.empty() || !knight->GetSplineTracker().EndReached()) return;
    GameSpline* next = m_patrolSplines.front();
    // Taken off before the null test, so a section without a path is passed over and the next one
    // is tried on the following call.
    m_patrolSplines.pop_front();
    if (!next) return;
    // A long frame carries him past the join, maybe into a listener's box. Putting him back at the path's start would
    // count as leaving that box, and set off all its events at once.
    const Vec3 reached = knight->Object().Position();
    knight->SetGameSpline(next, true, 0);
    knight->Object().SetPosition(reached);
}
