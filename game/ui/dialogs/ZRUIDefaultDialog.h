#pragma once

#include <string_view>

#include "game/ui/dialogs/ZRUIDialogBase.h"

class ZRTextStringID;

// Shows a ZRUIDialogDefinition, and reports which button closed it. The back key presses a button that stands alone.
class ZRUIDefaultDialog : public ZRUIDialogBase {
public:
    enum Result { Aborted = -2, None = kNoResult, ButtonA, ButtonB, ButtonC };

    static void Describe(Fields<ZRUIDefaultDialog>& f);

    using ZRUIDialogBase::Open;
    void Open(ZRUIDialogDefinition& def) override;
    ZRUIDialogDefinition* GetDefinition() const { return m_definition; }

    void PushButtonA();
    void PushButtonB();
    void PushButtonC();

    // These change the dialog while it is open.
    virtual void UpdateMessage();
    virtual void UpdateButtons();
    virtual void SetMessage(std::string_view strID, std::string_view extendedMsg);
    void EnableButtonA(std::string_view strID);
    void EnableButtonB(std::string_view strID);
    void EnableButtonC(std::string_view strID);

    void OnFrame(float dt) override;

protected:
    Ref<ZRUIDialogDefinition> m_definition;  // the last one opened
    Ref<ZRTextStringID> m_title;
    Ref<ZRTextStringID> m_message;
    Ref<ZRTextStringID> m_buttonAText, m_buttonBText, m_buttonCText;
    Ref<SceneObject> m_buttonA, m_buttonB, m_buttonC;

private:
    void Push(Result result, void (ZRUIDialogDefinition::*press)() const, SceneObject* button,
              std::string_view operation);

    double m_openedAt = 0;  // seconds since start-up
};
