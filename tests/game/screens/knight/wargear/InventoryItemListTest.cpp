/*
 * Checks a pooled, scrolling item list and a row of upgrade dots against small scenes written as
 * markup. The list tests share a fixture: items are put into the world, the list is filled, the
 * world is stepped, and then scroll position, rows or flags are read back. Row pools must exist
 * before a filling, so the fixture makes them up front and the test that destroys them makes them
 * anew.
 */
#include "game/screens/knight/wargear/InventoryItemList.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/canvas/Image.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/ScrollArea.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/gamedata/hub/GameData.h"
#include "game/screens/knight/wargear/ItemUpgradeDots.h"
#include "tests/support/ItemWorld.h"
#include "tests/support/SessionLines.h"

namespace {

// The list as the forge has it, some four rows high.
struct ItemListTest : testing::Test {
    ItemListTest() {
        ZRPoolManager::Init();
        world.Load(R"(<object name="Canvas" rect="fill"><Canvas/>
                        <object name="Window" rect="center 600 560"><template src="wargear/ItemList" name="List">
                          <change path="Scroll/View"><InventoryItemList m_dragDirection="RightEdge"/></change>
                        </template></object>
                      </object>)");
        world.Step();
        List().CreateObjectPools();
    }

    InventoryItemList& List() { return world.Get<InventoryItemList>("List/Scroll/View"); }
    SceneObject& Rows() { return world.Find("List/Scroll/View/Rows"); }
    ScrollArea& Scroll() { return world.Get<ScrollArea>("List/Scroll"); }
    ItemList Give(int count) {
        ItemList items;
        for (int i = 0; i < count; ++i) items.push_back(world.Give(MakeItem(ItemSubType::Scorva, 3)));
        return items;
    }
    void Fill(ItemList items, bool keepPlace = true) {
        List().PopulateItemList(items, false, keepPlace);
        world.Step();
    }

