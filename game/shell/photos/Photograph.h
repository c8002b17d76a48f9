#pragma once

#include <string>

#include "engine/math/Math.h"
#include "engine/scene/Component.h"
#include "game/items/knight/KnightModel.h"

// Marks a hidden root of a scene in assets/photos/ as a picture that the build takes. Its camera is below it.
class Photograph final : public Component {
public:
    static void Describe(Fields<Photograph>& f);

    std::string path;      // of the texture that it becomes
    Vec2 size{1600, 800};  // pixels
    float after = 0.2f;    // seconds that it plays first
    bool cutOut = false;   // what the camera clears is transparent, and it also loads as a sprite
};

// Puts a dressed knight below its object. A picture can hold two, one for each dresser.
class PosedKnight final : public Component {
public:
    static void Describe(Fields<PosedKnight>& f);
    void OnFirstFrame() override;

private:
    std::string m_inventory = "prologue";  // a set of "LootSystem/DefaultInventory"
    std::string m_livery = "LP7";          // which also decides the family
    std::string m_rival;                   // in place of both: the user id of one at the game's own server
    int m_stance = 0;                      // a photo pose, from 1; 0 stands idle
    KnightInstance m_dresser = KnightInstance::Player;
};
