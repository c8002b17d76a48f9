#include "engine/data/ClassRegistry.h"
#include "game/liveops/multiplayer/FriendsListPanel.h"
#include "game/liveops/multiplayer/LeaderboardEntry.h"
#include "game/liveops/multiplayer/LeaderboardPanel.h"
#include "game/liveops/multiplayer/MultiplayerOpponentDataView.h"
#include "game/liveops/multiplayer/MultiplayerPVPStatsDataView.h"
#include "game/liveops/multiplayer/UIScreen_KnightProfile.h"
#include "game/liveops/multiplayer/UIScreen_MultiplayerResultsScreen.h"
#include "game/liveops/multiplayer/UIScreen_Multiplayer_SelectOpponent.h"
#include "game/liveops/multiplayer/UIScreen_SocialLogin.h"
#include "game/liveops/multiplayer/ValourChestPanel.h"

void RegisterMultiplayerClasses() {
    ClassRegistry::Add<FriendsListEntry>();
    ClassRegistry::Add<FriendsListPanel>();
    ClassRegistry::Add<LeaderboardEntry>();
    ClassRegistry::Add<LeaderboardPanel>();
    ClassRegistry::Add<MultiplayerOpponentDataView>();
    ClassRegistry::Add<MultiplayerPVPStatsDataView>();
    ClassRegistry::Add<UIScreen_KnightProfile>();
    ClassRegistry::Add<UIScreen_MultiplayerResultsScreen>();
    ClassRegistry::Add<UIScreen_Multiplayer_SelectOpponent>();
    ClassRegistry::Add<UIScreen_SocialLogin>();
    ClassRegistry::Add<ValourChestPanel>();
}
