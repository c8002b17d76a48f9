#pragma once

#include "game/shell/frontend/UIFrontEndScreen.h"

// The base of the screens that lie over the 3D campaign map. The map stays up between them, and the hangar comes back
// for any other screen.
class UIScreenBase_Map : public UIFrontEndScreen {
public:
    static void Describe(Fields<UIScreenBase_Map>& f);
    static void ClearMapShowing();  // a new front end has come, whose map is hidden

    void Enter() override;
    void BeginExit(ZRUIScreenActivate eScreenActivate) override;
    void Exit() override;

    virtual void UpdateState();      // for the screen to call in each Process
    virtual void UpdateDisplay() {}  // what stands over the map

    void SwitchToMap();
    void SwitchToMainScene();
};
