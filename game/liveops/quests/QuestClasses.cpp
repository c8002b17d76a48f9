/*
 * Adds the quest types and the related data classes to ClassRegistry, then registers the session
 * lines. QuestTypeCounter is absent because it is abstract; a new concrete quest type needs its
 * own entry here.
 */
#include "engine/data/ClassRegistry.h"
#include "game/liveops/quests/ProgressQuests.h"
#include "game/liveops/quests/QuestsData.h"
#include "game/liveops/quests/QuestsNPC.h"
#include "game/liveops/quests/VIPBenefitsList.h"

// Defined in QuestSessionLines.cpp and declared here by hand, so both signatures must agree.
void RegisterQuestSessionLines();

void RegisterQuestClasses() {
    ClassRegistry::Add<QuestTypeComplete>();
    ClassRegistry::Add<QuestTypeCrafting>();
    ClassRegistry::Add<QuestTypeEventCounter>();
    ClassRegistry::Add<QuestTypeKill>();
    ClassRegistry::Add<QuestTypeKillFaction>();
    ClassRegistry::Add<QuestTypeKillWithSpecificWeapon>();
    ClassRegistry::Add<QuestTypeMission>();
    ClassRegistry::Add<QuestTypeProgressCounter>();
    ClassRegistry::Add<QuestTypeSocialLogin>();
    ClassRegistry::Add<QuestsData>();
    ClassRegistry::Add<QuestsNPC>();
    ClassRegistry::Add<VIPBenefitsList>();
    ClassRegistry::Add<VIPButton>();

    RegisterQuestSessionLines();
}
