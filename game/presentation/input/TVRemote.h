#pragma once

#include <optional>

#include "engine/input/Controls.h"
#include "engine/scene/Component.h"
#include "game/presentation/input/ControllerInput.h"

// A part of a television's remote control, made to answer like a finger on the screen.
class TVRemoteInteraction : public Component {
public:
    static void Describe(Fields<TVRemoteInteraction>& f);

    virtual int fingerId() const { return 0; }
    virtual bool isReleased() const { return false; }
    virtual Vec2 position() const { return {}; }  // pixels

    TouchPhase phase = TouchPhase::Ended;
};

// The touch pad laid over the whole screen, a quarter turn round, as the remote is held sideways.
class AbsoluteTouchPad final : public TVRemoteInteraction {
public:
    static constexpr float kDeadZoneMultiplier = 1.5f;  // the pad's outer third is beyond the screen's edge

    static void Describe(Fields<AbsoluteTouchPad>& f);
    static AbsoluteTouchPad* Instance() { return s_instance; }

    bool isReleased() const override { return !m_hasSample; }
    Vec2 position() const override { return m_touchPosition; }
    Vec2 positionWithDeadZone() const { return m_touchPositionWithDeadZone; }

    void OnCreated() override;
    void OnEnabled() override { s_instance = this; }
    void OnLateFrame(float dt) override;

private:
    void OnTouch(Vec2 onPad);

    static inline Ref<AbsoluteTouchPad> s_instance;

    Vec2 m_touchPosition;
    Vec2 m_touchPositionWithDeadZone;
    bool m_hasSample = false;  // of the present touch
    bool m_hasMoved = false;   // in this frame
    int m_startCount = 0;      // frames in the phase Began
};

// The buttons A and X, one at a time. A press of A ends as a quick click or as a long one, never both.
class TVRemoteButtonListener final : public TVRemoteInteraction {
public:
    static constexpr float QUICK_TAP_TIME_THRESHOLD = 0.5f;  // unscaled seconds

    static void Describe(Fields<TVRemoteButtonListener>& f);
    static TVRemoteButtonListener* Instance() { return s_instance; }

    int fingerId() const override { return 1; }
    bool isReleased() const override { return !isAnyButtonDown(); }
    bool isAnyButtonDown() const { return m_press.has_value(); }
    Vec2 position() const override;

    void OnCreated() override;
    void OnEnabled() override { s_instance = this; }
    void OnFrame(float dt) override;

    Signal<> OnAButtonDown, OnXButtonDown, OnAButtonLongClick, OnAButtonQuickClick;

private:
    struct Press {
        ControllerInput::Button button;
        float tapTime = 0;
    };

    void OnClickStart(ControllerInput::Button button);
    void OnClickEnd(ControllerInput::Button button);
    bool IsQuickPressOfA() const;

    static inline Ref<TVRemoteButtonListener> s_instance;

    std::optional<Press> m_press;
};

// The touch pad as a pointer, which is pressed while it is touched.
class TVRemoteTouchpadListener final : public TVRemoteInteraction {
public:
    static void Describe(Fields<TVRemoteTouchpadListener>& f);
    static TVRemoteTouchpadListener* Instance() { return s_instance; }

    int fingerId() const override { return 1; }
    bool isReleased() const override;
    bool isAnyButtonDown() const;
    Vec2 position() const override;

    void OnEnabled() override { s_instance = this; }

private:
    static inline Ref<TVRemoteTouchpadListener> s_instance;
};
