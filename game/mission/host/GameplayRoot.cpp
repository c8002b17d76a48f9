#include "game/mission/host/GameplayRoot.h"

#include "engine/data/Fields.h"
#include "game/mission/host/GameSpline.h"

void GameplayRoot::Describe(Fields<GameplayRoot>& f) {
    f.Base<Component>();
    FIELD(StartGameSpline);
    FIELD(EnvID);
    FIELD(GameplayID);
}
