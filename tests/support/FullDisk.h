#pragma once

#include <sys/resource.h>

#include <csignal>

#include "engine/core/Log.h"

// While it lives, no file can grow beyond `room` bytes.
class FullDisk {
public:
    explicit FullDisk(rlim_t room = 0) {
        getrlimit(RLIMIT_FSIZE, &m_before);
        Log::SetPrinting(false);  // the log may be going to a file, too
        const rlimit full{room, m_before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &m_before);
        std::signal(SIGXFSZ, m_handler);
        Log::SetPrinting(true);
    }
    FullDisk(const FullDisk&) = delete;

private:
    rlimit m_before{};
    void (*m_handler)(int) = std::signal(SIGXFSZ, SIG_IGN);
};
