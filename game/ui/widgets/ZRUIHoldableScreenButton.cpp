#include "game/ui/widgets/ZRUIHoldableScreenButton.h"

#include <utility>

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/input/Input.h"

void ZRUIHoldableScreenButton::Describe(Fields<ZRUIHoldableScreenButton>& f) {
    f.Base<ZRUIScreenButton>();
    f.Base<IDragHandler>();
    FIELD(StartSound);
    FIELD(CancelSound);
    FIELD(ExpirySound);
    FIELD(ExpiryRate);
    FIELD(RevertRate);
    FIELD(FillImage);
    FIELD(onExpireStarted);
    FIELD(onExpired);
    FIELD(onCancelled);
}

void ZRUIHoldableScreenButton::Reset(float rate) {
    if (rate != 0) ExpiryRate = rate;
    m_holdDuration = 0;
    m_expired = m_expiring = m_pressed = m_heldByKey = false;
    SetHoldAmount(0);
    ForgetPointer();
}

void ZRUIHoldableScreenButton::SetHoldAmount(float amount) {
    if (FillImage) FillImage->SetFillAmount(amount);
}

void ZRUIHoldableScreenButton::OnSubmit() {
    if (!CanAct() || IsClickDenied() || m_heldByKey) return;
    m_expired = false;
    m_holdDuration = 0;
    m_pressed = m_heldByKey = true;
    PlaySound(StartSound);
}

void ZRUIHoldableScreenButton::ReleaseKey() {
    m_heldByKey = m_pressed = false;
    onCancelled.Emit();
}

void ZRUIHoldableScreenButton::OnFrame(float dt) {
    if (m_heldByKey && !Input::IsHeld(Key::Return) && !Input::IsHeld(PadButton::A)) ReleaseKey();
    if (!m_holdableActionEnabled) {
        m_holdDuration = 0;
        m_expiring = false;
    } else if (!m_expired) {
        if (m_heldByKey || IsPressed())
            Fill(dt);
        else
            Drain(dt);
    }
    SetHoldAmount(m_holdDuration);
}

void ZRUIHoldableScreenButton::Fill(float dt) {
    if (!std::exchange(m_expiring, true)) onExpireStarted.Emit();
    m_holdDuration = std::min(m_holdDuration + ExpiryRate * dt, 1.f);
    if (m_holdDuration < 1) return;
    m_expired = true;
    onExpired.Emit();
    PlaySound(ExpirySound);
}

void ZRUIHoldableScreenButton::Drain(float dt) {
    if (std::exchange(m_expiring, false) && m_pressed) onCancelled.Emit();  // the finger has left it
    if (m_holdDuration <= 0) return;
    m_holdDuration = std::max(m_holdDuration - RevertRate * dt, 0.f);
    if (m_holdDuration == 0) PlaySound(CancelSound);
}

void ZRUIHoldableScreenButton::OnPointerDown(PointerEvent& event) {
    if (!event.IsPrimary() || !CanAct() || IsClickDenied()) return;
    m_expired = false;
    m_holdDuration = 0;
    ZRUIScreenButton::OnPointerDown(event);
    PlaySound(StartSound);
}

void ZRUIHoldableScreenButton::OnPointerUp(PointerEvent& event) {
    ZRUIScreenButton::OnPointerUp(event);
    if (event.IsPrimary()) onCancelled.Emit();
}

void ZRUIHoldableScreenButton::OnPointerClick(PointerEvent& event) {
    if (!m_expired) ZRUIScreenButton::OnPointerClick(event);
}
