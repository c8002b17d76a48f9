/*
 * Holds one dialog as data, registers its fields, and answers a button press by emitting that
 * button's event and then playing its sound.
 */
#include "game/ui/dialogs/ZRUIDialogDefinition.h"

#include "engine/data/Fields.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/ui/dialogs/ZRUIDialogBase.h"

void ZRUIDialogDefinition::Describe(Fields<ZRUIDialogDefinition>& f) {
    f.Base<Component>();
    FIELD(m_dialogObject);
    FIELD(m_priority);
    FIELD(m_titleStringID);
    FIELD(m_messageStringID);
    FIELD(m_extendedMessageString);
    FIELD(m_startsOnButtonB);
    FIELD(m_buttonAStringID);
    FIELD(m_buttonAAudio);
    FIELD(m_buttonADisabled);
    FIELD(m_onButtonA);
    FIELD(m_buttonBStringID);
    FIELD(m_buttonBAudio);
    FIELD(m_buttonBDisabled);
    FIELD(m_onButtonB);
    FIELD(m_buttonCStringID);
    FIELD(m_buttonCAudio);
    FIELD(m_buttonCDisabled);
    FIELD(m_onButtonC);
}

// ZRUIDialogManager::QueueDialog calls this with the default dialog when none is set, and the
// definition keeps that dialog for later requests.
void ZRUIDialogDefinition::SetDialog(ZRUIDialogBase* dialog) { m_dialogObject = dialog; }

// The disabled flag plays no part here; it blanks the string id that GetButtonAStringID gives.
void ZRUIDialogDefinition::PressButtonA() const {
    m_onButtonA.Emit();
    ZRAudio::PlayUIButtonSound(m_buttonAAudio);
}

void ZRUIDialogDefinition::PressButtonB() const {
    m_onButtonB.Emit();
    ZRAudio::PlayUIButtonSound(m_buttonBAudio);
}

void ZRUIDialogDefinition::PressButtonC() const {
    m_onButtonC.Emit();
    ZRAudio::PlayUIButtonSound(m_buttonCAudio);
}

void ZRUIDefaultDialogDefinitionsList::Describe(Fields<ZRUIDefaultDialogDefinitionsList>& f) {
    f.Base<Component>();
    FIELD(m_dialogDefinitionList);
}

ZRUIDialogDefinition* ZRUIDefaultDialogDefinitionsList::GetDefinition(int index) const {
    // std::ssize is signed like the index; in a list of 3, both -1 and 3 give null.
    return index >= 0 && index < std::ssize(m_dialogDefinitionList) ? m_dialogDefinitionList[index].Get() : nullptr;
}
