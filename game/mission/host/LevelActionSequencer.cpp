#include "game/mission/host/LevelActionSequencer.h"

#include "engine/data/Fields.h"

void LevelActionSequencer::Describe(Fields<LevelActionSequencer>& f) {
    f.Base<Component>();
    FIELD(m_LevelActionList).Unwrapped();
    FIELD(m_Trigger);
    FIELD(m_KeyEventListenerID);
    FIELD(m_KeyEventID);
    FIELD(Notes);
    f.Shorthand("on", &LevelActionSequencer::ReadTrigger);
}

bool LevelActionSequencer::ReadTrigger(std::string_view text) {
    m_Trigger = SequencerTrigger::KeyEvent;
    return KeyEventCue::ReadAddress(text, m_KeyEventListenerID, m_KeyEventID);
}

void LevelActionSequencer::OnFirstFrame() {
    if (m_Trigger != SequencerTrigger::KeyEvent) return;
    m_cue.Subscribe("LevelActionSequencer", m_KeyEventListenerID, m_KeyEventID, [this] { Begin(); });
}

void LevelActionSequencer::Begin() {
    if (IsWaiting()) m_eState = EState::Processing;
}

void LevelActionSequencer::OnFrame(float dt) {
    if (!IsProcessing()) return;
    LevelActionList::Items& actions = GetLevelActions();
    if (!actions.empty() && actions.front()->InternalProcess(dt)) actions.erase(actions.begin());
    if (actions.empty()) m_eState = EState::Finished;
}
