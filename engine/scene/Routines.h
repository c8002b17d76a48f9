#pragma once

#include <memory>
#include <vector>

#include "engine/core/Service.h"
#include "engine/scene/Routine.h"

class Component;

// Resumes the routines whose wait is over, in the order in which they were started.
class Routines : public Service<Routines> {
public:
    ~Routines();

    RoutineHandle Start(Component& owner, Routine routine);
    void StopAll(const Component& owner);
    static void Stop(RunningRoutine& routine);

    void ResumeDue();

private:
    static void Resume(RunningRoutine& routine);

    std::vector<std::shared_ptr<RunningRoutine>> m_running;
};
