#include "game/foundation/diagnostics/ZROnScreenExceptions.h"

#include <utility>

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"

namespace {

struct LogForwarding {
    std::vector<ZROnScreenExceptions::LogCallback> handlers;
    Subscription toEngineLog = Log::Listen(ZROnScreenExceptions::HandleLog);
    bool busy = false;
};

}  // namespace

void ZROnScreenExceptions::Describe(Fields<ZROnScreenExceptions>& f) { f.Base<Component>(); }

void ZROnScreenExceptions::RegisterAdditionalLogCallback(LogCallback handler) {
    PerRun<LogForwarding>().handlers.push_back(std::move(handler));
}

void ZROnScreenExceptions::HandleLog(const Log::Entry& entry) {
    LogForwarding& forwarding = PerRun<LogForwarding>();
    if (std::exchange(forwarding.busy, true)) return;
    for (const LogCallback& handler : std::vector(forwarding.handlers)) handler(entry);
    forwarding.busy = false;
}
