/*
 * Hands out the shell's shared sprites and materials from the lists of one asset, loaded through
 * the registry. The getters turn an item type, rank or quality into a place in a list, so the
 * order of the entries matters.
 */
#include "game/shell/widgets/UIIcons.h"

#include <fmt/format.h>

#include "engine/canvas/Sprite.h"
#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Material.h"
#include "game/foundation/data/Registry.h"

void UISpriteInfo::Describe(Fields<UISpriteInfo>& f) {
    FIELD(Sprite);
    FIELD(KeyColour);
}

void UIIcons::Describe(Fields<UIIcons>& f) {
    f.Base<DataAsset>();
    FIELD(m_WargearSlot);
    FIELD(m_WargearSlotCutout);
    FIELD(m_WargearSlotSmall);
    FIELD(m_WargearSlotSmallCutout);
    FIELD(m_Crates);
    FIELD(m_Consumables);
    FIELD(m_Currencies);
    FIELD(m_Misc);
    FIELD(m_WargearSlotLocked);
    FIELD(m_WargearAdvisorActions);
    FIELD(m_ChallengeRanks);
    FIELD(m_MultiplayerRanks);
    FIELD(m_CollectableTokens);
    FIELD(m_CollectableTokenBGs);
    FIELD(m_RewardBackings);
    FIELD(m_LoyaltyIcons);
    FIELD(m_pvpFlameMaterials);
}

const UIIcons& UIIcons::GetInstance() { return LoadRegistry<UIIcons>("UIIcons"); }

bool UIIcons::Holds(size_t count, int index) {
    // The cast turns a negative index into a huge one, so a single comparison refuses both -1 and
    // an index past the end.
    if (static_cast<size_t>(index) < count) return true;
    Log::Error(fmt::format("UIIcons: there is no entry {} in a list of {}", index, count));
    return false;
}

UIIcons::Icon UIIcons::GetWargearIcon(ItemSubType item, bool cutout) const {
    // Anything that isn't wargear gets null before a list is consulted.
    if (!IsWargear(item)) return nullptr;
    return At(cutout ? m_WargearSlotCutout : m_WargearSlot, item);
}

UIIcons::Icon UIIcons::GetWargearIconSmall(ItemSubType item, bool cutout) const {
    if (!IsWargear(item)) return nullptr;
    return At(cutout ? m_WargearSlotSmallCutout : m_WargearSlotSmall, item);
}

UIIcons::Icon UIIcons::GetMultiplayerRankIcon(int rank) const {
    // A rank beyond either end gets the nearest icon: of 10 ranks, 12 becomes 9 and -3 becomes 0.
    return At(m_MultiplayerRanks, Math::Clamp(rank, 0, GetNumMultiplayerRanks() - 1));
}

std::shared_ptr<Material> UIIcons::GetItemQualityPVPFlameMaterial(ItemQuality quality) const {
    const int index = static_cast<int>(quality);
    // The materials must stand in the order of the ItemQuality values. A quality without an entry
    // is logged by Holds and gives null.
    return Holds(m_pvpFlameMaterials.size(), index) ? m_pvpFlameMaterials[index] : nullptr;
}
