/*
 * Answers what wargear exists, what the player has unlocked and where its assets lie. The item
 * definitions are a table in code, while sets, liveries, palettes and emblems come from a loaded
 * asset; both are held for one run. The unlock flags in the table are only as fresh as the last
 * UpdateItemSubTypeUnlocking, so that has to run before they are read. Many methods return
 * pointers into the catalogue's own lists, and adding sets or liveries can make such pointers
 * invalid.
 */
#include "game/items/knight/WargearDatabase.h"

#include <fmt/format.h>

#include <ranges>

#include "engine/assets/Assets.h"
#include "engine/core/PerRun.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/PickOne.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/items/knight/WargearLookUps.h"
#include "game/items/knight/WargearSet.h"
#include "game/ui/actions/UIActions_Missions.h"

namespace {

// Compared with the id of the selected mission's level in UpdateItemSubTypeUnlocking, so the two
// must stay the same text.
constexpr std::string_view kRendbladeLessonMission = "RS03";

// The default set is what SelectValidSet returns when no set in the catalogue suits the item.
constexpr WargearItemDef WeaponDef(std::string_view id, ItemSlot slot, ItemSubType subType) {
    return {.id = id, .slot = slot, .subType = subType, .weapon = true, .defaultSetId = "WT1"};
}

// The rectangle is in pixels of an atlas with sides of kAtlasSide. The one for Shield, for
// example, starts at x = 850 and is 174 wide, so it ends exactly at 1024.
constexpr WargearItemDef LiveryDef(std::string_view id, ItemSlot slot, ItemSubType subType,
                                   WargearItemDef::AtlasRect rect) {
    return {.id = id, .slot = slot, .subType = subType, .liveryItem = true, .defaultSetId = "LC1", .uvRect = rect};
}

// Kept for a run only, since the unlock flags are the player's.
struct ItemDefTable {
    // Row n must describe the sub-type with the value n, because UpdateItemSubTypeUnlocking
    // indexes the table by ItemSubType. The order within a slot matters too: searches that leave
    // the sub-type open take the first or the last row that fits.
    std::array<WargearItemDef, static_cast<size_t>(ItemSubType::Count)> defs = {{
        WeaponDef("Rendblade", ItemSlot::Weapon_Melee, ItemSubType::Rendblade),
        WeaponDef("PowerFist", ItemSlot::Weapon_Melee, ItemSubType::PowerFist),
        WeaponDef("Brennet", ItemSlot::Weapon_Gun, ItemSubType::Brennet),
        WeaponDef("Scorva", ItemSlot::Weapon_Gun, ItemSubType::Scorva),
        WeaponDef("BattleCannon", ItemSlot::Weapon_Cannon, ItemSubType::BattleCannon),
        WeaponDef("ThermalCannon", ItemSlot::Weapon_Cannon, ItemSubType::ThermalCannon),
        WeaponDef("GatlingCannon", ItemSlot::Weapon_Cannon, ItemSubType::GatlingCannon),
        WeaponDef("Rockets", ItemSlot::Weapon_Carapace, ItemSubType::RocketLauncher),
        WeaponDef("Missiles", ItemSlot::Weapon_Carapace, ItemSubType::MissileLauncher),
        WeaponDef("AutoCannon", ItemSlot::Weapon_Carapace, ItemSubType::AutoCannon),
        {.id = "Helm", .slot = ItemSlot::Helm, .subType = ItemSubType::Helm, .defaultSetId = "AT1"},
        LiveryDef("Shield", ItemSlot::Shield, ItemSubType::Shield, {850, 0, 174, 425}),
        LiveryDef("Carapace", ItemSlot::Carapace, ItemSubType::Carapace, {0, 414, 620, 610}),
        LiveryDef("Pauldrons", ItemSlot::Pauldrons, ItemSubType::Pauldrons, {620, 414, 404, 610}),
        LiveryDef("Chest", ItemSlot::Chest, ItemSubType::Chest, {390, 0, 460, 416}),
        LiveryDef("Legs", ItemSlot::Legs, ItemSubType::Legs, {0, 0, 390, 414}),
        WeaponDef("LightningCannon", ItemSlot::Weapon_Cannon, ItemSubType::LightningCannon),
        WeaponDef("Rovededu", ItemSlot::Weapon_Gun, ItemSubType::Rovededu),
    }};
};

// The melee weapon has two rows because its upper and lower parts hang on different objects, the
// forearm and the hand.
constexpr WargearAttachmentDef kAttachmentDefs[] = {
    {"Weapon_Gun", "SmallGunAttach"},
    {"Weapon_Cannon", "RightHandFix"},
    {"Weapon_Carapace", "CarapaceWeaponAttach"},
    {"Weapon_Melee_Upper", "LeftForeArm"},
    {"Weapon_Melee_Lower", "LeftHand"},
    {"Armor_Helm", "Head"},
};

// Its shared_ptr keeps the catalogue alive for the run; GetInstance gives out only a plain
// pointer.
struct LoadedCatalogue {
    std::shared_ptr<WargearDatabase> database = Assets::Load<WargearDatabase>("Wargear/WargearDatabase");
};

// A sub-type of None fits any definition of the slot, but the slot itself must always match.
bool DefFits(const WargearItemDef& def, ItemSlot slot, ItemSubType subType) {
    return def.slot == slot && (subType == ItemSubType::None || def.subType == subType);
}

// One with empty ids when none fits.
WargearItemDef LastFittingDef(ItemSlot slot, ItemSubType subType) {
    // Goes backwards, so with an open sub-type the last row of the slot wins: Weapon_Cannon with
    // None gives LightningCannon here, but BattleCannon in FindItemDef.
    for (const WargearItemDef& def : WargearDatabase::GetItemDefs() | std::views::reverse)
        if (DefFits(def, slot, subType)) return def;
    return {};
}

// Looks for the id anywhere in the listed names, so variants count too: "Helm" and "Helm_B" make 2
// for "Helm". DoesItemExist, by contrast, wants the exact id.
int CountModelsOf(const WargearSetData& set, std::string_view itemId) {
    return static_cast<int>(std::ranges::count_if(
        set.m_items, [&](const std::string& listed) { return listed.find(itemId) != std::string::npos; }));
}

std::shared_ptr<Texture> LoadThumbnailFrom(std::string_view folder, const auto* entry) {
    return entry ? Assets::Load<Texture>(fmt::format("{0}/{1}", folder, entry->m_thumbnailFileName)) : nullptr;
}

// Runs from black to the full colour at the knee, then on towards the highlight. For paint, pixel
// 110 is half the colour (110 / 220), pixel 220 is the colour itself, and pixel 255 is 35/36 of
// the way to a highlight that is a quarter white. For trim the colour is reached at 180 already,
// and the highlight is half white.
std::shared_ptr<Texture> MakeColorRamp(Color color, WargearColorUsage usage) {
    constexpr int kLength = 256;
    const bool metal = usage == WargearColorUsage::Trim;  // it shines sooner and whiter than paint
    const int knee = metal ? 180 : 220;
    const Color highlight = Math::Lerp(color, Color::White(), metal ? 0.5f : 0.25f);

    auto ramp = Texture::Create(kLength, 1);
    for (int i = 0; i < kLength; ++i) {
        const Color shade = i < knee ? Math::Lerp(Color::Black(), color, static_cast<float>(i) / knee)
                                     : Math::Lerp(color, highlight, static_cast<float>(i - knee) / (kLength - knee));
        ramp->SetPixel(i, 0, Color32::From(shade));
    }
    return ramp;
}

}  // namespace

