#pragma once

#include "game/ui/dialogs/ZRUIDialogBoxBackground.h"

// The backdrop that shows a blurred still of what lies behind the dialog.
class UIDialogBoxBackground final : public ZRUIDialogBoxBackground {
public:
    static void Describe(Fields<UIDialogBoxBackground>& f);
    static void ShowBlurOf(const Camera* camera, RawImage* image, bool enable);  // either may be missing

private:
    void EnableEffect(bool enable) override;

    bool m_useBlurEffect = false;
};
