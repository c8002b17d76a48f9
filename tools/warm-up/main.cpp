// Draws every warm-up of the game once, so that the driver's cache on disk has the machine code before the first start.
// Without that the game compiles it behind the splash and the first loading screen, which then stutter for seconds.

#include "engine/app/Engine.h"
#include "engine/platform/Window.h"
#include "game/GameClasses.h"
#include "game/presentation/rendering/PerformanceManager.h"
#include "game/presentation/rendering/WarmUps.h"

namespace {

void WarmUpFor(EUserVisualQualityLevels quality) {
    Engine engine({.display = EngineOptions::Display::Unseen});
    if (!Window::Instance().EnsureGraphics()) return;
    PerformanceManager::Init();
    PerformanceManager::SetUserQualityLevel(quality);
    PerformanceManager::ApplyPerformanceSettings();
    while (!WarmUps::ForFrontEnd() || !WarmUps::ForMission()) continue;
}

}  // namespace

// The tiers are the two that the software driver is given; a graphics card's own driver is quick anyway. The second
// comes twice: the driver files a shader's later kinds under another name when it has not just compiled the first.
int main() {
    using enum EUserVisualQualityLevels;
    RegisterGameClasses();
    for (EUserVisualQualityLevels quality : {Low, Medium, Medium}) WarmUpFor(quality);
}
