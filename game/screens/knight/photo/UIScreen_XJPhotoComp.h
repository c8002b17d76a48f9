#pragma once

#include "game/shell/frontend/UIFrontEndScreen.h"

// Where a photo contest is explained, and whence it leads through the paint shop to the photo screen.
class UIScreen_XJPhotoComp final : public UIFrontEndScreen {
public:
    static void Describe(Fields<UIScreen_XJPhotoComp>& f);

    void GotoCustomisationScreenInCompetitionMode();
    void ShowMoreInfo();
    void ShowMoreInfoAR();
};
