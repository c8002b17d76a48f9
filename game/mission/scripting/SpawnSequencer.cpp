/*
 * Runs a list of spawners by time and is itself a spawner, so sequences can be nested.
 * BeginSpawning resets the clock and the event states; ProcessSpawning, called once a frame after
 * that, begins what is due and steps the events under way until it returns true. The standard mode
 * is done when each event has finished, the looping modes when the key event has fired.
 */
#include "game/mission/scripting/SpawnSequencer.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "engine/data/Fields.h"

void SpawnSequenceEvent::Describe(Fields<SpawnSequenceEvent>& f) {
    FIELD(Spawner);
    FIELD(Delay);
}

void SpawnSequencer::Describe(Fields<SpawnSequencer>& f) {
    f.Base<SpawnerBase>();
    f.Field("event", &SpawnSequencer::Events).Unwrapped();
    FIELD(Notes);
    FIELD(Mode);
    FIELD(KeyEventListenerID);
    FIELD(KeyEventID);
    f.Shorthand("until", &SpawnSequencer::ReadKeyEvent);
}

bool SpawnSequencer::ReadKeyEvent(std::string_view text) {
    if (Mode == ESpawnSequencerMode::Standard) Mode = ESpawnSequencerMode::LoopUntilKeyEvent;
    return KeyEventCue::ReadAddress(text, KeyEventListenerID, KeyEventID);
}

void SpawnSequencer::BeginSpawning() {
    m_fElapsedTime = m_fStartNextSeqTime = 0;
    m_iNextSequence = 0;
    m_aeStates.assign(Events.size(), EState::Waiting);
    m_bKeyEventFired = false;
    if (Mode == ESpawnSequencerMode::ShuffleUntilKeyEvent) m_aShuffledSequence = ShuffledNumbers(std::ssize(Events));
    // The subscription outlives a run, so beginning again clears the flag but does not subscribe
    // twice.
    if (Mode != ESpawnSequencerMode::Standard && !m_cue.WasSubscribed())
        m_cue.Subscribe(Object().Name(), KeyEventListenerID, KeyEventID, [this] { m_bKeyEventFired = true; });
}

bool SpawnSequencer::ProcessSpawning() {
    m_fElapsedTime += Time::Delta();
    return Mode == ESpawnSequencerMode::Standard ? ProcessStandard() : ProcessLoop();
}

bool SpawnSequencer::ProcessStandard() {
    float due = 0;
    bool begunOne = false;
    for (size_t i = 0; i < m_aeStates.size(); ++i) {
        // Delays add up, also those of events without a spawner: 2 and 3 seconds make the events
        // due at 2 and 5. At most one begins in a call, so a second one that is due waits for the
        // next.
        due += Events[i].Delay;
        if (Events[i].Spawner && m_aeStates[i] == EState::Waiting && due <= m_fElapsedTime && !begunOne) {
            BeginEvent(i);
            begunOne = true;
        }
        ProcessEvent(i);
    }
    return std::ranges::count(m_aeStates, EState::Finished) == std::ssize(m_aeStates);
}

bool SpawnSequencer::ProcessLoop() {
    const bool shuffled = Mode == ESpawnSequencerMode::ShuffleUntilKeyEvent;
    if (m_fStartNextSeqTime < m_fElapsedTime && !m_aeStates.empty()) {
        const size_t next = shuffled ? m_aShuffledSequence[m_iNextSequence] : m_iNextSequence;
        // An event still running from the last round holds up the sequence until it has finished.
        if (m_aeStates[next] != EState::Processing) {
            if (Events[next].Spawner) {
                BeginEvent(next);
                m_fStartNextSeqTime = m_fElapsedTime + Events[next].Delay;
            }
            m_iNextSequence = (m_iNextSequence + 1) % Events.size();
            if (m_iNextSequence == 0 && shuffled) m_aShuffledSequence = ShuffledNumbers(std::ssize(Events));
        }
    }
    for (size_t i = 0; i < m_aeStates.size(); ++i) ProcessEvent(i);
    return m_bKeyEventFired;
}

void SpawnSequencer::BeginEvent(size_t index) {
    Events[index].Spawner->BeginSpawning();
    m_aeStates[index] = EState::Processing;
}

void SpawnSequencer::ProcessEvent(size_t index) {
    SpawnerBase* spawner = Events[index].Spawner;
    // An event without a spawner counts as finished at once, or a standard sequence would not come
    // to its end.
    if (!spawner || (m_aeStates[index] == EState::Processing && spawner->ProcessSpawning()))
        m_aeStates[index] = EState::Finished;
}
