#pragma once

#include <list>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/core/Signal.h"
#include "game/gamedata/hub/ISaveGameHandler.h"

// Counts tokens of one kind towards a total.
class ZRCollectableCampaign {
public:
    ZRCollectableCampaign() = default;
    ZRCollectableCampaign(std::string reference, std::string tokenReference, int total, int collected = 0,
                          bool introduced = false, bool rewarded = false);

    bool IsComplete() const { return CurrentCollected >= TotalCollectables; }
    float Progress() const;      // 0 to 1
    void Increment(int amount);  // up to the total
    std::string GetString_CampaignName() const;
    std::string GetString_CampaignDesc() const;

    // None when the saved game holds no counts under that reference.
    static std::optional<ZRCollectableCampaign> Load(const ZRKeyValueStore& store, std::string_view reference);
    void Save(ZRKeyValueStore& store) const;

    // The keys of its saved values.
    static std::string GetKVS_total(std::string_view reference) { return SavedKey(reference, "total"); }
    static std::string GetKVS_current(std::string_view reference) { return SavedKey(reference, "current"); }
    static std::string GetKVS_introd(std::string_view reference) { return SavedKey(reference, "introd"); }
    static std::string GetKVS_rewarded(std::string_view reference) { return SavedKey(reference, "reward"); }
    static std::string GetKVS_token(std::string_view reference) { return SavedKey(reference, "token"); }
    std::string KVS_total() const { return GetKVS_total(Reference); }
    std::string KVS_current() const { return GetKVS_current(Reference); }
    std::string KVS_introd() const { return GetKVS_introd(Reference); }
    std::string KVS_rewarded() const { return GetKVS_rewarded(Reference); }
    std::string KVS_token() const { return GetKVS_token(Reference); }

    std::string Reference;
    std::string TokenReference;
    int TotalCollectables = 10;
    int CurrentCollected = 0;
    bool Introduced = false;  // to the player
    bool Rewarded = false;    // by its owner

private:
    static std::string SavedKey(std::string_view reference, std::string_view value);
    static void VisitKeys(auto& campaign, const auto& visit);
};

// Holds the collection campaigns, and passes the tokens that are won on to them and to their owners.
class ZRCollectablesManager final : public ISaveGameHandler {
public:
    enum class KnownTokenTypes { Unset, VezidIverod, OstrevanKnight_S };
    friend ENUM_NAMES(KnownTokenTypes, Unset, VezidIverod, OstrevanKnight_S);
    using TokenListener = Signal<std::string_view, int>::Handler;  // token reference and count

    static void Init();  // with the game data, also after a reset
    static ZRCollectablesManager& Instance();
    void Load(const ZRKeyValueStore& store) override;  // replaces the campaigns
    void Save(ZRKeyValueStore& store) override;

    ZRCollectableCampaign* GetCampaignByRef(std::string_view reference);
    ZRCollectableCampaign* GetCollectionCampaign(std::string_view reference) { return GetCampaignByRef(reference); }
    bool CampaignExists(std::string_view reference) { return GetCampaignByRef(reference); }
    std::vector<ZRCollectableCampaign*> GetCampaignsByToken(std::string_view tokenReference);
    // None when there is one of that reference, or nothing to collect.
    ZRCollectableCampaign* CreateCampaign(std::string reference, std::string tokenReference, int total);
    void DeleteCampaign(std::string_view reference);

    void OnCollectToken(std::string_view tokenReference) { OnCollectTokens(tokenReference, 1); }
    void OnCollectTokens(std::string_view tokenReference, int amount);
    // Listens while the result is kept.
    Subscription AddTokenCollectListener(TokenListener listener) {
        return m_tokenCollectListeners.Listen(std::move(listener));
    }
    static void RemoveTokenCollectListener(Subscription& listener) { listener.End(); }

private:
    std::list<ZRCollectableCampaign> m_listOfKnownCampaigns;  // in the order in which they were made
    Signal<std::string_view, int> m_tokenCollectListeners;
};
