#include "game/liveops/multiplayer/FriendsListPanel.h"

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"

void FriendsListPanel::Describe(Fields<FriendsListPanel>& f) {
    f.Base<Component>();
    FIELD(m_youHaveNoFriends);
}

void FriendsListPanel::Refresh() {
    if (m_youHaveNoFriends) m_youHaveNoFriends->SetActive(true);
}
