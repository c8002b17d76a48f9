// A KnightState as it travels between players: Base64 of an XML document. Nothing that arrives in it is trusted.

#include <algorithm>
#include <cctype>

#include "engine/core/LetterCase.h"
#include "engine/text/Utf8.h"
#include "game/foundation/data/Base64.h"
#include "game/foundation/data/XmlUtil.h"
#include "game/gamedata/hub/GameDataLevelling.h"
#include "game/items/InventoryItem.h"
#include "game/items/generation/ItemGenerator.h"
#include "game/items/knight/KnightState.h"
#include "game/items/knight/WargearDatabase.h"

namespace {

// Measured before decoding, so it also bounds the work that follows: four characters of Base64
// hold three bytes, so 65,536 characters give at most 49,152 bytes of XML.
constexpr size_t kLongestKnightText = 64 * 1024;  // characters; an honest knight has some 8,000
constexpr float kHighestStat = 1'000'000;         // over ten times the most that the generators make
constexpr size_t kLongestKnightName = 32;         // characters

// Both ReadReceivedSlot and the last check in DeserialiseFromBase64EncodedXML ask this, so a slot
// made optional here is optional in both.
bool MayBeEmpty(ItemSlot slot) { return slot == ItemSlot::Weapon_Carapace; }

// A set id becomes part of a model's path. Ids that this version's catalogue lacks still pass.
void DropUnlessPlainId(pugi::xml_attribute id) {
    // Takes an unsigned char because std::isalnum is undefined for negative values, which bytes
    // above 127 become as a signed char.
    const auto isPlain = [](unsigned char c) { return std::isalnum(c) || c == '_' || c == '-'; };
    // A bad id is emptied and the knight is still read: "AT1" stays, "../AT1" becomes "". A
    // missing attribute reads as empty text, which passes and is left alone.
    if (!std::ranges::all_of(std::string_view(id.value()), isPlain)) id.set_value("");
}

bool ParseKnightText(std::string_view text, pugi::xml_document& document) {
    if (text.size() > kLongestKnightText) return false;
    const auto bytes = Base64::Decode(text);
    if (!bytes) return false;
    const std::string xml = Utf8::Encode(Utf8::Decode(*bytes));
    // By default pugixml skips a document type without a trace, so parse_doctype is needed for the
    // search below to find one. load_buffer copies its input, which lets `document` outlive `xml`.
    if (!document.load_buffer(xml.data(), xml.size(), pugi::parse_default | pugi::parse_doctype, pugi::encoding_utf8))
        return false;
    // Only a document type can declare entities, and no knight has one.
    return !document.find_child([](pugi::xml_node node) { return node.type() == pugi::node_doctype; });
}

// Tries the sources from newest to oldest and stops at the first that is filled in. With no
// knightModelMesh and a flag of "True", the result is VezidIverod, whatever the livery says.
KnightModel::MeshType ReadMeshType(pugi::xml_node customisation, std::string_view specialLivery) {
    using enum KnightModel::MeshType;
    if (!XmlUtil::GetString(customisation, "knightModelMesh").empty())
        return XmlUtil::GetEnum(customisation, "knightModelMesh", ZerazoduRadove);
    // Older versions said it in this way, and the oldest not at all.
    if (const std::string flag = XmlUtil::GetString(customisation, "hasVezidIverodLivery"); !flag.empty())
        return LowerCase(flag) == "true" ? VezidIverod : ZerazoduRadove;
    // Last resort: the mesh that goes with the special livery. No catalogue, no livery or an
    // unknown id all end in ZerazoduRadove.
    const WargearDatabase* database = WargearDatabase::GetInstance();
    const WargearLiveryData* livery = database && !specialLivery.empty() ? database->GetLivery(specialLivery) : nullptr;
    return livery ? livery->m_knightModelMeshType : ZerazoduRadove;
}

// Armour is known by its slot alone, and older versions gave it no sub-type.
bool CanBeWornIn(const InventoryItem& item, ItemSlot slot) {
    // The slot that the item names must be the one it was sent in, and the slot of its sub-type
    // must agree as well. An item that calls itself Weapon_Melee with the sub-type Brennet fails
    // on the second test, as Brennet belongs to Weapon_Gun.
    if (item.IsCrate() || item.GetSlot() != slot) return false;
    const WargearItemDef* def = WargearDatabase::GetItemDef(item.GetSubType());
    return def ? def->slot == slot : !item.IsWeapon();
}

// In per cent: what the statistics for matches come to on an item of this level and quality. With more, a rival would
// be stronger than the gear score by which the player chose them.
float HighestPVPSum(const InventoryItem& item) {
    // A sum may pass the budget by one per cent before it is scaled down, so small rounding
    // differences change nothing.
    constexpr float kRoundingMargin = 1.01f;
    const float worth = GameDataLevelling::GetItemScalingData(item.GetLevel()).fPlayerDmgOnOpponentMultToPercentage;
    // Turns budget points into per cent. With a budget of 200 and a divisor of 10, for example,
    // the limit is 200 * 1.01 / 10 = 20.2.
    return ItemGenerator::GetItemPVPBudget(item.GetLevel(), item.GetQuality()) * kRoundingMargin /
           (worth * ItemStats::kHundredthsOfAPercent);  // the other three are worth the same
}

ItemPtr ReadReceivedItem(pugi::xml_node element, ItemSlot slot) {
    // Has to come before LoadFromXml, which reads this same element.
    for (const char* id : {"icon", "set", "originalSet"}) DropUnlessPlainId(element.child("Appearance").attribute(id));
    auto item = std::make_shared<InventoryItem>();
    if (!item->LoadFromXml(element) || !item->GetStats() || !CanBeWornIn(*item, slot)) return nullptr;

    ItemStats& stats = *item->GetStats();
    // Limits the single values first, so that the sum below is made of limited figures.
    stats.LimitValues(kHighestStat);
    float* const pvpStats[] = {&stats.m_fMultiplayerOpponentDmgMultiplier, &stats.m_fMultiplayerOpponentDmgResistance,
                               &stats.m_fMultiplayerFuryBuildupMultiplier, &stats.m_fMultiplayerFuryBuildupResistance};
    float sum = 0;
    for (const float* stat : pvpStats) sum += *stat;
    // Never below 1, so weak items are not raised. A sum of 30 against a limit of 20 gives 1.5,
    // and a stat of 12 becomes 8; all four shrink alike and keep their proportions.
    const float excess = std::max(1.f, sum / HighestPVPSum(*item));
    for (float* stat : pvpStats) *stat /= excess;
    return item;
}

bool ReadReceivedSlot(pugi::xml_node element, KnightState& knight) {
    // None is the fallback for an id that is missing or unknown, and it is no worn slot, so one
    // test covers these cases.
    const ItemSlot id = XmlUtil::GetEnum(element, "id", ItemSlot::None);
    if (id == ItemSlot::None) return false;

    KnightStateSlot& slot = knight.GetSlot(id);
    const pugi::xml_node item = element.child("Item");
    slot.m_item = item ? ReadReceivedItem(item, id) : nullptr;
    // An Item element that cannot be used fails in every slot, even the optional one; only leaving
    // the element out counts as empty.
    if (!slot.m_item && (item || !MayBeEmpty(id))) return false;

    DropUnlessPlainId(element.attribute("setID"));
    slot.m_colA = XmlUtil::GetString(element, "primaryColor");
    slot.m_colB = XmlUtil::GetString(element, "secondaryColor");
    slot.m_strSetID = XmlUtil::GetString(element, "setID");
    slot.m_ePaintState = XmlUtil::GetEnum(element, "paintState", ItemPaintState::Unpainted);
    return true;
}

}  // namespace

