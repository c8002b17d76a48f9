/*
 * Runs work handed over from other threads, and then the frame handlers, once for each step of the
 * component. Handed-over actions wait in a global list behind a mutex, while handlers and delayed
 * actions live in a per-run dispatcher. A delayed action is itself a frame handler that counts up
 * time and removes its own record when done.
 */
#include "game/foundation/runtime/ZRGameUpdate.h"

#include <list>
#include <mutex>
#include <utility>

#include "engine/core/MainThread.h"
#include "engine/core/PerRun.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"

namespace {

std::mutex g_handOverMutex;
std::vector<ZRGameUpdate::Action> g_handedOver;

std::vector<ZRGameUpdate::Action> TakeHandedOver() {
    const std::scoped_lock lock(g_handOverMutex);
    // Emptied under the lock but run outside it, so an action can hand over more work without a
    // deadlock. That work waits for the next step.
    return std::exchange(g_handedOver, {});
}

struct Dispatcher {
    struct Delayed {
        float elapsed = 0;
        Subscription handler;
    };

    ~Dispatcher() { TakeHandedOver(); }

    Signal<> onUpdate;
    // A list, because each handler keeps an iterator to its own record, which must stay valid
    // while others come and go.
    std::list<Delayed> delayed;
};

}  // namespace

void ZRGameUpdate::Describe(Fields<ZRGameUpdate>& f) { f.Base<Component>(); }

void ZRGameUpdate::RunOnMainThread(Action action) {
    if (MainThread::IsCurrent()) PerRun<Dispatcher>();  // whose end drops the work that never ran
    const std::scoped_lock lock(g_handOverMutex);
    g_handedOver.push_back(std::move(action));
}

Signal<>& ZRGameUpdate::OnUpdate() { return PerRun<Dispatcher>().onUpdate; }

void ZRGameUpdate::In(float seconds, Action action) {
    auto& delayed = PerRun<Dispatcher>().delayed;
    const auto record = delayed.emplace(delayed.end());
    record->handler = OnUpdate().Listen([&delayed, record, seconds, action = std::move(action)] {
        record->elapsed += Time::UnscaledDelta();
        if (record->elapsed <= seconds) return;
        action();
        delayed.erase(record);
    });
}

void ZRGameUpdate::OnCreated() {
    if (!s_Instance) {
        s_Instance = this;
        return;
    }
    Log::Error(Object().Path() + ": a second ZRGameUpdate would run every handler twice");
    SetEnabled(false);
}

void ZRGameUpdate::OnFrame(float) {
    for (const Action& action : TakeHandedOver()) action();
    OnUpdate().Emit();
}
