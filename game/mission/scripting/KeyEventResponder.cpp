#include "game/mission/scripting/KeyEventResponder.h"

#include "game/mission/MixedListForms.h"
#include "game/mission/scripting/KeyEventManager.h"
#include "game/mission/scripting/KeyEventSub.h"

void KeyEventSubList::Describe(Fields<KeyEventSubList>& f) {
    f.Field("m_KeyEventSubs", &KeyEventSubList::m_items).Unwrapped();
    f.Field("m_KeyEventSubs_Cue", &TypedList<KeyEventSub_Cue>::items);
    f.Field("m_KeyEventSubs_Split", &TypedList<KeyEventSub_Split>::items);
    f.Field("m_KeyEventSubs_Command", &TypedList<KeyEventSub_Command>::items);
    f.Field("m_KeyEventSubs_Player", &TypedList<KeyEventSub_Player>::items);
    f.Field("m_KeyEventSubs_KillUnit", &TypedList<KeyEventSub_KillUnit>::items);
    f.Field("m_KeyEventSubs_GameFeatures", &TypedList<KeyEventSub_GameFeatures>::items);
    FIELD(m_Types);
}

KeyEventSubList::Items& KeyEventSubList::GetKeyEventSubs() {
    TakeFromStoredForm();
    return m_items;
}

void KeyEventSubList::OnBeforeSerialize() { MoveToStoredForm(); }

void KeyEventResponder::Describe(Fields<KeyEventResponder>& f) {
    FIELD(m_sListenerID);
    FIELD(m_KeyEventSubsList).Unwrapped();
}

KeyEventListener* KeyEventResponder::FindListener() const {
    return m_sListenerID.empty() ? nullptr : KeyEventManager::GetInstance().GetListenerByID(m_sListenerID);
}
