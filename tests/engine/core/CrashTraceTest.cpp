#include "engine/core/CrashTrace.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <latch>
#include <thread>
#include <vector>

#include "engine/core/Files.h"

namespace {

std::string TraceOf(void (*crash)()) {
    const TemporaryFolder folder;
    const std::string path = folder.Path() + "/trace";
    const pid_t game = fork();
    if (game == 0) {
        std::signal(SIGSEGV, SIG_DFL);  // or a sanitizer would have it
        CrashTrace::AppendTo({path});
        crash();
    }
    waitpid(game, nullptr, 0);
    return Files::Read(path).value_or("");
}

// Each is a line such as "game(+0x10)[0x20]".
auto CallsIn(const std::string& trace) { return std::ranges::count(trace, '['); }

constexpr int kCallsWithoutACaller = 2;  // the signal's handler, and what called that

}  // namespace

TEST(CrashTrace, IsLeftThoughSeveralThreadsCrashAtOnce) {
    const std::string trace = TraceOf([] {
        static std::latch together(8);
        std::vector<std::jthread> threads;
        for (int i = 0; i < 8; ++i)
            threads.emplace_back([] {
                together.arrive_and_wait();
                std::raise(SIGSEGV);
            });
    });
    EXPECT_GT(CallsIn(trace), kCallsWithoutACaller) << trace;
}

#ifdef __x86_64__  // elsewhere the trace ends at the bad pointer

TEST(CrashTrace, TellsWhoCalledThroughABadPointer) {
    const std::string trace = TraceOf([] {
        void (*volatile nowhere)() = nullptr;
        nowhere();
    });
    EXPECT_GT(CallsIn(trace), kCallsWithoutACaller) << trace;
}

#endif
