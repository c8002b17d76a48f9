#include "engine/session/Session.h"
#include "engine/session/SessionTable.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/liveops/QuestSystem.h"

namespace mission_screen_lines {

struct WinAMission final : QuestTypeMission {
    std::string GetFormattedDescription() const override {
        const GameDataLevel* level = GameData::GetInstance().GetLevelByID(m_missionID);
        return level ? level->GetMissionTitle() : m_missionID;
    }
    std::string GetFormattedProgress() const override { return "0/1"; }
};

void GiveBlessing(Session& session, const SessionArguments& arguments) {
    const std::optional<EConsumable> kind = EnumFromName<EConsumable>(arguments.Text(0));
    if (!kind) return session.Fail("there is no such blessing");
    GameData::GetInstance().GetConsumables().AddConsumables(*kind, arguments.Has(1) ? arguments.Int(1) : 1);
}

void SetQuest(Session&, const SessionArguments& arguments) {
    GameData& data = GameData::GetInstance();
    const auto quest = std::make_shared<WinAMission>();
    quest->m_missionID = arguments.Text(0);
    const auto slot = std::make_shared<QuestSlot>();
    slot->m_activeQuest = quest;
    slot->m_reward =
        data.GetRewardSystem().CreateRewardInstance("Quest_Daily", "", data.GetPlayerData().GetCurrentLevel());
    data.GetQuestSystem().GetSlots().push_back(slot);
}

}  // namespace mission_screen_lines

void RegisterMissionScreenSessionLines() {
    SessionTable::AddAction("give blessing KIND [#COUNT]", mission_screen_lines::GiveBlessing);
    SessionTable::AddAction("set quest LEVEL", mission_screen_lines::SetQuest);
}
