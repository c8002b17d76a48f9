#pragma once

#include <vector>

#include "engine/scene/Component.h"

class Image;

// Five stars to choose from.
class StarRow final : public Component {
public:
    static void Describe(Fields<StarRow>& f);

    void Choose(int stars);

private:
    std::vector<Ref<Image>> m_stars;
};
