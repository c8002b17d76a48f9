#include "engine/core/PerRun.h"

#include <vector>

namespace {
std::vector<void (*)()>& PerRunDestroyers() {
    static std::vector<void (*)()> destroyers;
    return destroyers;
}
}  // namespace

void detail::AtEndOfRun(void (*destroy)()) { PerRunDestroyers().push_back(destroy); }

void EndPerRunState() {
    auto& destroyers = PerRunDestroyers();
    while (!destroyers.empty()) {
        const auto destroy = destroyers.back();
        destroyers.pop_back();
        destroy();
    }
}
