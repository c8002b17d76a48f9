#include "engine/widgets/KeyNavigation.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/canvas/UIRect.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/input/PointerEvents.h"
#include "engine/input/Selection.h"
#include "engine/widgets/ScrollArea.h"
#include "engine/widgets/Selectable.h"

namespace {

constexpr float kNavigationRepeatDelay = 0.4f;  // seconds
constexpr float kNavigationRepeatGap = 0.12f;
constexpr float kNavigationStickTravel = 0.5f;
constexpr int kNeverFirst = -9;            // a start priority, for what only an arrow key or the cross may select
constexpr float kSidewaysCost = 3;         // against a pixel straight ahead, so that rows and columns are followed
constexpr float kNeverFirstCost = 2;       // factor, so that a step leads to the page's own widgets before those
constexpr float kScrolledOutCost = 0.75f;  // factor, or a button beside a list would be nearer than its next high row

Vec2 HeldDirection() {
    const auto held = [](Key key, PadButton button) { return Input::IsHeld(key) || Input::IsHeld(button) ? 1.f : 0.f; };
    const Vec2 push{held(Key::Right, PadButton::Right) - held(Key::Left, PadButton::Left) + Input::Axis(PadAxis::LeftX),
                    held(Key::Up, PadButton::Up) - held(Key::Down, PadButton::Down) + Input::Axis(PadAxis::LeftY)};
    if (glm::length(push) < kNavigationStickTravel) return {};
    return std::abs(push.x) > std::abs(push.y) ? Vec2(glm::sign(push.x), 0) : Vec2(0, glm::sign(push.y));
}

Rect PlaceOnScreen(const Selectable& widget) { return UIRect::Of(widget.Object()).ScreenRect(); }

bool IsOnTopAt(const SceneObject& object, Vec2 screenPoint) {
    const SceneObject* hit = PointerEvents::TopHitAt(screenPoint);
    return hit && hit->IsWithin(object);
}

ScrollArea* ListAround(const Selectable& widget) {
    ScrollArea* list = widget.Object().GetAbove<ScrollArea>();
    return list && list->IsRunning() && list->Content() && widget.Object().IsWithin(list->Content()->Object())
               ? list
               : nullptr;
}

// At the end of the view to which the direction points.
bool IsScrolledOut(const Selectable& widget, Vec2 direction) {
    const ScrollArea* list = ListAround(widget);
    if (!list) return false;
    const Rect view = list->Viewport().ScreenRect();
    return glm::dot(PlaceOnScreen(widget).Center() - view.Center(), direction) >
           glm::dot(view.Size(), glm::abs(direction)) / 2;
}

// What has scrolled out of view is reached only from within its own list.
bool IsReachable(const Selectable& widget, const Selectable* from) {
    if (!widget.CanAct()) return false;
    if (IsOnTopAt(widget.Object(), PlaceOnScreen(widget).Center())) return true;
    const ScrollArea* list = ListAround(widget);
    return list && from && list == ListAround(*from) &&
           IsOnTopAt(list->Object(), list->Viewport().ScreenRect().Center());
}

// Lower is better; none for a widget that does not lie that way.
std::optional<float> CostOfStep(const Rect& from, const Rect& to, Vec2 direction) {
    const Vec2 offset = to.Center() - from.Center();
    const Vec2 across = glm::abs(Vec2(direction.y, direction.x));
    const Vec2 gap = glm::max(glm::abs(offset) - (from.Size() + to.Size()) / 2.f, Vec2());
    const float ahead = glm::dot(offset, direction);
    const float shorterLength = glm::dot(glm::min(from.Size(), to.Size()), glm::abs(direction));
    if (ahead <= shorterLength / 2) return std::nullopt;
    return glm::length(offset) + kSidewaysCost * glm::dot(gap, across);
}

// For a step out of a list: where the row will be once the list has glided to it, or a quick one would leave too early.
Rect PlaceInView(const Selectable& widget) {
    Rect place = PlaceOnScreen(widget);
    const ScrollArea* list = ListAround(widget);
    if (!list) return place;
    const Vec2 way = ScrollArea::WayInto(list->Viewport().ScreenRect(), place);
    place.x += way.x;
    place.y += way.y;
    return place;
}

Selectable* NextWidget(const Selectable& from, Vec2 direction) {
    const ScrollArea* list = ListAround(from);
    const Rect place = PlaceOnScreen(from), placeInView = PlaceInView(from);
    Selectable* best = nullptr;
    float bestCost = std::numeric_limits<float>::max();
    for (Selectable* widget : Selectable::AllRunning()) {
        if (widget == &from || !widget->IsNavigable()) continue;
        const Rect& start = list == ListAround(*widget) ? place : placeInView;
        std::optional<float> cost = CostOfStep(start, PlaceOnScreen(*widget), direction);
        if (cost && widget->StartPriority() <= kNeverFirst) *cost *= kNeverFirstCost;
        if (cost && IsScrolledOut(*widget, direction)) *cost *= kScrolledOutCost;
        if (!cost || *cost >= bestCost || !IsReachable(*widget, &from)) continue;
        best = widget;
        bestCost = *cost;
    }
    return best;
}

// Of those with the highest priority, the one nearest to the top left.
Selectable* FirstWidget(bool steered) {
    std::vector<Selectable*> widgets = Selectable::AllRunning();
    std::erase_if(widgets, [steered](Selectable* widget) {
        return !widget->IsNavigable() || (!steered && widget->StartPriority() <= kNeverFirst) ||
               !IsReachable(*widget, nullptr);
    });
    const auto first = std::ranges::min_element(widgets, {}, [](const Selectable* widget) {
        const Rect place = PlaceOnScreen(*widget);
        return std::pair(-widget->StartPriority(), place.x - place.Max().y);
    });
    return first == widgets.end() ? nullptr : *first;
}

Selectable* SelectedWidget() {
    Selectable* widget = Selection::Current() ? Selection::Current()->Get<Selectable>() : nullptr;
    return widget && IsReachable(*widget, widget) ? widget : nullptr;
}

void SelectInView(Selectable* widget) {
    if (!widget) return;
    if (ScrollArea* list = ListAround(*widget)) list->Reveal(UIRect::Of(widget->Object()));
    widget->Select();
}

void MoveSelection(Vec2 direction) {
    Selectable* current = SelectedWidget();
    if (!current) return;
    current->Select();
    if (!current->OnNavigate(direction)) SelectInView(NextWidget(*current, direction));
}

}  // namespace

