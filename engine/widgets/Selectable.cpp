#include "engine/widgets/Selectable.h"

#include <algorithm>

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/core/PerRun.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/input/Selection.h"

namespace {

struct RunningSelectables {
    std::vector<Selectable*> list;  // each leaves it when it is disabled, which comes before it is destroyed
};

Color TintFor(Selectable::State state, const StateColors& colors) {
    switch (state) {
    case Selectable::State::Normal: break;
    case Selectable::State::Highlighted: return colors.highlighted;
    case Selectable::State::Pressed: return colors.pressed;
    case Selectable::State::Disabled: return colors.disabled;
    }
    return colors.normal;
}

std::shared_ptr<Sprite> SpriteFor(Selectable::State state, const StateSprites& sprites) {
    switch (state) {
    case Selectable::State::Normal: break;
    case Selectable::State::Highlighted: return sprites.highlighted;
    case Selectable::State::Pressed: return sprites.pressed;
    case Selectable::State::Disabled: return sprites.disabled;
    }
    return nullptr;
}

}  // namespace

void StateColors::Describe(Fields<StateColors>& f) {
    FIELD(normal);
    FIELD(highlighted);
    FIELD(pressed);
    FIELD(disabled);
    FIELD(fadeDuration);
}

void StateSprites::Describe(Fields<StateSprites>& f) {
    FIELD(highlighted);
    FIELD(pressed);
    FIELD(disabled);
}

void Selectable::Describe(Fields<Selectable>& f) {
    f.Base<Component>();
    f.Base<IPointerEnterHandler>();
    f.Base<IPointerLeaveHandler>();
    f.Base<IPointerDownHandler>();
    f.Base<IPointerUpHandler>();
    f.Base<ISelectionHandler>();
    f.Field("interactable", &Selectable::m_interactable);
    f.Field("navigable", &Selectable::m_navigable);
    f.Field("startPriority", &Selectable::m_startPriority);
    f.Field("transition", &Selectable::m_transition);
    f.Field("targetGraphic", &Selectable::m_targetGraphic);
    f.Field("colors", &Selectable::m_colors);
    f.Field("sprites", &Selectable::m_sprites);
    OPERATION(SetInteractable);
    OPERATION(Select);
}

std::vector<Selectable*> Selectable::AllRunning() { return PerRun<RunningSelectables>().list; }

void Selectable::RefreshLooks() {
    for (Selectable* selectable : PerRun<RunningSelectables>().list) {
        const State state = selectable->CurrentState();
        if (state != selectable->m_shownState) selectable->Show(state, false);
    }
}

bool Selectable::IsInteractable() const { return m_interactable && CanvasGroup::AllowsInteraction(Object()); }

void Selectable::SetInteractable(bool interactable) {
    m_interactable = interactable;
    if (!interactable && HasSelection()) Selection::Clear();
}

Selectable::State Selectable::CurrentState() const {
    if (!IsInteractable()) return State::Disabled;
    if (IsPressed() || Time::UnscaledNow() < m_pointer.flashEnd) return State::Pressed;
    if (m_pointer.inside > 0 || (HasSelection() && Selection::IsMarked())) return State::Highlighted;
    return State::Normal;
}

bool Selectable::HasSelection() const { return Selection::Current() == &Object(); }

void Selectable::Select() { Selection::Set(&Object()); }

Graphic* Selectable::TargetGraphic() const { return m_targetGraphic ? m_targetGraphic.Get() : Object().Get<Graphic>(); }

void Selectable::SetColors(const StateColors& colors) {
    m_colors = colors;
    if (IsRunning()) Show(CurrentState(), false);
}

void Selectable::FlashPressed() { m_pointer.flashEnd = Time::UnscaledNow() + m_colors.fadeDuration; }

void Selectable::Show(State state, bool atOnce) {
    m_shownState = state;
    Graphic* graphic = TargetGraphic();
    if (!graphic) return;

    switch (m_transition) {
    case Transition::None: break;
    case Transition::Tint: graphic->FadeTint(TintFor(state, m_colors), atOnce ? 0 : m_colors.fadeDuration); break;
    case Transition::Sprite:
        if (Image* image = graphic->As<Image>()) image->SetOverrideSprite(SpriteFor(state, m_sprites));
        break;
    }
}

void Selectable::OnEnabled() {
    PerRun<RunningSelectables>().list.push_back(this);
    Show(CurrentState(), true);
}

void Selectable::OnDisabled() {
    std::erase(PerRun<RunningSelectables>().list, this);
    if (HasSelection()) Selection::Clear();
    ForgetPointer();
}

void Selectable::ForgetPointer() {
    m_pointer = {};
    Show(State::Normal, true);
}

void Selectable::OnPointerEnter(PointerEvent&) { ++m_pointer.inside; }

void Selectable::OnPointerLeave(PointerEvent&) { m_pointer.inside = std::max(m_pointer.inside - 1, 0); }

void Selectable::OnPointerDown(PointerEvent& event) {
    if (!event.IsPrimary()) return;
    m_pointer.down = true;
    m_pointer.inside = std::max(m_pointer.inside, 1);  // it may have been switched on under the pointer
    if (IsInteractable()) Selection::Set(&Object(), Selection::Look::Unmarked);
}

void Selectable::OnPointerUp(PointerEvent& event) {
    if (event.IsPrimary()) m_pointer.down = false;
}
