#include "engine/core/CrashTrace.h"

#include <execinfo.h>
#include <fcntl.h>
#include <unistd.h>

#include <csignal>
#include <utility>

namespace crash_trace {

constexpr int kMostCalls = 64;
constexpr size_t kStackSize = 64 << 10;

const std::vector<std::string>* g_paths = nullptr;  // never freed, as the end of the program can crash too

// The program may have stopped anywhere, so nothing here allocates or locks.
void Write(int signal) {
    void* calls[kMostCalls];
    const int count = backtrace(calls, kMostCalls);
    for (const std::string& path : *g_paths) {
        const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
        if (file < 0) continue;
        backtrace_symbols_fd(calls, count, file);
        close(file);
    }
    raise(signal);  // taken once this returns, by the action that there was before
}

}  // namespace crash_trace

void CrashTrace::AppendTo(std::vector<std::string> paths) {
    using namespace crash_trace;
    g_paths = new std::vector(std::move(paths));
    void* call = nullptr;
    backtrace(&call, 1);  // the first one loads a library

    static char stack[kStackSize];  // for a recursion that has used up the program's own
    const stack_t spare{.ss_sp = stack, .ss_flags = 0, .ss_size = kStackSize};
    stack_t inUse{};
    if (sigaltstack(nullptr, &inUse) == 0 && inUse.ss_flags & SS_DISABLE) sigaltstack(&spare, nullptr);

    struct sigaction action {};
    action.sa_handler = Write;
    action.sa_flags = SA_ONSTACK | SA_RESETHAND;
    for (const int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT}) {
        struct sigaction before {};
        if (sigaction(signal, nullptr, &before) == 0 && before.sa_handler == SIG_DFL)
            sigaction(signal, &action, nullptr);
    }
}
