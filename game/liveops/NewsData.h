#pragma once

#include <vector>

#include "game/foundation/data/ZRXmlResource.h"
#include "game/ui/widgets/ZRUICustomLayout.h"

struct NewsScene {
    bool HasAction() const { return !Action.empty(); }
    void DoAction() const {}

    int Index = 0;
    ZRUICustomLayoutScene CustomScene;
    std::string Action;
    float ButtonWidth = 0;  // canvas units
};

// The pages of the news screen, by rising index.
class NewsData : public ZRXmlResource {
public:
    std::vector<NewsScene> NewsSceneList;
};
