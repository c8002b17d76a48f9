#pragma once

// State that is static to its callers but must not outlive a run of the engine, so that each test starts with a clean
// game. The one T is made at the first call and destroyed, latest first, after the run's last scene object:
//
//     struct Tables { std::map<std::string, TextBlock> blocks; };
//     PerRun<Tables>().blocks.clear();
//
// T's constructor must not ask for T.
template <class T>
T& PerRun();

// Destroys everything that PerRun has made. The engine calls it when it ends.
void EndPerRunState();

namespace detail {
void AtEndOfRun(void (*destroy)());
template <class T>
inline T* g_perRun = nullptr;
}  // namespace detail

template <class T>
T& PerRun() {
    if (!detail::g_perRun<T>) [[unlikely]] {
        detail::g_perRun<T> = new T();
        detail::AtEndOfRun([] {
            delete detail::g_perRun<T>;
            detail::g_perRun<T> = nullptr;
        });
    }
    return *detail::g_perRun<T>;
}
