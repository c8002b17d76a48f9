#include "engine/core/CrashTrace.h"

#include <execinfo.h>
#include <fcntl.h>
#include <ucontext.h>
#include <unistd.h>

#include <csignal>
#include <cstring>
#include <utility>

namespace crash_trace {

constexpr int kMostCalls = 64;
constexpr size_t kStackSize = 64 << 10;

const std::vector<std::string>* g_paths = nullptr;  // never freed, as the end of the program can crash too

// The program may have stopped anywhere, so nothing here allocates or locks.
void Write(int signal, [[maybe_unused]] siginfo_t* info, [[maybe_unused]] void* context) {
#ifdef __x86_64__
    // A call through a bad pointer leads to no code that could be unwound, so the trace begins with its caller.
    greg_t* const registers = static_cast<ucontext_t*>(context)->uc_mcontext.gregs;
    if (signal == SIGSEGV && info->si_addr == reinterpret_cast<void*>(registers[REG_RIP])) {
        registers[REG_RIP] = *reinterpret_cast<greg_t*>(registers[REG_RSP]);
        registers[REG_RSP] += sizeof(greg_t);
    }
#endif
    void* calls[kMostCalls];
    const int count = backtrace(calls, kMostCalls);
    for (const std::string& path : *g_paths) {
        const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
        if (file < 0) continue;
        for (const char* part : {"SIG", sigabbrev_np(signal), "\n"})
            if (write(file, part, std::strlen(part)) < 0) break;
        backtrace_symbols_fd(calls, count, file);
        close(file);
    }
    std::signal(signal, SIG_DFL);  // not before: another thread that crashes meanwhile would end the program at once
    raise(signal);                 // taken once this returns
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
    action.sa_sigaction = Write;
    action.sa_flags = SA_ONSTACK | SA_SIGINFO;
    for (const int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT}) {
        struct sigaction before {};
        if (sigaction(signal, nullptr, &before) == 0 && before.sa_handler == SIG_DFL)
            sigaction(signal, &action, nullptr);
    }
}
