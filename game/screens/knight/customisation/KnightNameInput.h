#pragma once

#include <string>
#include <string_view>

#include "engine/data/Event.h"
#include "engine/scene/Component.h"

class DeviceKeyboard;
class TextLabel;

// The field in which the player names the knight, through the device's keyboard.
class KnightNameInput final : public Component {
public:
    static constexpr int CharacterLimit = 12;

    static void Describe(Fields<KnightNameInput>& f);

    void OpenTextEntry();
    // What is left of a typed name: at most so many characters, of those that every font and server knows.
    static std::string FilterName(std::string_view name);
    void ConfirmName(std::string_view name);

    void OnFrame(float dt) override;
    void OnDisabled() override { CloseKeyboard(); }

private:
    void CloseKeyboard();
    static Routine RestoreImmersiveMode();

    Ref<TextLabel> m_nameDisplayText;
    Ref<SceneObject> m_inputField, m_placeholderText;  // only laid out
    Event<> m_onConfirmed;

    Ref<DeviceKeyboard> m_kb;  // while it is open
    std::string m_previousText;
};
