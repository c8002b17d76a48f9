/*
 * Loads and saves the look of the main knight, and edits the look of the active one. A second,
 * stored look stands beside the knight's own: it is refreshed while no special livery is worn and
 * copied back when the livery comes off. The same file decides what colours a newly equipped item
 * takes and which bonus the whole look earns. Most methods fetch the knight anew from GameData,
 * which must therefore have one.
 */
#include "game/gamedata/records/GameDataWargear.h"

#include "engine/core/LetterCase.h"
#include "game/foundation/save/SavedKeys.h"
#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/gamedata/hub/GameData.h"
#include "game/items/InventoryItem.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/items/look/WargearManager.h"

namespace {

constexpr std::string_view kMeshKey = "Wargear.KnightModelMesh";
constexpr std::string_view kOlderMeshKey = "Wargear.HasVezidIverodLivery";  // from when there were two meshes
constexpr std::string_view kStoredLiveryPrefix = "Wargear.CL0";

KnightState& ActiveKnight() { return *GameData::GetInstance().GetActiveKnightState(); }

// The older key wins if it is present, and its yes or no maps to one of two meshes. Otherwise the
// saved name is compared without regard to case, and an empty or unknown name ends at
// ZerazoduRadove.
KnightModel::MeshType LoadKnightMesh(const ZRKeyValueStore& store) {
    using MeshType = KnightModel::MeshType;
    if (store.ContainsKey(kOlderMeshKey))
        return store.GetBool(kOlderMeshKey) ? MeshType::VezidIverod : MeshType::ZerazoduRadove;
    const std::string name = LowerCase(store.GetString(kMeshKey));
    for (const MeshType mesh : EnumValues<MeshType>())
        if (LowerCase(EnumName(mesh)) == name) return mesh;
    return MeshType::ZerazoduRadove;
}

// Load passes a reader and Save a writer, so both use the same keys. `knight` is a deduced type
// because Save hands in a const one.
void VisitLookKeys(auto& knight, const auto& visit) {
    visit("Wargear.CurrentTrimColor", knight.m_currentTrimColor, {.fallback = "glyphedge_steel"});
    visit("Wargear.CurrentSpecialLivery", knight.m_currentSpecialLivery);
    visit("Wargear.CurrentPattern", knight.m_currentPattern);
    visit("Wargear.CurrentPatternLayout", knight.m_currentPatternLayout);
    visit("Wargear.CurrentEmblem", knight.m_currentEmblem);
}

}  // namespace

GameDataWargear::GameDataWargear() { GameData::GetInstance().RegisterSaveGameHandlers(*this); }

void GameDataWargear::Load(const ZRKeyValueStore& store) {
    KnightState& knight = *GameData::GetInstance().GetMainKnightState();
    VisitLookKeys(knight, SavedKeyReader{store});
    knight.m_knightMesh = LoadKnightMesh(store);
    // Runs after the look and the mesh are read, so that the refresh works from the loaded values.
    knight.RefreshFromInventoryAndGameData();

    m_savedCustomisableLivery = KnightStateWithSaveableCustomisation();  // its Load keeps what the store lacks
    m_savedCustomisableLivery.Load(store, kStoredLiveryPrefix);
}

void GameDataWargear::Save(ZRKeyValueStore& store) {
    const KnightState& knight = *GameData::GetInstance().GetMainKnightState();
    VisitLookKeys(knight, SavedKeyWriter{store});
    store.SetEnum(kMeshKey, knight.m_knightMesh);
    // LoadKnightMesh prefers the older key, so if it stayed it would override the mesh just
    // written at the next Load.
    store.Remove(kOlderMeshKey);
    m_savedCustomisableLivery.Save(store, kStoredLiveryPrefix);
}

void GameDataWargear::ApplyAutomatedColoring() { ActiveKnight().ApplyAutomatedColoring(); }

