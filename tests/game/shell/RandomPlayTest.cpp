/*
 * Leaves a modal operation open on the home screen and checks that random play reports there is no
 * way on.
 */
#include <gmock/gmock.h>

#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestWorld.h"

TEST(RandomPlay, TellsOfAScreenWithoutAWayOn) {
    TestWorld world;
    PlayLines("set player past \n scene FrontEnd \n wait screen Home \n wait 3");
    ZRUIDialogManager::StartModalOperation();  // and nobody ends it
    EXPECT_THAT(Session().Run("play at random 600 1"), testing::HasSubstr("there is no way on"));
}
