#pragma once

#include <string>

#include "engine/scene/Component.h"

class GameSpline;

// Marks the top of a mission's paths, spawners and scripts, and says where the knight begins.
class GameplayRoot final : public Component {
public:
    static void Describe(Fields<GameplayRoot>& f);

    Ref<GameSpline> StartGameSpline;
    std::string EnvID;  // these two are notes for authors
    std::string GameplayID;
};
