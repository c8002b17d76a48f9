#include <gtest/gtest.h>

#include "engine/canvas/RawImage.h"
#include "engine/text/TextLabel.h"
#include "game/screens/knight/customisation/CustomisationWidgets.h"
#include "game/screens/knight/customisation/UICustomisationScrollList.h"
#include "tests/support/ItemWorld.h"

namespace {

struct Colours : testing::Test {
    ItemWorld world;
    const std::vector<const WargearColor*> palette =
        WargearDatabase::GetInstance()->GetSortedPalette(WargearColorUsage::Primary);
};

}  // namespace

TEST_F(Colours, AListIsFilledAgainWithTheSameEntriesAndASecondTapTakesAChoiceBack) {
    auto& list = *world
                      .Load(R"(<template src="customisation/List">
          <UIPaintColorList m_template="View/Rows/Entry" m_scrollRectFocus="View" m_selectionName="Selection" m_allowDeselect="true"/>
          <change path="View/Rows"><template src="customisation/Colour"/></change>
        </template>)")
                      .Get<UIPaintColorList>();
    const auto shown = [&] { return list.Object().GetAllBelow<UIPaintColor>().size(); };
    list.PopulateList({palette[0], palette[1], palette[2]}, palette[1]);
    EXPECT_EQ(list.GetSelection(), palette[1]);
    list.PopulateList({palette[0]}, palette[1]);
    EXPECT_EQ(shown(), 1);
    EXPECT_EQ(list.GetSelection(), nullptr);
    list.PopulateList({palette[2], palette[0]}, nullptr);
    EXPECT_EQ(shown(), 2);
    EXPECT_EQ(list.Count(), 3);

    list.OnItemSelected(0);
    EXPECT_EQ(list.GetSelection(), palette[2]);
    list.OnItemSelected(0);
    EXPECT_EQ(list.GetSelection(), nullptr);
}

TEST_F(Colours, AColourIsNamedInItsOwnColour) {
    SceneObject& name = world.Load(R"(<object name="Colour">
          <TextLabel/><KnightColorSelection ColorName="." Gradient="Picture"/><object name="Picture"><RawImage/></object>
        </object>)");
    name.Get<KnightColorSelection>()->ShowColor(*palette[1]);
    EXPECT_EQ(name.Get<TextLabel>()->GetColor(), palette[1]->m_uiColor);
    EXPECT_NE(name.Get<TextLabel>()->Text(), "");
    EXPECT_NE(name.FindChild("Picture")->Get<RawImage>()->GetTexture(), nullptr);
}
