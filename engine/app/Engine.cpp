#include "engine/app/Engine.h"

#include <unistd.h>

#include <chrono>

#include "engine/animation/AnimationPlayer.h"
#include "engine/app/AssetFolders.h"
#include "engine/app/AuthoringAids.h"
#include "engine/app/EngineClasses.h"
#include "engine/app/FramePacer.h"
#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/canvas/Canvases.h"
#include "engine/core/Background.h"
#include "engine/core/Files.h"
#include "engine/core/MainThread.h"
#include "engine/core/PerRun.h"
#include "engine/core/SharedRandom.h"
#include "engine/core/Time.h"
#include "engine/core/WallClock.h"
#include "engine/input/Input.h"
#include "engine/input/InputDevices.h"
#include "engine/input/PointerEvents.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/Physics.h"
#include "engine/platform/Device.h"
#include "engine/platform/Opener.h"
#include "engine/platform/Preferences.h"
#include "engine/platform/Web.h"
#include "engine/platform/Window.h"
#include "engine/render/Graphics.h"
#include "engine/render/Quality.h"
#include "engine/scene/Routines.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/World.h"
#include "engine/widgets/KeyNavigation.h"
#include "engine/widgets/Selectable.h"

namespace {
constexpr unsigned kLongestFarewell = 5;  // seconds

void FixChanceAndCalendar() {
    using namespace std::chrono;
    SharedRandom::Seed(1);
    WallClock::Set(sys_days(2026y / June / 1) + 12h);
    WallClock::SetZoneOffset(0s);
}

float ShortestFrameSeconds(bool inBackground) {
    constexpr int kBackgroundFrameRate = 10;
    if (inBackground) return 1.f / kBackgroundFrameRate;

    // Not every driver keeps to the vertical sync that it is asked for.
    const Quality& quality = Quality::Current();
    const int rate = quality.frameCap > 0   ? quality.frameCap
                     : quality.verticalSync ? Window::Instance().RefreshRate()
                                            : 0;
    return rate > 0 ? 1.f / rate : 0;
}
}  // namespace

// Each may use those above it, from its constructor to its destructor.
struct Engine::Services {
    explicit Services(const EngineOptions& givenOptions) : options(givenOptions) {}

    const EngineOptions& options;

    const bool byHand = options.clock == EngineOptions::Clock::ByHand;
    Preferences preferences{options.dataFolder};
    Device device{byHand ? Device::Kind::Fixed : Device::Kind::ThisMachine};
    Web web{byHand ? Web::Access::None : Web::Access::Network};
    const bool attended = !byHand && options.display == EngineOptions::Display::Window;
    Opener opener{attended ? Opener::Access::System : Opener::Access::None};

    Window window{options};
    Input input;
    InputDevices inputDevices{window};

    Graphics graphics{options};

    Audio audio{options.sound};

    Physics physics;
    Navigation navigation;

    PointerEvents pointerEvents;
    KeyNavigation keyNavigation;
    AuthoringAids authoringAids;

    World world;
    Routines routines;
    Scenes scenes{byHand};
};

Engine::Engine(EngineOptions options) : m_options(std::move(options)) {
    EndPerRunState();  // whatever was used before this run
    if (m_options.dataFolder.empty()) {
        m_temporaryData = std::make_unique<TemporaryFolder>();
        m_options.dataFolder = m_temporaryData->Path();
    }
    if (m_options.picturesFolder.empty()) m_options.picturesFolder = m_options.dataFolder + "/Pictures";
    const bool byHand = m_options.clock == EngineOptions::Clock::ByHand;
    Time::Begin(byHand);
    Background::SetWaitedFor(byHand);
    if (byHand) FixChanceAndCalendar();

    RegisterEngineClasses();
    for (const std::string& folder : AssetFolders()) Assets::AddFolder(folder);
    m_services = std::make_unique<Services>(m_options);
}

Engine::~Engine() {
    World::TellAll(&Component::OnApplicationQuitting);
    m_services->scenes.UnloadAll();
    m_services->world.FinishFrame();
    EndPerRunState();  // while it can still reach the services
    Preferences::Save();
    // All is saved. A sound server that hangs, or a display that ends just now, would keep the game from closing.
    if (m_services->attended) alarm(kLongestFarewell);
    m_services.reset();
    alarm(0);
    MainThread::DropPosted();
    EndPerRunState();
}

void Engine::Step(float seconds) {
    Services& s = *m_services;
    Time::Advance(seconds);
    WallClock::Advance(seconds);

    s.window.PumpEvents();
    s.input.BeginFrame();
    s.authoringAids.Process();

    s.scenes.ProcessDue();
    MainThread::RunPosted();
    s.web.Update(seconds);

    s.physics.Step(Time::Delta());
    s.navigation.Step(Time::Delta());

    s.pointerEvents.Process();
    s.keyNavigation.Process();

    s.world.RunFrameSteps();
    s.routines.ResumeDue();
    AnimationPlayer::StepAll();

    s.world.RunLateSteps();
    Selectable::RefreshLooks();
    Canvases::Update();

    s.audio.Update(seconds);

    s.physics.DrawIfShown();
    s.navigation.DrawIfShown();
    s.graphics.DrawFrame();

    s.world.FinishFrame();
}

int Engine::FramesIn(float seconds) const { return Math::RoundToInt(seconds / m_frameSeconds); }

void Engine::Run() {
    FramePacer pacer;
    float seconds = kFrameSeconds;
    while (!m_quitRequested) {
        Step(seconds);
        seconds = pacer.AwaitFrame(ShortestFrameSeconds(m_paused));
    }
}

void Engine::SetPaused(bool paused) {
    if (paused == m_paused) return;
    m_paused = paused;
    World::TellAll(paused ? &Component::OnApplicationPaused : &Component::OnApplicationResumed);
    m_services->audio.SetSuspended(paused);
    if (paused) Preferences::Save();  // what is in the background may be ended without a word
}
