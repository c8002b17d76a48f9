#include "game/liveops/multiplayer/LeaderboardPanel.h"

#include "engine/data/Fields.h"

void LeaderboardPanel::Describe(Fields<LeaderboardPanel>& f) { f.Base<Component>(); }
