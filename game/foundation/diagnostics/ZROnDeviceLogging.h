#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"

// The place of a log panel for developers. A scene may hold one, but in this game it removes itself at once, so
// messages are only kept and the rest has no effect.
class ZROnDeviceLogging final : public Component {
public:
    static constexpr std::string_view WARNING_COL = "<#ff7777>";

    static void Describe(Fields<ZROnDeviceLogging>& f);

    static void Log(std::string message);
    static void StatusLineText(std::string_view /*message*/) {}
    void LogMessage(std::string_view /*formatted*/) {}
    void ToggleVisible() {}
    void ShowOnBoot() {}

    void OnCreated() override;

    bool ShowWhenCreated = false;
    Ref<SceneObject> TopLevelContent, MinMaxButton, MinimizableContent, ContentCanvasGroup, TitleBarCanvasGroup;
    Ref<SceneObject> AlphaTweener, ClearButton, LogOutput, StatusLine;
    std::vector<Ref<SceneObject>> ArrowTweeners;
    int MaxLogMessages = 200;
};
