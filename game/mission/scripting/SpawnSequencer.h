#pragma once

#include <string>
#include <vector>

#include "engine/core/EnumNames.h"
#include "game/mission/scripting/KeyEventCue.h"
#include "game/mission/scripting/SpawnerBase.h"

struct SpawnSequenceEvent {
    static void Describe(Fields<SpawnSequenceEvent>& f);

    Ref<SpawnerBase> Spawner;
    float Delay = 0;  // seconds: before it in a standard sequence, after it in a loop
};

enum class ESpawnSequencerMode { Standard, LoopUntilKeyEvent, ShuffleUntilKeyEvent };
ENUM_NAMES(ESpawnSequencerMode, Standard, LoopUntilKeyEvent, ShuffleUntilKeyEvent);

// Starts spawners, or other sequences, one after the other: once, or round and round until a key event.
class SpawnSequencer final : public SpawnerBase {
public:
    enum class EState { Waiting, Processing, Finished };

    static void Describe(Fields<SpawnSequencer>& f);

    void BeginSpawning() override;
    bool ProcessSpawning() override;

    std::vector<SpawnSequenceEvent> Events;
    std::string Notes;
    ESpawnSequencerMode Mode = ESpawnSequencerMode::Standard;
    std::string KeyEventListenerID;
    std::string KeyEventID;

private:
    bool ReadKeyEvent(std::string_view text);
    bool ProcessStandard();
    bool ProcessLoop();
    void BeginEvent(size_t index);
    void ProcessEvent(size_t index);

    std::vector<EState> m_aeStates;
    std::vector<int> m_aShuffledSequence;
    float m_fElapsedTime = 0;  // seconds
    float m_fStartNextSeqTime = 0;
    size_t m_iNextSequence = 0;
    KeyEventCue m_cue;
    bool m_bKeyEventFired = false;
};
