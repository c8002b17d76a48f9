/*
 * Checks what a KnightState does with its slots: it sums their items into PlayerStats, paints
 * them, saves the paint scheme under keys and travels as XML inside Base64. The tests of the wire
 * form mostly take the text of one armed knight, change a piece of it and hand it to the reader,
 * which either refuses it or yields a knight whose values are then examined. Items and liveries
 * come from the WargearDatabase, so a test that arms a knight builds a TestWorld or ItemWorld
 * first. The last two tests use generated input with fixed seeds, so a failure can be repeated.
 */
#include <gtest/gtest.h>

#include "game/foundation/data/Base64.h"
#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/items/PlayerStats.h"
#include "game/items/generation/ItemGenerator.h"
#include "tests/support/Damage.h"
#include "tests/support/ItemWorld.h"

namespace {

using Mesh = KnightModel::MeshType;

// In every slot but the carapace weapon's.
KnightState ArmedKnight() {
    KnightState knight;
    for (const ItemSlot slot : kWornSlots) {
        if (slot == ItemSlot::Weapon_Carapace) continue;
        const ItemPtr item =
            MakeItem(WargearDatabase::FindItemDef(slot)->subType,
                     {.m_iLevel = 7, .m_fStrength = 2.5f, .m_fMultiplayerOpponentDmgResistance = 0.25f});
        // Set before the slot is filled, so that the text carries the ID twice: as setID on the
        // slot and as set on the item. The test of the limits changes each of them.
        item->SetSetID("WT1");
        knight.GetSlot(slot).PopulateFromItem(item);
    }
    return knight;
}

std::string ArmedKnightXml() { return Base64::Decode(ArmedKnight().SerialiseAsBase64EncodedXML()).value(); }

// A refused text gives nullopt, so one result shows both the refusal and the values read. The text
// is encoded here, which means that a refusal concerns the XML and not its Base64 form.
std::optional<KnightState> Receive(std::string_view xml) {
    KnightState knight;
    return knight.DeserialiseFromBase64EncodedXML(Base64::Encode(xml)) ? std::optional(knight) : std::nullopt;
}

// The armed knight with the first `from` in its text changed; what comes first there is the helm.
std::optional<KnightState> ReceiveWith(std::string_view from, std::string_view to) {
    // If `from` does not occur, find returns npos and replace throws std::out_of_range. A change
    // in the wire form therefore fails the test instead of letting it run on an unchanged text.
    std::string xml = ArmedKnightXml();
    return Receive(xml.replace(xml.find(from), from.size(), to));
}

}  // namespace

// Fractions of strength are dropped item by item: 10.9 twice counts as 10 + 10 = 20 in the panel,
// where adding first would give 21.8.
TEST(KnightState, SumsItsItemsIntoThePlayersStats) {
    ItemWorld world;
    world.Give(MakeItem(ItemSubType::Helm, {.m_fStrength = 10.9f, .m_fToughness = 40, .m_fCritChance = 250}));
    world.Give(MakeItem(ItemSubType::ThermalCannon,
                        {.m_fStrength = 10.9f, .m_fCritDamage = 1000, .m_fWeaponDamage = 80, .m_fBlastRadius = 450}));
    // The reference is taken once and read again after the shield is given, so new stats have to
    // appear in this same object.
    const PlayerStats& stats = world.data.GetPlayerData().GetStats();
    EXPECT_EQ(PlayerStats::GetInfoPanelText(), "1,300\n40\n30.0%\n20\n15.0%\n7.5%\n60.0%");
    EXPECT_EQ(stats.m_cannonSubtype, ItemSubType::ThermalCannon);
    EXPECT_EQ(stats.m_fCannonDamage, 80);
    // The item holds the radius in hundredths: 450 becomes 4.5. The shield's block of 70 becomes
    // 0.7 in the same way.
    EXPECT_FLOAT_EQ(stats.m_fCannonBlastRadius, 4.5f);
    EXPECT_EQ(stats.m_gunSubtype, ItemSubType::None);
    // Without a shield the block level is 1; with one it is the shield's own level, 6 below.
    EXPECT_EQ(stats.m_iShieldBlockLevel, 1);

    world.Give(MakeItem(ItemSubType::Shield, {.m_iLevel = 6, .m_fBlockPercent = 70}));
    EXPECT_FLOAT_EQ(stats.m_fShieldBlockValue, 0.7f);
    EXPECT_EQ(stats.m_iShieldBlockLevel, 6);
}

