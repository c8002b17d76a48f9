/*
 * Asks the quest system on each frame and passes the counts on to the button's notifier. Completed
 * quests take precedence: 3 active and 2 completed give the number 2, 3 and 0 give 3.
 */
#include "game/screens/mission/UIQuestButtonCounter.h"

#include "engine/data/Fields.h"
#include "game/gamedata/hub/GameData.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/ui/screens/UINavButtonBadges.h"

void UIQuestButtonCounter::Describe(Fields<UIQuestButtonCounter>& f) {
    f.Base<Component>();
    FIELD(m_notifier).Required();
}

void UIQuestButtonCounter::OnCreated() { m_notifier->SetState(false, 0, false); }

void UIQuestButtonCounter::OnFrame(float) {
    const QuestSystem& quests = GameData::GetInstance().GetQuestSystem();
    const int active = quests.GetNumActiveQuests(), completed = quests.GetNumCompletedQuests();
    m_notifier->SetState(active + completed != 0, completed > 0 ? completed : active, completed > 0);
}
