#pragma once

#include <string>

#include "game/mission/MixedList.h"

template <class T>
class Fields;

class KeyEventSubList final
    : public MixedList<class KeyEventSub, class KeyEventSub_Cue, class KeyEventSub_Split, class KeyEventSub_Command,
                       class KeyEventSub_Player, class KeyEventSub_KillUnit, class KeyEventSub_GameFeatures> {
public:
    static void Describe(Fields<KeyEventSubList>& f);

    Items& GetKeyEventSubs();
    void OnBeforeSerialize();  // puts it in the stored form, until it is next asked
};

// The subscriptions of a control point, a waypoint or a piece of scenery, all to one listener.
class KeyEventResponder {
public:
    static void Describe(Fields<KeyEventResponder>& f);

    KeyEventSubList::Items& GetKeyEventSubs() { return m_KeyEventSubsList.GetKeyEventSubs(); }
    const std::string& GetListenerID() const { return m_sListenerID; }
    void SetListenerID(std::string id) { m_sListenerID = std::move(id); }
    class KeyEventListener* FindListener() const;  // none for an empty or unknown ID

    std::string m_sListenerID;
    KeyEventSubList m_KeyEventSubsList;
};
