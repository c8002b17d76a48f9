#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/EnumNames.h"
#include "engine/core/Service.h"

// The saved games of a platform's games service. A platform that has one keeps a subclass alive; the desktop's is
// simulated. Each request opens the saved game first, from the service's cache or the network, and takes the unmerged
// version where the service holds conflicting ones. It is answered once, on any thread, or never.
class CloudSaveService : public Service<CloudSaveService> {
public:
    enum class Status { Success, TimeoutError, InternalError, AuthenticationError, BadInputError };
    friend ENUM_NAMES(Status, Success, TimeoutError, InternalError, AuthenticationError, BadInputError);

    struct Answer {
        Status status = Status::Success;
        bool opened = true;                // false: it was the opening that failed
        std::optional<std::string> bytes;  // of a read
    };
    using Reply = std::function<void(Answer)>;

    virtual ~CloudSaveService() = default;

    virtual bool IsSignedIn() const = 0;
    virtual void Read(std::string_view name, Reply reply) = 0;
    virtual void Commit(std::string_view name, std::string description, std::string bytes, Reply reply) = 0;
    virtual void Delete(std::string_view name, Reply reply) = 0;
};