    ItemWorld world;
};

TEST_F(ItemListTest, KeepsItsPlaceWhenOneItemHasComeOrGone) {
    const ItemList items = Give(20);
    // From 20 rows to 19 or 20 the list stays where it was; at 18 it returns to the top. Position
    // 1 is the top and 0 the bottom, so a kept 0.5 reads as below 0.9.
    struct {
        size_t count;
        bool keepsPlace;
    } const cases[] = {{19, true}, {20, true}, {18, false}};
    for (const auto& [count, keepsPlace] : cases) {
        Fill(items);
        Scroll().SetVerticalPosition(0.5f);
        world.Step();
        Fill({items.begin(), items.begin() + static_cast<ptrdiff_t>(count)});
        EXPECT_EQ(Scroll().NormalizedPosition().y < 0.9f, keepsPlace) << count;
    }
}

TEST_F(ItemListTest, TheLastRowStaysInFullViewWhenAnotherGoes) {
    ItemList items = Give(20);
    Fill(items);
    Scroll().SetVerticalPosition(0);
    items.pop_back();
    Fill(items);
    EXPECT_NEAR(Scroll().NormalizedPosition().y, 0, 0.001f);
}

TEST_F(ItemListTest, OnlyTheRowThatIsPulledMovesSideways) {
    Fill(Give(20));
    const SceneObject& next = Rows().Child(3);
    const float place = next.Position().x;
    // The finger goes 60 to the right. The pulled row's first child slides along, while the
    // neighbour must keep exactly the same x, both during the pull and after it.
    PlayLines("finger 0 at 640 210 \n step 2 \n finger 0 at 700 210 \n step 9");
    EXPECT_GT(Rows().Child(1).Child(0).LocalPosition().x, 10);
    EXPECT_EQ(next.Position().x, place);
    PlayLines("finger 0 up \n step 9");
    EXPECT_EQ(next.Position().x, place);
}

TEST_F(ItemListTest, AHeadingStandsBeforeTheFirstItemOfItsKind) {
    for (ItemSubType kind : {ItemSubType::Scorva, ItemSubType::Helm, ItemSubType::Helm, ItemSubType::LightningCannon,
                             ItemSubType::LightningCannon, ItemSubType::Rovededu})
        world.Give(MakeItem(kind, 3));
    const ItemList items = world.inventory.GetItemListForCrafting(true, 100);
    List().SetMode(InventoryItemListMode::Crafting);
    // The second filling shows that headings are neither doubled nor misplaced when the list is
    // filled again. The six items give six dashes.
    for (int filling = 0; filling < 2; ++filling) {
        Fill(items);
        std::string texts;
        for (const SceneObject* child : Rows().Children())
            if (child->IsActive())
                texts +=
                    child->Get<SubHeaderListEntry>() ? child->FindChild("Title")->Get<TextLabel>()->Text() + "," : "-,";
        EXPECT_EQ(texts, "Spare Weapons,-,-,Spare Armour,-,Weapons in Use,-,-,Armour in Use,-,");
    }
}

TEST_F(ItemListTest, AnItemStaysNewUntilItsRowHasBeenSeenWhole) {
    const ItemList items = Give(8);
    for (const ItemPtr& item : items) item->SetNew(true);
    Fill(items);
    // Saving first settles earlier requests, so the one seen below comes from ClearNewFlags. Four
    // rows of 124 take 496 of the 560; a fifth would need 620 and is cut off, so its item stays
    // new.
    GameData::GetInstance().SaveGameNow();
    List().ClearNewFlags();
    EXPECT_TRUE(GameData::GetInstance().IsSaveRequested());
    const auto count = std::ranges::count_if(items, [](const ItemPtr& item) { return !item->IsNew(); });
    EXPECT_EQ(count, 4) << "of 124 in a view of 560";
}

TEST_F(ItemListTest, AScreenThatOpensAgainFindsItsRowsAndLeavesNoneBehind) {
    for (int visit = 0; visit < 3; ++visit) {
        Fill(Give(15));
        EXPECT_EQ(List().GetNumRows(), 15);
        List().DestroyObjectPools();
        // The step lets the destroyed rows leave the scene before the children are counted.
        world.Step();
        EXPECT_EQ(Rows().ChildCount(), 2) << "the templates";
        List().CreateObjectPools();
    }
}

TEST(ItemUpgradeDots, FillsWhatIsDoneAndLetsWhatIsProposedGlow) {
    // The glowing dots are the last of those that are on: with 5 dots, 4 on and 2 glowing, the
    // first two are plainly filled, the next two glow, the fifth is empty and the sixth hidden. A
    // single dot hides the whole row, which leaves the text empty.
    struct {
        int dots, on, glowing;
        std::string look;  // . hidden, o empty, x filled, * filled and glowing
    } const cases[] = {{1, 1, 0, ""}, {2, 2, 1, "x*...."}, {5, 4, 2, "xx**o."}, {6, 0, 0, "oooooo"}};
    TestWorld world;
    std::string dots, refs;
    for (int i = 1; i <= 6; ++i) {
        dots += fmt::format(R"(<object name="D{}" rect="fill"><Image/><object name="Glow" rect="fill"/></object>)", i);
        refs += fmt::format("D{} ", i);
    }
    ItemUpgradeDots& row = *world
                                .Load(fmt::format(R"(<object name="Dots" rect="fill"><ItemUpgradeDots m_dots="{}"
                                          m_sprites="wargear/Wargear#DotEmpty wargear/Wargear#DotFilled"/>{}</object>)",
                                                  refs, dots))
                                .Get<ItemUpgradeDots>();
    for (const auto& [count, on, glowing, look] : cases) {
        row.SetUp(count, on, glowing);
        std::string shown;
        // The first dot serves as the sample of a filled one, which holds as soon as one dot is
        // on. With none on it is an empty dot that would match all the others, hence the test for
        // on > 0 below.
        const auto& filled = row.Object().Child(0).Get<Image>()->GetSprite();
        for (int i = 0; row.Object().IsActive() && i < 6; ++i) {
            const SceneObject& dot = row.Object().Child(i);
            const bool isFilled = on > 0 && dot.Get<Image>()->GetSprite() == filled;
            shown += !dot.IsActive() ? '.' : dot.Child(0).IsActive() ? '*' : isFilled ? 'x' : 'o';
        }
        EXPECT_EQ(shown, look);
    }
}

}  // namespace
