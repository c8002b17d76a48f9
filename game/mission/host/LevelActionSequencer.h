#pragma once

#include <string>

#include "engine/core/EnumNames.h"
#include "engine/scene/Component.h"
#include "game/mission/host/LevelActionList.h"
#include "game/mission/scripting/KeyEventCue.h"

enum class SequencerTrigger { None, KeyEvent };
ENUM_NAMES(SequencerTrigger, None, KeyEvent);

// A list of level actions that belongs to no control point. It runs once, at most one action a frame.
class LevelActionSequencer : public Component {
public:
    enum class EState { Waiting, Processing, Finished };

    static void Describe(Fields<LevelActionSequencer>& f);

    virtual void Begin();  // only while it is waiting
    bool IsWaiting() const { return m_eState == EState::Waiting; }
    bool IsProcessing() const { return m_eState == EState::Processing; }
    bool IsFinished() const { return m_eState == EState::Finished; }
    LevelActionList::Items& GetLevelActions() { return m_LevelActionList.GetLevelActions(); }  // those still to run

    void OnFirstFrame() override;
    void OnFrame(float dt) override;

    LevelActionList m_LevelActionList;
    SequencerTrigger m_Trigger = SequencerTrigger::None;
    std::string m_KeyEventListenerID;
    std::string m_KeyEventID;
    std::string Notes;

private:
    bool ReadTrigger(std::string_view text);

    EState m_eState = EState::Waiting;
    KeyEventCue m_cue;
};