void WargearDatabase::Describe(Fields<WargearDatabase>& f) {
    f.Base<DataAsset>();
    FIELD(m_sets);
    FIELD(m_liveries);
    FIELD(m_itemSlotMaterials);
    FIELD(m_vezidiverodItemSlotMaterials);
    FIELD(m_ostrevanKnightItemSlotMaterials);
    FIELD(m_colorsPrimary);
    FIELD(m_colorsTrim);
    FIELD(m_colorsSecondary);
    FIELD(m_emblemOverlays);
    FIELD(m_checkerboardTexture);
    FIELD(m_plainBlackTexture);
    FIELD(m_simpleBlitMtl);
    FIELD(m_maskedColourizeMtl);
    FIELD(m_emblemsAndPatternMtl);
    FIELD(m_orangeGlowMat);
    FIELD(m_orangeEyesMat);
    FIELD(m_blueGlowMat);
    FIELD(m_blueEyesMat);
    FIELD(m_greenGlowMat);
    FIELD(m_greenEyesMat);
    FIELD(m_purpleGlowMat);
    FIELD(m_purpleEyesMat);
}

// Afterwards each list has exactly one entry per slot, None included. A list of the wrong length
// is emptied as a whole, not padded, since its entries could no longer be matched to slots.
void WargearDatabase::OnLoaded() {
    for (MaterialList* list :
         {&m_itemSlotMaterials, &m_vezidiverodItemSlotMaterials, &m_ostrevanKnightItemSlotMaterials})
        if (list->size() != kNumItemSlots) list->assign(kNumItemSlots, nullptr);
}

