#pragma once

#include <string_view>

class ZRUIDialogBase;
class ZRUIDialogDefinition;

// The queue of dialogs. There is none yet.
class ZRUIDialogManager {
public:
    enum class BackgroundMode { None, Solid, Blur };

    static bool IsReady() { return false; }
    static ZRUIDialogBase* GetListedDialog(std::string_view /*name*/) { return nullptr; }
    static void QueueDialog(ZRUIDialogDefinition*, BackgroundMode, float /*delay*/) {}
    static void QueueDialog(ZRUIDialogBase*, BackgroundMode, float /*delay*/) {}
    static void CloseCurrentDialogWrapper() {}
};
