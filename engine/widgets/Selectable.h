#pragma once

#include <memory>
#include <vector>

#include "engine/input/PointerHandlers.h"
#include "engine/math/Color.h"
#include "engine/scene/Component.h"

class Graphic;
class Sprite;

// The tint of a widget's graphic in each state: <colors pressed="#c8c8c8" fadeDuration="0.1"/>.
struct StateColors {
    static void Describe(Fields<StateColors>& f);

    Color normal = Color::White();
    Color highlighted = {1.3f, 1.3f, 1.3f, 1};
    Color pressed = {0.78f, 0.78f, 0.78f, 1};
    Color disabled = {0.78f, 0.78f, 0.78f, 0.5f};
    float fadeDuration = 0.1f;  // unscaled seconds
};

// What stands in for the image's own sprite in each state; none leaves it.
struct StateSprites {
    static void Describe(Fields<StateSprites>& f);

    std::shared_ptr<Sprite> highlighted, pressed, disabled;
};

// The base of what can be pointed at, pressed and reached by pad or arrow keys; it shows its state on a graphic.
// A subclass that overrides a step or a handler calls this one's.
class Selectable : public Component,
                   public IPointerEnterHandler,
                   public IPointerLeaveHandler,
                   public IPointerDownHandler,
                   public IPointerUpHandler,
                   public ISelectionHandler {
public:
    enum class State { Normal, Highlighted, Pressed, Disabled };
    enum class Transition { None, Tint, Sprite };
    friend ENUM_NAMES(Transition, None, Tint, Sprite);

    static void Describe(Fields<Selectable>& f);
    static std::vector<Selectable*> AllRunning();
    static void RefreshLooks();  // once a frame, after all that may have changed a state

    bool IsInteractable() const;  // its own flag, and the canvas groups above it
    bool InteractableFlag() const { return m_interactable; }
    virtual void SetInteractable(bool interactable);
    bool CanAct() const { return IsRunning() && IsInteractable(); }
    bool IsNavigable() const { return m_navigable; }
    int StartPriority() const { return m_startPriority; }
    void SetStartPriority(int priority) { m_startPriority = priority; }

    State CurrentState() const;
    bool IsPressed() const { return m_pointer.down && m_pointer.inside > 0; }
    bool HasSelection() const;
    void Select();

    Graphic* TargetGraphic() const;
    const StateColors& Colors() const { return m_colors; }
    void SetColors(const StateColors& colors);

    // An arrow key or the pad, while this is selected. True keeps the selection here.
    virtual bool OnNavigate(Vec2 /*direction*/) { return false; }

    void OnEnabled() override;
    void OnDisabled() override;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerLeave(PointerEvent& event) override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

protected:
    void FlashPressed();   // looks pressed for the colours' fade duration
    void ForgetPointer();  // and look normal at once

private:
    struct PointerState {
        int inside = 0;
        bool down = false;
        double flashEnd = -1;  // unscaled time
    };

    void Show(State state, bool atOnce);

    bool m_interactable = true;
    bool m_navigable = true;  // by pad and arrow keys
    int m_startPriority = 0;  // their selection begins on the highest; on -9 or less only by an arrow key
    Transition m_transition = Transition::Tint;
    Ref<Graphic> m_targetGraphic;  // none: the one on its own object
    StateColors m_colors;
    StateSprites m_sprites;

    PointerState m_pointer;
    State m_shownState = State::Normal;
};
