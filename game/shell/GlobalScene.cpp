#include "game/shell/GlobalScene.h"

#include "engine/data/Fields.h"
#include "game/foundation/diagnostics/ZRCrashLogger.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"

void GlobalScene::Describe(Fields<GlobalScene>& f) { f.Base<Component>(); }

void GlobalScene::OnCreated() {
    s_instance = this;
    Object().KeepAcrossScenes();
    ZRCrashLogger::Init();
    LayerHelper::InitIfNeeded();
    GameText::Initialise();
}

// Not SaveGameIfRequired, which would wait after a write that failed: there may be no later chance.
void GlobalScene::SaveBeforeLeaving() {
    if (GameData::IsInitialised() && GameData::GetInstance().IsSaveRequested()) GameData::GetInstance().SaveGameNow();
}
