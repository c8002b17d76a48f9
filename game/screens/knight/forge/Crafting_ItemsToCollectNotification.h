#pragma once

#include "engine/scene/Component.h"

class UINavButtonNotifier;

// The badge on a button that leads to the forge: how many new items wait there.
class Crafting_ItemsToCollectNotification final : public Component {
public:
    static void Describe(Fields<Crafting_ItemsToCollectNotification>& f);

    void Refresh();

private:
    Ref<UINavButtonNotifier> m_craftingNotification;
};
