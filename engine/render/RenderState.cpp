#include "engine/render/RenderState.h"

#include <utility>

#include "engine/data/Values.h"

namespace {

template <class T>
bool ParseStateField(std::string_view text, std::optional<T>& field) {
    T value{};
    if (!ParseValue(text, value)) return false;
    field = value;
    return true;
}

}  // namespace

std::optional<int> RenderQueue::Parse(std::string_view text) {
    constexpr std::pair<std::string_view, int> kNamed[] = {
        {"Background", kBackground}, {"Opaque", kOpaque}, {"Transparent", kTransparent}, {"Overlay", kOverlay}};

    text = Strings::Trim(text);
    int base = 0;
    for (const auto& [name, queue] : kNamed) {
        if (text == name) return queue;
        if (!text.starts_with(name)) continue;
        base = queue;
        text.remove_prefix(name.size());
        if (text.starts_with('+')) text.remove_prefix(1);
        break;
    }
    int offset = 0;
    if (!ParseValue(text, offset) || offset < -base || offset > 2 * kOverlay) return std::nullopt;
    return base + offset;
}

bool RenderState::Parse(std::string_view field, std::string_view text) {
    if (field == "blend") return ParseStateField(text, blend);
    if (field == "depthTest") return ParseStateField(text, depthTest);
    if (field == "depthWrite") return ParseStateField(text, depthWrite);
    if (field == "cull") return ParseStateField(text, cull);
    if (field == "colorWrite") return ParseStateField(text, colorWrite);
    if (field == "depthOffset") return ParseStateField(text, depthOffset);
    return false;
}

RenderState RenderState::Over(const RenderState& below) const {
    return {blend ? blend : below.blend,
            depthTest ? depthTest : below.depthTest,
            depthWrite ? depthWrite : below.depthWrite,
            cull ? cull : below.cull,
            colorWrite ? colorWrite : below.colorWrite,
            depthOffset ? depthOffset : below.depthOffset};
}
