/*
 * Handles the buttons of a photo contest screen. One operation marks the front end as being in the
 * contest flow and then changes to the customisation screen; the other two queue an information
 * dialog over a blurred backdrop.
 */
#include "game/screens/knight/photo/UIScreen_XJPhotoComp.h"

#include "engine/data/Fields.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/dialogs/ZRUIDialogBase.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"

void UIScreen_XJPhotoComp::Describe(Fields<UIScreen_XJPhotoComp>& f) {
    f.Base<UIFrontEndScreen>();
    OPERATION(GotoCustomisationScreenInCompetitionMode);
    OPERATION(ShowMoreInfo);
    OPERATION(ShowMoreInfoAR);
}

void UIScreen_XJPhotoComp::GotoCustomisationScreenInCompetitionMode() {
    // Set before the screen change, so that what the change starts can already read the flag. With
    // no front end the change still goes ahead, unmarked.
    if (FrontEnd* frontEnd = FrontEnd::GetInstance()) frontEnd->IsInPhotoCompetitionFlow = true;
    GoToScreen("Customise");
}

void UIScreen_XJPhotoComp::ShowMoreInfo() {
    ZRUIDialogManager::QueueDialog(ZRUIDialogManager::GetListedDialog("UIDialog_PhotoCompetitionInfo"),
                                   ZRUIDialogManager::BackgroundMode::Blur, 0);
}

void UIScreen_XJPhotoComp::ShowMoreInfoAR() {
    ZRUIDialogManager::QueueDialog(ZRUIDialogManager::GetListedDialog("UIDialog_PhotoCompetitionInfoAR"),
                                   ZRUIDialogManager::BackgroundMode::Blur, 0);
}
