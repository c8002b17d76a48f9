#include "engine/core/CrashTrace.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>

#include "engine/core/Files.h"

#ifdef __x86_64__  // elsewhere the trace ends at the bad pointer

TEST(CrashTrace, TellsWhoCalledThroughABadPointer) {
    const TemporaryFolder folder;
    const std::string path = folder.Path() + "/trace";
    const pid_t game = fork();
    if (game == 0) {
        std::signal(SIGSEGV, SIG_DFL);  // or a sanitizer would have it
        CrashTrace::AppendTo({path});
        void (*volatile nowhere)() = nullptr;
        nowhere();
    }
    waitpid(game, nullptr, 0);

    const std::string trace = Files::Read(path).value_or("");
    constexpr int kLinesWithoutACaller = 3;  // the signal's name, its handler, and what called that
    EXPECT_GT(std::ranges::count(trace, '\n'), kLinesWithoutACaller) << trace;
}

#endif
