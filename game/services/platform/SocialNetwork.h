#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Service.h"
#include "game/foundation/data/JsonValue.h"

class Texture;

// The client library of the social network: login, requests to its graph, and its own dialogs. It adds the access token
// to every request itself, as a header, so that the token stands in no address. Answers come on the main thread in a
// later frame.
class SocialNetwork : public Service<SocialNetwork> {
public:
    struct AccessToken {
        std::string text;
        std::string userID;
    };

    enum class Method { Get, Post, Delete };

    struct Request {
        Method method = Method::Get;
        std::string path;  // "me/permissions"
        std::map<std::string, std::string> fields;
        std::string fileField, fileName, file;  // of a picture that goes along
    };

    struct Result {
        std::string error;  // empty when it went well
        JsonValue reply;
        std::shared_ptr<Texture> picture;  // of a request for one
    };
    using Reply = std::function<void(const Result&)>;

    virtual ~SocialNetwork() = default;

    virtual void Start(std::function<void()> onStarted) = 0;
    virtual bool IsLoggedIn() const = 0;
    virtual std::optional<AccessToken> CurrentAccessToken() const = 0;
    virtual void LogIn(const std::vector<std::string>& readPermissions, std::function<void()> onDone) = 0;
    virtual void LogOut() = 0;
    virtual void Send(Request request, Reply reply) = 0;

    virtual void OpenFriendFinder(Reply reply) = 0;
    virtual void OpenShareDialog(std::string_view caption, std::string_view pictureAddress, std::string_view linkName,
                                 std::string_view link, Reply reply) = 0;
};
