/*
 * Adds a session line that sets the player's visual quality by the name of its enum value. The
 * level is stored first and then applied, since the second call takes no level itself.
 */
#include "engine/session/Session.h"
#include "engine/session/SessionTable.h"
#include "game/presentation/rendering/PerformanceManager.h"

namespace {

void ChooseQuality(Session& session, const SessionArguments& arguments) {
    const auto level = EnumFromName<EUserVisualQualityLevels>(arguments.Text(0));
    if (!level) session.Fail("no such quality level: " + arguments.Text(0));
    PerformanceManager::SetUserQualityLevel(*level);
    PerformanceManager::ApplyPerformanceSettings();
}

}  // namespace

void RegisterRenderingSessionLines() { SessionTable::AddAction("quality LEVEL", ChooseQuality); }
