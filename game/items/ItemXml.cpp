// The XML form of InventoryItem and ItemStats. The writer leaves out whatever equals the reader's default.

#include <algorithm>

#include "game/foundation/data/XmlUtil.h"
#include "game/gamedata/hub/GameDataLevelling.h"
#include "game/items/InventoryItem.h"

namespace {

// Ties an attribute to its field, so that one table drives saving, loading and limiting. A new
// float statistic needs a row here, or it is neither written nor read back. The names are the
// stored format: after a rename, older saves would no longer supply that value.
struct StatAttribute {
    const char* name;
    float ItemStats::*value;
};

// In the order of writing; "effect" stands before its value.
constexpr StatAttribute kStatAttributes[] = {
    {"strength", &ItemStats::m_fStrength},
    {"toughness", &ItemStats::m_fToughness},
    {"critchance", &ItemStats::m_fCritChance},
    {"critdamage", &ItemStats::m_fCritDamage},
    {"pvpOpponentDmgMult", &ItemStats::m_fMultiplayerOpponentDmgMultiplier},
    {"pvpOpponentDmgResist", &ItemStats::m_fMultiplayerOpponentDmgResistance},
    {"pvpFuryBuildupMult", &ItemStats::m_fMultiplayerFuryBuildupMultiplier},
    {"pvpFuryBuildupResist", &ItemStats::m_fMultiplayerFuryBuildupResistance},
    {"effectval", &ItemStats::m_fEffectValue},
    {"weapondamage", &ItemStats::m_fWeaponDamage},
    {"capacity", &ItemStats::m_fWeaponCapacity},
    {"attackrate", &ItemStats::m_fAttackRate},
    {"reloadrate", &ItemStats::m_fReloadRate},
    {"blastradius", &ItemStats::m_fBlastRadius},
    {"block", &ItemStats::m_fBlockPercent},
};

// Writes only true, since the reader takes a missing flag as false.
void WriteIfSet(pugi::xml_node element, const char* name, bool flag) {
    if (flag) XmlUtil::SetBool(element, name, true);
}

void WriteIfSet(pugi::xml_node element, const char* name, const std::string& text) {
    if (!text.empty()) XmlUtil::SetString(element, name, text);
}

// Call this once the attributes of the element are written, because it looks at nothing else. The
// handle must not be used afterwards. When loading, pugixml gives an empty handle for the dropped
// child, and reading from that yields the defaults.
void DropIfBare(pugi::xml_node element) {
    if (!element.first_attribute()) element.parent().remove_child(element);
}

}  // namespace

void ItemStats::SaveToXml(pugi::xml_node xmlStats) const {
    if (m_iLevel != 1) XmlUtil::SetInt(xmlStats, "level", m_iLevel);
    for (const auto& [name, value] : kStatAttributes) {
        // The type is written on its own account, even when its value is 0 and gets no attribute.
        // Comparing member pointers finds the row of the value, which puts the type just before
        // it.
        if (value == &ItemStats::m_fEffectValue && m_eEffectType != EItemEffectType::None)
            XmlUtil::SetEnum(xmlStats, "effect", m_eEffectType);
        if (this->*value != 0) XmlUtil::SetFloat(xmlStats, name, this->*value);
    }
}

void ItemStats::LoadFromXml(pugi::xml_node xmlStats) {
    // A level from outside is forced into range, since scaling data is looked up by it: 0 becomes
    // 1, and anything above the cap becomes the cap.
    m_iLevel = std::clamp(XmlUtil::GetInt(xmlStats, "level", 1), 1, GameDataLevelling::GetItemLevelCap());
    m_eEffectType = XmlUtil::GetEnum(xmlStats, "effect", EItemEffectType::None);
    // Each field in the table is assigned, so a missing attribute also clears what the object held
    // before.
    for (const auto& [name, value] : kStatAttributes) this->*value = XmlUtil::GetFloat(xmlStats, name);
}

// With a limit of 100, 250 becomes 100 and -5 becomes 0. The limit must not be negative, as
// std::clamp needs its bounds in order. The type of the effect stays as it is.
void ItemStats::LimitValues(float highest) {
    for (const auto& [name, value] : kStatAttributes) this->*value = std::clamp(this->*value, 0.f, highest);
}

