#pragma once

#include "engine/scene/Component.h"

// The player's friends, whose knights can be looked at. Without a server there are none.
class FriendsListPanel final : public Component {
public:
    static void Describe(Fields<FriendsListPanel>& f);

    void Refresh();
    void ProcessKnightProfileRequests() {}

private:
    Ref<SceneObject> m_youHaveNoFriends;
};