TEST(KnightState, TheBoostRaisesHitPointsAndDamage) {
    ItemWorld world;
    world.data.GetConsumables().AddConsumables(EConsumable::BoostKnight, 1);
    // The consumable is added first, then the mission starts, and the stats are worked out last.
    // Both scales must equal the tuning factors themselves, so nothing else may scale them here.
    world.data.GetConsumables().OnMissionStart();
    PlayerStats stats;
    world.knight.RecalcStats(stats);
    EXPECT_FLOAT_EQ(stats.m_fHPScale, CoreValues::Get().Consumables.HPMUL);
    EXPECT_FLOAT_EQ(stats.m_fBaseDamageScale, CoreValues::Get().Consumables.DMGMUL);
}

TEST(KnightState, ResistanceLowersWhatAnOpponentDoes) {
    TestWorld world;
    KnightState knight;
    EXPECT_EQ(knight.CalcMultiplayerDamageTakenFactor(), 1);
    EXPECT_EQ(knight.CalcMultiplayerOpponentFuryGainFactor(), 1);
    // With no values to compare, the spread does not divide by a zero sum but gives this part an
    // even quarter.
    EXPECT_EQ(KnightState::GetPVPStatsSpread(knight.GetPVPStatsPercentages())[2], 0.25f);

    knight.GetSlot(ItemSlot::Helm)
        .PopulateFromItem(MakeItem(ItemSubType::Helm, {.m_fMultiplayerOpponentDmgMultiplier = 10,
                                                       .m_fMultiplayerOpponentDmgResistance = 25,
                                                       .m_fMultiplayerFuryBuildupResistance = 165}));
    // The bonus is a plain percentage, 1 + 10 / 100 = 1.1. Resistance has diminishing returns
    // instead: 25 gives 100 / (100 + 25) = 0.8, not 0.75.
    EXPECT_FLOAT_EQ(knight.CalcTotalMultiplayerOpponentDmgMultiplier(), 1.1f);
    EXPECT_FLOAT_EQ(knight.CalcMultiplayerDamageTakenFactor(), 0.8f);
    // A resistance above 100 still leaves the opponent a tenth of the fury gain.
    EXPECT_FLOAT_EQ(knight.CalcMultiplayerOpponentFuryGainFactor(), 0.1f);
    // The values 10, 25, 0 and 165 add up to 200. Each part gets 0.05, and the other 0.8 is shared
    // in proportion: 0.05 + 0.8 * 10 / 200 = 0.09, and 0.05 + 0.8 * 165 / 200 = 0.71. A part with
    // no value keeps its 0.05.
    const KnightState::PVPStats expected = {0.09f, 0.15f, 0.05f, 0.71f};
    for (size_t i = 0; i < expected.size(); ++i)
        EXPECT_FLOAT_EQ(KnightState::GetPVPStatsSpread(knight.GetPVPStatsPercentages())[i], expected[i]);
}

TEST(KnightState, ASpecialLiveryGoesOnAndComesOff) {
    TestWorld world;
    const WargearDatabase& catalogue = *WargearDatabase::GetInstance();
    KnightState knight = ArmedKnight();
    knight.m_currentEmblem = "emblem_1";
    // The livery takes over the whole look: it chooses the mesh, clears the emblem and colours the
    // slots. The shield gets its secondary colour, but the helm gets "none".
    knight.ApplySpecialLivery("LP47");
    EXPECT_TRUE(knight.IsFullyLiveried());
    EXPECT_EQ(knight.m_knightMesh, Mesh::OstrevanKnight);
    EXPECT_EQ(knight.m_currentEmblem, "");
    EXPECT_EQ(knight.GetSlot(ItemSlot::Shield).m_colB, catalogue.GetLivery("LP47")->m_secondaryCol);
    EXPECT_EQ(knight.GetSlot(ItemSlot::Helm).m_colB, "none");

    knight.ApplySpecialLivery("");
    EXPECT_EQ(knight.m_knightMesh, Mesh::OstrevanKnight);
    // An ID that the catalogue does not know is kept as it came, while the colours fall back to
    // those of LP1.
    knight.ApplySpecialLivery("from a later version");
    EXPECT_EQ(knight.m_currentSpecialLivery, "from a later version");
    EXPECT_EQ(knight.GetCurrentPrimaryColor(ItemSlot::None)->m_id, catalogue.GetLivery("LP1")->m_primaryCol);

    // Leaving the special livery also puts default paint and trim in place, so the knight is not
    // left without colours.
    knight.ApplyCustomisableLivery(false);
    EXPECT_FALSE(knight.HasSpecialLiveryEquipped());
    EXPECT_EQ(knight.GetCurrentPrimaryColor(ItemSlot::None)->m_id, "clerkhall_grey");
    EXPECT_EQ(knight.m_currentTrimColor, "glyphedge_steel");
}

