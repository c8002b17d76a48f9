#pragma once

#include <cstddef>
#include <functional>
#include <future>

// Work on other threads, which a frame does not wait for.
namespace Background {

// Calls `work` once with each number below `count`, on as many cores as there are. Returns when all are done.
void SideBySide(size_t count, const std::function<void(size_t)>& work);

// Whether frames wait for it after all. They do with a clock that is stepped by hand, or how many frames a thing takes
// would depend on the machine.
bool IsWaitedFor();
void SetWaitedFor(bool waited);  // by the engine; also for whoever steps by hand at a player's pace

// Whether its result can be taken in this frame.
template <class T>
bool IsDue(const std::future<T>& result) {
    return IsWaitedFor() || result.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

}  // namespace Background
