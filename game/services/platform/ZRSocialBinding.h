#pragma once

#include <string>
#include <string_view>

#include "engine/core/EnumNames.h"
#include "engine/core/Signal.h"
#include "engine/scene/Component.h"

// The social networks that the device itself is signed in to: none on this platform.
class ZRSocialBinding final : public Component {
public:
    enum class ZRSocialService { None, Twitter, Facebook, SinaWeibo, TencentWeibo };
    friend ENUM_NAMES(ZRSocialService, None, Twitter, Facebook, SinaWeibo, TencentWeibo);

    static void Describe(Fields<ZRSocialBinding>& f);

    static bool IsSocialServiceConnected(ZRSocialService) { return false; }
    static void SendImageToSocial(std::string_view /*path*/, std::string_view /*message*/, ZRSocialService) {}

    static Signal<>& sendImageToSocialSucceededEvent();
    static Signal<const std::string&>& sendImageToSocialFailedEvent();

    // From the device, which knows the object by its name.
    void sendImageToSocialSucceeded(std::string_view) { sendImageToSocialSucceededEvent().Emit(); }
    void sendImageToSocialFailed(const std::string& error) { sendImageToSocialFailedEvent().Emit(error); }

    void OnCreated() override;
};
