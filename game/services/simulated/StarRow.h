#pragma once

#include <vector>

#include "engine/scene/Component.h"

class Image;

// Five stars to choose from.
class StarRow final : public Component {
public:
    static void Describe(Fields<StarRow>& f);

    void Choose(int stars);
    int Chosen() const { return m_chosen; }  // 0 until one has been

private:
    std::vector<Ref<Image>> m_stars;

    int m_chosen = 0;
};
