/*
 * Plays the wargear screen as a player would, with fingers, keys and a pad, and checks what is
 * worn, owned, selected and shown afterwards. Most tests start from a fixture that brings the
 * player to the home screen; gifts and settings then come before the screen is opened, so that it
 * is built with them in place. Some tests call the screen, the list or the inventory directly
 * where exact timing or a change from outside matters. The comparison table and the shield lesson
 * are tested last, in worlds of their own.
 */
#include "game/screens/knight/wargear/UIScreen_Wargear.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/canvas/Canvases.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/ScrollArea.h"
#include "engine/widgets/Selectable.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/liveops/guidance/InterventionData.h"
#include "game/screens/knight/wargear/InventoryItemList.h"
#include "game/screens/knight/wargear/ItemCompareLayout.h"
#include "game/screens/knight/wargear/ItemComparison.h"
#include "game/ui/actions/UIActions.h"
#include "tests/support/Guide.h"
#include "tests/support/ItemWorld.h"
#include "tests/support/SessionLines.h"

namespace {

// A player past the third mission, with some guns in store, in front of the gun's list.
struct WargearScreen : testing::Test {
    WargearScreen() {
        // The size is fixed because the tests below give finger positions in screen coordinates,
        // such as 1190 200 for the first row's scrap button.
        PlayLines(R"(set player past RS03
                     size 1280 720
                     scene FrontEnd
                     wait screen Home)");
    }

    static void Open(std::string_view lines = "") {
        // The caller's lines are played before the change of screen, so gifts are already in the
        // inventory when the list is first filled.
        PlayLines(fmt::format("{}\n go to screen Wargear \n wait screen Wargear", lines));
    }
    static ItemPtr Worn(ItemSlot slot) { return GameData::GetInstance().GetInventory().GetEquippedItem(slot); }
    static float ScrollPosition() { return List().Object().GetAbove<ScrollArea>()->NormalizedPosition().y; }
    static InventoryItemList& List() {
        // Hidden objects are searched too, because the list can be asked for while no slot is
        // open.
        return *UIScreen_Wargear::GetInstance()->Object().GetBelow<InventoryItemList>(Hidden::Include);
    }

