#pragma once

#include <memory>
#include <vector>

#include "engine/scene/Component.h"
#include "game/gamedata/hub/GameDataEnums.h"

class Image;
class ItemEffect;
class Sprite;

// The sign of one boost.
class HUDConsumable final : public Component {
public:
    static void Describe(Fields<HUDConsumable>& f);

    EConsumable m_consumable = EConsumable::BoostXP;
};

// The sign of an item's effect, which drains as the effect runs out.
class HUDBuff final : public Component {
public:
    static void Describe(Fields<HUDBuff>& f);

    void Process(const ItemEffect& effect, const std::shared_ptr<Sprite>& icon);

private:
    Ref<Image> m_icon, m_iconFill;
};

// Shows the boosts that are in effect in this mission.
class HUDBuffBar final : public Component {
public:
    static void Describe(Fields<HUDBuffBar>& f);

    void Process(float dt);
    void Reset() {}

private:
    std::vector<Ref<HUDConsumable>> m_consumables;
};
