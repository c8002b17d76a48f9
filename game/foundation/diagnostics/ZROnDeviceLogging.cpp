#include "game/foundation/diagnostics/ZROnDeviceLogging.h"

#include <queue>

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"

namespace {

struct BootStrings {
    std::queue<std::string> cached;
};

}  // namespace

void ZROnDeviceLogging::Describe(Fields<ZROnDeviceLogging>& f) {
    f.Base<Component>();
    FIELD(ShowWhenCreated);
    FIELD(TopLevelContent);
    FIELD(MinMaxButton);
    FIELD(MinimizableContent);
    FIELD(ContentCanvasGroup);
    FIELD(TitleBarCanvasGroup);
    FIELD(AlphaTweener);
    FIELD(ClearButton);
    FIELD(ArrowTweeners);
    FIELD(LogOutput);
    FIELD(StatusLine);
    FIELD(MaxLogMessages);
    OPERATION(ToggleVisible);
}

void ZROnDeviceLogging::Log(std::string message) { PerRun<BootStrings>().cached.push(std::move(message)); }

void ZROnDeviceLogging::OnCreated() { Object().Destroy(); }
