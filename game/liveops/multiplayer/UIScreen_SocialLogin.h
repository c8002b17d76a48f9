#pragma once

#include <string>
#include <string_view>

#include "engine/core/PerRun.h"

// The sign-in that comes before the events. With nothing to sign in to, nobody is asked.
class UIScreen_SocialLogin {
public:
    static bool RequiresLoginPopup() { return PerRun<UIScreen_SocialLogin>().m_required; }
    static void SetRequiresLoginPopup(bool required) { PerRun<UIScreen_SocialLogin>().m_required = required; }

    // Where the player goes on to.
    static void SetDestinationScreen(std::string_view name) {
        PerRun<UIScreen_SocialLogin>().s_destinationScreen = name;
    }
    static const std::string& GetDestinationScreen() { return PerRun<UIScreen_SocialLogin>().s_destinationScreen; }

private:
    bool m_required = false;
    std::string s_destinationScreen;
};
