#include "game/foundation/save/SaveTroubles.h"

#include <algorithm>
#include <deque>

#include "engine/core/PerRun.h"

namespace {
struct UntoldTroubles : std::deque<SaveTrouble> {};
}  // namespace

void SaveTroubles::Report(SaveTrouble trouble) {
    UntoldTroubles& untold = PerRun<UntoldTroubles>();
    if (std::ranges::count(untold, trouble) == 0) untold.push_back(std::move(trouble));
}

std::optional<SaveTrouble> SaveTroubles::TakeNext() {
    UntoldTroubles& untold = PerRun<UntoldTroubles>();
    if (untold.empty()) return std::nullopt;
    SaveTrouble next = std::move(untold.front());
    untold.pop_front();
    return next;
}
