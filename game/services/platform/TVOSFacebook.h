/*
 * Gives callers the login and request functions of a social network with empty bodies, so that
 * they run without effect. The token and the user ID come back as empty strings. API drops its
 * callback without calling it, so no caller may wait there for an answer.
 */
#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "game/foundation/data/JsonValue.h"

class Texture;

struct GraphAPIResult {
    std::string Error;
    std::string RawResult;
    JsonValue ResultDictionary;  // an object, or null
    // The leading colons are needed because the field has the same name as the type and hides it
    // inside this struct.
    std::shared_ptr<::Texture> Texture;
};

// The social network on television boxes. This platform has no such library, so nobody is ever logged in here.
class TVOSFacebook final : public Component {
public:
    using GraphCallback = std::function<void(const GraphAPIResult&)>;

    static void Describe(Fields<TVOSFacebook>& f);

    static void Login() {}
    static void ShowFacebookLoginDialog() {}
    static void LoggedInCallback() {}
    static void FacebookLogout() {}
    static void API(std::string_view /*query*/, GraphCallback /*callback*/) {}
    static std::string GetAccessTokenString() { return {}; }
    static std::string GetUserIdString() { return {}; }
    // The instance is tested first, since before OnCreated there is no component whose token could
    // be read.
    static bool IsLoggedIn() { return s_instance && !s_instance->m_accessToken.empty(); }

    void GraphNativeAPICallback(std::string_view error, std::string_view json, std::span<const char> picture);

    void OnCreated() override;

private:
    static inline Ref<TVOSFacebook> s_instance;

    bool m_showFacebookLoginButtonIfRequired = true;
    std::string m_accessToken;
    std::string m_userID;
    GraphCallback m_pendingCallback;
};
