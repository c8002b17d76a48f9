/*
 * Joins a message's kind and text into one line, hands it to a listener if one is set and then to
 * the module log, and closes streams that are files.
 */
#include "game/online/legacy/NakamaUtil.h"

#include <fmt/format.h>

#include <fstream>

#include "engine/core/PerRun.h"
#include "game/foundation/diagnostics/ZRModuleLog.h"

void NakamaUtil::CompleteStream(std::ostream& stream) {
    // A stream of another kind is left as it is.
    if (auto* file = dynamic_cast<std::ofstream*>(&stream)) file->close();
}

std::function<void(const std::string& line)>& NakamaUtil::LogMessageHandler() {
    struct Handler {
        std::function<void(const std::string& line)> call;
    };
    return PerRun<Handler>().call;
}

void NakamaUtil::Write(std::string_view kind, std::string_view message) {
    static const ZRModuleLog kLog("GSUtil");
    const std::string line = fmt::format("{}: {}", kind, message);
    if (LogMessageHandler()) LogMessageHandler()("GSUtil: " + line);
    kLog.Write(line);
}
