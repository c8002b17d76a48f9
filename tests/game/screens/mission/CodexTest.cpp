#include <fmt/format.h>

#include "engine/canvas/UIRect.h"
#include "engine/text/TextLabel.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestGame.h"

namespace {

struct Codex : TestGame {
    static void Open(std::string_view progress) {
        PlayLines(fmt::format(
            "set player past {} \n scene FrontEnd \n wait screen Home \n go to screen Codex \n wait screen Codex",
            progress));
    }
    // The titles in the list, with a dot for each page that is new.
    std::string Rows() const {
        std::string rows;
        for (const SceneObject* row : world.Find("Codex/Pages/View/Rows").Children())
            if (row->IsActive())
                rows += row->FindChild("Plate/Label")->Get<TextLabel>()->Text() +
                        (row->FindChild("Plate/New")->IsActive() ? "*|" : "|");
        return rows;
    }
};

TEST_F(Codex, AGroupOpensToItsUnlockedPagesAndRemembersWhatWasOpenBelow) {
    world.AddFile("data/CodexData.xml",
                  R"(<ZRXmlResourceContainer><CodexData ResourceName="CodexData" Type="CodexData"><CodexEntryList>
        <CodexEntry StringID="STR_CODEX_WORLD" TextContent="STR_CODEX_WORLD_TEXT"><CodexEntryList>
          <CodexEntry StringID="STR_CODEX_FOUNDRY" TextContent="STR_CODEX_FOUNDRY_TEXT"><CodexEntryList>
            <CodexEntry StringID="STR_CODEX_SHARDMOOR" TextContent="STR_CODEX_SHARDMOOR_TEXT"/>
          </CodexEntryList></CodexEntry>
          <CodexEntry StringID="STR_CODEX_DUEL" TextContent="STR_CODEX_DUEL_TEXT" UnlockAt="HB02"/>
        </CodexEntryList></CodexEntry>
        <CodexEntry StringID="STR_CODEX_KNIGHTS" TextContent="STR_CODEX_KNIGHTS_TEXT"/>
      </CodexEntryList></CodexData></ZRXmlResourceContainer>)");
    Open("RS01");
    EXPECT_EQ(Rows(), "The Marches|The Knights*|");
    PlayLines("expect text \"4 of 5\" \n expect text \"Five provinces\" \n tap \"The Marches\"");
    EXPECT_EQ(Rows(), "The Marches|The Foundry*|The Knights*|");
    PlayLines("tap \"The Foundry\"");
    EXPECT_EQ(Rows(), "The Marches|The Foundry|Shardmoor*|The Knights*|");
    PlayLines("tap \"The Marches\"");
    EXPECT_EQ(Rows(), "The Marches|The Knights*|");
    EXPECT_EQ(world.Get<UIRect>("Codex/Pages/View/Rows").Height(), 2 * 96);
    PlayLines("tap \"The Marches\"");
    EXPECT_EQ(Rows(), "The Marches|The Foundry|Shardmoor*|The Knights*|");

    PlayLines("key Escape \n wait screen Home \n go to screen Codex \n wait screen Codex");
    EXPECT_EQ(Rows(), "The Marches|The Knights*|");

    PlayLines("tap \"The Knights\"");
    world.Restart();
    Open("RS01");
    EXPECT_EQ(Rows(), "The Marches|The Knights|");
}

TEST_F(Codex, APageWithoutAPictureDoesNotKeepTheLastOne) {
    world.AddFile("data/CodexData.xml",
                  R"(<ZRXmlResourceContainer><CodexData ResourceName="CodexData" Type="CodexData"><CodexEntryList>
        <CodexEntry StringID="STR_CODEX_WORLD" TextContent="STR_CODEX_WORLD_TEXT" ImageContent="ui/Emblems#Map"/>
        <CodexEntry StringID="STR_CODEX_KNIGHTS" TextContent="STR_CODEX_KNIGHTS_TEXT"/>
      </CodexEntryList></CodexData></ZRXmlResourceContainer>)");
    Open("RS01");
    const SceneObject& picture = world.Find("Codex/Page/View/Text/Picture");
    const auto firstLineStart = [&] { return world.Get<TextLabel>("Codex/Page/View/Text").TextBounds(); };
    EXPECT_TRUE(picture.IsActive());
    PlayLines("tap \"The Knights\"");
    EXPECT_FALSE(picture.IsActive());
    EXPECT_NEAR(firstLineStart().x, world.Get<UIRect>("Codex/Page/View/Text").LocalRect().x, 10);
}

}  // namespace