void GameDataWargear::UpdateStoredCustomisableLivery() {
    // Without this the livery's look would overwrite the player's own colours, and there would be
    // nothing to return to.
    if (ActiveKnight().HasSpecialLiveryEquipped()) return;
    m_savedCustomisableLivery.CopyCustomisationFrom(ActiveKnight());
    // The stored look must name no livery, or applying it would put one back on.
    m_savedCustomisableLivery.m_currentSpecialLivery.clear();
}

void GameDataWargear::ApplyStoredCustomisableLivery() {
    ActiveKnight().CopyCustomisationFrom(m_savedCustomisableLivery);
}

// The copy is a separate object, so later changes to the active knight do not reach it;
// ApplyCustomisationState can put it back.
std::shared_ptr<KnightState> GameDataWargear::CreateCustomizationSnapshot() const {
    auto snapshot = std::make_shared<KnightState>();
    snapshot->CopyCustomisationFrom(ActiveKnight());
    return snapshot;
}

void GameDataWargear::ApplyCustomisationState(const KnightState& ks, bool refreshKnight) {
    ActiveKnight().CopyCustomisationFrom(ks);
    if (refreshKnight) WargearManagers::Get(KnightInstance::Player).RefreshKnight();
}

// The stored look is brought up to date first, because the branch without a livery copies it
// straight back to the knight. With a livery on, the livery is applied again by its id. The items
// come last, once the knight's look is settled.
void GameDataWargear::ReapplyCurrentCustomisation() {
    UpdateStoredCustomisableLivery();
    KnightState& knight = ActiveKnight();
    if (knight.m_currentSpecialLivery.empty()) {
        ApplyStoredCustomisableLivery();
    } else {
        knight.ApplySpecialLivery(knight.m_currentSpecialLivery);
    }
    knight.ApplyCustomisationToItems();
}

// Concerns items painted by a special livery and leaves others as they are. If the knight wears
// one, the item takes its two colours; if not, the item loses that paint state and gets the
// default colours.
void GameDataWargear::OnItemEquipped(InventoryItem& itm) const {
    if (itm.GetPaintState() != ItemPaintState::SpecialLivery) return;
    if (const WargearLiveryData* livery = ActiveKnight().GetEquippedSpecialLivery()) {
        itm.SetMainColor(livery->m_primaryCol);
        itm.SetSecondaryColor(livery->m_secondaryCol);
        return;
    }
    // Set before the catalogue is looked up, so the item drops the livery state even when there
    // are no default colours to give it.
    itm.SetPaintState(ItemPaintState::Unpainted);
    const WargearDatabase* catalogue = WargearDatabase::GetInstance();
    if (!catalogue) return;
    itm.SetMainColor(catalogue->GetDefaultColor(WargearColorUsage::Primary));
    itm.SetSecondaryColor(catalogue->GetDefaultColor(WargearColorUsage::Secondary));
}

// The outputs are reset first, so they hold defined values on every return. A full livery is asked
// before full paint, and the two bonuses do not add up. The result follows the effect alone: an
// emblem whose effect is None still sets `bonusType` to "STR_EMBLEMBONUS", yet the method returns
// false.
bool GameDataWargear::GetCustomisationBonus(EItemEffectType& effect, float& percent, std::string& bonusType,
                                            float& duration) const {
    effect = EItemEffectType::None;
    percent = duration = 0;
    bonusType = "[NO BONUS]";
    const auto takeBonusOf = [&](const auto* source, std::string_view textId) {
        if (!source) return;
        effect = source->m_bonusStatType;
        percent = source->m_bonusStatPercentage;
        duration = source->m_bonusStatTime;
        bonusType = textId;
    };

    const WargearDatabase* catalogue = WargearDatabase::GetInstance();
    if (!catalogue) return false;
    const KnightState& knight = ActiveKnight();
    if (knight.IsFullyLiveried()) {
        takeBonusOf(catalogue->GetLivery(knight.m_currentSpecialLivery), "STR_LIVERYBONUS");
    } else if (knight.IsFullyPainted()) {
        takeBonusOf(catalogue->GetEmblem(knight.m_currentEmblem), "STR_EMBLEMBONUS");
    }
    return effect != EItemEffectType::None;
}
