#pragma once

#include "engine/scene/Component.h"

// The campaign map that stands in the front end's scene.
class MapElements : public Component {
public:
    static void Describe(Fields<MapElements>& f);
    virtual void Enter() {}
    virtual void Exit() {}
};

// The base of the screens that show it.
struct UIScreenBase_Map {
    static void ClearMapShowing() {}
};
