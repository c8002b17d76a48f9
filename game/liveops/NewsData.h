#pragma once

#include <vector>

#include "game/foundation/data/ZRXmlResource.h"

struct NewsScene {
    int Index = 0;
};

// The pages of the news screen, by rising index.
class NewsData : public ZRXmlResource {
public:
    std::vector<NewsScene> NewsSceneList;
};
