#pragma once

#include <cstdlib>
#include <filesystem>
#include <string_view>

// The game's own server saves after each call, and a disk takes its time over a thousand flushes. A test that makes so
// many has this as its first base.
struct SavesInMemory {
    SavesInMemory() {
        if (std::filesystem::exists("/dev/shm")) setenv("TMPDIR", "/dev/shm", /*overwrite*/ 0);
    }
    ~SavesInMemory() {
        if (std::getenv("TMPDIR") == std::string_view("/dev/shm")) unsetenv("TMPDIR");
    }
};
