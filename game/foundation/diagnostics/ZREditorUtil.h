#pragma once

#include <string_view>

#include "engine/math/Color.h"
#include "engine/math/Math.h"

// What components would show in an editor. The game has none, so these do nothing.
class ZREditorUtil {
public:
    static void Log(std::string_view /*message*/) {}
    static void LabelObject(Vec3 /*position*/, std::string_view /*text*/, Color) {}
    static bool DrawHeader(std::string_view /*text*/, std::string_view /*key*/, bool /*forceOn*/) { return true; }
    static void BeginContents() {}
    static void EndContents() {}
};
