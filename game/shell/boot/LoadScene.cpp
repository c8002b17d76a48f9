#include "game/shell/boot/LoadScene.h"

#include "engine/data/Fields.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/Global.h"

void LoadScene::Describe(Fields<LoadScene>& f) {
    f.Base<Component>();
    FIELD(SceneToLoad);
    OPERATION(LoadIt);
}

void LoadScene::LoadIt() {
    Global::SetNextScene(SceneToLoad);
    if (FrontEnd* frontEnd = FrontEnd::GetInstance()) frontEnd->ExitFE();
}
