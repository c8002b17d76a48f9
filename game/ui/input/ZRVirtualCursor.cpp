#include "game/ui/input/ZRVirtualCursor.h"

#include <algorithm>
#include <utility>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/canvas/UIRect.h"
#include "engine/core/PerRun.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/input/PointerEvents.h"
#include "engine/input/Selection.h"
#include "engine/render/Screen.h"
#include "engine/widgets/ScrollArea.h"
#include "engine/widgets/Selectable.h"
#include "game/foundation/runtime/ZRExtensionMethods.h"
#include "game/presentation/input/ControllerInput.h"
#include "game/presentation/input/TVRemote.h"
#include "game/ui/input/ControlsManager.h"
#include "game/ui/widgets/ZRScrollPanelHintLayout.h"

using ZRExtensionMethods::FindFirstOfType;
using ZRExtensionMethods::ForEachOfType;

namespace {

constexpr float c_referenceScreenHeight = 1080;
constexpr int kCursorSortingOrder = 100;
constexpr float kCursorDragDelay = 0.3f;      // seconds held
constexpr float kCursorDragDistance = 0.01f;  // of the screen's width
constexpr float kPadSpeedScale = 1.67f;       // from screens per second to the acceleration curve

struct VirtualCursorUse {
    bool s_isAvailable = false;
    ZRVirtualCursor::State state = ZRVirtualCursor::State::Unknown;
};

Vec2 WholeScreenCentre() { return Vec2(Screen::Width() / 2, Screen::Height() / 2); }

Image& AddCursorPicture(std::string_view name, SceneObject& parent, const std::shared_ptr<Sprite>& sprite) {
    auto& image = UIRect::Create(name, parent, "center 0 0 100 100").Object().Add<Image>();
    image.SetSprite(sprite);
    image.SetBlocksPointer(false);
    return image;
}

template <class Handler>
Component* FirstComponentThatIs(const std::vector<Ref<Component>>& components) {
    const auto found = std::ranges::find_if(components, [](Component* one) { return one && one->As<Handler>(); });
    return found == components.end() ? nullptr : found->Get();
}

}  // namespace

void ZRVirtualCursor::Describe(Fields<ZRVirtualCursor>& f) {
    f.Base<Component>();
    FIELD(m_cursor);
    FIELD(m_horizontalCursor);
    FIELD(m_verticalCursor);
    FIELD(m_panCursor);
    FIELD(m_size);
    FIELD(m_clickCurve);
    FIELD(m_clickTime);
    FIELD(m_touchpadScale);
    FIELD(m_accelerationCurve);
}

bool ZRVirtualCursor::IsAvailable() { return PerRun<VirtualCursorUse>().s_isAvailable; }

void ZRVirtualCursor::SetAvailable(bool available) {
    // Missions ask in every frame, and would leave the game without any pointer until the cursor's own step.
    if (available == IsAvailable() || (available && s_unstarted)) return;
    PerRun<VirtualCursorUse>().s_isAvailable = available;
    if (s_instance) s_instance->Recentre();
}

Vec2 ZRVirtualCursor::Position() { return s_instance ? s_instance->m_cursorPosition : Vec2(); }

ZRVirtualCursor::State ZRVirtualCursor::CurrentState() { return PerRun<VirtualCursorUse>().state; }

void ZRVirtualCursor::SetCurrentState(State state) { PerRun<VirtualCursorUse>().state = state; }

void ZRVirtualCursor::OnCreated() {
    if (!ZR::ControlsManager::State().VirtualMouseRequired()) s_unstarted = this;
}

void ZRVirtualCursor::OnFirstFrame() {
    const bool starts = ZR::ControlsManager::State().VirtualMouseRequired();
    s_unstarted = starts ? nullptr : this;
    if (!starts) return;

    s_instance = this;
    MakePictures();
    using Button = ControllerInput::Button;
    ControllerInput::Instance().clickStarted.Listen(*this, [this](Button button) {
        if (button == Button::A && IsAvailable()) OnClickStart();
    });
    ControllerInput::Instance().clickEnded.Listen(*this, [this](Button button) {
        if (button == Button::A) OnClickEnd();
    });
    SetCurrentState(State::Released);
    Recentre();
    m_screenScale = Screen::Height() / c_referenceScreenHeight;
    ApplyClickScale();
}