TEST(KnightState, PaintStaysInTheStateUntilItIsApplied) {
    TestWorld world;
    const auto& palette = WargearDatabase::GetInstance()->GetPalette(WargearColorUsage::Primary);
    KnightState knight = ArmedKnight();
    const KnightState before = knight;
    knight.SetPrimaryColor(ItemSlot::Weapon_Carapace, &palette[1]);
    EXPECT_TRUE(knight.IsCustomisationEqualTo(before)) << "that slot is empty";

    // None paints the knight as a whole, so it comes before the single slots; painted last, it
    // would cover the chest's colour.
    knight.SetPrimaryColor(ItemSlot::None, &palette[1]);
    knight.SetPrimaryColor(ItemSlot::Chest, &palette[2]);
    knight.SetSecondaryColor(ItemSlot::Helm, &palette[3]);
    knight.ApplyAutomatedColoring();
    EXPECT_TRUE(knight.IsFullyPainted());
    // One slot with a secondary colour, the helm, is not enough for this to be true.
    EXPECT_FALSE(knight.IsSecondaryColorAssigned());
    EXPECT_FALSE(knight.IsCustomisationEqualTo(before));
    // The slots now differ, so there is no single colour to report for the whole knight and the
    // result is null.
    EXPECT_EQ(knight.GetCurrentPrimaryColor(ItemSlot::None), nullptr);
    EXPECT_EQ(knight.GetCurrentPrimaryColor(ItemSlot::Weapon_Gun), &palette[1]);

    // This refers to the item itself, not to the slot. It stays unpainted until
    // ApplyCustomisationToItems writes the slot's colour to it, here the chest's palette[2].
    const InventoryItem& blade = *knight.GetEquippedItem(ItemSlot::Weapon_Melee);
    EXPECT_EQ(blade.GetMainColor(), "");
    knight.ApplyCustomisationToItems();
    EXPECT_EQ(blade.GetMainColor(), palette[2].m_id);
}

TEST(KnightState, ThePaintSchemeIsSaved) {
    KnightStateWithSaveableCustomisation saved, loaded;
    ZRKeyValueStore store;
    // Nothing is stored under this prefix yet, so the load must supply the default colour.
    loaded.Load(store, "Wargear.CL0");
    EXPECT_EQ(loaded.GetSlot(ItemSlot::Weapon_Gun).m_colA, "clerkhall_grey");

    const WargearColor red{.m_id = "red"};
    saved.SetPrimaryColor(ItemSlot::Chest, &red);
    saved.m_currentPatternLayout = "layout";
    saved.Save(store, "Wargear.CL0");
    // The count pins the set of keys: a value added to the saved scheme or dropped from it changes
    // this number.
    EXPECT_EQ(store.GetNumKeys(), 23);
    EXPECT_EQ(store.GetString("Wargear.CL0.Chest.paint"), "Painted");
    loaded.Load(store, "Wargear.CL0");
    // The chest was the slot painted, yet the cannon comes back red as well, so the chest's colour
    // reaches further than its own slot.
    EXPECT_EQ(loaded.GetSlot(ItemSlot::Weapon_Cannon).m_colA, "red");
    EXPECT_EQ(loaded.m_currentPatternLayout, "layout");
}