// Null when the asset did not load, so callers such as ReadMeshType test it. The pointer belongs
// to the run and must not be kept beyond it.
WargearDatabase* WargearDatabase::GetInstance() { return PerRun<LoadedCatalogue>().database.get(); }

std::span<const WargearItemDef> WargearDatabase::GetItemDefs() { return PerRun<ItemDefTable>().defs; }

// The index is signed and tested at both ends, so -1 gives null.
const WargearItemDef* WargearDatabase::GetItemDef(int index) {
    return index >= 0 && index < std::ssize(GetItemDefs()) ? &GetItemDefs()[index] : nullptr;
}

const WargearItemDef* WargearDatabase::FindItemDef(std::string_view id) {
    for (const WargearItemDef& def : GetItemDefs())
        if (def.id == id) return &def;
    return nullptr;
}

// Takes the first row that fits, which matters only when the sub-type is None.
const WargearItemDef* WargearDatabase::FindItemDef(ItemSlot slot, ItemSubType subType) {
    for (const WargearItemDef& def : GetItemDefs())
        if (DefFits(def, slot, subType)) return &def;
    return nullptr;
}

std::span<const WargearAttachmentDef> WargearDatabase::GetAttachmentDefs() { return kAttachmentDefs; }

const WargearAttachmentDef* WargearDatabase::FindAttachmentDef(std::string_view id) {
    for (const WargearAttachmentDef& def : kAttachmentDefs)
        if (def.id == id) return &def;
    return nullptr;
}

// Refreshes both flags of each definition, then may overrule one of them for the Rendblade. Call
// it again after an unlock or a change of mission, as nothing here does so by itself.
void WargearDatabase::UpdateItemSubTypeUnlocking(bool checkRendblade) {
    GameData& data = GameData::GetInstance();
    const bool fullCrafting = GameDataUnlocking::IsFullCraftingAvailable();
    auto& defs = PerRun<ItemDefTable>().defs;
    for (WargearItemDef& def : defs) {
        def.unlocked = data.IsItemSubTypeUnlockedForCrafting(def.subType);
        def.availableForCrafting = fullCrafting && def.unlocked;
    }

    const int mission = UIActions_Missions::GetSelectedMissionIndex();
    // A negative index means that no mission is selected; the flags from the loop then stand.
    if (!checkRendblade || mission < 0) return;
    const GameDataLevel* level = data.GetLevel(mission);
    // Overrules the loop in both directions. In the lesson mission the Rendblade can be crafted
    // even without full crafting; in any other mission it cannot, even when it is unlocked. An
    // index without a level counts as another mission.
    defs[static_cast<size_t>(ItemSubType::Rendblade)].availableForCrafting =
        level && level->GetID() == kRendbladeLessonMission;
}

std::vector<ItemSubType> WargearDatabase::GetUnlockedItemSubTypes() {
    std::vector<ItemSubType> subTypes;
    for (const WargearItemDef& def : GetItemDefs())
        if (def.unlocked) subTypes.push_back(def.subType);
    return subTypes;
}

// Asks GameData directly, so it is up to date even when the flags that GetUnlockedItemSubTypes
// reads are not.
std::vector<ItemSubType> WargearDatabase::GetUnlockedForCraftingItemSubTypes() {
    std::vector<ItemSubType> subTypes;
    for (const WargearItemDef& def : GetItemDefs())
        if (GameData::GetInstance().IsItemSubTypeUnlockedForCrafting(def.subType)) subTypes.push_back(def.subType);
    return subTypes;
}

// The set id is both the folder and the start of the file name: "AT1" and "Helm" give
// "Wargear/WargearItems/AT1/AT1_Helm".
std::string WargearDatabase::GetWargearItemTemplateFilename(std::string_view setId, std::string_view itemId) {
    return fmt::format("{0}/{1}/{2}_{3}", "Wargear/WargearItems", setId, setId, itemId);
}

std::string WargearDatabase::GetWargearLiveryResourceFileName(std::string_view fileName) {
    return fmt::format("{}/{}", GetWargearLiveryBaseResourcePath(), fileName);
}

