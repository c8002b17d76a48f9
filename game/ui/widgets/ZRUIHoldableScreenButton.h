#pragma once

#include "game/ui/screens/ZRUIScreenButton.h"

class Image;

// A button for what cannot be undone: it acts when it has been held until its fill is complete. It takes drags, so that
// a finger that wavers does not lose it to a scroll view; one that leaves it lets go.
class ZRUIHoldableScreenButton : public ZRUIScreenButton, public IDragHandler {
public:
    static void Describe(Fields<ZRUIHoldableScreenButton>& f);

    void Reset(float rate);  // a rate of 0 keeps the one it has
    void EnableHoldableAction(bool on) { m_holdableActionEnabled = on; }
    float GetHoldAmount() const { return m_holdDuration; }
    virtual void SetHoldAmount(float amount);  // of the picture only

    void OnFrame(float dt) override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit() override;  // it is held until the key or the pad's button comes up
    void OnDrag(PointerEvent&) override {}

    EUIButtonAudio StartSound = EUIButtonAudio::Nav;
    EUIButtonAudio CancelSound = EUIButtonAudio::Denied;  // when it has drained
    EUIButtonAudio ExpirySound = EUIButtonAudio::Select;
    float ExpiryRate = 0;  // share of the full bar, per second, while it is held
    float RevertRate = 0;  // share of the full bar, per second, once it is let go
    Ref<Image> FillImage;
    Event<> onExpireStarted;
    Event<> onExpired;
    Event<> onCancelled;  // at every release, after a complete fill too, and when a finger leaves it

private:
    void Fill(float dt);
    void Drain(float dt);
    void ReleaseKey();

    float m_holdDuration = 0;  // 0 to 1
    bool m_expired = false;
    bool m_expiring = false;
    bool m_heldByKey = false;
    bool m_holdableActionEnabled = true;
};
