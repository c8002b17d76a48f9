#pragma once

#include "engine/data/Event.h"
#include "game/gamedata/records/GameDataSimpleCollectionsManager.h"
#include "game/gamedata/rewards/RewardInstance.h"
#include "game/items/Forward.h"
#include "game/ui/widgets/ZRRecommendedActivityBase.h"

class Image;
class Slider;
class TextLabel;
class ZRCollectableCounter;

// The cards of Home's carousel that lead to one page each, when there is something to do. Those of missions and of the
// shop have files of their own.

class RecommendedForgeItemReady final : public ZRRecommendedActivityBase {
public:
    static void Describe(Fields<RecommendedForgeItemReady>& f);

    void Refresh() override;
    bool CheckWantsToBeShown() override;
    void ActivitySelected() override;

private:
    Ref<Image> m_itemIconBG, m_itemIcon;
    Ref<TextLabel> m_itemText;
    ItemPtr m_itemToShow;
};

class RecommendedQuestReward final : public ZRRecommendedActivityBase {
public:
    static void Describe(Fields<RecommendedQuestReward>& f);
    bool CheckWantsToBeShown() override;
    void ActivitySelected() override;
};

class RecommendedDailyEvents final : public ZRRecommendedActivityBase {
public:
    static void Describe(Fields<RecommendedDailyEvents>& f);
    bool CheckWantsToBeShown() override;
    void ActivitySelected() override;
};

class RecommendedSalvageTeam final : public ZRRecommendedActivityBase {
public:
    static void Describe(Fields<RecommendedSalvageTeam>& f);
    bool CheckWantsToBeShown() override;
    void ActivitySelected() override;
};

class RecommendedSupplyDrop final : public ZRRecommendedActivityBase {
public:
    static void Describe(Fields<RecommendedSupplyDrop>& f);
    bool CheckWantsToBeShown() override;
    void ActivitySelected() override;
};

// The season of duels. It comes once a day, and not on a day with a match.
class RecommendedMultiplayer final : public ZRRecommendedActivityBase {
public:
    static void Describe(Fields<RecommendedMultiplayer>& f);

    void Refresh() override;
    void CalculatePriority() override;
    bool CheckWantsToBeShown() override;
    void OnAboutToShow() override;
    void ActivitySelected() override;

private:
    static int& s_timesToIgnoreTheLastShownCooldown();  // what is left of the present showing

    int m_firstShowPriority = 0;
    int m_maxNumberOfTimesToShow = 1;  // refreshes in one showing
    float m_cooldownAfterShown_hrs = 24;
    float m_cooldownAfterMPBattle_hrs = 24;

    bool m_lastShowCooldownActive = true, m_lastMatchCooldownActive = true;
    bool m_isFirstShowing = false;
};

// The season's collection.
class RecommendedCollectablesMPZovov final : public ZRRecommendedActivityBase {
public:
    static void Describe(Fields<RecommendedCollectablesMPZovov>& f);

    void Refresh() override;
    bool CheckWantsToBeShown() override;
    void OnAboutToShow() override;
    void ActivitySelected() override;
    std::string GetAnalyticsName() const override { return "CollectableCampaign(" + m_campaignName + ")"; }

private:
    Ref<ZRCollectableCounter> m_counter;
    bool m_active = false;
    std::string m_campaignName;
};

// A collection that no season ends.
class RecommendedOstrevanKnight final : public ZRRecommendedActivityBase {
public:
    static void Describe(Fields<RecommendedOstrevanKnight>& f);

    void Refresh() override;
    bool CheckWantsToBeShown() override;
    void OnAboutToShow() override;
    void ActivitySelected() override;
    std::string GetAnalyticsName() const override { return "RecommendedOstrevanKnight"; }

private:
    SimpleCampaignType m_campaignType = SimpleCampaignType::OstrevanKnight_S;
    Ref<ZRCollectableCounter> m_counter;
    Ref<Slider> m_progressSlider;  // on wide screens
    bool m_active = false;
};

class RecommendedFacebook final : public ZRRecommendedActivityBase {
public:
    static void Describe(Fields<RecommendedFacebook>& f);

    void CalculatePriority() override;
    bool CheckWantsToBeShown() override;
    void OnAboutToShow() override;
    void ActivitySelected() override;
    std::string GetAnalyticsName() const override;

private:
    Ref<TextLabel> m_actionText, m_rewardText;
    int m_PriorityIfLoggedIn = 50;
};

class RecommendedOfferwall final : public ZRRecommendedActivityBase {
public:
    static void Describe(Fields<RecommendedOfferwall>& f);
    bool CheckWantsToBeShown() override;
    void ActivitySelected() override;
};

// Its own button leads to the pass. Keys and pads press the carousel instead, which hands that on.
class RecommendedMonthlyPass final : public ZRRecommendedActivityBase {
public:
    static void Describe(Fields<RecommendedMonthlyPass>& f);
    bool CheckWantsToBeShown() override { return true; }
    void ActivitySelected() override;
};

class RecommendedAnniversaryEvent final : public ZRRecommendedActivityBase {
public:
    static void Describe(Fields<RecommendedAnniversaryEvent>& f);
    bool CheckWantsToBeShown() override;
    void ActivitySelected() override;
    std::string GetAnalyticsName() const override { return "ShopAnniversaryEvent"; }
};

// The knight in the player's own room, or a competition for such photos.
class RecommendedArPhotoMode final : public ZRRecommendedActivityBase {
public:
    static void Describe(Fields<RecommendedArPhotoMode>& f);

    void CalculatePriority() override {}  // as it was
    bool CheckWantsToBeShown() override;
    void OnAboutToShow() override;
    void ActivitySelected() override;
    std::string GetAnalyticsName() const override;

private:
    Ref<SceneObject> m_competitionElements, m_normalElements;
    Event<> OnClick;  // outside a competition
};

// Ore for a video. It never wants to be shown; its own button would play one.
class RecommendedWatchVideo final : public ZRRecommendedActivityBase {
public:
    static void Describe(Fields<RecommendedWatchVideo>& f);

    bool CheckWantsToBeShown() override { return false; }
    void OnAboutToShow() override;
    void ActivitySelected() override;
    std::string GetAnalyticsName() const override;
    void WatchAdForFreeSoftCurrency();

private:
    void FinishVideo(bool rewarded);

    Ref<TextLabel> m_actionText;
    RewardPtr m_VideoAdSoftCurrencyReward;
};
