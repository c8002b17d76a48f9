/*
 * Unlocks, expires and picks out packs from the catalogue's current list. The two unlocking checks
 * open packs by level or by number of matches, CheckForExpiredDeals closes those whose time is up
 * and warns beforehand, and the getters choose one pack to offer, or null. The packs belong to the
 * catalogue; what has been warned about, offered last and declined is shared through ThisRun.
 */
#include "game/services/purchases/IAPPackManager.h"

#include <algorithm>
#include <set>

#include "engine/core/PerRun.h"
#include "engine/core/SharedRandom.h"
#include "game/foundation/data/Invariant.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/records/GameDataStatTracker.h"
#include "game/services/purchases/AshreaverIAPs.h"
#include "game/services/purchases/ZRIAPs.h"
#include "game/shell/dialogs/UINotification.h"

namespace iap_packs {

constexpr TimeSpan kFirstWarning = TimeSpan::FromHours(5);  // before the end
constexpr TimeSpan kSecondWarning = TimeSpan::FromHours(2);

// Packs are known here by their address, so the catalogue's packs must stay where they are during
// a run.
struct ThisRun {
    std::set<const AS_IAPItem*> warnedOnce, warnedTwice;
    AS_IAPItem* lastChanceDeal = nullptr;
    bool lastChanceDeclined = false;
};

// Without a catalogue callers get a lasting empty list, so they can loop without a test and the
// reference stays valid.
const AshreaverIAPs::Packs& CurrentPacks() {
    static const AshreaverIAPs::Packs kNone;
    const AshreaverIAPs* catalogue = GameData::GetInstance().IAPCollection();
    return catalogue ? catalogue->GetCurrentIAPList() : kNone;
}

// Once a purchase has been made, packs for new customers count as meant for others; before that,
// packs for existing customers do. Such packs stay locked, as do those already bought.
bool IsLockedForPlayer(const AS_IAPItem& pack) {
    const bool isForOthers = ZRIAPs::GetInstance().APurchaseHasBeenMade() ? pack.NewCustomer : pack.ExistingCustomer;
    return pack.IsLocked() && !pack.HasBeenPurchased() && !isForOthers;
}

// The same at its full price.
bool IsSuccessorBought(const AS_IAPItem& pack) {
    const ZRIAPItem* successor = ZRIAPs::GetInstance().GetItem(pack.StoreConnectIDExpired);
    return successor && successor->HasBeenPurchased();
}

// Besides the lock itself, three things can hold a pack back: its successor has been bought, its
// linked pack is already open or bought, or its level is unknown or not yet unlocked. An id that
// finds no linked pack is no obstacle.
bool MayUnlock(const AS_IAPItem& pack) {
    if (!IsLockedForPlayer(pack) || IsSuccessorBought(pack)) return false;
    const ZRIAPItem* linked = ZRIAPs::GetInstance().GetItem(pack.StoreConnectIDLinked, true);
    if (linked && (!linked->IsLocked() || linked->HasBeenPurchased())) return false;
    const GameDataLevel* level = GameData::GetInstance().GetLevelByID(pack.UnlockAt);
    return level && level->GetUnlocked();
}

}  // namespace iap_packs

void IAPPackManager::CheckForUnlockedDeals() {
    for (AS_IAPItem* pack : iap_packs::CurrentPacks())
        if (iap_packs::MayUnlock(*pack)) pack->Unlock();
}

void IAPPackManager::UnlockMultiplayerPurchases() {
    const double matches = GameData::GetInstance().GetStatTracker().GetValue("MultiplayerBattlesEntered");
    for (AS_IAPItem* pack : iap_packs::CurrentPacks()) {
        // A pack whose count is not a number is never unlocked this way. Unlike MayUnlock, this
        // looks at neither successor nor linked pack.
        const std::optional<int> needed = Invariant::ParseInt(pack->UnlockAtMPCount);
        if (needed && matches >= *needed && iap_packs::IsLockedForPlayer(*pack)) pack->Unlock();
    }
}

