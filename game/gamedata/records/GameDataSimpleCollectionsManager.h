#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/core/Signal.h"
#include "game/gamedata/hub/ISaveGameHandler.h"

class ZRCollectableCampaign;

enum class SimpleCampaignType { OstrevanKnight_S, Count };
ENUM_NAMES(SimpleCampaignType, OstrevanKnight_S, Count);

// The standing collections: tokens from supply crates that, once all are found, unlock a livery.
class GameDataSimpleCollectionsManager final : public ISaveGameHandler {
public:
    class SimpleCollectionCampaign {
    public:
        SimpleCollectionCampaign(int tokensNeeded, std::string tokenName, std::string unlockedLiveryName,
                                 std::string collectionDialogName);
        SimpleCollectionCampaign(const SimpleCollectionCampaign&) = delete;
        SimpleCollectionCampaign& operator=(const SimpleCollectionCampaign&) = delete;

        std::string CollectionCampaignRef() const { return "SC_" + m_tokenName; }
        int TokensStillToCollect() const;
        bool HasCollectables() const { return !m_tokenName.empty() && TokensStillToCollect() > 0; }
        bool HasActiveCollectableCampaign() const;
        ZRCollectableCampaign* GetCollectableCampaign() const;  // none until refreshed

        void RefreshCollectableTokens();
        void ShowCollectionCampaignDialog() const;
        void OnCollectableTokenCollected(std::string_view tokenReference, int count);
        void DEV_ResetEntireCollectionEvent();

    private:
        friend class GameDataSimpleCollectionsManager;

        std::string m_tokenName;
        std::string m_unlockedLiveryName;
        std::string m_collectionCampaignDialogName;
        int m_totalCollectablesNeeded;
        bool m_holdsCampaign = false;     // it is looked up each time, since a load replaces the campaigns
        int m_collectablesCollected = 0;  // holds over the campaign's own count, and may pass what is needed
        Subscription m_tokenCollected;
    };

    void Init();  // registers it; the hub calls it last, and again after a reset
    bool Initialised() const { return m_initialised; }
    void GenerateCampaignCollList();
    void Load(const ZRKeyValueStore& store) override;
    void Save(ZRKeyValueStore& store) override;

    bool HasCollectables(SimpleCampaignType type) { return Campaign(type).HasCollectables(); }
    bool HasActiveCollectableCampaign(SimpleCampaignType type) { return Campaign(type).HasActiveCollectableCampaign(); }
    const std::string& GetTokenReference(SimpleCampaignType type) { return Campaign(type).m_tokenName; }
    ZRCollectableCampaign* GetCollectableCampaign(SimpleCampaignType type) {
        return Campaign(type).GetCollectableCampaign();
    }
    void DEV_ResetEntireCollectionEvent(SimpleCampaignType type) { Campaign(type).DEV_ResetEntireCollectionEvent(); }
    void RefreshCollectableTokens();

    // These act on the hub's record.
    static void ShowCollectionCampaignDialog(int tokenType);
    static void AwardItemsForCompleteCollections();

private:
    SimpleCollectionCampaign& Campaign(SimpleCampaignType type);

    bool m_initialised = false;
    std::vector<std::unique_ptr<SimpleCollectionCampaign>> m_collectionCampaigns;
};
