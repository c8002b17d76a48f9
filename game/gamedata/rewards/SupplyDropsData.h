#pragma once

#include <string>
#include <vector>

#include "game/foundation/data/ZRXmlResource.h"
#include "game/gamedata/hub/GameDataEnums.h"
#include "game/items/ItemEnums.h"

// One way to fill a crate.
struct PremiumCrateRewardTemplate {
    static void Describe(Fields<PremiumCrateRewardTemplate>& f);

    std::vector<std::string> ItemTiers;  // for each reward after the guaranteed one: its source in the random set
};

struct PremiumPack {
    static void Describe(Fields<PremiumPack>& f);

    int Cost = 0;
    int NumberRewardsMultiplier = 1;
};

struct PremiumCrate {
    static void Describe(Fields<PremiumCrate>& f);

    std::vector<PremiumCrateRewardTemplate> RewardTemplates;  // the last of several is never drawn
    std::string RandomItemsRewardSetID;
    std::string GuaranteedItemsRewardSetID;
    std::string UnlockAt;                   // a level ID
    std::string ImageReference;             // a sprite
    std::vector<PremiumPack> PremiumPacks;  // one crate, then three
    ECurrencyType CurrencyType = ECurrencyType::Hard;
    ::ItemQuality ItemQuality = ::ItemQuality::Common;
    int NumberRewards = 0;  // with the guaranteed item
    int ID = 0;             // its bay in the hangar, a SupplyDrop::ECrate
    bool IsFree = false;    // stands in for the paid crate of its ID when that is given away
};

// The supply crates that are for sale, from assets/data/SupplyDropsData.xml.
class SupplyDropsData final : public ZRXmlResource {
public:
    static void Describe(Fields<SupplyDropsData>& f);
    static void Init();                   // loads and binds the resource
    static const SupplyDropsData& Get();  // calls Init if nobody has; without the resource there are no crates

    std::vector<PremiumCrate> PremiumCrates;
};
