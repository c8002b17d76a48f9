#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "engine/input/PointerHandlers.h"
#include "engine/math/Curve.h"
#include "engine/scene/Component.h"

class Image;
class Sprite;

// A pointer on the screen that a remote's touch pad moves and its first button clicks. It starts only where the
// controls ask for one; anywhere else, the one in the persistent scene keeps ZRMouse on the real pointer.
class ZRVirtualCursor final : public Component {
public:
    // Down and Up last one frame. Click is held without dragging, Released at rest.
    enum class State { Unknown, Released, Up, Down, Click, Drag };

    static void Describe(Fields<ZRVirtualCursor>& f);

    static bool IsAvailable();
    static void SetAvailable(bool available);  // refused while a cursor exists that has not started
    static Vec2 Position();                    // pixels from the lower left
    static State CurrentState();
    static void SetCurrentState(State state);

    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame(float dt) override;

private:
    using Components = std::vector<Ref<Component>>;

    void MakePictures();
    void ShowPicture(const Image* shown);
    void Recentre();
    Components ComponentsUnderPointer();

    void UpdatePosition();
    void UpdateClickHold();
    void UpdateClickScale();
    void ApplyClickScale();
    void UpdateDrag();
    void UpdatePointerObjects();
    void OnClickStart();
    void OnClickEnd();

    static inline Ref<ZRVirtualCursor> s_instance;  // the started one
    static inline Ref<ZRVirtualCursor> s_unstarted;

    std::shared_ptr<Sprite> m_cursor, m_horizontalCursor, m_verticalCursor, m_panCursor;
    Vec2 m_size{1};                              // the picture's scale
    Curve m_clickCurve = Curve::Constant(1);     // times this, over the pulse of a click
    float m_clickTime = 0;                       // seconds of that pulse
    float m_touchpadScale = 0;                   // gain; unless above 0, the pad is a map of the screen
    Curve m_accelerationCurve = Curve::Empty();  // further gain, by speed

    Ref<Image> m_cursorImage, m_horizontalImage, m_verticalImage, m_panImage;
    Vec2 m_cursorPosition;
    Vec2 m_cursorDelta;
    Vec2 m_previousCursorPosition;  // on the pad
    Vec2 m_clickStartPosition;
    double m_clickStartTime = 0;
    float m_currentClickTime = -1;  // left of the pulse
    float m_screenScale = 1;
    bool m_isLockingMotion = false;
    PointerEvent m_pointer;
    Components m_clickObjects;    // under the pointer at the press
    Components m_pointerObjects;  // and in the last frame
    std::deque<State> m_queuedStates;
};