void ZRVirtualCursor::MakePictures() {
    UIRect::Of(Object());
    Object().Add<Canvas>([](Canvas& canvas) {
        canvas.SetReferenceHeight(0);
        canvas.SetSortingOrder(kCursorSortingOrder);
    });
    m_cursorImage = &AddCursorPicture("[ZR Virtual Cursor]", Object(), m_cursor);
    m_horizontalImage = &AddCursorPicture("[Horizontal]", m_cursorImage->Object(), m_horizontalCursor);
    m_verticalImage = &AddCursorPicture("[Vertical]", m_cursorImage->Object(), m_verticalCursor);
    m_panImage = &AddCursorPicture("[Pan]", m_cursorImage->Object(), m_panCursor);
    ShowPicture(m_cursorImage);
}

void ZRVirtualCursor::ShowPicture(const Image* shown) {
    for (Image* image : {m_cursorImage, m_horizontalImage, m_verticalImage, m_panImage})
        image->SetEnabled(image == shown);
}

void ZRVirtualCursor::Recentre() { m_cursorPosition = WholeScreenCentre(); }

// Those of every hit and of all above it, the topmost hit's first.
ZRVirtualCursor::Components ZRVirtualCursor::ComponentsUnderPointer() {
    Components found;
    m_pointer.hit = nullptr;
    for (SceneObject* hit : PointerEvents::HitsAt(m_cursorPosition)) {
        m_pointer.hit = hit;
        for (SceneObject* object = hit; object; object = object->Parent())
            for (Component* component : object->Components())
                if (component->IsRunning() && std::ranges::count(found, component, &Ref<Component>::Get) == 0)
                    found.emplace_back(component);
    }
    return found;
}

void ZRVirtualCursor::OnFrame(float) {
    if (!m_queuedStates.empty()) {
        SetCurrentState(m_queuedStates.front());
        m_queuedStates.pop_front();
    }
    if (!m_cursorImage) return SetAvailable(false);
    m_cursorImage->Object().SetActive(IsAvailable());
    if (!IsAvailable()) return;

    UpdatePosition();
    UpdateClickHold();
    UpdateClickScale();
    UpdateDrag();
    UpdatePointerObjects();
}

void ZRVirtualCursor::UpdatePosition() {
    const Vec2 screen = Screen::Size();
    m_cursorDelta = {};
    if (const AbsoluteTouchPad* pad = AbsoluteTouchPad::Instance()) {
        const Vec2 onPad = pad->position();
        const Vec2 moved = onPad - std::exchange(m_previousCursorPosition, onPad);
        if (m_touchpadScale <= 0) {
            m_cursorDelta = onPad - m_cursorPosition;
        } else if (pad->phase == TouchPhase::Moved && Time::UnscaledDelta() > 0) {
            const Vec2 speed = glm::abs(moved) * kPadSpeedScale / Time::UnscaledDelta() / screen;
            const Vec2 gain(m_accelerationCurve.Evaluate(speed.x),
                            m_accelerationCurve.Evaluate(speed.y) * Screen::Aspect());
            m_cursorDelta = moved * m_touchpadScale * gain;
        }
    }
    m_cursorPosition = glm::clamp(m_cursorPosition + m_cursorDelta, Vec2(), screen);
    if (!m_isLockingMotion) m_cursorImage->GetRect().SetAnchoredPosition(m_cursorPosition - WholeScreenCentre());
}

void ZRVirtualCursor::UpdateClickHold() {
    if (CurrentState() == State::Click || CurrentState() == State::Drag) m_currentClickTime = m_clickTime;
    // With a release waiting in the queue, a drag that began now would never end.
    if (CurrentState() != State::Click || !m_queuedStates.empty()) return;
    if (auto* hint = FindFirstOfType<ZRScrollPanelHintLayout>(m_clickObjects)) return hint->Scroll();

    if (Time::RealSinceStart() - m_clickStartTime <= kCursorDragDelay) return;
    if (glm::distance(m_cursorPosition, m_clickStartPosition) <= kCursorDragDistance * Screen::Width()) return;
    m_pointer.dragging = true;
    if (auto* handler = FindFirstOfType<IBeginDragHandler>(m_clickObjects)) handler->OnBeginDrag(m_pointer);
    m_queuedStates.push_back(State::Drag);
}

