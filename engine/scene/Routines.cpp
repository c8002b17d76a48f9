#include "engine/scene/Routines.h"

#include <fmt/format.h>

#include "engine/core/AsyncOperation.h"
#include "engine/core/Time.h"
#include "engine/data/ClassInfo.h"
#include "engine/scene/SceneObject.h"

struct RunningRoutine {
    Ref<Component> owner;
    std::vector<Routine> nested;  // each waits for the next
    std::optional<Wait> wait;
    int64_t waitingSince = 0;  // a frame number
    double waited = 0;         // seconds
    bool executing = false;
    bool ended = false;

    bool IsDue() {
        if (ended || executing) return false;
        if (wait->condition) return std::function(wait->condition)() && !ended;
        if (Time::Frame() == waitingSince) return false;
        constexpr double kRounding = 1e-5;  // sixty steps of a sixtieth are a second
        waited += wait->unscaled ? Time::UnscaledDelta() : Time::Delta();
        return Time::Frame() - waitingSince >= wait->frames && waited + kRounding >= wait->seconds;
    }
};

Routines::~Routines() {
    for (const auto& routine : std::vector(m_running)) Stop(*routine);
}

RoutineHandle Routines::Start(Component& owner, Routine routine) {
    const auto running = std::make_shared<RunningRoutine>();
    running->owner = &owner;
    running->nested.push_back(std::move(routine));
    ++owner.m_routineCount;
    m_running.push_back(running);
    Resume(*running);
    return RoutineHandle(running);
}

void Routines::StopAll(const Component& owner) {
    for (size_t i = 0; i < m_running.size() && owner.m_routineCount > 0; ++i)
        if (m_running[i]->owner == &owner) Stop(*m_running[i]);
}

void Routines::Stop(RunningRoutine& routine) {
    if (!std::exchange(routine.ended, true) && routine.owner) --routine.owner->m_routineCount;
    if (routine.executing) return;  // Resume comes back here
    for (auto nested = std::exchange(routine.nested, {}); !nested.empty();) nested.pop_back();
}

void Routines::ResumeDue() {
    std::erase_if(m_running, [](const auto& routine) { return routine->ended; });
    for (size_t i = 0, count = m_running.size(); i < count; ++i)
        if (m_running[i]->IsDue()) Resume(*m_running[i]);
}

void Routines::Resume(RunningRoutine& routine) {
    routine.wait.reset();
    routine.executing = true;
    while (!routine.ended && !routine.wait && !routine.nested.empty()) {
        const Routine::Handle innermost = routine.nested.back().m_handle;
        innermost.promise().running = &routine;
        innermost.resume();
        if (innermost.done()) routine.nested.pop_back();
    }
    routine.executing = false;
    if (routine.ended || routine.nested.empty()) Stop(routine);
}

bool RoutineHandle::IsRunning() const {
    const auto routine = m_routine.lock();
    return routine && !routine->ended;
}

void RoutineHandle::Stop() const {
    if (const auto routine = m_routine.lock()) Routines::Stop(*routine);
}

void Routine::promise_type::unhandled_exception() {
    try {
        throw;
    } catch (const std::exception& error) {
        Log::Error(fmt::format("a routine of {} failed: {}", running->owner ? running->owner->Class().name : "?",
                               error.what()));
    }
    Routines::Stop(*running);
}

Routine::Pause Routine::promise_type::await_transform(const Wait& wait) {
    if (!running->ended && wait.condition && wait.condition()) return {.ready = true};
    running->wait = wait;
    running->waitingSince = Time::Frame();
    running->waited = 0;
    return {.ready = false};
}

Routine::Pause Routine::promise_type::await_transform(Routine&& inner) {
    running->nested.push_back(std::move(inner));
    return {.ready = false};
}

Routine::Pause Routine::promise_type::await_transform(const std::shared_ptr<const AsyncOperation>& operation) {
    return await_transform(Wait::Until([operation] { return !operation || operation->IsDone(); }));
}
