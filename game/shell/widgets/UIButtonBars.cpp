#include "game/shell/widgets/UIButtonBars.h"

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"

void UISharedButtonBarBase::Describe(Fields<UISharedButtonBarBase>& f) { f.Base<UISlidingBar>(); }
void UISharedButtonBar::Describe(Fields<UISharedButtonBar>& f) { f.Base<UISharedButtonBarBase>(); }
void UIMainButtonBar::Describe(Fields<UIMainButtonBar>& f) { f.Base<UISharedButtonBarBase>(); }
void UIKnightMenusBar::Describe(Fields<UIKnightMenusBar>& f) { f.Base<UISharedButtonBarBase>(); }
void UISharedButtonBarContents::Describe(Fields<UISharedButtonBarContents>& f) { f.Base<Component>(); }
void UIMainButtonBarContents::Describe(Fields<UIMainButtonBarContents>& f) { f.Base<Component>(); }

void UISharedButtonBarContents::OnCreated() {
    if (Image* background = Object().Get<Image>()) background->SetEnabled(false);
}
