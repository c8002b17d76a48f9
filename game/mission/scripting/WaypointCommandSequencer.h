#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "game/mission/scripting/WaypointCommand.h"

class AttackableObject;

// Commands that a unit carries out one after the other, with pauses, and with jumps that depend on its health.
class WaypointCommandSequencer final : public Component {
public:
    // Where one unit is in a sequence. Each unit has its own, so that many can run the same sequencer.
    class Run {
    public:
        static constexpr int k_unInitializedProcessingIndex = -1;

        void Init(const WaypointCommandSequencer& sequencer, AttackableObject& unit);  // gives the first command
        bool IsInitialised() const { return m_WCProcessingIndex != k_unInitializedProcessingIndex; }
        bool Process(float dt);  // whether the sequence is over

        // Every step but Pause and WaypCommSeqGOTO waits for this report, which few handlers give (docs/missions.md).
        void OnCurrentWaypointCommandFinished(EWPCommand) { m_finished = true; }
        void OnSequenceCompleted() { m_WCProcessingIndex = k_unInitializedProcessingIndex; }
        void StartWaitFor(float seconds) { m_waitTimer = seconds; }

    private:
        const WaypointCommand* CurrentCommand() const;
        void TriggerCurrentStep();
        bool Jump(const WaypointCommand& jump);

        Ref<const WaypointCommandSequencer> m_sequencer;
        Ref<AttackableObject> m_attackableObject;
        int m_WCProcessingIndex = k_unInitializedProcessingIndex;
        bool m_finished = false;  // the current step
        float m_waitTimer = -1;   // seconds
    };

    static void Describe(Fields<WaypointCommandSequencer>& f);

    const std::vector<WaypointCommand>& GetWaypCommSeqActionList() const { return m_waypointCommandActionList; }

private:
    std::vector<WaypointCommand> m_waypointCommandActionList;
};