std::shared_ptr<Texture> WargearDatabase::LoadEmblemThumbnail(const WargearTextureListEntry* entry) {
    return LoadThumbnailFrom(GetWargearEmblemsBaseResourcePath(), entry);
}

std::shared_ptr<Texture> WargearDatabase::LoadPatternThumbnail(const WargearTextureListEntry* entry) {
    return LoadThumbnailFrom(GetWargearLiveryBaseResourcePath(), entry);
}

std::shared_ptr<Texture> WargearDatabase::LoadLiveryThumbnail(const WargearLiveryData* livery) {
    return LoadThumbnailFrom(GetWargearLiveryBaseResourcePath(), livery);
}

void WargearDatabase::AddSet(const WargearSet& set) { m_sets.push_back(set.RescanData()); }

// Takes in hidden objects as well. Entries are appended without a look at the ids already there,
// so a second call on the same root lists everything twice.
void WargearDatabase::AddAuthoredBelow(const SceneObject& root) {
    for (const WargearSet* set : root.GetAllBelow<WargearSet>(Hidden::Include)) AddSet(*set);
    for (const WargearLivery* livery : root.GetAllBelow<WargearLivery>(Hidden::Include))
        m_liveries.push_back(livery->m_data);
}

// Counts models, not distinct items: an id listed by three sets adds 3.
int WargearDatabase::GetNumItems() const {
    int count = 0;
    for (const WargearSetData& set : m_sets) count += static_cast<int>(set.m_items.size());
    return count;
}

// Set and item must match in the same entry of m_sets; an item found only under another set id
// does not count.
bool WargearDatabase::DoesItemExist(std::string_view itemId, std::string_view setId) const {
    return std::ranges::any_of(m_sets, [&](const WargearSetData& set) {
        return set.m_setId == setId && std::ranges::count(set.m_items, itemId) > 0;
    });
}

// With a sub-type of None, only the last definition of the slot is tested, as in SelectValidSet.
bool WargearDatabase::IsSetValid(std::string_view setId, ItemSlot slot, ItemSubType subType) const {
    const std::string_view itemId = LastFittingDef(slot, subType).id;
    return std::ranges::any_of(
        m_sets, [&](const WargearSetData& set) { return set.m_setId == setId && CountModelsOf(set, itemId) > 0; });
}

std::string WargearDatabase::SelectValidSet(ItemSlot slot, ItemSubType subType, ItemQuality, int level,
                                            ZRRandom& seededRNG) const {
    const WargearItemDef def = LastFittingDef(slot, subType);
    std::vector<const WargearSetData*> candidates;
    // Each set goes in once per matching model, which weights the draw: a set with one and a set
    // with three fill four places, three of them the second's. A count of 0 adds nothing, and that
    // is how sets without a model for the item drop out.
    for (const WargearSetData& set : m_sets)
        if (!set.m_namedItemsOnly && level >= set.m_minLevel && level <= set.m_maxLevel)
            candidates.insert(candidates.end(), CountModelsOf(set, def.id), &set);
    // Returns before the draw, so in this case the seeded generator is not used at all.
    if (candidates.empty()) return std::string(def.defaultSetId);
    return PickOne(candidates, seededRNG)->m_setId;
}

// Searches m_liveries alone; the customisable livery is a member of its own and is not looked at.
// Null for an unknown id, with no fallback.
const WargearLiveryData* WargearDatabase::GetLivery(std::string_view id) const {
    return WargearLookUps::Find(m_liveries, id);
}

std::vector<const WargearLiveryData*> WargearDatabase::GetLiveriesForCustomisationScreen() const {
    // The customisable livery is always offered, but the sort at the end decides its place. Of the
    // others, those of type ItemSet are left out even when they are not hidden.
    std::vector<const WargearLiveryData*> offered = {&m_customisableLivery};
    for (const WargearLiveryData& livery : m_liveries)
        if (!livery.m_hidden && livery.m_type == WargearLiveryType::Premium) offered.push_back(&livery);
    return GetSortedLiveriesList(std::move(offered));
}

const WargearTextureListEntry* WargearDatabase::GetEmblem(std::string_view id) const {
    return WargearLookUps::FindOrFirst(m_emblemOverlays, id);
}

const WargearTextureListEntry* WargearDatabase::GetRandomEmblem() const {
    return WargearLookUps::RandomUnlocked(m_emblemOverlays);
}

