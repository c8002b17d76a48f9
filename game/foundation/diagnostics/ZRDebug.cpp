/*
 * Reports failed asserts with the place of the call, passes plain messages to the log and draws
 * debug circles. The place is a source_location that the default argument takes at the call site,
 * so a function that wraps these must hand on its own caller's to keep it. GetStackStrings cuts it
 * into class, method and file for the panel and the log.
 */
#include "game/foundation/diagnostics/ZRDebug.h"

#include <fmt/ranges.h>

#include <cmath>
#include <stdexcept>

#include "engine/core/Log.h"
#include "engine/render/DebugDraw.h"
#include "game/foundation/data/ZRSettings.h"
#include "game/foundation/diagnostics/ZRLog.h"

namespace {

constexpr size_t kFrameWidth = 111;  // characters, as many as the banner has
// 16 words of six letters and the 15 spaces between them make 96 + 15 = 111, so a change here
// needs one in kFrameWidth.
constexpr size_t kBannerWords = 16;
constexpr int kCirclePoints = 32;

}  // namespace

void ZRDebug::Assert(bool condition, Here at) {
    if (!condition) throw std::logic_error("assert failed in " + GetStackStrings(at).file);
}

void ZRDebug::Assert(bool condition, std::string_view info, MsgType type, Here at) {
    if (condition) return;
    const StackStrings caller = GetStackStrings(at);
    const std::string function = caller.declaringType + "." + caller.method;

    // There may be no panel, and the setting can keep it unused; the log below does not depend on
    // either.
    ZROnScreenAsserts* panel = ZROnScreenAsserts::GetInstance();
    if (panel && ZRSettings::GetInstance().OnScreenDebugEnabled)
        panel->DisplayAssert(std::string(info), function + "\n" + caller.file, type);
    if (type == MsgType::Info) return;

    const std::string frame(kFrameWidth, '*');
    Log::Info(frame, at);
    Log::Info(fmt::format("{}", fmt::join(std::vector<std::string_view>(kBannerWords, "ASSERT"), " ")), at);
    Log::Info(fmt::format("{} {}() ASSERT: {}", caller.file, function, info), at);
    Log::Info(frame, at);
}

ZRDebug::StackStrings ZRDebug::GetStackStrings(Here at) {
    std::string_view name = at.function_name();  // "static int Gun::Fire(float)"
    name = name.substr(0, name.find('('));
    // Leaves "Gun::Fire" of "static int Gun::Fire". Without a space rfind gives npos, and npos + 1
    // is 0, so nothing is cut.
    name.remove_prefix(name.rfind(' ') + 1);

    StackStrings strings;
    // The last "::" divides, so "A::B::Fire" has the type "A::B" and the method "Fire".
    const size_t scope = name.rfind("::");
    if (scope != name.npos) strings.declaringType = name.substr(0, scope);
    strings.method = scope == name.npos ? name : name.substr(scope + 2);
    if (const std::string_view file = ZRLog::SourceFileName(at); !file.empty())
        strings.file = fmt::format("{}({})", file, at.line());
    return strings;
}

void ZRDebug::Error(std::string_view message, Here at) { Log::Error(message, at); }
void ZRDebug::Warning(std::string_view message, Here at) { Log::Warning(message, at); }
void ZRDebug::Info(std::string_view message, Here at) { Log::Info(message, at); }

void ZRDebug::DrawCircle(Vec3 position, Color color, float radius) {
    if (!DebugDraw::IsShown("circles")) return;
    const auto point = [&](int index) {
        const float angle = static_cast<float>(index) * 2 * Math::kPi / kCirclePoints;
        return Vec3(position.x + radius * std::cos(angle), 0, position.z + radius * std::sin(angle));
    };
    // Starts from index -1, which is the same place on the circle as 31, so the 32 lines close it.
    for (int i = 0; i < kCirclePoints; ++i) DebugDraw::Line(point(i - 1), point(i), color);
}