TEST(KnightWireForm, AKnightArrivesAsItLeft) {
    TestWorld world;
    // The order of elements and attributes matters to the other tests, because ReceiveWith changes
    // the first match and expects the knight's own attributes and then the helm's at the front.
    EXPECT_TRUE(ArmedKnightXml().starts_with(
        R"(<KnightState><Knight displayName="" level="1"/><Customisation currentTrimColor="" currentSpecialLivery="" )"
        R"(currentPattern="" currentPatternLayout="" currentEmblem="" knightModelMesh="ZerazoduRadove"/>)"
        R"(<Slot id="Helm" primaryColor="" secondaryColor="" setID="WT1" paintState="Unpainted"><Item slot="Helm" )"));

    KnightState sent = ArmedKnight(), received;
    // Quotes, angle brackets and an ampersand must be escaped inside an attribute, and the letters
    // beyond ASCII must come through unchanged.
    sent.m_knightName = "Сэр <\"&\"> 騎士";
    sent.m_level = 33;
    sent.ApplySpecialLivery("LP50");
    ASSERT_TRUE(received.DeserialiseFromBase64EncodedXML(sent.SerialiseAsBase64EncodedXML()));
    EXPECT_EQ(received.m_knightName, sent.m_knightName);
    EXPECT_EQ(received.m_level, 33);
    EXPECT_EQ(received.m_knightMesh, Mesh::VardrethKnight);
    EXPECT_TRUE(received.IsCustomisationEqualTo(sent));
    EXPECT_EQ(*received.GetEquippedItem(ItemSlot::Legs), *sent.GetEquippedItem(ItemSlot::Legs));
}

TEST(KnightWireForm, TheMeshIsOneThatHasAModel) {
    TestWorld world;
    // The rows show what takes precedence. A knightModelMesh attribute decides alone, and a name
    // without a model gives ZerazoduRadove even beside a livery. Failing that,
    // hasVezidIverodLivery decides, also when it is false. The livery's own mesh counts when both
    // are absent.
    const std::pair<const char*, Mesh> cases[] = {
        {R"(knightModelMesh="OstrevanKnight" hasVezidIverodLivery="true")", Mesh::OstrevanKnight},
        {R"(knightModelMesh="None")", Mesh::ZerazoduRadove},
        {R"(knightModelMesh="Dragon" currentSpecialLivery="LP47")", Mesh::ZerazoduRadove},
        {R"(hasVezidIverodLivery="True")", Mesh::VezidIverod},
        {R"(hasVezidIverodLivery="false" currentSpecialLivery="LP47")", Mesh::ZerazoduRadove},
        {R"(currentSpecialLivery="LP47")", Mesh::OstrevanKnight},
    };
    // The replacement closes a new Customisation element and turns the old one into Unused, so the
    // old attributes cannot influence the result and the XML stays well formed.
    for (const auto& [attributes, mesh] : cases)
        EXPECT_EQ(ReceiveWith("<Customisation", "<Customisation " + std::string(attributes) + "/><Unused")
                      .value()
                      .m_knightMesh,
                  mesh)
            << attributes;
}

