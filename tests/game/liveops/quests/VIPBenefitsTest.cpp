#include "game/liveops/quests/VIPBenefitsList.h"

#include "engine/text/TextLabel.h"
#include "tests/support/TestGame.h"

namespace {

struct VIPBenefits : TestGame {
    VIPBenefits() {
        Hub();
        world.Load(R"(<object name="Panel">
            <VIPBenefitsList m_title="Title" m_requires="Needs" m_benefits="0 1 2 3 4 5" m_vipIconBG="Icon"/>
            <object name="Title"><TextLabel/></object><object name="Needs"><TextLabel/></object><object name="Icon"><Image/></object>
            <object name="0"><TextLabel/></object><object name="1"><TextLabel/></object><object name="2"><TextLabel/></object>
            <object name="3"><TextLabel/></object><object name="4"><TextLabel/></object><object name="5"><TextLabel/></object>
        </object>)");
    }
    std::string Show(int level) {
        world.Get<VIPBenefitsList>("Panel").Refresh(level);
        std::string texts;
        for (const char* name : {"0", "1", "2", "3", "4", "5"})
            texts += world.Get<TextLabel>(std::string("Panel/") + name).Text() + "|";
        return texts;
    }
};

TEST_F(VIPBenefits, EachLevelSaysWhatItBrings) {
    EXPECT_EQ(Show(0), "-|-|-|-|-|-|");
    Tuning().VIPBens[1] = {.LDQ = 1.004f, .CuRe = 1.01f, .RR = 1.25f, .CrSp = 1, .PInc = 2, .PReg = 1.5f};
    Tuning().CrSlots = {{.FL = 1, .VIP = true}, {.FL = 1, .VIP = true}, {.FL = 1}};
    Tuning().PUCSlots = {{.H = 1, .VIP = true}};
    EXPECT_EQ(Show(1), "-|+1%|+25%|Ingredients: +2\nFurnaces: +1|Patrols: +2\nScouting speed +50%|-|");
    Tuning().CrSlots.clear();
    EXPECT_NE(Show(1).find("|-\nFurnaces: +1|"), std::string::npos);
}

TEST_F(VIPBenefits, TheNextLevelAloneNamesItsPrice) {
    Profile().AddVIPTokens(10);  // the second level
    const struct {
        int level;
        bool reached, next;
    } cases[] = {{1, true, false}, {2, true, false}, {3, false, true}, {4, false, false}};
    for (const auto& c : cases) {
        Show(c.level);
        EXPECT_EQ(world.Find("Panel/Icon").IsActive(), c.reached) << c.level;
        EXPECT_EQ(world.Find("Panel/Needs").IsActive(), c.next) << c.level;
    }
    Show(9);
    EXPECT_FALSE(world.Find("Panel").IsActive());
}

}  // namespace
