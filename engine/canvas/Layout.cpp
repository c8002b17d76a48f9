#include "engine/canvas/Layout.h"

#include <algorithm>
#include <climits>
#include <utility>

#include "engine/canvas/UIRect.h"
#include "engine/core/PerRun.h"
#include "engine/scene/SceneObject.h"

namespace {

constexpr int kMostLayoutRounds = 8;  // layouts that fight each other must not hang the frame

struct LayoutQueue {
    std::vector<Ref<UIRect>> roots;
    bool updating = false;
};

uint8_t AxisBit(Axis axis) { return axis == Axis::Horizontal ? 1 : 2; }

template <class T, class Use>
void ForEachSwitchedOn(const SceneObject& object, Use use) {
    const std::vector<Component*>& components = object.Components();
    for (size_t i = 0; i < components.size(); ++i)
        if (T* match = components[i]->IsEnabled() ? components[i]->As<T>() : nullptr) use(*match);
}

bool ArrangesChildren(const SceneObject& object) {
    bool arranges = false;
    ForEachSwitchedOn<ILayoutController>(object, [&](auto& controller) { arranges |= controller.ArrangesChildren(); });
    return arranges;
}

int DepthInTree(const SceneObject& object) { return object.Parent() ? DepthInTree(*object.Parent()) + 1 : 0; }

// The largest of the answers that have the highest priority.
struct BestWish {
    float value = 0;
    int priority = INT_MIN;

    void Offer(float offered, int offeredPriority) {
        if (!(offered >= 0) || offeredPriority < priority) return;
        value = offeredPriority > priority ? offered : std::max(value, offered);
        priority = offeredPriority;
    }
};

}  // namespace

void Layout::MarkDirty(const SceneObject& object) {
    if (UIRect* rect = object.Get<UIRect>()) Mark(*rect, kBothAxes);
}

void Layout::Mark(UIRect& rect, Axes axes) {
    rect.m_layout.measured &= ~axes;
    rect.m_layout.dirty |= axes;
    // What is hidden is marked again when it is shown.
    if (!rect.Object().IsActiveInHierarchy()) return;

    UIRect* parent = rect.ParentRect();
    if (parent && ArrangesChildren(parent->Object())) return Mark(*parent, axes);
    if (rect.m_layout.queued || !rect.Object().Get<ILayoutController>()) return;
    rect.m_layout.queued = true;
    PerRun<LayoutQueue>().roots.push_back(&rect);
}

void Layout::Force(const SceneObject& object) {
    if (object.IsActiveInHierarchy()) {
        for (UIRect* rect : object.GetAllBelow<UIRect>()) Mark(*rect, kBothAxes);
        return Update();
    }

    // Nothing hidden is queued. The second round lets parents follow children that have sized themselves.
    const std::vector<UIRect*> hidden = object.GetAllBelow<UIRect>(Hidden::Include);
    for (int round = 0; round < 2; ++round) {
        for (UIRect* rect : hidden) rect->m_layout.dirty = kBothAxes;
        for (Axis axis : {Axis::Horizontal, Axis::Vertical})
            for (UIRect* rect : hidden) Arrange(*rect, axis);
    }
}

void Layout::Update() {
    LayoutQueue& queue = PerRun<LayoutQueue>();
    if (std::exchange(queue.updating, true)) return;
    for (int round = 0; round < kMostLayoutRounds && !queue.roots.empty(); ++round) {
        std::vector<std::pair<int, Ref<UIRect>>> roots;
        for (UIRect* rect : queue.roots) {
            if (!rect) continue;
            rect->m_layout.queued = false;
            roots.emplace_back(DepthInTree(rect->Object()), rect);
        }
        queue.roots.clear();
        std::ranges::stable_sort(roots, {}, [](const auto& root) { return root.first; });
        for (const auto& [depth, rect] : roots)
            for (Axis axis : {Axis::Horizontal, Axis::Vertical})
                if (rect) Arrange(*rect, axis);
    }
    queue.updating = false;
}

void Layout::Arrange(UIRect& rect, Axis axis) {
    if (!(rect.m_layout.dirty & AxisBit(axis))) return;
    const SceneObject& object = rect.Object();
    for (bool children : {false, true}) {
        ForEachSwitchedOn<ILayoutController>(object, [&](auto& controller) {
            if (controller.ArrangesChildren() == children) controller.Arrange(axis);
        });
    }
    rect.m_layout.dirty &= ~AxisBit(axis);

    for (int i = 0; i < object.ChildCount(); ++i) {
        const SceneObject& child = object.Child(i);
        if (UIRect* childRect = child.IsActive() ? child.Get<UIRect>() : nullptr) Arrange(*childRect, axis);
    }
}

SizeWish Layout::Measure(UIRect& rect, Axis axis) {
    SizeWish& wish = rect.m_layout.wishes[static_cast<int>(axis)];
    if (rect.IsRunning() && (rect.m_layout.measured & AxisBit(axis))) return wish;

    BestWish min, preferred, flexible;
    ForEachSwitchedOn<ILayoutElement>(rect.Object(), [&](ILayoutElement& element) {
        const SizeWish own = element.Wish(axis);
        const int priority = element.LayoutPriority();
        min.Offer(own.min, priority);
        preferred.Offer(own.preferred, priority);
        flexible.Offer(own.flexible, priority);
    });
    wish = {min.value, std::max(min.value, preferred.value), flexible.value};
    rect.m_layout.measured |= AxisBit(axis);
    return wish;
}
