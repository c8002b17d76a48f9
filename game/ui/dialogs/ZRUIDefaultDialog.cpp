#include "game/ui/dialogs/ZRUIDefaultDialog.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/KeyNavigation.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/foundation/text/ZRTextStringID.h"
#include "game/shell/Global.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/screens/ZRUIScreenButton.h"

namespace {

constexpr float kThirdButtonWaits = 0.4f;  // seconds

void ShowStringID(ZRTextStringID* text, std::string_view strID) {
    if (!text) return;
    text->SetStringID(strID);
    text->RefreshTextFromStringID();
}

void ShowDialogButton(SceneObject* button, ZRTextStringID* caption, std::string_view strID) {
    if (!button) return;
    button->SetActive(true);
    ShowStringID(caption, strID);
}

bool IsShownButton(const SceneObject* button) { return button && button->IsActive(); }

// A button that is bound to the dialog's own push has run its calls already.
void ClickUnlessBoundTo(const SceneObject* object, std::string_view operation) {
    const Button* button = object ? object->Get<Button>() : nullptr;
    if (!button) return;
    const auto isOperation = [&](const BoundCall& call) { return call.operation == operation; };
    if (std::ranges::none_of(button->onClick.Calls(), isOperation)) button->onClick.Emit();
}

}  // namespace

void ZRUIDefaultDialog::Describe(Fields<ZRUIDefaultDialog>& f) {
    f.Base<ZRUIDialogBase>();
    FIELD(m_title);
    FIELD(m_message);
    FIELD(m_buttonAText);
    FIELD(m_buttonBText);
    FIELD(m_buttonCText);
    FIELD(m_buttonA);
    FIELD(m_buttonB);
    FIELD(m_buttonC);
    OPERATION(PushButtonA);
    OPERATION(PushButtonB);
    OPERATION(PushButtonC);
}

void ZRUIDefaultDialog::Open(ZRUIDialogDefinition& def) {
    m_definition = &def;
    m_openedAt = RealTime::time();
    KeyNavigation::Forget(Object());  // the last question's answer is none to this one
    // A text refreshes itself when it is shown, which would take the extension off the message.
    Object().SetActive(true);
    if (!def.GetTitleStringID().empty()) ShowStringID(m_title, def.GetTitleStringID());
    UpdateMessage();
    UpdateButtons();
    ZRUIDialogBase::Open();
}

void ZRUIDefaultDialog::UpdateMessage() {
    if (m_definition) SetMessage(m_definition->GetMessageStringID(), m_definition->GetExtendedMessage());
}

void ZRUIDefaultDialog::SetMessage(std::string_view strID, std::string_view extendedMsg) {
    if (!m_message || !m_message->LinkToStyledTextObject()) return;
    TextLabel& label = *m_message->StyledTextObject();
    m_message->SetEnabled(!strID.empty());
    if (strID.empty()) {
        label.SetText("");
    } else {
        ShowStringID(m_message, strID);
    }
    if (!extendedMsg.empty()) label.SetText(fmt::format("{} {}", label.Text(), extendedMsg));
}

void ZRUIDefaultDialog::UpdateButtons() {
    if (!m_definition) return;
    for (SceneObject* button : {m_buttonA, m_buttonB, m_buttonC})
        if (button) button->SetActive(false);
    if (const auto id = m_definition->GetButtonAStringID(); !id.empty()) EnableButtonA(id);
    if (const auto id = m_definition->GetButtonBStringID(); !id.empty()) EnableButtonB(id);
    if (const auto id = m_definition->GetButtonCStringID(); !id.empty()) EnableButtonC(id);
    // Where A would do harm, pads and keys begin on B, and a double click on what asks the question does not answer it.
    constexpr int kBeforeAll = 9, kUsual = 0;
    if (Selectable* button = m_buttonB ? m_buttonB->Get<Selectable>() : nullptr)
        button->SetStartPriority(m_definition->StartsOnButtonB() ? kBeforeAll : kUsual);
    if (auto* button = m_buttonA ? m_buttonA->Get<ZRUIScreenButton>() : nullptr)
        button->m_ignoresDoubleClick = m_definition->StartsOnButtonB();
}

void ZRUIDefaultDialog::EnableButtonA(std::string_view strID) { ShowDialogButton(m_buttonA, m_buttonAText, strID); }
void ZRUIDefaultDialog::EnableButtonB(std::string_view strID) { ShowDialogButton(m_buttonB, m_buttonBText, strID); }
void ZRUIDefaultDialog::EnableButtonC(std::string_view strID) { ShowDialogButton(m_buttonC, m_buttonCText, strID); }

void ZRUIDefaultDialog::PushButtonA() { Push(ButtonA, &ZRUIDialogDefinition::PressButtonA, m_buttonA, "PushButtonA"); }
void ZRUIDefaultDialog::PushButtonB() { Push(ButtonB, &ZRUIDialogDefinition::PressButtonB, m_buttonB, "PushButtonB"); }

// The third button asks nothing before it scraps gear, and a dialog that comes by itself may come under a tap that was
// meant for the page.
void ZRUIDefaultDialog::PushButtonC() {
    if (IsShownButton(m_buttonB) && RealTime::time() < m_openedAt + kThirdButtonWaits) return;
    Push(ButtonC, &ZRUIDialogDefinition::PressButtonC, m_buttonC, "PushButtonC");
}

void ZRUIDefaultDialog::Push(Result result, void (ZRUIDialogDefinition::*press)() const, SceneObject* button,
                             std::string_view operation) {
    SetResult(result);
    if (m_definition) {
        (*m_definition.*press)();
    } else {
        ClickUnlessBoundTo(button, operation);
    }
    Close();
}

void ZRUIDefaultDialog::OnFrame(float) {
    if (!Global::BackButtonPressed()) return;
    const bool a = IsShownButton(m_buttonA), b = IsShownButton(m_buttonB), c = IsShownButton(m_buttonC);
    if (a + b + c != 1) return;
    if (a) return PushButtonA();
    if (b) return PushButtonB();
    PushButtonC();
}
