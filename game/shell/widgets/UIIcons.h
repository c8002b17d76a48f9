/*
 * Serves the sprites and key colours that the screens share out of a set of lists, one for each
 * kind of icon. A lookup turns its key into an index and passes it to At, which has Holds check it
 * and then returns a copy of the entry, or a default one. The order of a list is therefore a
 * contract with the enumeration that asks it, and nothing in this header checks that the two
 * agree. An entry converts to its sprite by itself, so the icon and colour getters can share one
 * path.
 */
#pragma once

#include <memory>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/math/Color.h"
#include "game/gamedata/hub/GameDataEnums.h"
#include "game/items/ItemEnums.h"

// Declarations are enough here: a shared_ptr can be held and copied while its type is still
// incomplete.
class Material;
class Sprite;

// The value of an enumerator is its place in the matching list, so inserting or moving one shifts
// the icons of those after it unless the asset is changed with it. The same holds for the
// enumerations below.
enum class EUICrateIcon { Quality0, Quality1, Quality2, Quality3, Quality4, Quality5 };
enum class EMiscUIIcon { GenericCrate, GenericCrateCutout, VIPToken };
enum class EWargearLocked { Normal, Cutout };
enum class EWargearAdvisorActionIcon { CampaignMapMissions, CampaignMapPatrols, LockedChapter, SupplyDrop };
enum class EUIChallengeRank { Rank1, Rank2, Rank3, Rank4, Rank5, Rank6 };
enum class EUIMultiplayerRank {
    Rank1,
    Rank2,
    Rank3,
    Rank4,
    Rank5,
    Rank6,
    Rank7,
    Rank8,
    Rank9,
    Rank10,
    Rank11,
    Rank12,
    Rank13
};
enum class ERewardBackings {
    Ore,
    Gold,
    Blessings,
    Crate_Green,
    Crate_Blue,
    Crate_Purple,
    Crate_Orange,
    Crate_Uncoloured
};
enum class ELoyaltyLevels { Loyalty_0, Loyalty_1, Loyalty_2, Loyalty_3, Loyalty_4 };

struct UISpriteInfo {
    static void Describe(Fields<UISpriteInfo>& f);
    // Lets an icon getter return what At gives it as it stands. The pointer is copied, so the
    // sprite outlives the temporary entry.
    operator std::shared_ptr<::Sprite>() const { return Sprite; }

    // The member bears the name of its type, so inside this struct the type has to be written with
    // the leading colons.
    std::shared_ptr<::Sprite> Sprite;
    Color KeyColour = Color::White();
};

// The icons and key colours that the screens share, from the asset "UIIcons". Asked for what a list lacks, it logs an
// error and answers none, and white.
class UIIcons final : public DataAsset {
public:
    using Icon = std::shared_ptr<Sprite>;

    static void Describe(Fields<UIIcons>& f);
    static const UIIcons& GetInstance();

    // A cut-out is a white shape to tint. These two answer none, without an error, for what is no kind of wargear.
    Icon GetWargearIcon(ItemSubType item, bool cutout) const;
    Icon GetWargearIconSmall(ItemSubType item, bool cutout) const;

    Icon GetItemSlotLockedIcon(EWargearLocked kind) const { return At(m_WargearSlotLocked, kind); }
    Icon GetConsumableIcon(EConsumable kind) const { return At(m_Consumables, kind); }
    Color GetConsumableIconColour(EConsumable kind) const { return At(m_Consumables, kind).KeyColour; }
    Icon GetCurrencyIcon(ECurrencyType type) const { return At(m_Currencies, type); }
    Color GetCurrencyIconColour(ECurrencyType type) const { return At(m_Currencies, type).KeyColour; }
    Icon GetMiscIcon(EMiscUIIcon icon) const { return At(m_Misc, icon); }
    Color GetMiscIconColour(EMiscUIIcon icon) const { return At(m_Misc, icon).KeyColour; }
    Icon GetWargearAdvisorActionIcon(EWargearAdvisorActionIcon icon) const { return At(m_WargearAdvisorActions, icon); }
    Icon GetCrateIcon(EUICrateIcon icon) const { return At(m_Crates, icon); }
    Color GetCrateIconColour(EUICrateIcon icon) const { return At(m_Crates, icon).KeyColour; }
    Icon GetRewardBacking(ERewardBackings backing) const { return At(m_RewardBackings, backing); }
    Icon GetLoyaltyIcon(ELoyaltyLevels level) const { return At(m_LoyaltyIcons, level); }
    std::shared_ptr<Material> GetItemQualityPVPFlameMaterial(ItemQuality quality) const;

    // Ranks count from 0.
    int GetNumChallengeRanks() const { return static_cast<int>(m_ChallengeRanks.size()); }
    int GetNumMultiplayerRanks() const { return static_cast<int>(m_MultiplayerRanks.size()); }
    Icon GetChallengeRankIcon(int rank) const { return At(m_ChallengeRanks, rank); }
    // Rank1 has the value 0, so it finds the same entry as the number 0 does in the overload
    // above.
    Icon GetChallengeRankIcon(EUIChallengeRank rank) const { return At(m_ChallengeRanks, rank); }
    Icon GetMultiplayerRankIcon(int rank) const;  // the nearest that there is
    Icon GetMultiplayerRankIcon(EUIMultiplayerRank rank) const {
        return GetMultiplayerRankIcon(static_cast<int>(rank));
    }
    Icon GetCollectableTokenIcon(int rank) const { return At(m_CollectableTokens, rank); }
    Icon GetCollectableTokenBackground(int rank) const { return At(m_CollectableTokenBGs, rank); }

private:
    using List = std::vector<UISpriteInfo>;

    static bool Holds(size_t count, int index);
    // Takes an enumerator or a plain number, since the cast accepts both. It returns by value
    // because the default entry for an index out of range is made on the spot, and a reference to
    // that would dangle.
    static UISpriteInfo At(const List& list, auto which) {
        const int index = static_cast<int>(which);
        return Holds(list.size(), index) ? list[index] : UISpriteInfo();
    }
    // The cut-out list sets the bound. The cast also rejects negative values: -1 becomes the
    // largest size_t, which is below no list's size.
    bool IsWargear(ItemSubType item) const { return static_cast<size_t>(item) < m_WargearSlotCutout.size(); }

    // Each in the order of the enumeration that it is asked by.
    List m_WargearSlot, m_WargearSlotCutout, m_WargearSlotSmall, m_WargearSlotSmallCutout;
    List m_Crates, m_Consumables, m_Currencies, m_Misc;
    List m_WargearSlotLocked, m_WargearAdvisorActions;
    List m_ChallengeRanks, m_MultiplayerRanks;
    List m_CollectableTokens, m_CollectableTokenBGs;
    List m_RewardBackings, m_LoyaltyIcons;
    std::vector<std::shared_ptr<Material>> m_pvpFlameMaterials;
};
