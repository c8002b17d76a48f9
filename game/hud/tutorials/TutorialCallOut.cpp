#include "game/hud/tutorials/TutorialCallOut.h"

#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "engine/scene/Scenes.h"
#include "engine/widgets/Button.h"
#include "game/liveops/guidance/InterventionArrow.h"

void TutorialCallOut::Describe(Fields<TutorialCallOut>& f) {
    f.Base<Component>();
    FIELD(m_arrow).Required();
    FIELD(m_defaultOffset);
}

void TutorialCallOut::OnLoaded() {
    s_instance = this;
    Object().SetActive(false);
}

std::string TutorialCallOut::CurrentlyDisplayedCalloutID() {
    const bool named = s_instance && s_instance->m_intervention && s_instance->m_intervention->CustomScene;
    return named ? s_instance->m_intervention->CustomScene->Name : "";
}

std::string TutorialCallOut::TargetName() {
    const bool seen = s_instance && s_instance->m_targetObject && s_instance->m_arrow->Object().IsActiveInHierarchy();
    return seen ? s_instance->m_targetObject->Name() : "";
}

void TutorialCallOut::CloseCurrent() {
    if (s_instance && s_instance->m_intervention) s_instance->Close();
}

void TutorialCallOut::Open(InterventionPopup popup) {
    if (m_intervention && popup.WaitForCurrentToClose) {
        m_nextIntervention = std::move(popup);
        return;
    }
    m_clicked.End();
    m_cachedTargetPosition.reset();
    m_intervention = std::move(popup);
    m_targetObject = Scenes::FindByName(m_intervention->ButtonName);
    m_button = m_targetObject ? m_targetObject->GetBelow<Button>() : nullptr;
    if (!m_button) return Close();  // or it would hold up those that wait, unseen

    m_targetButtonName = m_button->Object().Name();
    if (!m_intervention->DragAndDrop) m_clicked = m_button->onClick.Listen([this] { Close(); });
    Object().SetActive(true);
    PlaceArrow();
}

void TutorialCallOut::Close() {
    Object().SetActive(false);
    m_clicked.End();
    m_intervention.reset();
    if (m_nextIntervention) Open(*std::exchange(m_nextIntervention, std::nullopt));
}

void TutorialCallOut::OnLateFrame(float) { PlaceArrow(); }

void TutorialCallOut::PlaceArrow() {
    if (!m_targetObject || !m_button) return Close();
    SceneObject& arrow = m_arrow->Object();
    const bool visible = m_button->Object().Name() == m_targetButtonName && m_targetObject->IsActiveInHierarchy();
    if (m_cachedTargetPosition == m_targetObject->Position() && arrow.IsActive() == visible) return;

    const Vec2 middle = UIRect::Of(m_button->Object()).RectIn(*m_targetObject).Center();
    arrow.SetParent(m_targetObject, Keep::LocalPlace);
    m_arrow->SetRotationAndOffset(middle.x, middle.y, m_intervention->ArrowAngle,
                                  m_defaultOffset + m_intervention->ArrowDistanceOffset);
    arrow.SetParent(&Object(), Keep::WorldPlace);
    arrow.SetLocalScale(Vec3(1));
    arrow.SetActive(visible);
    m_cachedTargetPosition = m_targetObject->Position();
}
