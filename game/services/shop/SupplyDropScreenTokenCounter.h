#pragma once

#include "engine/scene/Component.h"
#include "game/gamedata/records/GameDataSimpleCollectionsManager.h"

class ZRCollectableCounter;

// The tokens that premium crates may hold, on the page that sells these.
class SupplyDropScreenTokenCounter final : public Component {
public:
    static void Describe(Fields<SupplyDropScreenTokenCounter>& f);

    void OnEnabled() override;

private:
    Ref<ZRCollectableCounter> m_counter;
    SimpleCampaignType m_tokenType = SimpleCampaignType::OstrevanKnight_S;
};
