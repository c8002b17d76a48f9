#pragma once

#include "engine/data/Event.h"
#include "engine/data/Fields.h"
#include "engine/scene/Component.h"

// Holds what would be done once there is a network. Nothing calls it.
class PerformActionWhenInternetConnects final : public Component {
public:
    static void Describe(Fields<PerformActionWhenInternetConnects>& f) {
        f.Base<Component>();
        FIELD(m_event);
    }

    Event<> m_event;
};
