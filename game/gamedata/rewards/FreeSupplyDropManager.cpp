#include "game/gamedata/rewards/FreeSupplyDropManager.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/rewards/SupplyDrop.h"
#include "game/gamedata/rewards/SupplyDropsData.h"
#include "game/online/facade/ServerSettingsInterface.h"

namespace {

struct FreeDropKind {
    SupplyDropType type;
    ItemQuality quality;
    std::string_view setting;
    TimeSpan defaultInterval;  // so long that there are in effect no free crates
};

constexpr FreeDropKind kFreeDropKinds[] = {
    {SupplyDropType::Uncommon, ItemQuality::Reinforced, "FreeSupplyDrops.UncommonTimeSpan", {2400, 0, 0}},
    {SupplyDropType::Rare, ItemQuality::Superior, "FreeSupplyDrops.RareTimeSpan", {2400, 1, 0}},
    {SupplyDropType::Epic, ItemQuality::Masterwork, "FreeSupplyDrops.EpicTimeSpan", {2400, 2, 0}},
};

}  // namespace

void FreeSupplyDropManager::Describe(Fields<FreeSupplyDropManager>& f) { f.Base<Component>(); }

void FreeSupplyDropManager::OnFrame(float) {
    if (!HasValidSupplyDropTimerDuration()) ReadIntervals();
    StartTimersWhenCratesAreAvailable();
}

void FreeSupplyDropManager::ReadIntervals() {
    if (!ServerSettingsInterface::HasValidSettings()) {
        m_durationSourceDebug = "serverSettings.HasValidSettings() == false";
        return;
    }
    m_durationSourceDebug = "From ServerSettings (D/L or cached)";
    for (const FreeDropKind& kind : kFreeDropKinds)
        m_freeSupplyDropTimers.emplace_back(
            ServerSettingsInterface::GetTimeSpan(kind.setting, kind.defaultInterval).WholeSeconds(), kind.type);
}

FreeSupplyDropTimer* FreeSupplyDropManager::GetFreeSupplyDropTimer(SupplyDropType type) {
    const auto found = std::ranges::find(m_freeSupplyDropTimers, type, &FreeSupplyDropTimer::SupplyDropType);
    return found != m_freeSupplyDropTimers.end() ? &*found : nullptr;
}

void FreeSupplyDropManager::StartTimersWhenCratesAreAvailable() {
    if (!HasValidSupplyDropTimerDuration() || !SupplyDrop::IsFTUECompleted()) return;
    for (const PremiumCrate* crate : SupplyDrop::GetAvailableCrates()) {
        const auto* kind = std::ranges::find(kFreeDropKinds, crate->ItemQuality, &FreeDropKind::quality);
        FreeSupplyDropTimer* timer = kind != std::end(kFreeDropKinds) ? GetFreeSupplyDropTimer(kind->type) : nullptr;
        if (!timer || timer->GetNumTimesStarted() > 0) continue;
        timer->Start();
        GameData::GetInstance().RequestSaveGame();
    }
}

void FreeSupplyDropManager::CancelSupplyDropTimers() {
    for (FreeSupplyDropTimer& timer : m_freeSupplyDropTimers) timer.CompletelyReset();
}

int FreeSupplyDropManager::GetNumFreeSupplyDropsForCollection(SupplyDropType type) {
    const FreeSupplyDropTimer* timer = GetFreeSupplyDropTimer(type);
    return SupplyDrop::IsFTUECompleted() && timer && timer->IsReady() ? 1 : 0;
}

int FreeSupplyDropManager::GetTotalFreeSupplyDropsForCollection() const {
    if (!SupplyDrop::IsFTUECompleted()) return -1;
    return static_cast<int>(std::ranges::count_if(m_freeSupplyDropTimers, &FreeSupplyDropTimer::IsReady));
}

SupplyDropType FreeSupplyDropManager::GetNextFreeSupplyDrop(TimeSpan& timeUntilThisSupplyDrop) const {
    SupplyDropType next = SupplyDropType::Undefined;
    timeUntilThisSupplyDrop = TimeSpan::MaxValue();
    if (!SupplyDrop::IsFTUECompleted()) return next;
    for (const FreeSupplyDropTimer& timer : m_freeSupplyDropTimers) {
        if (!timer.IsActive() || timer.GetTimeRemaining() >= timeUntilThisSupplyDrop) continue;
        timeUntilThisSupplyDrop = timer.GetTimeRemaining();
        next = timer.SupplyDropType();
    }
    return next;
}

TimeSpan FreeSupplyDropManager::TimeRemainingUntilNextFreeClaimable(SupplyDropType type) {
    const FreeSupplyDropTimer* timer = GetFreeSupplyDropTimer(type);
    return SupplyDrop::IsFTUECompleted() && timer ? timer->GetTimeRemaining() : TimeSpan::MaxValue();
}

int FreeSupplyDropManager::ClaimFreeSupplyDrop(SupplyDropType type) {
    if (GetNumFreeSupplyDropsForCollection(type) == 0) return -1;
    GetFreeSupplyDropTimer(type)->Start();
    // Not at once: a game that ended before the award would have the new wait and no crate.
    GameData::GetInstance().RequestSaveGame();
    return 0;
}
