#include "game/ui/widgets/DragAndDrop.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "game/ui/input/ZRMouse.h"

void ZRUIDraggable::Describe(Fields<ZRUIDraggable>& f) {
    f.Base<Component>();
    FIELD(m_canvasGroup);
    FIELD(m_offsetFromTouchPosition);
    FIELD(m_offsetObject);
    OPERATION(ActivateAndBeginDrag);
}

void ZRUIDraggable::ActivateAndBeginDrag() {
    Object().SetActive(true);
    if (m_canvasGroup) m_canvasGroup->SetBlocksPointer(false);
    m_beingDragged = true;
    s_lastDroppedObject = nullptr;
    s_currentObject = this;
    Begin();
    UpdatePosition();
}

void ZRUIDraggable::UpdatePosition() {
    const UIRect* parent = UIRect::Of(Object()).ParentRect();
    if (const auto point = parent ? parent->ScreenToLocal(Vec2(ZRMouse::Position())) : std::nullopt)
        Object().SetLocalPosition({*point, 0});
    if (m_offsetObject) m_offsetObject->SetLocalPosition({m_offsetFromTouchPosition, 0});
}

void ZRUIDraggable::OnFrame(float) {
    if (m_beingDragged) {
        UpdatePosition();
        if (!ZRMouse::GetButtonUp(0)) return;
        s_lastDroppedObject = this;
        if (m_canvasGroup) m_canvasGroup->SetBlocksPointer(true);
        m_beingDragged = false;
    } else if (s_lastDroppedObject == this) {
        End();
        s_lastDroppedObject = s_currentObject = nullptr;
        Object().SetActive(false);
    }
}

void ZRUIDraggable::OnDisabled() {
    m_beingDragged = false;
    if (s_currentObject == this) s_currentObject = nullptr;
    if (s_lastDroppedObject == this) s_lastDroppedObject = nullptr;
}

void ZRUIDragReceiver::Describe(Fields<ZRUIDragReceiver>& f) {
    f.Base<Component>();
    f.Base<IPointerEnterHandler>();
    f.Base<IPointerLeaveHandler>();
}

void ZRUIDragReceiver::OnPointerEnter(PointerEvent&) {
    if (ZRMouse::GetButton(0)) m_pointerCondition = PointerCondition::Active;
}

void ZRUIDragReceiver::OnPointerLeave(PointerEvent&) {
    m_pointerCondition =
        m_pointerCondition == PointerCondition::Active ? PointerCondition::Deactivating : PointerCondition::Inactive;
}

void ZRUIDragReceiver::OnFrame(float) {
    if (auto* dragged = ZRUIDraggable::GetCurrentDraggable())
        dragged->Highlight(m_pointerCondition == PointerCondition::Active);
    if (m_pointerCondition == PointerCondition::Inactive) return;
    ZRUIDraggable* dropped = ZRUIDraggable::GetDroppedDraggable();
    if (dropped) dropped->RespondToDrop(*this);
    if (dropped || m_pointerCondition == PointerCondition::Deactivating)
        m_pointerCondition = PointerCondition::Inactive;
}
