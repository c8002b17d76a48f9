/*
 * Keeps the background that loaded last as the shared instance, so GetInstance has none to give
 * until one has loaded.
 */
#pragma once

#include "game/ui/dialogs/ZRUIDialogBoxBackground.h"

// Darkens the mission behind its menus.
class InGameUIBackground final : public ZRUIDialogBoxBackground {
public:
    static void Describe(Fields<InGameUIBackground>& f);
    static InGameUIBackground* GetInstance() { return s_Instance; }

    void ShowImmediately();

    void OnLoaded() override { s_Instance = this; }

private:
    static inline Ref<InGameUIBackground> s_Instance;
};