void KeyNavigation::AwaitPage(bool isComing) {
    KeyNavigation& self = Instance();
    const bool hasCome = std::exchange(self.m_awaitsPage, isComing) && !isComing;
    if (hasCome && self.m_enabled && self.m_steering && !SelectedWidget()) self.FollowWhatIsShown(false);
}

void KeyNavigation::Forget(const SceneObject& page) {
    KeyNavigation& self = Instance();
    const auto isThere = [&](const Selectable* widget) { return widget && widget->Object().IsWithin(page); };
    std::erase_if(self.m_trail, isThere);
    if (isThere(self.m_lastSelected)) self.m_lastSelected = nullptr;
    if (Selection::Current() && Selection::Current()->IsWithin(page)) Selection::Clear();
}

bool KeyNavigation::SubmitWentDown() { return Input::WentDown(Key::Return) || Input::WentDown(PadButton::A); }

bool KeyNavigation::BackWentDown() {
    const KeyNavigation& self = Instance();
    return !self.m_wasEnteringText &&
           (Input::WentDown(Key::Escape) || (self.m_enabled && Input::WentDown(PadButton::B)));
}

void KeyNavigation::Process() {
    // The Return that ends an entry must not begin the next.
    const bool typing = std::exchange(m_wasEnteringText, Input::IsEnteringText()) || Input::IsEnteringText();
    const Vec2 direction = DueDirection();
    if (Input::WentDown(MouseButton::Left))
        m_steering = m_hasFollowed = false, m_lastSelected = nullptr, m_trail.clear();
    if (!m_enabled || typing) return;

    const bool submits = SubmitWentDown();
    m_steering |= submits || direction != Vec2() || Input::WentDown(PadButton::B);
    if (!m_steering) return;
    // Or what happens to lie under the mouse would look selected too.
    if (submits || direction != Vec2()) PointerEvents::HideHover();

    // A press that finds nothing selected only shows where the selection is.
    if (!SelectedWidget()) {
        if (!m_awaitsPage) FollowWhatIsShown(direction != Vec2());
        return;
    }
    if (direction != Vec2()) {
        m_hasFollowed = false;
        MoveSelection(direction);
    }
    m_lastSelected = SelectedWidget();
    if (submits && m_lastSelected) PointerEvents::Deliver(&m_lastSelected->Object(), &ISubmitHandler::OnSubmit);
}

void KeyNavigation::FollowWhatIsShown(bool steered) {
    m_hasFollowed = true;
    const Ref<Selectable> lost = std::exchange(m_lastSelected, nullptr);
    std::erase_if(m_trail, [&](const Selectable* widget) { return !widget || widget == lost; });
    if (lost) m_trail.push_back(lost);

    const auto latest = std::find_if(m_trail.rbegin(), m_trail.rend(),
                                     [](const Selectable* widget) { return IsReachable(*widget, widget); });
    m_lastSelected = latest == m_trail.rend() ? FirstWidget(steered) : latest->Get();
    if (latest != m_trail.rend()) m_trail.erase(std::prev(latest.base()), m_trail.end());
    if (m_lastSelected)
        SelectInView(m_lastSelected);
    else
        Selection::Clear();
}

Vec2 KeyNavigation::DueDirection() {
    const Vec2 direction = HeldDirection();
    if (std::exchange(m_heldDirection, direction) != direction) {
        m_untilRepeat = kNavigationRepeatDelay;
        return direction;
    }
    m_untilRepeat -= Time::UnscaledDelta();
    if (m_untilRepeat > 0) return {};
    m_untilRepeat = kNavigationRepeatGap;
    return direction;
}
