#pragma once

#include <optional>
#include <string>

#include "engine/core/Signal.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"
#include "game/liveops/guidance/InterventionPopup.h"

class Button;
class InterventionArrow;

// In the front end, the arrow at the button that the player is to press next. It follows the button, and closes when
// that is clicked or gone.
class TutorialCallOut final : public Component {
public:
    static void Describe(Fields<TutorialCallOut>& f);
    static TutorialCallOut* GetInstance() { return s_instance; }
    static std::string CurrentlyDisplayedCalloutID();  // the name of its popup's scene; empty while none is open
    static std::string TargetName();  // the object that the arrow is seen to point at; empty without one
    static void CloseCurrent();

    void Open(InterventionPopup popup);  // in the place of the open one, or after it if the popup asks to wait
    void Close();

    void OnLoaded() override;
    void OnLateFrame(float dt) override;

private:
    void PlaceArrow();

    static inline Ref<TutorialCallOut> s_instance;

    Ref<InterventionArrow> m_arrow;
    float m_defaultOffset = 0;  // canvas units from the button's middle

    std::optional<InterventionPopup> m_intervention, m_nextIntervention;
    Ref<SceneObject> m_targetObject;
    Ref<Button> m_button;
    std::string m_targetButtonName;  // a list may give the button to another item, under another name
    std::optional<Vec3> m_cachedTargetPosition;
    Subscription m_clicked;
};
