#include "game/shell/widgets/DeviceKeyboard.h"

#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Template.h"
#include "engine/text/TextField.h"
#include "engine/text/TextLabel.h"

void DeviceKeyboard::Describe(Fields<DeviceKeyboard>& f) {
    f.Base<Component>();
    FIELD(m_field).Required();
}

DeviceKeyboard& DeviceKeyboard::Open(std::string_view text, std::string_view hint, int characterLimit) {
    DeviceKeyboard& keyboard = *Template::Find("shell/DeviceKeyboard")->Copy().Get<DeviceKeyboard>();
    TextField& field = *keyboard.m_field;
    field.SetCharacterLimit(characterLimit);
    field.SetText(text);
    keyboard.m_firstText = field.Text();
    keyboard.m_openedAt = Time::UnscaledNow();
    if (TextLabel* placeholder = field.Placeholder()) placeholder->SetPlainText(hint);
    field.BeginEditing();
    return keyboard;
}

void DeviceKeyboard::OnCreated() {
    m_field->onSubmit.Listen(*this, [this](const std::string&) { m_done = true; });
    m_field->onEndEdit.Listen(*this, [this](const std::string&) {
        if (IsSecondPressOfDoubleClick()) return m_field->BeginEditing();
        Object().SetActive(false);
    });
}

// Whoever double-clicks on what opens the line hits the shade beside it. Only a press there takes the focus away.
bool DeviceKeyboard::IsSecondPressOfDoubleClick() const {
    constexpr float kDoubleClick = 0.5f;  // seconds
    return !m_field->HasSelection() && Text() == m_firstText && Time::UnscaledNow() - m_openedAt < kDoubleClick;
}

const std::string& DeviceKeyboard::Text() const { return m_field->Text(); }

void DeviceKeyboard::SetText(std::string_view text) { m_field->SetText(text); }

void DeviceKeyboard::Close() { Object().Destroy(); }
