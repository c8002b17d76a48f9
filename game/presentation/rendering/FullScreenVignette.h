#pragma once

#include "game/ui/dialogs/ZRUIDialogBoxBackground.h"

// A backdrop that shows a blurred still of the mission with a clear hole in it. Its image's material is "Vignette".
class FullScreenVignette final : public ZRUIDialogBoxBackground {
public:
    static constexpr float m_HoleScale = 0.65f;  // of the screen's width

    static void Describe(Fields<FullScreenVignette>& f);
    static FullScreenVignette* GetInstance() { return s_Instance; }  // the last one loaded, hidden or not

    void SetHolePos(float x, float y);  // 0 to 1 across the screen
    void EnableEffect(bool enable) override;

    void OnLoaded() override;

private:
    static inline Ref<FullScreenVignette> s_Instance;
};
