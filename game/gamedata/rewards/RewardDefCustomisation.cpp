/*
 * Rewards that unlock a cosmetic from the WargearDatabase. The definition holds just a type and an
 * id, and FindCosmetic turns the two into a pointer to a livery, a picture or a colour. When an
 * instance is filled, it copies type and id from its definition, looks up the entry and keeps the
 * name, the unlock id and the thumbnail or colour. Open later marks that stored unlock id as
 * unlocked. The definition finds the unlock id for itself too, for Validate and GetUnlockId.
 */
#include "game/gamedata/rewards/RewardDefCustomisation.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/Log.h"
#include "game/foundation/data/XmlUtil.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/gamedata/rewards/RewardInstance.h"
#include "game/items/knight/WargearDatabase.h"

namespace {

using CosmeticType = RewardDefCustomisation::ECustomisationType;

// Patterns are looked up in the pattern maps of this one livery.
constexpr std::string_view kPatternLiveryID = "LC1";

// At most one of the three is set.
struct Cosmetic {
    const WargearLiveryData* livery = nullptr;
    const WargearTextureListEntry* picture = nullptr;
    const WargearColor* color = nullptr;
};

// The catalogue's own look-ups fall back on a first entry, which must not be given away for a misspelt id.
const WargearTextureListEntry* FindPicture(const std::vector<WargearTextureListEntry>& list, std::string_view id) {
    const auto found = std::ranges::find(list, id, &WargearTextureListEntry::m_id);
    // Points into the catalogue's own list, so it holds only as long as that list is left
    // unchanged.
    return found != list.end() ? &*found : nullptr;
}

Cosmetic FindCosmetic(CosmeticType type, std::string_view id) {
    const WargearDatabase* catalogue = WargearDatabase::GetInstance();
    // Without a catalogue nothing is found, and callers get the same empty result as for an
    // unknown id.
    if (!catalogue) return {};
    switch (type) {
    case CosmeticType::Livery: return {.livery = catalogue->GetLivery(id)};
    case CosmeticType::Pattern:
        if (const WargearLiveryData* livery = catalogue->GetLivery(kPatternLiveryID))
            return {.picture = FindPicture(livery->m_patternMaps, id)};
        break;
    case CosmeticType::Emblem: return {.picture = FindPicture(catalogue->GetEmblems(), id)};
    case CosmeticType::Paint:
        // Paint does not say which usage it is for. Primary colours are tried first, so an id
        // found in both usages gives the primary one.
        if (const WargearColor* primary = catalogue->GetWargearColor(WargearColorUsage::Primary, id))
            return {.color = primary};
        return {.color = catalogue->GetWargearColor(WargearColorUsage::Secondary, id)};
    case CosmeticType::Trim: return {.color = catalogue->GetWargearColor(WargearColorUsage::Trim, id)};
    case CosmeticType::Subset:
    case CosmeticType::Invalid: break;
    }
    return {};
}

// Empty when nothing was found, which is how FindUnlockId recognises a failed look-up.
std::string UnlockIdOf(const Cosmetic& cosmetic) {
    if (cosmetic.livery) return cosmetic.livery->m_unlockId;
    if (cosmetic.picture) return cosmetic.picture->m_unlockId;
    return cosmetic.color ? cosmetic.color->m_unlockId : std::string();
}

std::string_view TypeStringIDOf(CosmeticType type) {
    switch (type) {
    case CosmeticType::Livery: return "STR_CUSTOMISATIONREWARD_LIVERY";
    case CosmeticType::Pattern: return "STR_CUSTOMISATIONREWARD_PATTERN";
    case CosmeticType::Emblem: return "STR_CUSTOMISATIONREWARD_EMBLEM";
    case CosmeticType::Paint: return "STR_CUSTOMISATIONREWARD_PAINT";
    case CosmeticType::Trim: return "STR_CUSTOMISATIONREWARD_TRIM";
    case CosmeticType::Subset:
    case CosmeticType::Invalid: break;
    }
    return "[Invalid Item Type]";
}

}  // namespace

RewardDefCustomisation::RewardDefCustomisation(pugi::xml_node element)
    : RewardDef(element),
      m_type(XmlUtil::GetEnum(element, "Type", ECustomisationType::Invalid)),
      m_id(XmlUtil::GetString(element, "ID")) {}

void RewardDefCustomisation::Open(RewardInstance& inst) {
    const auto* data = inst.GetInstanceData<RewardInstanceDataCustomisation>();
    // Uses the unlock id that Fill stored, so the catalogue is not searched again here.
    if (data) GameData::GetInstance().GetUnlockDefs().GetUnlockDef(data->m_unlockID).MarkAsUnlocked();
}

std::unique_ptr<RewardInstanceData> RewardDefCustomisation::CreateInstanceData() const {
    return std::make_unique<RewardInstanceDataCustomisation>();
}

void RewardDefCustomisation::Validate() {
    // A Subset has no catalogue entry of its own, so without this exception each one would be
    // reported.
    if (m_type != ECustomisationType::Subset && !FindUnlockId())
        Log::Warning(fmt::format("RewardSystem: the {} '{}' unlocks nothing", EnumName(m_type), m_id));
}

void RewardDefCustomisation::PopulateInstanceData(RewardInstanceDataCustomisation& data) const {
    data.m_type = m_type;
    data.m_id = m_id;
}

const std::string& RewardDefCustomisation::GetUnlockId() {
    // An empty id also means that none has been looked up yet, so an id that was not found is
    // searched for again on each call.
    if (m_unlockId.empty()) FindUnlockId();
    return m_unlockId;
}

bool RewardDefCustomisation::FindUnlockId() {
    m_unlockId = UnlockIdOf(FindCosmetic(m_type, m_id));
    return !m_unlockId.empty();
}

void RewardInstanceDataCustomisation::Fill(const RewardInstance& inst, int) {
    // Type and id have to be copied before the look-up below, which reads them. With a definition
    // of another kind the type of fresh data stays Invalid, and nothing is found.
    if (const auto* def = dynamic_cast<const RewardDefCustomisation*>(inst.GetRewardDef()))
        def->PopulateInstanceData(*this);

    const Cosmetic cosmetic = FindCosmetic(m_type, m_id);
    m_typeStringID = TypeStringIDOf(m_type);
    m_unlockID = UnlockIdOf(cosmetic);
    if (cosmetic.livery) {
        m_nameStringID = cosmetic.livery->m_name;
        m_thumbnail = WargearDatabase::LoadLiveryThumbnail(cosmetic.livery);
    } else if (cosmetic.picture) {
        m_nameStringID = cosmetic.picture->m_name;
        // Emblems and patterns share the picture pointer, so only the type tells which loader is
        // right.
        m_thumbnail = m_type == CosmeticType::Emblem ? WargearDatabase::LoadEmblemThumbnail(cosmetic.picture)
                                                     : WargearDatabase::LoadPatternThumbnail(cosmetic.picture);
    } else if (cosmetic.color) {
        m_nameStringID = cosmetic.color->m_name;
        m_uiColor = cosmetic.color->m_uiColor;
    }
}
