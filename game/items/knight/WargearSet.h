#pragma once

#include "engine/scene/Component.h"
#include "game/items/knight/WargearData.h"

// For authors, who can lay sets and liveries out in a scene and have WargearDatabase::AddAuthoredBelow collect them.

// A set that is named after its object. Its items are the WargearItem objects below, named after item definitions.
class WargearSet final : public Component {
public:
    static void Describe(Fields<WargearSet>& f);

    WargearSetData RescanData() const;
    void HideAll();
    void ShowAll();  // and places their parts on the object "Player"

private:
    std::vector<SceneObject*> FindItems() const;

    int m_minLevel = 0;
    int m_maxLevel = 100;
    bool m_namedItemsOnly = false;
};

class WargearLivery final : public Component {
public:
    static void Describe(Fields<WargearLivery>& f);

    WargearLiveryData m_data;
};
