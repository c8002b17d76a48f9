
#include "engine/platform/Device.h"
#include "engine/platform/Preferences.h"
#include "engine/session/Session.h"
#include "engine/session/SessionTable.h"
#include "game/foundation/data/DateTime.h"
#include "game/foundation/save/ZRCloudSaveKeyValueStore.h"
#include "game/foundation/save/ZRFile.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/records/GameDataWargear.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/items/knight/KnightState.h"
#include "game/liveops/dailyrewards/ZRDailyRewardsManager.h"
#include "game/liveops/guidance/Intervention.h"
#include "game/online/server/GameServer.h"
#include "game/online/server/GameServerNotice.h"
#include "game/services/platform/AchievementManager.h"
#include "game/shell/Global.h"
#include "game/shell/boot/BootScene.h"
#include "game/shell/dev/RandomPlay.h"
#include "game/shell/dialogs/UIDialog_StoryPopup.h"

namespace shell_lines {

// Without a level: past the prologue.
void SetPlayerPast(Session& session, const SessionArguments& arguments) {
    GameData& data = GameData::GetInstance();
    const int last = arguments.Has(0) ? data.GetLevelIndexByID(arguments.Text(0)) : 0;
    if (last < 0) session.Fail("there is no such level");
    for (int level = 0; level <= last; ++level) {
        GameDataUnlocking::UnlockChapter(data.GetChapterIndexFromLevel(level));
        GameDataUnlocking::ApplyFakeMissionResults(level, 0);
    }
    GameDataUnlocking::UnlockChapter(1);
    data.GetPlayerData().SetDoneNameEntry();
    data.GetPlayerData().SetLastSocialLoginType("GPGS");
    data.GetPlayerData().DR_SetLastRewardIndex_Reg(1);
    data.GetPlayerData().DR_SetLastRewardIndex_VIP(1);
    const DateTime tomorrow = DateTime::UtcNow().AddDays(1);  // today's daily reward does not come up by itself
    data.GetPlayerData().DR_SetNextQueryTimeInSeconds(
        (tomorrow - DateTime(ZRDailyRewardsManager::EPOCH_YEAR, 1, 1)).WholeSeconds());
    if (ZRUIIInterventionData* guidance = ZRInterventionSystem::GetInterventionData())
        for (int i = 0; i < guidance->GetInterventionCount(); ++i) {
            guidance->GetIntervention(i)->TriggerCompletion();
            static_cast<Intervention*>(guidance->GetIntervention(i))->Done = true;  // those that repeat, too
        }
    // Whoever has come as far as the duels has had the livery that comes with them.
    if (data.IsFeatureUnlocked(FeatureAccess::Multiplayer))
        data.GetUnlockDefs().GetUnlockDef("premiumlivery_45").MarkAsUnlocked();
    GameServerNotice::MarkAsShown();
    GameServerClient::Start();
    if (GameServer* server = GameServer::GetInstance()) server->SetWelcomed(true);
    AchievementManager::GetInstance().OnPrologueCompleted();
    AchievementManager::GetInstance().MarkAllDisplayed();
    data.SaveGameNow();
    Preferences::SetInt(BootScene::GDPRAcceptedPlayerPrefsKey, 1);
    Preferences::Save();
}

void SetNewDevice(Session& session, const SessionArguments& arguments) {
    if (GameData::IsInitialised()) session.Fail("the saved game is already loaded");
    ZRFile::Delete(GameData::c_filename);
    Preferences::Delete(ZRCloudSaveKeyValueStore::kDeviceGuidId);
    Device::Facts().name = Device::Facts().model = arguments.Text(0);
}

void SetLivery(Session&, const SessionArguments& arguments) {
    const GameData& data = GameData::GetInstance();
    data.GetWargearData().UpdateStoredCustomisableLivery();
    data.GetMainKnightState()->ApplySpecialLivery(arguments.Text(0));
    data.GetMainKnightState()->ApplyCustomisationToItems();  // the home screen takes the paint from them
}

void TellStory(Session&, const SessionArguments& arguments) {
    UIDialog_StoryPopup::ThrowFakeStoryPopup(arguments.Text(1), arguments.Text(0));
}

Finding CheckClear(Session&, const SessionArguments&) {
    const bool clear = !Global::IsScreenFadedOut() && !Global::IsScreenFadeActive();
    return {clear, clear ? "the picture is clear" : "the picture is faded"};
}

}  // namespace shell_lines

void RegisterShellSessionLines() {
    SessionTable::AddAction("set player past [LEVEL]", shell_lines::SetPlayerPast);
    SessionTable::AddAction("set new device NAME", shell_lines::SetNewDevice);
    SessionTable::AddAction("set livery ID", shell_lines::SetLivery);
    SessionTable::AddAction("story SPEAKER TEXT", shell_lines::TellStory);
    SessionTable::AddAction("play at random #SECONDS [#SEED]", [](Session& session, const SessionArguments& line) {
        RandomPlay(session, line.Int(1, 1)).Play(line.Number(0));
    });
    SessionTable::AddCheck("clear picture", shell_lines::CheckClear);
}
