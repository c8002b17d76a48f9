#include "engine/core/Background.h"

#include <algorithm>
#include <atomic>
#include <thread>
#include <vector>

#include "engine/core/PerRun.h"

namespace background {
struct Pace {
    bool waitedFor = false;
};
}  // namespace background

void Background::SideBySide(size_t count, const std::function<void(size_t)>& work) {
    std::atomic<size_t> next = 0;
    const auto takeTurns = [&] {
        for (size_t i; (i = next++) < count;) work(i);
    };
    std::vector<std::jthread> helpers;
    while (helpers.size() + 1 < std::min<size_t>(count, std::thread::hardware_concurrency()))
        helpers.emplace_back(takeTurns);
    takeTurns();
}

bool Background::IsWaitedFor() { return PerRun<background::Pace>().waitedFor; }
void Background::SetWaitedFor(bool waited) { PerRun<background::Pace>().waitedFor = waited; }
