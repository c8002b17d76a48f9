#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Event.h"
#include "engine/scene/Component.h"
#include "game/presentation/audio/EUIButtonAudio.h"

class ZRUIDialogBase;

// A dialog given as data: a title, a message and up to three buttons. Code fetches it by its object's name, may change
// it, and queues it. An empty id is none.
class ZRUIDialogDefinition final : public Component {
public:
    static void Describe(Fields<ZRUIDialogDefinition>& f);

    ZRUIDialogBase* GetDialog() const { return m_dialogObject; }
    void SetDialog(ZRUIDialogBase* dialog);
    int GetPriority() const { return m_priority; }

    const std::string& GetTitleStringID() const { return m_titleStringID; }
    void SetTitleStringID(std::string_view strID) { m_titleStringID = strID; }
    const std::string& GetMessageStringID() const { return m_messageStringID; }
    void SetMessageStringID(std::string_view strID) { m_messageStringID = strID; }
    const std::string& GetExtendedMessage() const { return m_extendedMessageString; }
    void SetExtendedMessage(std::string_view str) { m_extendedMessageString = str; }

    // None for a button that is disabled.
    std::string GetButtonAStringID() const { return m_buttonADisabled ? "" : m_buttonAStringID; }
    std::string GetButtonBStringID() const { return m_buttonBDisabled ? "" : m_buttonBStringID; }
    std::string GetButtonCStringID() const { return m_buttonCDisabled ? "" : m_buttonCStringID; }
    bool StartsOnButtonB() const { return m_startsOnButtonB; }
    void DisableButtonA(bool disabled) { m_buttonADisabled = disabled; }
    void DisableButtonB(bool disabled) { m_buttonBDisabled = disabled; }
    void DisableButtonC(bool disabled) { m_buttonCDisabled = disabled; }
    void SetOnButtonAEvent(Event<> evt) { m_onButtonA = std::move(evt); }
    void SetOnButtonBEvent(Event<> evt) { m_onButtonB = std::move(evt); }
    void SetOnButtonCEvent(Event<> evt) { m_onButtonC = std::move(evt); }
    void SetButtonAAudio(EUIButtonAudio buttonAudio) { m_buttonAAudio = buttonAudio; }
    void SetButtonBAudio(EUIButtonAudio buttonAudio) { m_buttonBAudio = buttonAudio; }
    void SetButtonCAudio(EUIButtonAudio buttonAudio) { m_buttonCAudio = buttonAudio; }

    // The button's event, then its sound.
    void PressButtonA() const;
    void PressButtonB() const;
    void PressButtonC() const;

    Event<> m_onButtonA, m_onButtonB, m_onButtonC;

private:
    Ref<ZRUIDialogBase> m_dialogObject;  // none: the default dialog
    int m_priority = 0;                  // the queue takes no notice of it
    std::string m_titleStringID;
    std::string m_messageStringID;
    std::string m_extendedMessageString;  // no id but a text, which follows the message
    std::string m_buttonAStringID, m_buttonBStringID, m_buttonCStringID;
    EUIButtonAudio m_buttonAAudio = EUIButtonAudio::None;
    EUIButtonAudio m_buttonBAudio = EUIButtonAudio::None;
    EUIButtonAudio m_buttonCAudio = EUIButtonAudio::None;
    bool m_startsOnButtonB = false;  // for pad and keys, where a second press of A would do harm
    bool m_buttonADisabled = false, m_buttonBDisabled = false, m_buttonCDisabled = false;
};

// Definitions to pick from by number.
class ZRUIDefaultDialogDefinitionsList final : public Component {
public:
    static void Describe(Fields<ZRUIDefaultDialogDefinitionsList>& f);

    ZRUIDialogDefinition* GetDefinition(int index) const;  // none outside the list

private:
    std::vector<Ref<ZRUIDialogDefinition>> m_dialogDefinitionList;
};
