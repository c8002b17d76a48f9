#pragma once

#include <string>

#include "engine/scene/Component.h"

// For a button that leaves the front end. Where it leads is settled by the selected level, once the front end has
// faded.
class LoadScene final : public Component {
public:
    static void Describe(Fields<LoadScene>& f);
    void LoadIt();

private:
    std::string SceneToLoad;
};
