#include "game/shell/dialogs/SaveTroubleNotice.h"

#include "engine/data/Fields.h"
#include "engine/text/Markup.h"
#include "game/foundation/save/SaveTroubles.h"
#include "game/foundation/save/ZRFile.h"
#include "game/gamedata/hub/GameData.h"
#include "game/mission/host/Game.h"
#include "game/shell/Global.h"
#include "game/shell/boot/BootScene.h"
#include "game/shell/boot/LoadingScreen.h"
#include "game/shell/boot/LoadingScreenContent.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"

namespace {

// A dialog does not stop the mission's time, so it waits for a menu.
bool IsFightOnScreen() {
    const Game* game = Game::GetInstance();
    return game && !game->IsPaused();
}

// Under a splash, a fade or a loading picture, an impatient key would close it unseen. The slides make way for it.
bool IsScreenCovered() {
    if (BootScene::GetInstance() || Global::IsScreenFadedOut()) return true;
    const LoadingScreen* loading = LoadingScreen::GetInstance();
    return loading && !(loading->GetContent() && loading->GetContent()->IsInPrePrologueSequence());
}

// Of the game's other files, the lock file for one, the player need not hear: no new game begins for want of them.
bool IsAboutTheSavedGame(const SaveTrouble& trouble) {
    return trouble.paths.front().starts_with(ZRFile::GetSavePath(GameData::c_filename));
}

}  // namespace

void SaveTroubleNotice::Describe(Fields<SaveTroubleNotice>& f) {
    f.Base<Component>();
    FIELD(m_unreadable);
    FIELD(m_notSaved);
    FIELD(m_keptAside);
}

void SaveTroubleNotice::OnFrame(float) {
    if (!ZRUIDialogManager::IsReady() || ZRUIDialogManager::IsDialogActiveOrQueued()) return;
    if (IsFightOnScreen() || IsScreenCovered()) return;
    const std::optional<SaveTrouble> trouble = SaveTroubles::TakeNext();
    if (!trouble || !IsAboutTheSavedGame(*trouble)) return;

    ZRUIDialogDefinition* dialog = nullptr;
    switch (trouble->kind) {
    case SaveTrouble::Kind::Unreadable: dialog = m_unreadable; break;
    case SaveTrouble::Kind::NotSaved: dialog = m_notSaved; break;
    case SaveTrouble::Kind::KeptAside: dialog = m_keptAside; break;
    }
    if (!dialog) return;
    std::string paths;
    for (const std::string& path : trouble->paths) paths += "\n" + Markup::Escape(path);
    dialog->SetExtendedMessage(paths);
    ZRUIDialogManager::QueueDialog(dialog, ZRUIDialogManager::BackgroundMode::Solid, 0);
}
