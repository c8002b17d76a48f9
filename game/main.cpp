#include "engine/app/Application.h"
#include "game/GameClasses.h"
#include "game/foundation/diagnostics/ZRCrashLogger.h"
#include "game/shell/dev/DeveloperMode.h"

int main(int argc, char** argv) {
    RegisterGameClasses();
    const Application knight{.name = "knight",
                             .title = "Iron Knight",
                             .firstScene = "Preloader",
                             .crashFile = std::string(ZRCrashLogger::REASON_FILE),
                             .developerOption = DeveloperMode::kOption};
    return knight.Run(argc, argv);
}