std::string KnightState::SerialiseAsBase64EncodedXML() {
    // Changes the paint of this knight's own slots before they are written, which is why the
    // method is not const.
    ApplyAutomatedColoring();
    pugi::xml_document document;
    pugi::xml_node root = document.append_child("KnightState");

    const pugi::xml_node knight = root.append_child("Knight");
    XmlUtil::SetString(knight, "displayName", m_knightName);
    XmlUtil::SetInt(knight, "level", m_level);

    const pugi::xml_node customisation = root.append_child("Customisation");
    for (const auto& [name, id] : kKnightWideLook) XmlUtil::SetString(customisation, name, this->*id);
    XmlUtil::SetEnum(customisation, "knightModelMesh", m_knightMesh);

    // Each worn slot gets an element, with or without an item. An empty one just lacks the Item
    // child, which ReadReceivedSlot accepts for the carapace weapon.
    for (const ItemSlot id : kWornSlots) {
        const KnightStateSlot& slot = GetSlot(id);
        pugi::xml_node element = root.append_child("Slot");
        XmlUtil::SetEnum(element, "id", id);
        XmlUtil::SetString(element, "primaryColor", slot.m_colA);
        XmlUtil::SetString(element, "secondaryColor", slot.m_colB);
        XmlUtil::SetString(element, "setID", slot.m_strSetID);
        XmlUtil::SetEnum(element, "paintState", slot.m_ePaintState);
        if (slot.m_item) slot.m_item->SaveToXml(element.append_child("Item"));
    }
    return Base64::Encode(XmlUtil::ToCompactText(document));
}

bool KnightState::DeserialiseFromBase64EncodedXML(std::string_view knightProfileAsBase64EncodedXML) {
    pugi::xml_document document;
    if (!ParseKnightText(knightProfileAsBase64EncodedXML, document)) return false;
    const pugi::xml_node root = document.child("KnightState");
    const pugi::xml_node knight = root.child("Knight");
    const pugi::xml_node customisation = root.child("Customisation");
    if (!knight || !customisation || !root.child("Slot")) return false;

    // Cut between decoding and encoding, so the limit counts characters and cannot split one that
    // takes several bytes.
    m_knightName = Utf8::Encode(Utf8::Decode(XmlUtil::GetString(knight, "displayName")).substr(0, kLongestKnightName));
    m_level = std::clamp(XmlUtil::GetInt(knight, "level", 1), 1, GameDataLevelling::GetPlayerLevelCap());
    for (const auto& [name, id] : kKnightWideLook) this->*id = XmlUtil::GetString(customisation, name);
    // Needs the loop above to have run, since the livery id may decide the mesh.
    m_knightMesh = ReadMeshType(customisation, m_currentSpecialLivery);
    // Both the text and a livery can name None, for which GetItemSlotMaterials has no list.
    if (m_knightMesh == KnightModel::MeshType::None) m_knightMesh = KnightModel::MeshType::ZerazoduRadove;

    // The elements may come in any order, and a later one for the same slot replaces the earlier.
    for (const pugi::xml_node element : root.children("Slot"))
        if (!ReadReceivedSlot(element, *this)) return false;
    // Finds the worn slots for which no element came. Items left from an earlier use of this
    // object would hide such a gap, hence the need for a fresh state.
    return std::ranges::all_of(kWornSlots, [this](ItemSlot slot) { return GetEquippedItem(slot) || MayBeEmpty(slot); });
}
