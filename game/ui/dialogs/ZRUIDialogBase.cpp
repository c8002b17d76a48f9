#include "game/ui/dialogs/ZRUIDialogBase.h"

#include "engine/data/Fields.h"
#include "game/shell/Global.h"

void ZRUIDialogBase::Describe(Fields<ZRUIDialogBase>& f) {
    f.Base<Component>();
    OPERATION(Close);
    OPERATION(SetResult);
}

void ZRUIDialogBase::Open() {
    Object().SetActive(true);
    m_open = true;
    m_result = kNoResult;
}

void ZRUIDialogBase::Close() {
    // Or the screen that this uncovers would answer the same press.
    if (m_open && Global::BackButtonPressed()) Global::UseUpBackButton();
    m_open = false;
    Object().SetActive(false);
}