void InventoryItem::SaveToXml(pugi::xml_node xmlItem) const {
    // These three are written even at their defaults, unlike the rest.
    XmlUtil::SetEnum(xmlItem, "slot", m_eSlot);
    XmlUtil::SetEnum(xmlItem, "quality", m_eQuality);
    XmlUtil::SetEnum(xmlItem, "subtype", m_subType);
    WriteIfSet(xmlItem, "itemid", m_strItemID);

    // The element is added before it is known whether anything goes in, and DropIfBare takes it
    // away again if not. Name and Appearance work the same way.
    const pugi::xml_node state = xmlItem.append_child("State");
    WriteIfSet(state, "equipped", m_bEquipped);
    WriteIfSet(state, "crate", m_bCrate);
    WriteIfSet(state, "pvpCrate", m_bIsPVPCrate);
    WriteIfSet(state, "alreadyGen", m_bAlreadyGenerated);
    WriteIfSet(state, "new", m_bNew);
    if (m_upgrades > 0) XmlUtil::SetInt(state, "upgrades", m_upgrades);
    DropIfBare(state);

    const pugi::xml_node name = xmlItem.append_child("Name");
    WriteIfSet(name, "main", m_strNameID);
    WriteIfSet(name, "prefix", m_strNamePrefixID);
    WriteIfSet(name, "suffix", m_strNameSuffixID);
    DropIfBare(name);

    const pugi::xml_node appearance = xmlItem.append_child("Appearance");
    WriteIfSet(appearance, "icon", m_strIcon);
    WriteIfSet(appearance, "set", m_strSetID);
    WriteIfSet(appearance, "originalSet", m_originalSetID);
    WriteIfSet(appearance, "setBeforeReset", m_setIDBeforeReset);
    WriteIfSet(appearance, "cola", m_strMainColor);
    WriteIfSet(appearance, "colb", m_strSecondaryColor);
    if (m_ePaintState != ItemPaintState::Unpainted) XmlUtil::SetEnum(appearance, "paint", m_ePaintState);
    DropIfBare(appearance);

    // This element stays even when bare, because its presence is what tells the reader that the
    // item has statistics. Dropping it would turn a level 1 item with all zeros into one without
    // any.
    if (m_Stats) m_Stats->SaveToXml(xmlItem.append_child("Stats"));
}

// Sets each field it knows from the element or to its default, so an item can be loaded over an
// old one. Missing parts are no failure, and the result is true in each case.
bool InventoryItem::LoadFromXml(pugi::xml_node xmlItem) {
    m_eSlot = XmlUtil::GetEnum(xmlItem, "slot", ItemSlot::None);
    m_eQuality = XmlUtil::GetEnum(xmlItem, "quality", ItemQuality::Common);
    m_subType = XmlUtil::GetEnum(xmlItem, "subtype", ItemSubType::None);
    m_strItemID = XmlUtil::GetString(xmlItem, "itemid");

    const pugi::xml_node state = xmlItem.child("State");
    m_bEquipped = XmlUtil::GetBool(state, "equipped");
    m_bCrate = XmlUtil::GetBool(state, "crate");
    m_bIsPVPCrate = XmlUtil::GetBool(state, "pvpCrate");
    m_bAlreadyGenerated = XmlUtil::GetBool(state, "alreadyGen");
    m_bNew = XmlUtil::GetBool(state, "new");
    // The limit is asked of the item itself, so this stands after its slot, quality, subtype and
    // ID are read. The names and statistics are not loaded yet at this point.
    m_upgrades = std::clamp(XmlUtil::GetInt(state, "upgrades"), 0, GetMaxNumUpgrades());

    const pugi::xml_node name = xmlItem.child("Name");
    m_strNameID = XmlUtil::GetString(name, "main");
    m_strNamePrefixID = XmlUtil::GetString(name, "prefix");
    m_strNameSuffixID = XmlUtil::GetString(name, "suffix");

    const pugi::xml_node appearance = xmlItem.child("Appearance");
    m_strIcon = XmlUtil::GetString(appearance, "icon");
    m_strSetID = XmlUtil::GetString(appearance, "set");
    m_originalSetID = XmlUtil::GetString(appearance, "originalSet");
    m_setIDBeforeReset = XmlUtil::GetString(appearance, "setBeforeReset");
    m_strMainColor = XmlUtil::GetString(appearance, "cola");
    m_strSecondaryColor = XmlUtil::GetString(appearance, "colb");
    m_ePaintState = XmlUtil::GetEnum(appearance, "paint", ItemPaintState::Unpainted);

    // Clears old statistics first, so that an element without any leaves the item with none.
    m_Stats.reset();
    if (const pugi::xml_node stats = xmlItem.child("Stats")) m_Stats.emplace().LoadFromXml(stats);
    if (m_Stats && m_subType == ItemSubType::AutoCannon) m_Stats->m_fAttackRate = 0;  // older versions promised one
    return true;
}

// The name of the root has to match the one FromXmlText looks for.
std::string InventoryItem::ToXmlText() const {
    pugi::xml_document document;
    SaveToXml(document.append_child("Item"));
    return XmlUtil::ToCompactText(document);
}

ItemPtr InventoryItem::FromXmlText(std::string_view text) {
    pugi::xml_document document;
    // The length is passed along, so the text needs no terminating zero. Text that does not parse
    // gives null, as does a document without an Item root, so callers must test the result.
    if (!document.load_buffer(text.data(), text.size(), pugi::parse_default, pugi::encoding_utf8)) return nullptr;
    const pugi::xml_node element = document.child("Item");
    if (!element) return nullptr;
    auto item = std::make_shared<InventoryItem>();
    item->LoadFromXml(element);
    return item;
}
