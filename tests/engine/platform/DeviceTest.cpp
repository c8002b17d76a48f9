#include "engine/platform/Device.h"

#include <gtest/gtest.h>

#include "engine/platform/Window.h"
#include "tests/support/TestWorld.h"

namespace {

TEST(Device, TakesLanguageAndRegionFromALocale) {
    const std::pair<const char*, const char*> cases[] = {
        {"zh_TW.UTF-8", "zh_TW"}, {"de_DE@euro", "de_DE"}, {"fr", "fr"},
        {"C.UTF-8", "en_GB"},     {"POSIX", "en_GB"},      {"", "en_GB"},
    };
    for (const auto& [locale, expected] : cases) {
        DeviceFacts facts;
        facts.SetLocale(locale);
        EXPECT_EQ(facts.Locale(), expected) << locale;
    }
}

TEST(Device, AsksTheMachineUnlessItIsFixed) {
    TestWorld world({.display = EngineOptions::Display::Offscreen, .clock = EngineOptions::Clock::Real});
    ASSERT_TRUE(Window::Instance().EnsureGraphics());
    EXPECT_NE(Device::Facts().graphicsName, DeviceFacts().graphicsName);
    EXPECT_NE(Device::Facts().system, DeviceFacts().system);
    EXPECT_EQ(Device::Facts().system.find_first_of("\"="), std::string::npos);
    EXPECT_FALSE(Device::Facts().networkReachable.has_value());
}

}  // namespace
