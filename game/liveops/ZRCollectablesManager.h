/*
 * Counts collected tokens for any number of campaigns at once. OnCollectTokens is the way in: it
 * raises each unfinished campaign that wants the token, then tells the listeners. Campaigns are
 * found by their reference, which CreateCampaign keeps unique, and they are handed out as pointers
 * into the manager's own list.
 */
#pragma once

#include <algorithm>
#include <list>
#include <string>
#include <string_view>

#include "engine/core/EnumNames.h"
#include "engine/core/PerRun.h"
#include "engine/core/Signal.h"
#include "game/foundation/data/SaturatingAdd.h"
#include "game/gamedata/hub/ISaveGameHandler.h"

// Counts tokens of one kind towards a total.
class ZRCollectableCampaign {
public:
    // OnCollectTokens stops counting for a campaign once this is true.
    bool IsComplete() const { return CurrentCollected >= TotalCollectables; }

    std::string Reference;
    std::string TokenReference;
    int TotalCollectables = 10;
    int CurrentCollected = 0;
    bool Rewarded = false;
    bool Introduced = false;  // to the player
};

// Holds the collection campaigns, and passes the tokens that are won on to them and to their owners.
class ZRCollectablesManager final : public ISaveGameHandler {
public:
    enum class KnownTokenTypes { Unset, VezidIverod, OstrevanKnight_S };
    friend ENUM_NAMES(KnownTokenTypes, Unset, VezidIverod, OstrevanKnight_S);
    using TokenListener = Signal<std::string_view, int>::Handler;  // token reference and count

    static ZRCollectablesManager& Instance() { return PerRun<ZRCollectablesManager>(); }
    void Load(const ZRKeyValueStore& store) override;  // replaces the campaigns
    void Save(ZRKeyValueStore& store) override;

    // Null for an unknown reference. The pointer holds until that campaign is deleted or a save is
    // loaded, which clears the list.
    ZRCollectableCampaign* GetCollectionCampaign(std::string_view reference) {
        const auto found = std::ranges::find(m_listOfKnownCampaigns, reference, &ZRCollectableCampaign::Reference);
        return found == m_listOfKnownCampaigns.end() ? nullptr : &*found;
    }
    bool CampaignExists(std::string_view reference) { return GetCollectionCampaign(reference) != nullptr; }
    ZRCollectableCampaign* CreateCampaign(std::string reference, std::string tokenReference, int total) {
        // A total of zero or less would be complete from the start, and a second campaign of the
        // same reference could not be found or saved apart from the first.
        if (total <= 0 || CampaignExists(reference)) return nullptr;
        m_listOfKnownCampaigns.push_back({std::move(reference), std::move(tokenReference), total});
        return &m_listOfKnownCampaigns.back();
    }
    void DeleteCampaign(std::string_view reference) {
        m_listOfKnownCampaigns.remove_if([&](const auto& campaign) { return campaign.Reference == reference; });
    }

    void OnCollectTokens(std::string_view tokenReference, int amount) {
        for (ZRCollectableCampaign& campaign : m_listOfKnownCampaigns) {
            // No early exit after a match, since several campaigns may collect the same token.
            if (campaign.TokenReference != tokenReference || campaign.IsComplete()) continue;
            // Stops at the total: 8 of 10 and 5 more tokens give 10, not 13. The saturating sum
            // keeps a huge amount from overflowing before the cap applies.
            campaign.CurrentCollected =
                std::min(SaturatingAdd(campaign.CurrentCollected, amount), campaign.TotalCollectables);
        }
        // Comes after the counting, so listeners see the new counts. They get the full amount,
        // even if no campaign took it or the cap cut it.
        m_tokenCollectListeners.Emit(tokenReference, amount);
    }
    Subscription AddTokenCollectListener(TokenListener listener) {
        return m_tokenCollectListeners.Listen(std::move(listener));
    }

private:
    // A list, because adding or removing other campaigns must not move those that callers hold
    // pointers to.
    std::list<ZRCollectableCampaign> m_listOfKnownCampaigns;
    Signal<std::string_view, int> m_tokenCollectListeners;
};
