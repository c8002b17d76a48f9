#include "game/services/simulated/SimulatedPageRow.h"

#include "engine/assets/Assets.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/RawImage.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/ui/screens/UINavButton.h"

void SimulatedPageRow::Describe(Fields<SimulatedPageRow>& f) {
    f.Base<Component>();
    FIELD(m_sign).Required();
    FIELD(m_picture).Required();
    FIELD(m_title).Required();
    FIELD(m_detail).Required();
    FIELD(m_button).Required();
    FIELD(m_tick).Required();
    FIELD(m_frame).Required();
    OPERATION(Press);
}

void SimulatedPageRow::Show(const Contents& contents) {
    m_title->SetText(contents.title);
    m_detail->SetText(contents.detail);
    m_sign->Object().SetActive(!contents.picture);
    m_sign->SetSprite(Assets::Load<Sprite>(contents.sprite));
    m_picture->Object().SetActive(contents.picture != nullptr);
    m_picture->SetTexture(contents.picture);
    m_button->Object().SetActive(!contents.action.empty());
    m_button->m_textLabel->SetText(contents.action);
    m_tick->SetActive(false);
    m_frame->SetActive(contents.isPlayer);
    m_onAction = contents.onAction;
    if (contents.isDone) SetDone();
}

void SimulatedPageRow::SetDone() {
    m_button->Object().SetActive(false);
    m_tick->SetActive(true);
}

void SimulatedPageRow::Press() {
    if (const auto act = m_onAction) act(*this);
}
