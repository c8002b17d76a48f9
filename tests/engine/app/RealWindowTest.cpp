#include <SDL.h>
#include <fcntl.h>
#include <sys/ioctl.h>
#include <sys/stat.h>

#include <csignal>
#include <cstdlib>

#include "engine/assets/Assets.h"
#include "engine/core/Files.h"
#include "engine/input/Input.h"
#include "engine/platform/Preferences.h"
#include "engine/platform/Window.h"
#include "engine/widgets/Button.h"
#include "tests/support/CanvasWorld.h"

// It moves the real pointer, so it runs only on a display of its own, which CTest starts for it.
TEST(RealWindow, TakesTheMouseAndKeysFollowsItsSizeAndReloadsChangedFiles) {
    if (!std::getenv("KNIGHT_TEST_DISPLAY")) GTEST_SKIP();
    CanvasWorld world(R"(<object name="Play" rect="top-left 0 0 100 50"><Image/><Button/></object>)",
                      {.display = EngineOptions::Display::Window, .width = 400, .height = 300, .title = "Smoke"});
    Window& window = Window::Instance();
    ASSERT_TRUE(window.IsShown());
    const auto xdotool = [](std::string_view commands) {
        EXPECT_EQ(std::system(fmt::format("xdotool search --sync --name Smoke {}", commands).c_str()), 0) << commands;
    };
    const auto soon = [](const std::function<bool()>& condition) { return Session().PlayUntil(condition, 20); };

    int clicks = 0;
    world.Get<Button>("Play").onClick.Listen(world.Find("Play"), [&] { ++clicks; });
    xdotool("windowfocus --sync %1 mousemove --sync --window %1 30 20");
    EXPECT_TRUE(soon([] { return Input::MousePosition() == Vec2(30.5f, 279.5f); }));
    Session().Play(0.1f);  // a click that comes with the focus is the system's own
    xdotool("click --window 0 1");
    EXPECT_TRUE(soon([&] { return clicks == 1; }));
    xdotool("key --window 0 Return");
    EXPECT_TRUE(soon([&] { return clicks == 2; }));

    int pressesHeard = 0;
    const Subscription ear = window.systemEvent.Listen([&](const SDL_Event& event) {
        if (event.type == SDL_MOUSEBUTTONDOWN) ++pressesHeard;
    });
    world.Do("take the real mouse \n mouse at Play \n mouse Left");
    EXPECT_EQ(clicks, 3);
    EXPECT_EQ(pressesHeard, 1);

    xdotool("windowsize %1 500 320");
    EXPECT_TRUE(soon([&] { return window.Width() == 500 && window.Height() == 320; }));
    window.SetClipboard("Ashen Oath");
    EXPECT_EQ(window.Clipboard(), "Ashen Oath");

    const TemporaryFolder assets;
    const std::string file = assets.Path() + "/scenes/Draft.scene";
    Files::Replace(file, "<scene><object name='Before'/></scene>");
    Assets::AddFolder(assets.Path());
    world.Do("scene Draft \n wait 0.1");
    Files::Replace(file, "<scene><object name='After'/></scene>");
    world.Do("wait object After");
}

TEST(RealWindow, AHangUpAsksTheGameToQuitInsteadOfKillingIt) {
    if (!std::getenv("KNIGHT_TEST_DISPLAY")) GTEST_SKIP();
    std::signal(SIGHUP, SIG_DFL);  // the tests may run under nohup
    TestWorld world({.display = EngineOptions::Display::Window, .width = 400, .height = 300});
    std::raise(SIGPIPE);
    world.Step();
    EXPECT_FALSE(world.GetEngine().IsQuitRequested());
    std::raise(SIGHUP);
    world.Step();
    EXPECT_TRUE(world.GetEngine().IsQuitRequested());
}

TEST(RealWindow, TheEndOfItsDisplayAsksTheGameToQuitInsteadOfKillingIt) {
    if (!std::getenv("KNIGHT_TEST_DISPLAY")) GTEST_SKIP();
    TestWorld world({.display = EngineOptions::Display::Window, .width = 400, .height = 300, .title = "Cut off"});
    world.Step();
    EXPECT_EQ(std::system("xdotool search --sync --name 'Cut off' windowkill"), 0);
    EXPECT_TRUE(Session().PlayUntil([&] { return world.GetEngine().IsQuitRequested(); }, 20));
}

TEST(RealWindow, ASoundServerThatHangsNeitherKeepsItOpenNorCostsPreferences) {
    if (!std::getenv("KNIGHT_TEST_DISPLAY")) GTEST_SKIP();
    const TemporaryFolder folder;
    const std::string pipe = folder.Path() + "/pipe";
    ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
    const int unreadEnd = open(pipe.c_str(), O_RDWR);
    fcntl(unreadEnd, F_SETPIPE_SZ, 1);  // gives the least there is, which a buffer of sound fills
    SDL_setenv("SDL_DISKAUDIOFILE", pipe.c_str(), true);
    SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, "disk", SDL_HINT_OVERRIDE);

    const auto playAndQuit = [&] {
        TestWorld world({.display = EngineOptions::Display::Window,
                         .sound = EngineOptions::Sound::Device,
                         .clock = EngineOptions::Clock::Real,
                         .dataFolder = folder.Path()});
        Preferences::SetInt("Volume", 3);
        for (int bytes = 0; bytes == 0; SDL_Delay(1)) ioctl(unreadEnd, FIONREAD, &bytes);
    };
    EXPECT_EXIT(playAndQuit(), testing::KilledBySignal(SIGALRM), "");
    EXPECT_EQ(Files::Read(folder.Path() + "/preferences.txt"), "int\tVolume\t3\n");
}

TEST(RealWindow, BeginsNoLargerThanTheScreen) {
    if (!std::getenv("KNIGHT_TEST_DISPLAY")) GTEST_SKIP();
    const TestWorld world({.display = EngineOptions::Display::Window, .width = 8000, .height = 300});
    SDL_Rect screen{};
    ASSERT_EQ(SDL_GetDisplayBounds(0, &screen), 0);
    EXPECT_EQ(Window::Instance().Width(), screen.w);
    EXPECT_EQ(Window::Instance().Height(), 300);
}

TEST(RealWindow, FillsTheScreenIfItDidWhenTheGameWasClosed) {
    if (!std::getenv("KNIGHT_TEST_DISPLAY")) GTEST_SKIP();
    SDL_InitSubSystem(SDL_INIT_VIDEO);  // keeps the display's server from beginning anew between the windows
    TestWorld world({.display = EngineOptions::Display::Window, .clock = EngineOptions::Clock::Real});
    EXPECT_FALSE(Window::Instance().IsFullScreen());
    SDL_Event press{.key = {.type = SDL_KEYDOWN, .keysym = {.sym = SDLK_F11}}};
    SDL_PushEvent(&press);
    world.Step();
    world.Restart();
    EXPECT_TRUE(Window::Instance().IsFullScreen());
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}
