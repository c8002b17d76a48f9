#pragma once

#include <fmt/format.h>

#include "game/ui/screens/UIScreen.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "tests/support/TestWorld.h"

// A world with two loaded screens, "A" and "B", that fade for a quarter of a second.
class ScreenWorld : public TestWorld {
public:
    static constexpr float kSwitchSeconds = 1;  // more than a load and both fades

    explicit ScreenWorld(std::string_view contentOfA = "") {
        AddGroupScene("Fixed", Page("A", contentOfA) + Page("B"));
        Scenes::Load("Fixed", LoadMode::Additive);
        Step();
    }

    static std::string Page(std::string_view name, std::string_view content = "") {
        return fmt::format(R"(<object name="{0}" rect="fill" tag="UIScreenTweener"><UIScreen ScreenName="{0}"/>
            <CanvasGroup/><ZRUITweener duration="0.25" AlphaTween="Linear"/>{1}</object>)",
                           name, content);
    }
    void AddGroupScene(std::string_view scene, std::string_view pages) {
        AddFile(fmt::format("scenes/{}.scene", scene),
                fmt::format(R"(<scene><template src="ui/Group" name="{0}"><ZRUIScreenGroup ThisScene="{0}"/>
                    <change path="Canvas">{1}</change></template></scene>)",
                            scene, pages));
    }
    // A group "<screen>Group" that is not loaded yet.
    void AddGroup(const std::string& screen, int usage = 0) {
        AddGroupScene(screen + "Group", Page(screen));
        ZRUIScreenManager::RegisterScreenGroup(screen + "Group", usage, {screen});
    }

    void Show(std::string_view screen) {
        ZRUIScreenManager::ActivateScreen(screen);
        Play(kSwitchSeconds);
    }
    static ZRUIScreenManager& Manager() { return ZRUIScreenManager::GetInstance(); }
    static std::string Current() { return Manager().GetCurrentScreenName(); }
    static bool Has(std::string_view screen) { return Manager().FindScreenByName(screen); }
    static UIScreen& Named(std::string_view screen) { return *Manager().FindScreenByName(screen)->As<UIScreen>(); }
};
