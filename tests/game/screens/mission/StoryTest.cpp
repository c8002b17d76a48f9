#include "game/screens/mission/UIScreen_Story.h"

#include "tests/support/SessionLines.h"
#include "tests/support/TestGame.h"

namespace {

TEST_F(TestGame, AStoryPageIsShownAgainAndWithoutASceneItIsLeft) {
    PlayLines(
        "set player past RS04 \n scene FrontEnd \n wait screen Home \n go to screen Settings \n wait screen Settings");
    PlayLines("go to screen Story \n wait 1.5 \n wait screen Settings");
    for (const char* title : {"STR_SCREEN_CODEX", "STR_SCREEN_CODEX", "STR_SCREEN_STORY"}) {
        UIScreen_Story::SetUp(
            {.CustomScene = {
                 .Layout = "Page", .StringsBlock = "TextBlock_Main", .Strings = {title, "STRDLG_BLESSING_SHOP_NONE"}}});
        PlayLines(
            "go to screen Story \n wait screen Story \n wait 1 \n expect text \"The chapel has\" \n key Escape \n wait "
            "screen Settings");
    }
}

}  // namespace
