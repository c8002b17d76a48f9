#include "game/ui/widgets/ZRContextDependentObject.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "game/ui/input/ControlsManager.h"

void ZRContextDependentObject::Describe(Fields<ZRContextDependentObject>& f) {
    f.Base<Component>();
    FIELD(m_refreshWhen);
    OPERATION(CheckContextAndRefresh);
}

void ZRContextDependentObject::Reach(RefreshPoints moment) {
    if (!m_initialised) Init();
    if (moment == m_refreshWhen) CheckContextAndRefresh();
}

void ZRContextDependentObject::CheckContextAndRefresh() {
    if (!m_initialised) Init();
    const IControlsState& controls = ZR::ControlsManager::State();
    Refresh({.iPadProPencilInUse = ZR::ControlsManager::OnOrEmulatingIOS() && controls.StylusInUse(),
             .Mouse = controls.MouseInUse(),
             .FingerTouch = controls.TouchInUse(),
             .TVOSRemote = ZR::ControlsManager::OnOrEmulatingTVOS()});
}

void ZRContextImageSwapper::ImageSwapParams::Describe(Fields<ImageSwapParams>& f) {
    FIELD(sprite);
    FIELD(hide);
    FIELD(offset);
}

void ZRContextImageSwapper::Describe(Fields<ZRContextImageSwapper>& f) {
    f.Base<ZRContextDependentObject>();
    FIELD(m_iPadProPencilInUse);
    FIELD(m_mouse);
    FIELD(m_finger);
    FIELD(m_tvosRemote);
}

void ZRContextImageSwapper::Init() {
    m_myImage = Object().Get<Image>();
    if (!m_myImage) return;
    m_defaultSprite = m_myImage->GetSprite();
    m_defaultPosition = m_myImage->GetRect().AnchoredPosition();
    m_initialised = true;
}

std::shared_ptr<Sprite> ZRContextImageSwapper::sprite() const { return m_myImage ? m_myImage->GetSprite() : nullptr; }

void ZRContextImageSwapper::Refresh(ContextFlags flags) {
    if (flags.TVOSRemote) return SwapOrHideImage(m_tvosRemote);
    if (flags.iPadProPencilInUse) return SwapOrHideImage(m_iPadProPencilInUse);
    if (flags.Mouse) return SwapOrHideImage(m_mouse);
    if (flags.FingerTouch)
        SwapOrHideImage(m_finger);
    else
        ResetImage();
}

void ZRContextImageSwapper::SwapOrHideImage(const ImageSwapParams& params) {
    if (!m_myImage) return;
    if (params.hide) {
        m_myImage->SetEnabled(false);
    } else if (params.sprite) {
        m_myImage->SetSprite(params.sprite);
        m_myImage->SetEnabled(true);
    }
    m_myImage->GetRect().SetAnchoredPosition(m_defaultPosition + params.offset);
}

void ZRContextRectNudger::Describe(Fields<ZRContextRectNudger>& f) {
    f.Base<ZRContextDependentObject>();
    FIELD(m_offset_ipadProPencilInUse);
    FIELD(m_offset_mouse);
    FIELD(m_offset_touch);
}

void ZRContextRectNudger::Init() {
    m_myRectT = Object().Get<UIRect>();
    if (!m_myRectT) return;
    m_defaultPosition = m_myRectT->AnchoredPosition();
    m_initialised = true;
}

void ZRContextRectNudger::Refresh(ContextFlags flags) {
    if (flags.iPadProPencilInUse) return OffsetRect(m_offset_ipadProPencilInUse);
    if (flags.Mouse) return OffsetRect(m_offset_mouse);
    if (flags.FingerTouch)
        OffsetRect(m_offset_touch);
    else
        ResetPosition();
}

void ZRContextRectNudger::OffsetRect(Vec2 offset) {
    if (m_myRectT) m_myRectT->SetAnchoredPosition(m_defaultPosition + offset);
}