TEST(KnightWireForm, RefusesWhatIsNoWholeKnight) {
    TestWorld world;
    // Each row breaks one thing in a text that is otherwise accepted: a required element, a slot
    // named wrongly or twice, an item that does not fit its slot, a crate among the worn items, a
    // missing end, a document type or sheer length.
    const std::pair<std::string, std::string> changes[] = {
        {"<Knight ", "<Other "},
        {"<Customisation ", "<Other "},
        {R"(id="Helm")", R"(id="None")"},
        {R"(id="Helm")", R"(id="helm")"},
        {R"(id="Helm")", R"(id="Legs")"},
        {"<Stats ", "<Other "},
        {"<Stats ", R"(<State crate="1"/><Stats )"},
        {R"(slot="Weapon_Gun")", R"(slot="Helm")"},
        {R"(subtype="Brennet")", R"(subtype="Helm")"},
        {R"(subtype="Brennet")", R"(subtype="BattleCannon")"},
        {R"(subtype="Brennet")", R"(subtype="None")"},
        {"</KnightState>", R"(<Slot id="Legs"/></KnightState>)"},
        {"</KnightState>", R"(<Slot id="Weapon_Carapace"><Item/></Slot></KnightState>)"},
        {"</KnightState>", ""},
        {"<KnightState>", R"(<!DOCTYPE k [<!ENTITY e SYSTEM "file:///etc/passwd">]><KnightState>)"},
        {"<KnightState>", "<KnightState>" + std::string(100'000, ' ')},
    };
    for (const auto& [from, to] : changes) EXPECT_FALSE(ReceiveWith(from, to)) << from << " to " << to.substr(0, 60);
    // These skip Base64::Encode, so they also cover input that is damaged before there is any XML
    // to read.
    for (const char* text : {"", "invalid", "====", "QQ=Q", "?!?!", "aGVsbG8="})
        EXPECT_FALSE(KnightState().DeserialiseFromBase64EncodedXML(text)) << text;
}

TEST(KnightWireForm, BringsWhatItReadsWithinTheGamesLimits) {
    TestWorld world;
    EXPECT_EQ(ReceiveWith(R"(level="1")", R"(level="999")")->m_level, 60);
    EXPECT_EQ(ReceiveWith(R"(level="1")", R"(level="-4")")->m_level, 1);
    EXPECT_EQ(ReceiveWith(R"(displayName="")", "displayName=\"a\xff\"")->m_knightName, "a\uFFFD");
    // The slot's set ID and the item's are read separately, so each is tried with characters that
    // do not belong in an ID. Such an ID is dropped, but the knight is still accepted.
    EXPECT_EQ(ReceiveWith(R"(setID="WT1")", R"(setID="../../x")")->GetSlot(ItemSlot::Helm).m_strSetID, "");
    EXPECT_EQ(ReceiveWith(R"( set="WT1")", R"( set="a#b")")->GetEquippedItem(ItemSlot::Helm)->GetSetID(), "");

    // Infinity, NaN and 1e39, which is too large for a float, fall back to the default, as does
    // the negative resistance. Level 5000 is cut to 67 and 99 upgrades to 3, while 9999 is cut to
    // the most that an item of level 67 may have.
    const ItemPtr helm = ReceiveWith("<Stats ", R"(<State upgrades="99"/><Stats level="5000" strength="Infinity"
        toughness="1e39" block="NaN" pvpOpponentDmgMult="9999" pvpOpponentDmgResist="-100"/><Unused )")
                             ->GetEquippedItem(ItemSlot::Helm);
    const float mostOfItsLevel = helm->GetStats()->m_fMultiplayerOpponentDmgMultiplier;
    EXPECT_NEAR(mostOfItsLevel, 142, 2);
    EXPECT_EQ(*helm->GetStats(), (ItemStats{.m_iLevel = 67, .m_fMultiplayerOpponentDmgMultiplier = mostOfItsLevel}));
    EXPECT_EQ(helm->GetNumUpgrades(), 3);

    // The same 142 that passes at level 67 shrinks to about 0.2 here, because the limit follows
    // the item's level.
    const auto feigned = ReceiveWith("<Stats ", R"(<Stats pvpOpponentDmgMult="142"/><Unused )");
    EXPECT_NEAR(feigned->GetEquippedItem(ItemSlot::Helm)->GetStats()->m_fMultiplayerOpponentDmgMultiplier, 0.2f, 0.01f)
        << "of level 1";

    // 3e38 still fits in a float, but two such values added together would not. Finite values are
    // therefore cut to 1e6, and negative ones return to the default.
    const auto absurd = ReceiveWith(
        "<Stats ", R"(<Stats strength="3e38" toughness="-5" weapondamage="3e38" attackrate="-1"/><Unused )");
    EXPECT_EQ(*absurd->GetEquippedItem(ItemSlot::Helm)->GetStats(),
              (ItemStats{.m_fStrength = 1e6f, .m_fWeaponDamage = 1e6f}));
    // The limit is 32 characters, not bytes: 31 letters and the two-byte "é" take 33 bytes and are
    // kept whole.
    const auto wordy = ReceiveWith(R"(displayName="")",
                                   "displayName=\"" + std::string(31, 'a') + "\u00E9" + std::string(30'000, 'b') + '"');
    EXPECT_EQ(wordy->m_knightName, std::string(31, 'a') + "\u00E9");
}

TEST(KnightState, ASavedItemsLevelAndUpgradesStayWithinTheGamesLimits) {
    TestWorld world;
    // Saved items are read by FromXmlText without the wire form around them, so the limits must
    // hold here too. The numbers tried are the ends of int, where one further step would overflow.
    const auto load = [](const std::string& number) {
        const ItemPtr item = InventoryItem::FromXmlText("<Item slot='Helm' quality='Superior'><State upgrades='" +
                                                        number + "'/><Stats level='" + number + "'/></Item>");
        return std::pair(item->GetLevel(), item->GetNumUpgrades());
    };
    EXPECT_EQ(load("2147483647"), std::pair(67, 3));
    EXPECT_EQ(load("-2147483648"), std::pair(1, 0));
}

TEST(KnightWireForm, TheLimitsLeaveHonestKnightsAlone) {
    ItemWorld world;
    ZRRandom random(424242);
    // Quality runs through its six values from 5 down to 0, and the level falls from 61 to 12, so
    // strong and weak items both occur.
    for (int round = 0; round < 50; ++round) {
        KnightState sent, received;
        for (const ItemSlot slot : kWornSlots) {
            const ItemPtr item = world.data.GetItemGenerator().GenerateItem(
                slot, static_cast<ItemQuality>(5 - round % 6), 61 - round, ItemSubType::None, &random, 0, true,
                /*pvpItemChance*/ 1);
            item->Upgrade(item->GetMaxNumUpgrades());
            // LimitValues works on a copy. If a tenth of the reader's 1e6 changes nothing,
            // generated items stay well clear of the real limit, even fully upgraded.
            ItemStats tenthOfTheLimit = *item->GetStats();
            tenthOfTheLimit.LimitValues(100'000);
            ASSERT_EQ(tenthOfTheLimit, *item->GetStats());
            sent.GetSlot(slot).PopulateFromItem(item);
        }
        const std::string text = sent.SerialiseAsBase64EncodedXML();
        ASSERT_TRUE(received.DeserialiseFromBase64EncodedXML(text));
        // Writing the received knight again and comparing the texts also catches fields that no
        // other check here looks at.
        ASSERT_EQ(Base64::Decode(received.SerialiseAsBase64EncodedXML()), Base64::Decode(text));
    }
}

TEST(KnightWireForm, ThousandsOfDamagedTextsAreRefusedOrGiveAUsableKnight) {
    ItemWorld world;
    const std::string xml = ArmedKnightXml();
    std::mt19937 chance(7);
    int accepted = 0;
    for (int round = 0; round < 4000; ++round) {
        KnightState knight;
        // One round in four damages the Base64 text. The others damage the XML and encode it
        // afterwards, so that the damage gets past the decoder to the reader.
        const bool inTransit = round % 4 == 0;
        if (!knight.DeserialiseFromBase64EncodedXML(inTransit ? Damaged(Base64::Encode(xml), chance)
                                                              : Base64::Encode(Damaged(xml, chance))))
            continue;
        ++accepted;
        PlayerStats stats;
        knight.RecalcStats(stats);
        ASSERT_TRUE(std::isfinite(stats.m_fHPScale * stats.m_fBaseDamageScale));
        // 67 is the highest level the reader lets an item have, so a level that slipped past the
        // limit would show up here.
        ASSERT_LE(knight.CalcTotalGearScore(), 10 * 67 * 8);
        ASSERT_LE(knight.CalcMultiplayerDamageTakenFactor(), 1);
        ASSERT_NE(KnightModel::GetNPCTemplatePath(knight.m_knightMesh), "Unknown");
        for (const ItemPtr& item : knight.GetEquippedItems())
            ASSERT_FALSE(item->GetItemStatsText().empty() && item->HasPVPStats());
    }
    // Both bounds keep the test meaningful: if nearly everything were refused, the checks above
    // would hardly run, and if nearly everything were accepted, the damage would be too slight.
    EXPECT_GT(accepted, 400);
    EXPECT_LT(accepted, 3600);
}
