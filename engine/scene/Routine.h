#pragma once

#include <coroutine>
#include <functional>
#include <memory>
#include <utility>

class AsyncOperation;
struct RunningRoutine;

// What a routine waits for with co_await. Each but Until lets at least one frame pass.
struct Wait {
    static Wait NextFrame() { return Frames(1); }
    static Wait Frames(int count) { return {.frames = count}; }
    static Wait Seconds(float seconds) { return {.seconds = seconds}; }
    static Wait UnscaledSeconds(float seconds) { return {.seconds = seconds, .unscaled = true}; }
    static Wait Until(std::function<bool()> condition) { return {.frames = 0, .condition = std::move(condition)}; }

    int frames = 1;
    float seconds = 0;
    bool unscaled = false;
    std::function<bool()> condition;
};

// A started routine. Dropping the handle does not stop it.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::weak_ptr<RunningRoutine> routine) : m_routine(std::move(routine)) {}

    bool IsRunning() const;
    void Stop() const;  // one that stops itself goes on to its next wait

private:
    std::weak_ptr<RunningRoutine> m_routine;
};

// Work that is spread over frames, for Component::StartRoutine:
//
//     Routine Door::Open(float delay) {       // parameters by value: the caller is gone after the first wait
//         co_await Wait::Seconds(delay);
//         co_await Slide();                   // another Routine, or a shared_ptr<AsyncOperation>
//     }
//
// A lambda's captures do not live in the routine: write member functions. And g++ 12 destroys the
// captures of a lambda written inside a co_await twice: capture only `this`, references and numbers there.
class [[nodiscard]] Routine {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    struct Pause {
        bool ready;
        bool await_ready() const noexcept { return ready; }
        void await_suspend(Handle) const noexcept {}
        void await_resume() const noexcept {}
    };

    struct promise_type {
        Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception();  // logged; it ends the routine and those that wait inside it

        Pause await_transform(const Wait& wait);
        Pause await_transform(Routine&& inner);
        Pause await_transform(const std::shared_ptr<const AsyncOperation>& operation);

        RunningRoutine* running = nullptr;
    };

    Routine(Routine&& other) noexcept : m_handle(std::exchange(other.m_handle, {})) {}
    ~Routine() {
        if (m_handle) m_handle.destroy();
    }

private:
    friend class Routines;
    explicit Routine(Handle handle) : m_handle(handle) {}

    Handle m_handle;
};