// Deals that came together run out together: the player is told once.
void IAPPackManager::CheckForExpiredDeals() {
    using namespace iap_packs;
    bool warnFirst = false, warnSecond = false;
    for (AS_IAPItem* pack : CurrentPacks()) {
        if (!pack->Expires || !pack->IsAvailable()) continue;
        // Expiry comes before the warnings, so that a deal that has just ended is not announced as
        // ending.
        pack->CheckAndExpireIfNecessary();
        if (pack->HasExpired()) continue;
        ThisRun& run = PerRun<ThisRun>();
        const TimeSpan left = pack->GetLeftExpiryTime();
        // With 4 hours left a pack earns the first warning, with 1 hour the second. One first seen
        // at 1 hour goes straight to the second, and can't get the first afterwards. insert
        // reports true only for a new entry, so each pack counts once per stage and run although
        // this is called again and again.
        if (left < kSecondWarning)
            warnSecond |= run.warnedTwice.insert(pack).second;
        else if (left < kFirstWarning && !run.warnedTwice.contains(pack))
            warnFirst |= run.warnedOnce.insert(pack).second;
    }
    // If both stages come up in the same call, only the more urgent message is queued; the other
    // packs are already marked as warned.
    if (warnSecond)
        CreateDealExpiryNotification(GameText::Get("STR_NOTIFICATION_DEALEXPIRE2"));
    else if (warnFirst)
        CreateDealExpiryNotification(GameText::Get("STR_NOTIFICATION_DEALEXPIRE1"));
}

void IAPPackManager::CreateDealExpiryNotification(std::string_view message) {
    UISimpleNotificationData::Queue(GameText::Get("STR_NOTIFICATION_DEAL_TITLE"), std::string(message));
}

// The next one waits until this one has been bought. Whoever declines one is left alone.
AS_IAPItem* IAPPackManager::GetLastChanceDeal() {
    const auto isOpen = [](const AS_IAPItem& pack) {
        return !pack.HasBeenPurchased() && !iap_packs::IsSuccessorBought(pack);
    };
    // Declining is kept apart from the deal itself, so that no search starts again after it.
    if (PerRun<iap_packs::ThisRun>().lastChanceDeclined) return nullptr;
    // A reference into the run's state: what is assigned below is remembered for the next call.
    // The deal found stays the answer while it is open, even if HasJustExpired no longer holds for
    // it.
    AS_IAPItem*& deal = PerRun<iap_packs::ThisRun>().lastChanceDeal;
    if (deal && isOpen(*deal)) return deal;
    deal = nullptr;
    for (AS_IAPItem* pack : iap_packs::CurrentPacks()) {
        if (!pack->HasJustExpired() || !isOpen(*pack)) continue;
        deal = pack;
        break;
    }
    return deal;
}

void IAPPackManager::ClearLastChanceDeal() { PerRun<iap_packs::ThisRun>().lastChanceDeclined = true; }

// The first in catalogue order wins if several deals are running.
AS_IAPItem* IAPPackManager::GetCurrentPackDeal() {
    for (AS_IAPItem* pack : iap_packs::CurrentPacks())
        if (pack->Expires && pack->IsAvailable()) return pack;
    return nullptr;
}

// The type must match exactly, where the catalogue's filters are content with one shared flag.
AS_IAPItem* IAPPackManager::GetDefaultDeal(AS_IAPItem::IAPType type) {
    for (AS_IAPItem* pack : iap_packs::CurrentPacks())
        if (pack->CanBeDefaultDeal && pack->Type == type) return pack;
    return nullptr;
}

// A missing catalogue counts as one without deals, and both give null.
AS_IAPItem* IAPPackManager::GetRandomDefaultDeal() {
    const AshreaverIAPs* catalogue = GameData::GetInstance().IAPCollection();
    const AshreaverIAPs::Packs deals = catalogue ? catalogue->GetCurrentIAPDefaultDealList() : AshreaverIAPs::Packs();
    // The last one is never drawn, unless it is the only one.
    return deals.empty() ? nullptr : deals[SharedRandom::Range(0, static_cast<int>(deals.size()) - 1)];
}
