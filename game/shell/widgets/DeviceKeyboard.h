#pragma once

#include <string>
#include <string_view>

#include "engine/scene/Component.h"

class TextField;

// What stands in for a phone's keyboard: a line to type into, over everything else. Enter confirms, Escape brings the
// first text back, and a tap beside it leaves what was typed. Whoever opens one polls it, and closes it once it is no
// longer open.
class DeviceKeyboard final : public Component {
public:
    static void Describe(Fields<DeviceKeyboard>& f);
    static DeviceKeyboard& Open(std::string_view text, std::string_view hint, int characterLimit = 0);

    bool IsOpen() const { return IsRunning(); }
    bool IsDone() const { return m_done; }  // by Enter
    const std::string& Text() const;
    void SetText(std::string_view text);  // in place of what has been typed
    void Close();

    void OnCreated() override;

private:
    bool IsSecondPressOfDoubleClick() const;

    Ref<TextField> m_field;

    std::string m_firstText;
    double m_openedAt = 0;  // unscaled seconds
    bool m_done = false;
};
