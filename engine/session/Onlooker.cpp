/*
 * Finds objects by name, path or shown text, and works out at which point of the screen a press
 * would reach them, or else says in words why none would. A text is turned by Targets into
 * candidates, and AimAt tries these one after another as single objects. Such an object is judged
 * by its rectangle if it lies on a canvas, and otherwise by where the main camera shows it. An Aim
 * without a point carries the reason in whyNot. Nothing is kept between calls, so an answer may be
 * out of date once a frame has passed.
 */
#include "engine/session/Onlooker.h"

#include <fmt/ranges.h>

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Canvases.h"
#include "engine/input/PointerEvents.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/scene/Scenes.h"
#include "engine/text/TextLabel.h"

namespace {

using Onlooker::Aim;

// Adds a parent before its children, so the matches come in the order of the hierarchy. AimAt
// relies on that order when it takes the first one.
void CollectNamed(SceneObject& object, std::string_view name, std::vector<SceneObject*>& found) {
    if (object.Name() == name) found.push_back(&object);
    for (SceneObject* child : object.Children()) CollectNamed(*child, name, found);
}

Aim OutOfReach(const SceneObject& target, std::string_view why) {
    return {.whyNot = fmt::format("{} {}", target.Path(), why)};
}

Aim CoveredBy(const SceneObject& target, const SceneObject& cover) {
    return OutOfReach(target, fmt::format("is covered by {}", cover.Path()));
}

// A click handler counts only where no press handler is found. AimAt passes its top hit on
// unchecked, so `hit` may be null.
SceneObject* WhoTakesPress(SceneObject* hit) {
    SceneObject* taker = PointerEvents::FindHandler<IPointerDownHandler>(hit);
    return taker ? taker : PointerEvents::FindHandler<IPointerClickHandler>(hit);
}

Aim AimAtSceneThing(const SceneObject& target) {
    const Camera* camera = Camera::Main();
    if (!camera) return OutOfReach(target, "is on no canvas, and there is no main camera");
    const Vec3 point = camera->WorldToScreen(target.Position());
    // The depth has to be tested as well, since a point behind the camera can still be projected
    // into the screen's area.
    if (point.z <= 0 || !Screen::Area().Contains(Vec2(point))) return OutOfReach(target, "is off screen");
    const SceneObject* top = PointerEvents::TopHitAt(Vec2(point));
    return top ? CoveredBy(target, *top) : Aim{Vec2(point)};
}

}  // namespace

Onlooker::Aim Onlooker::AimAt(SceneObject& target) {
    const UIRect* rect = target.Get<UIRect>();
    if (!rect || !Canvas::RootOf(target)) return AimAtSceneThing(target);

    const Vec2 point = rect->ScreenRect().Center();
    if (!Screen::Area().Contains(point)) return OutOfReach(target, "is off screen");
    SceneObject* top = PointerEvents::TopHitAt(point);
    // The hit may be a part of the target, such as the picture inside a button.
    if (top && top->IsWithin(target)) return {point};

    // A caption lets the pointer through: to its button, or to whatever waits for a tap anywhere.
    const std::vector<Graphic*> shown = Canvases::ShownAt(point);
    const auto own = std::ranges::find_if(shown, [&](const Graphic* g) { return g->Object().IsWithin(target); });
    if (own == shown.end()) return OutOfReach(target, "is scrolled out of view, masked or faded out");
    const SceneObject* button = WhoTakesPress(&target);
    // A target with a button is reached if the hit leads to that same button. Without one, the hit
    // must not be among the graphics listed ahead of the target's own: with {Veil, Caption, Panel}
    // shown and Caption wanted, a hit on Panel is fine, but one on Veil is not. No hit at all is
    // fine here too.
    const bool reached = button
                             ? button == WhoTakesPress(top)
                             : std::none_of(shown.begin(), own, [&](const Graphic* g) { return &g->Object() == top; });
    if (reached) return {point};
    // A hit on something that contains the target is not a cover, so the message then speaks of
    // the target itself.
    return top && !target.IsWithin(*top) ? CoveredBy(target, *top) : OutOfReach(target, "does not take the pointer");
}

std::vector<TextLabel*> Onlooker::ShownLabels() {
    std::vector<TextLabel*> labels = Scenes::FindAll<TextLabel>();
    std::erase_if(labels, [](const TextLabel* label) { return label->Text().empty() || !Canvases::IsShown(*label); });
    return labels;
}

std::string Onlooker::ListShownTexts() {
    std::vector<std::string> texts;
    for (const TextLabel* label : ShownLabels()) texts.push_back(label->ShownText());
    return texts.empty() ? "no text is shown" : fmt::format("the screen shows \"{}\"", fmt::join(texts, "\", \""));
}

std::vector<SceneObject*> Onlooker::ObjectsNamed(std::string_view nameOrPath) {
    std::vector<SceneObject*> found;
    // Without a slash rfind gives npos, and npos + 1 wraps to 0, which keeps the whole name.
    const std::string_view name = nameOrPath.substr(nameOrPath.rfind('/') + 1);
    for (SceneObject* root : Scenes::Roots(Hidden::Include)) CollectNamed(*root, name, found);

    // The slash in front makes the ending begin at a whole name: "Buttons/Play" fits
    // "Menu/Buttons/Play" but not "Menu/OldButtons/Play".
    const std::string ending = fmt::format("/{}", nameOrPath);
    std::erase_if(found, [&](const SceneObject* object) {
        const std::string path = object->Path();
        return path != nameOrPath && !path.ends_with(ending);
    });
    return found;
}

std::vector<SceneObject*> Onlooker::Targets(std::string_view nameOrText) {
    std::vector<SceneObject*> targets = ObjectsNamed(nameOrText);
    std::erase_if(targets, [](const SceneObject* object) { return !object->IsActiveInHierarchy(); });
    // An object whose name equals its own text gets into the list twice, which costs AimAt no more
    // than a second try.
    for (const TextLabel* label : Scenes::FindAll<TextLabel>())
        if (label->IsRunning() && label->ShownText() == nameOrText) targets.push_back(&label->Object());
    return targets;
}

Aim Onlooker::AimAt(std::string_view nameOrText) {
    std::vector<SceneObject*> targets = Targets(nameOrText);
    if (targets.empty()) return {.whyNot = fmt::format("no active object has that name or text; {}", ListShownTexts())};

    // A heading may say the same as a button; the button is what is meant, whether it can be reached or not.
    if (std::ranges::any_of(targets, WhoTakesPress))
        std::erase_if(targets, [](SceneObject* target) { return !WhoTakesPress(target); });
    for (SceneObject* target : targets)
        if (Aim aim = AimAt(*target); aim.point) return aim;
    // None can be reached, so the first one's reason stands for all. The list cannot be empty
    // here: the filter runs only if at least one target passes it.
    return AimAt(*targets.front());
}
