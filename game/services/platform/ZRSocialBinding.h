#pragma once

#include "engine/core/EnumNames.h"

// The social networks that the device itself is signed in to: none on this platform.
class ZRSocialBinding {
public:
    enum class ZRSocialService { None, Twitter, Facebook, SinaWeibo, TencentWeibo };
    friend ENUM_NAMES(ZRSocialService, None, Twitter, Facebook, SinaWeibo, TencentWeibo);

    static bool IsSocialServiceConnected(ZRSocialService) { return false; }
};
