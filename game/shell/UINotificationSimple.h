#pragma once

#include <string>

#include "game/ui/dialogs/ZRUINotification.h"

// The toast of a title and a message.
class UINotificationSimple : public ZRUINotification {
public:
    virtual void SetUp(const std::string& title, const std::string& message) = 0;
};