    TestWorld world;
};

// The last number is how many are given: eight and two, enough rows for the list to scroll.
constexpr std::string_view kGuns = "give item Scorva Superior 6 8 \n give item Brennet Mythical 9 2";

TEST_F(WargearScreen, ARowPulledOntoTheKnightIsWornAndTheListScrollsAgain) {
    Open(kGuns);
    // The finger first moves sideways, which takes the row out of the list, and then on to the
    // knight. The score of 72 matters, since the gun worn at the start is a Brennet as well, with
    // a score of 3.
    PlayLines(R"(tap "Grid/Gun"
                 wait 1
                 finger 0 at 1050 200
                 step 2
                 finger 0 at 1000 200
                 step 2
                 finger 0 at 850 210
                 step 2
                 finger 0 at 600 330
                 step 10
                 finger 0 up
                 wait 0.5
                 expect worn Weapon_Gun Brennet 72)");
    EXPECT_TRUE(GameData::GetInstance().IsSaveRequested());
    const auto* next = List().Object().GetBelow<InventoryItemListEntry>();
    // The flag and the badge are checked apart: the row's look must follow the item it holds now,
    // not the one that was pulled away.
    ASSERT_TRUE(next && next->GetItem()->IsNew());
    EXPECT_TRUE(next->Object().FindChild("Main/New/Badge")->IsActiveInHierarchy())
        << "its twin has moved up, and is new";

    const float before = ScrollPosition();
    // The finger moves up by 250, which carries the list towards its end, so the position has to
    // fall. It would stay put if the finished pull still held the list back.
    PlayLines("drag 1050 500 1050 250 \n wait 0.2");
    EXPECT_LT(ScrollPosition(), before - 0.1f);
    EXPECT_NE(Worn(ItemSlot::Weapon_Gun), nullptr);
}

// Let go beside the knight, pulled while a comparison is open, and pulled by a second finger.
TEST_F(WargearScreen, AGestureThatEquipsNothingLeavesAListThatScrolls) {
    constexpr std::string_view kGestures[] = {
        "finger 0 at 1050 250 \n step 2 \n finger 0 at 900 250 \n step 2 \n finger 0 at 700 690 \n step 5 \n finger 0 "
        "up",
        "tap \"Slag Gun\" \n wait 1 \n drag 1050 300 700 300 \n tap \"CompareButtons/Cancel\"",
        "finger 0 at 640 500 \n finger 1 at 1050 250 \n step 2 \n finger 1 at 700 300 \n step 5 \n finger 1 up \n "
        "finger 0 up"};
    PlayLines("give item Scorva Common 6 9");
    Open();
    PlayLines("tap \"Grid/Gun\" \n wait 1");
    const ItemPtr worn = Worn(ItemSlot::Weapon_Gun);
    for (const std::string_view gesture : kGestures) {
        // Back to the top before each gesture. The round before left the list scrolled down, and
        // the check for less than 0.9 would then pass even if the list no longer answered the
        // finger.
        List().Object().GetAbove<ScrollArea>()->SetVerticalPosition(1);
        PlayLines(fmt::format("{} \n wait 1 \n drag 1050 500 1050 250 \n wait 0.2", gesture));
        EXPECT_LT(ScrollPosition(), 0.9f) << gesture;
        EXPECT_EQ(Worn(ItemSlot::Weapon_Gun), worn) << gesture;
    }
}

TEST_F(WargearScreen, ADragThatOutlivesItsVisitIsForgotten) {
    Open(kGuns);
    // Escape leaves the screen while the row still hangs on the finger, so the finger is lifted on
    // the home screen. The next visit must find no dragged row, a list that scrolls and the old
    // gun in place.
    PlayLines(R"(tap "Grid/Gun"
                 wait 1
                 finger 0 at 1050 200
                 step 2
                 finger 0 at 850 210
                 step 2
                 finger 0 at 600 330
                 step 5
                 expect object "Dragged" active
                 key Escape
                 wait screen Home
                 finger 0 up)");
    Open();
    PlayLines("tap \"Grid/Gun\" \n wait 1 \n expect object \"Dragged\" inactive \n drag 1050 500 1050 250 \n wait 0.2");
    EXPECT_LT(ScrollPosition(), 0.9f);
    EXPECT_EQ(Worn(ItemSlot::Weapon_Gun)->GetSubType(), ItemSubType::Brennet);
    // The kind alone would not tell, as the store holds Brennets too. The score of 3 shows that it
    // is still the gun from the start.
    EXPECT_EQ(Worn(ItemSlot::Weapon_Gun)->CalcGearScore(), 3);
}

// What the player wanted last holds, also when it was tapped while the panels still moved.
TEST_F(WargearScreen, AComparisonThatIsClosedAndOpenedInHasteEndsAsWantedLast) {
    Open(kGuns);
    UIScreen_Wargear& screen = *UIScreen_Wargear::GetInstance();
    screen.OnSlotButtonPressed(ItemSlot::Weapon_Gun);
    const ItemList guns = GameData::GetInstance().GetInventory().GetItemListForSlot(ItemSlot::Weapon_Gun, false, true);
    const auto& panels = *screen.Object().Get<ItemCompareLayout>();
    // Short enough to fall within the panels' movement. The calls go straight to the screen and
    // the list, so no time passes between them but what is played here.
    constexpr float kMidway = 0.1f;  // seconds

    List().SelectByItem(guns[0]);
    world.Play(kMidway);
    // Closing and choosing again happen without a step between them, while the first opening is
    // still under way. Progress 1 means fully open, so the later choice has won.
    screen.CloseComparisonPanel();
    List().SelectByItem(guns[1]);
    world.Play(1);
    EXPECT_EQ(panels.GetProgress(), 1);

    const SceneObject& equip = world.Find("CompareButtons/Equip");
    const float place = equip.Position().x;
    screen.CloseComparisonPanel();
    world.Play(kMidway);
    // Measured in the midst of closing: the button's x must equal the one it had when the panels
    // were fully open.
    EXPECT_FLOAT_EQ(equip.Position().x, place) << "it fades where it is";
    // The reverse case, opened and closed again at once during a closing. The panels must end at
    // 0, fully closed.
    List().SelectByItem(guns[0]);
    screen.CloseComparisonPanel();
    world.Play(1);
    EXPECT_EQ(panels.GetProgress(), 0);
}

TEST_F(WargearScreen, APadAloneComparesEquipsAndScraps) {
    Open("give item Scorva Superior 6 3");
    // The selected button is checked before the last A, so that this press is known to land on
    // Equip. No finger takes part: the selection has to find its own way from the slots to the
    // list and on to the buttons.
    PlayLines(R"(pad Down
                 step 5
                 pad Right
                 step 5
                 pad A
                 wait 1
                 pad A
                 wait 0.6
                 expect selected "CompareButtons/Equip"
                 pad A
                 wait 1
                 expect worn Weapon_Gun Scorva 30)");
    // To the right of a row is its scrap button, which A holds.
    PlayLines(R"(pad Down
                 wait 0.3
                 pad Right
                 wait 0.3
                 pad A 3
                 wait 0.5
                 expect owned Scorva 2)");
}

TEST_F(WargearScreen, HoldingTheScrapButtonToTheEndSellsTheItemAndLettingGoKeepsIt) {
    Open("give item Scorva Common 3 4");
    const int ore = GameData::GetInstance().GetPlayerData().GetCurrency(ECurrencyType::Soft);
    // The full hold takes more than 0.7 seconds and no more than 3. Each long hold sells a single
    // item, even if it goes on after the sale. Return works on the same button, which stays
    // selected after the finger's hold.
    PlayLines(R"(tap "Grid/Gun"
                 wait 1
                 hold 1190 200 0.7
                 wait 1
                 expect owned Scorva 4
                 hold 1190 200 3
                 wait 0.5
                 expect owned Scorva 3
                 key Return 0.7
                 wait 1
                 expect owned Scorva 3
                 key Return 3
                 wait 0.5
                 expect owned Scorva 2)");
    EXPECT_GT(GameData::GetInstance().GetPlayerData().GetCurrency(ECurrencyType::Soft), ore);
}

TEST_F(WargearScreen, TheLastOfItsKindIsScrappedOnlyWhenThePlayerAgrees) {
    Open("give item Scorva Common 3");
    // Three answers to the same question. Keep It and Escape both leave the item; Escape must
    // close the dialog alone and not the screen behind it. Only the last answer brings the count
    // to 0.
    PlayLines(R"(tap "Grid/Gun"
                 wait 1
                 hold 1190 200 3
                 wait dialog DestroyItem
                 wait 0.5
                 tap "Keep It"
                 wait no dialog
                 wait 0.5
                 expect owned Scorva 1
                 hold 1190 200 3
                 wait dialog DestroyItem
                 wait 0.5
                 key Escape
                 wait no dialog
                 wait 0.5
                 expect screen Wargear
                 expect owned Scorva 1
                 hold 1190 200 3
                 wait dialog DestroyItem
                 wait 0.5
                 tap "Part with It"
                 wait no dialog
                 wait 0.5
                 expect owned Scorva 0)");
}

TEST_F(WargearScreen, WhoPressesOnceTooOftenKeepsTheLastOfItsKind) {
    Open("give item Scorva Common 3");
    // The dialog is still open after the first A, with ButtonB selected, and the second A gives
    // that answer. As the item is still owned afterwards, a player who presses on without reading
    // loses nothing.
    PlayLines(R"(tap "Grid/Gun"
                 wait 1
                 hold 1190 200 3
                 wait dialog DestroyItem
                 wait 0.5
                 pad A
                 wait 0.2
                 expect selected ButtonB
                 pad A
                 wait no dialog
                 wait 0.5
                 expect owned Scorva 1)");
}

TEST_F(WargearScreen, WhatMakesRoomInAFullArmouryLeavesTheOpenListToo) {
    Open("give item Scorva Common 3 3");
    PlayLines("tap \"Grid/Gun\" \n wait 1");
    EXPECT_EQ(List().GetNumRows(), 3);
    // The items go without the screen being touched, and the rows are counted with no step
    // between. The open list must therefore drop them at once: from three rows to one.
    UIActions::ScrapXWorstItems();
    EXPECT_EQ(List().GetNumRows(), 1) << "the last of its kind";
}

// The last spare that is not in a crucible cannot go: the player is told before the press closes.
TEST_F(WargearScreen, ASpareWhoseFellowsAllLieInTheForgeIsNotScrapped) {
    Open("give item Scorva Common 3 2");
    GameData& data = GameData::GetInstance();
    const ItemList spares = data.GetInventory().GetItemListForSlot(ItemSlot::Weapon_Gun, false, true);
    // Both spares go into the forge, one in each slot, so none is left free. The at() stops the
    // test if the gifts did not arrive.
    for (int slot = 0; slot < 2; ++slot) data.GetCraftingData().SetSlotItem(0, slot, spares.at(slot));
    PlayLines(R"(tap "Grid/Gun"
                 wait 1
                 hold 1185 215 3
                 wait dialog LastItem
                 wait 0.5
                 tap "OK"
                 wait no dialog
                 wait 0.5
                 expect no dialog
                 expect owned Scorva 2)");
}

// As in saved games whose first two carapace weapons came together.
TEST_F(WargearScreen, ASlotWhereNothingIsWornShowsAllItsItems) {
    PlayLines("give item RocketLauncher Common 3 \n give item AutoCannon Common 3");
    // Whatever the gifts put on is taken off before the screen opens. A worn item has no row in
    // the list, so two rows prove that neither weapon was taken for the worn one.
    GameData::GetInstance().GetInventory().UnEquipItem(ItemSlot::Weapon_Carapace);
    Open();
    PlayLines("tap \"Grid/CarapaceWeapon\" \n wait 1 \n expect text \"Rocket Pod\" \n expect text \"Pike Battery\"");
    EXPECT_EQ(List().GetNumRows(), 2);
}

TEST_F(WargearScreen, ThePointerAtTheFirstCarapaceWeaponIsSeenOnce) {
    PlayLines("give item RocketLauncher Common 3");
    Open();
    EXPECT_TRUE(world.Find("Wargear/CarapaceCallout").IsActive());
    // The first tap opens the slot and hides the pointer, the second closes it and brings the
    // pointer back. After the player has left the screen the flag is set, and the next visit shows
    // none.
    PlayLines("tap \"Grid/Gun\" \n wait 1");
    EXPECT_FALSE(world.Find("Wargear/CarapaceCallout").IsActive()) << "it would lie on the gun's numbers";
    PlayLines("tap \"Grid/Gun\" \n wait 1");
    EXPECT_TRUE(world.Find("Wargear/CarapaceCallout").IsActive());
    PlayLines("key Escape \n wait screen Home");
    EXPECT_TRUE(InterventionData::ExtraSavedFlags().NewCarapaceWeaponCalloutSeen);
    Open();
    EXPECT_FALSE(world.Find("Wargear/CarapaceCallout").IsActive());
}

// Any of three guns will do, but only one kind of greaves.
TEST_F(WargearScreen, NothingStaysOfWhatAMissionAsksOfTheSlotBefore) {
    PlayLines("prepare for HB02");
    Open();
    // The order matters: the gun fills more places than the greaves do. Place2 must be emptied on
    // the change, while Place1 shows that the greaves' own demand did arrive.
    PlayLines("tap \"Grid/Gun\" \n wait 1 \n tap \"Grid/Legs\" \n wait 1");
    EXPECT_FALSE(world.Get<TextLabel>("Requirements/Place1/GearScore").Text().empty());
    EXPECT_TRUE(world.Get<TextLabel>("Requirements/Place2/GearScore").Text().empty());
}

TEST_F(WargearScreen, AnotherSlotsListBeginsWithItsBest) {
    Inventory& inventory = GameData::GetInstance().GetInventory();
    // A dozen of each makes both lists long enough to scroll and about equal in length. That is
    // the case in which a refilled list keeps its place, so a change of slot has to send it to the
    // top by other means.
    for (int level = 1; level <= 12; ++level)
        for (const ItemSubType type : {ItemSubType::Helm, ItemSubType::Legs}) inventory.AddItem(MakeItem(type, level));
    Open();
    PlayLines("tap Grid/Helm \n wait 1");
    List().Object().GetAbove<ScrollArea>()->SetVerticalPosition(0);
    PlayLines("tap Grid/Legs \n wait 1");
    EXPECT_NEAR(ScrollPosition(), 1, 0.01f);
}

// A match has no requirements that the best gear could miss.
TEST_F(WargearScreen, TheBestGearIsGoodEnoughForAnyMatch) {
    // The mode is set before the screen opens. The first AutoEquip puts on the best gun; the
    // second finds nothing better and has to say so in the words for best gear.
    UIActions::SetWargearScreenMode(WargearScreenMode::Multiplayer);
    Open(kGuns);
    PlayLines("tap AutoEquip \n wait 1 \n expect worn Weapon_Gun Brennet 72");
    PlayLines("tap AutoEquip \n wait dialog AlreadyEquipped \n wait 0.5");
    PlayLines(fmt::format("expect text \"{}\"", GameText::Get("STRDLG_MISSION_WARNING_BEST_EQUIPPED")));
}

TEST(ItemComparisonTest, SetsTwoItemsAgainstEachOtherLineByLine) {
    ItemWorld world;
    ItemComparison& table = *world
                                 .Load(R"(<object name="Table" rect="center 2000 600">
                        <ItemComparison m_headingsColumn="Area/Headings" m_arrowsColumn="Area/Arrows" m_scrollArea="Area">
                          <m_item1 column="Area/One"/><m_item2 column="Area/Two" name="Name"/>
                        </ItemComparison>
                        <object name="Name" rect="top 50"><TextLabel/></object>
                        <object name="Area" rect="top 100">
                          <object name="Headings" rect="fill"><TextLabel/></object>
                          <object name="One" rect="fill"><TextLabel/></object>
                          <object name="Two" rect="fill"><TextLabel/></object>
                          <object name="Arrows" rect="fill"><TextLabel/></object>
                        </object>
                      </object>)")
                                 .Get<ItemComparison>();
    const auto textOf = [&](std::string_view name) { return world.Get<TextLabel>(name).Text(); };
    // Seen from the first helm, the second has less strength, 2 against 9, and more toughness, 7
    // against 4. That calls for one arrow of each kind, with strength on the higher line.
    const ItemPtr strong = MakeItem(ItemSubType::Helm, ItemStats{.m_fStrength = 9, .m_fToughness = 4});
    const ItemPtr tough = MakeItem(ItemSubType::Helm, ItemStats{.m_fStrength = 2, .m_fToughness = 7});
    table.Show(ItemSlot::Helm, strong, tough);
    const std::string arrows = textOf("Area/Arrows");
    EXPECT_LT(arrows.find("<sprite=14>"), arrows.find("<sprite=13>")) << "less strength, more toughness: " << arrows;
    // Counts the line breaks before the part, which gives its line from zero. It relies on the
    // part being in the text. Equal results for two columns mean that arrow and heading stand side
    // by side.
    const auto lineOf = [](const std::string& text, std::string_view part) {
        return std::count(text.begin(), text.begin() + text.find(part), '\n');
    };
    EXPECT_EQ(lineOf(arrows, "<sprite=14>"), lineOf(textOf("Area/Headings"), GameText::Get("STR_STRENGTH")));

    // The second item may be missing. Its name then becomes a dash, and so do lines in its column.
    table.Show(ItemSlot::Helm, strong, nullptr);
    EXPECT_EQ(textOf("Table/Name"), "-");
    EXPECT_NE(textOf("Area/Two").find(">-\n"), std::string::npos);
}

// The lesson holds the player on the screen only while it can be finished.
TEST(WargearLesson, TheWayBackIsOpenWhenNoShieldIsBetter) {
    for (const bool hasBetterShield : {false, true}) {
        TestWorld world;
        PlayLines("set player past RS01 \n scene FrontEnd \n wait screen Home");
        // The guide has to live as long as the screen is played. Declared after the world, it is
        // also destroyed before it.
        const Guide guide;
        if (hasBetterShield) PlayLines("give item Shield Mythical 20");
        PlayLines("prepare for RS02 \n go to screen Wargear \n wait screen Wargear");
        const bool locked = !world.Get<Selectable>("Wargear/Header/Back").InteractableFlag();
        EXPECT_EQ(locked, hasBetterShield);
    }
}

// The worn item's panel reaches down to the buttons.
TEST(WargearLesson, WhyAButtonIsLockedCanBeReadBesideAnOpenSlot) {
    TestWorld world;
    PlayLines(R"(set player past RS01
                 size 1280 720
                 scene FrontEnd
                 wait screen Home
                 prepare for RS02
                 go to screen Wargear
                 wait screen Wargear
                 tap Grid/Gun
                 wait 1
                 tap DeploymentBar/ToCrafting
                 wait 0.5)");
    const SceneObject& tip = world.Find("DeploymentBar/ToCrafting/Tip");
    const SceneObject& worn = world.Find("Comparison/Equipped");
    const Vec2 middle = world.Get<UIRect>("DeploymentBar/ToCrafting/Tip").ScreenRect().Center();
    // The test means something only where tip and panel overlap, so this is made sure of first. Of
    // the graphics at that point, the first that belongs to either one must be the tip's.
    ASSERT_TRUE(world.Get<UIRect>("Comparison/Equipped").ContainsScreenPoint(middle));
    const auto shown = Canvases::ShownAt(middle);
    const auto top = std::ranges::find_if(shown, [&](const Graphic* graphic) {
        return graphic->Object().IsWithin(tip) || graphic->Object().IsWithin(worn);
    });
    ASSERT_NE(top, shown.end());
    EXPECT_TRUE((*top)->Object().IsWithin(tip));
}

// Away from a mission, too.
TEST(WargearLesson, TheFingerLeavesOnceTheBetterShieldIsWorn) {
    TestWorld world;
    PlayLines("set player past RS01 \n scene FrontEnd \n wait screen Home");
    const Guide guide;
    PlayLines("give item Shield Mythical 20 \n go to screen Wargear \n wait screen Wargear");
    UIScreen_Wargear& screen = *UIScreen_Wargear::GetInstance();
    screen.OnSlotButtonPressed(ItemSlot::Shield);
    EXPECT_TRUE(world.Find("Wargear/LessonFinger").IsActive());
    // The shield is put on behind the screen's back, so the screen is told to refresh before the
    // finger is looked for.
    GameData::GetInstance().GetInventory().EquipBestItem(ItemSlot::Shield, ItemSubType::None);
    screen.Refresh();
    EXPECT_FALSE(world.Find("Wargear/LessonFinger").IsActive());
}

}  // namespace