void ZRVirtualCursor::UpdateClickScale() {
    if (m_currentClickTime < 0) return;
    m_currentClickTime -= Time::UnscaledDelta();
    ApplyClickScale();
}

void ZRVirtualCursor::ApplyClickScale() {
    const float progress = m_clickTime > 0 ? (m_clickTime - m_currentClickTime) / m_clickTime : 1;
    m_cursorImage->Object().SetLocalScale(Vec3(m_size * m_screenScale * m_clickCurve.Evaluate(progress), 1));
}

void ZRVirtualCursor::UpdateDrag() {
    m_pointer.position = m_cursorPosition;
    m_pointer.delta = m_cursorDelta;
    if (CurrentState() != State::Drag) return;
    if (Component* dragged = FirstComponentThatIs<IDragHandler>(m_clickObjects)) {
        m_pointer.dragTarget = &dragged->Object();
        dragged->As<IDragHandler>()->OnDrag(m_pointer);
    }
    const ScrollArea* view = FindFirstOfType<ScrollArea>(m_clickObjects);
    const bool across = view && view->IsHorizontal();
    const bool upAndDown = view && view->IsVertical();
    ShowPicture(across && upAndDown ? m_panImage
                : upAndDown         ? m_verticalImage
                : across            ? m_horizontalImage
                                    : m_cursorImage);
}

void ZRVirtualCursor::UpdatePointerObjects() {
    const Components before = std::exchange(m_pointerObjects, ComponentsUnderPointer());
    const auto without = [](Components all, const Components& others) {
        std::erase_if(all, [&](Component* one) { return std::ranges::count(others, one, &Ref<Component>::Get) > 0; });
        return all;
    };
    ForEachOfType<IPointerEnterHandler>(without(m_pointerObjects, before),
                                        [this](auto& handler) { handler.OnPointerEnter(m_pointer); });
    ForEachOfType<IPointerLeaveHandler>(without(before, m_pointerObjects),
                                        [this](auto& handler) { handler.OnPointerLeave(m_pointer); });
}

void ZRVirtualCursor::OnClickStart() {
    if (!m_clickObjects.empty()) OnClickEnd();

    m_clickObjects = ComponentsUnderPointer();
    m_pointer.position = m_pointer.pressPosition = m_cursorPosition;
    m_pointer.pressHit = m_pointer.hit;
    m_pointer.dragging = false;
    if (const auto* widget = FindFirstOfType<Selectable>(m_clickObjects)) Selection::Set(&widget->Object());
    if (auto* handler = FindFirstOfType<IPointerDownHandler>(m_clickObjects)) handler->OnPointerDown(m_pointer);

    m_clickStartTime = Time::RealSinceStart();
    m_clickStartPosition = m_cursorPosition;
    m_isLockingMotion = FindFirstOfType<IDragHandler>(m_clickObjects) != nullptr;
    m_queuedStates.insert(m_queuedStates.end(), {State::Down, State::Click});
}

void ZRVirtualCursor::OnClickEnd() {
    m_pointer.position = m_cursorPosition;
    const Components pressed = std::exchange(m_clickObjects, {});
    if (auto* handler = FindFirstOfType<IPointerUpHandler>(pressed)) handler->OnPointerUp(m_pointer);
    if (std::exchange(m_pointer.dragging, false)) {
        ForEachOfType<IEndDragHandler>(pressed, [this](auto& handler) { handler.OnEndDrag(m_pointer); });
        ShowPicture(m_cursorImage);
    } else if (auto* handler = FindFirstOfType<IPointerClickHandler>(pressed);
               handler && CurrentState() == State::Click) {
        handler->OnPointerClick(m_pointer);
    }
    if (std::exchange(m_isLockingMotion, false))
        m_cursorPosition = m_cursorImage->GetRect().AnchoredPosition() + WholeScreenCentre();
    m_queuedStates.insert(m_queuedStates.end(), {State::Up, State::Released});
}
