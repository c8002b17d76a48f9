#include "game/online/server/GameServerNotice.h"

#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/online/server/GameServer.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"

bool GameServerNotice::ShowIfDue() {
    const GameData& data = GameData::GetInstance();
    if (!GameServer::GetInstance() || data.GetSettings().ServerNoticeShown) return false;
    ZRUIDialogManager::QueueDialog(ZRUIDialogManager::GetListedDialogDef("DialogDef_ServerNotice"),
                                   ZRUIDialogManager::BackgroundMode::Blur, 0);
    MarkAsShown();
    return true;
}

void GameServerNotice::MarkAsShown(bool shown) {
    GameData::GetInstance().GetSettings().ServerNoticeShown = shown;
    GameData::GetInstance().RequestSaveGame();
}

std::string_view GameServerNotice::PrivacyTextID() {
    const bool onNetwork = GameServerClient::Exists() && !GameServer::GetInstance();
    return onNetwork ? "STR_PRIVACY_TEXT_SERVER" : "STR_PRIVACY_TEXT";
}
