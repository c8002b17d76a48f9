#pragma once

#include "game/ui/widgets/ZRUICustomLayout.h"

// One page of the story.
struct StoryScene {
    static void Describe(Fields<StoryScene>& f);

    ZRUICustomLayoutScene CustomScene;
};
