#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "engine/core/Service.h"
#include "engine/core/Signal.h"

// What shows local notifications on a device: its own scheduler, or a package around it.
class NotificationScheduler : public Service<NotificationScheduler> {
public:
    struct Notification {
        int32_t id = 0;     // another with the same id takes its place
        int64_t delay = 0;  // seconds
        std::string title, body;
        std::string ticker;  // the text that runs through the status bar
        std::map<std::string, std::string> info;
        std::string profile;
    };

    virtual ~NotificationScheduler() = default;

    virtual void Enable() = 0;
    virtual void Schedule(Notification notification) = 0;
    virtual void Cancel(int32_t id) = 0;

    Signal<const std::map<std::string, std::string>&> clicked;  // its info
    Signal<const std::string&> registrationIDSent;              // the token for pushed ones
};