// Primary leaves the switch for the return at the end, so a value outside the enum gets the
// primary palette too.
const std::vector<WargearColor>& WargearDatabase::GetPalette(WargearColorUsage usage) const {
    switch (usage) {
    case WargearColorUsage::Trim: return m_colorsTrim;
    case WargearColorUsage::Secondary: return m_colorsSecondary;
    case WargearColorUsage::Primary: break;
    }
    return m_colorsPrimary;
}

const WargearColor* WargearDatabase::GetWargearColor(WargearColorUsage usage, std::string_view id) const {
    return WargearLookUps::Find(GetPalette(usage), id);
}

// The first colour of a palette is its default, so the order in the asset matters. An empty
// palette gives an empty id.
std::string WargearDatabase::GetDefaultColor(WargearColorUsage usage) const {
    return GetPalette(usage).empty() ? "" : GetPalette(usage).front().m_id;
}

const WargearColor* WargearDatabase::GetRandomColor(WargearColorUsage usage) const {
    return WargearLookUps::RandomUnlocked(GetPalette(usage));
}

const WargearColor* WargearDatabase::GetRandomDropColor(WargearColorUsage usage, ZRRandom& seededRNG) const {
    std::vector<const WargearColor*> colors = WargearLookUps::Unlocked(GetPalette(usage));
    std::erase_if(colors, [](const WargearColor* color) { return !color->m_validForLoot; });
    // Called before the test for an empty list, so the number of calls on the generator does not
    // depend on what the player has unlocked. The result is used as an index, so the upper bound
    // has to be exclusive.
    const int drawn = seededRNG.Range(0, static_cast<int>(colors.size()));
    return colors.empty() ? nullptr : colors[drawn];
}

std::shared_ptr<Texture> WargearDatabase::GetColorGradient(WargearColorUsage usage, std::string_view colorId) {
    for (GradientCacheEntry& entry : m_gradientCache) {
        // The usage is part of the key because one id may stand in several palettes, and trim gets
        // a different ramp from paint. Places without a gradient are skipped, whatever id they
        // hold.
        if (!entry.gradient || entry.usage != usage || entry.id != colorId) continue;
        entry.lastUsed = Time::UnscaledNow();
        return entry.gradient;
    }
    const WargearColor* color = GetWargearColor(usage, colorId);
    if (!color) return nullptr;
    // An authored gradient is returned as it is and takes up no place in the cache, which holds
    // only ramps made here.
    if (color->m_gradientTex) return color->m_gradientTex;

    // Empty places sort before filled ones, since false is less than true, and filled ones by
    // their last use. With uses at 5, 3 and 9 the place from 3 is given up, but an empty one would
    // go first. The search runs backwards, so a tie goes to the later place.
    GradientCacheEntry& idlest = *std::ranges::min_element(
        m_gradientCache.rbegin(), m_gradientCache.rend(), {},
        [](const GradientCacheEntry& entry) { return std::pair(entry.gradient != nullptr, entry.lastUsed); });
    // Callers that still hold the replaced ramp keep it alive through their shared_ptr; only the
    // cache lets go of it.
    idlest = {color->m_id, usage, MakeColorRamp(color->m_uiColor, usage), Time::UnscaledNow()};
    return idlest.gradient;
}

std::vector<const WargearColor*> WargearDatabase::GetSortedPalette(WargearColorUsage usage) const {
    return WargearLookUps::SortedByUnlock(WargearLookUps::All(GetPalette(usage)));
}

// The result points into the list passed in, so that list must outlive it and stay unchanged.
std::vector<const WargearTextureListEntry*> WargearDatabase::GetSortedTextureList(
    const std::vector<WargearTextureListEntry>& list) {
    return WargearLookUps::SortedByUnlock(WargearLookUps::All(list));
}

std::vector<const WargearLiveryData*> WargearDatabase::GetSortedLiveriesList(
    std::vector<const WargearLiveryData*> list) {
    return WargearLookUps::SortedByUnlock(std::move(list));
}

// Two meshes share the Vezidiverod list. None has no materials and gives null, which callers have
// to expect.
const WargearDatabase::MaterialList* WargearDatabase::GetItemSlotMaterials(KnightModel::MeshType meshType) const {
    switch (meshType) {
    case KnightModel::MeshType::ZerazoduRadove: return &m_itemSlotMaterials;
    case KnightModel::MeshType::VezidIverod:
    case KnightModel::MeshType::VardrethKnight: return &m_vezidiverodItemSlotMaterials;
    case KnightModel::MeshType::OstrevanKnight: return &m_ostrevanKnightItemSlotMaterials;
    case KnightModel::MeshType::None: break;
    }
    return nullptr;
}
