#pragma once

#include "game/ui/dialogs/ZRUIDialogBoxBackground.h"

// The blurred still of the mission behind its menus. While it covers all, the main camera rests.
class InGameUIBackground final : public ZRUIDialogBoxBackground {
public:
    static void Describe(Fields<InGameUIBackground>& f);
    static InGameUIBackground* GetInstance() { return s_Instance; }  // hidden or not

    void ShowImmediately();
    void ForceEnable();             // plain black
    void SetCovered(bool covered);  // by a page that hides all of it
    void EnableEffect(bool enable) override;

    void OnLoaded() override { s_Instance = this; }
    void OnFrame(float dt) override;

private:
    static inline Ref<InGameUIBackground> s_Instance;

    int m_delayDisablingMainCamera = 0;  // frames, in which the camera takes the still
};
