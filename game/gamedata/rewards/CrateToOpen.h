#pragma once

#include "engine/core/Ref.h"
#include "engine/math/Math.h"
#include "game/gamedata/rewards/RewardInstance.h"
#include "game/items/Forward.h"

class AnimatedCrate;
class SceneObject;

// One entry of the crate-opening screen: a pending reward or a crate of the inventory. The screen fills in the rest.
struct CrateToOpen {
    CrateToOpen(RewardPtr reward, ItemPtr item, bool isValourChest)
        : m_reward(std::move(reward)), m_item(std::move(item)), m_isValourChest(isValourChest) {}

    RewardPtr m_reward;
    ItemPtr m_item;
    Ref<SceneObject> m_listEntry;
    Vec3 m_spawnPos{0, 0, 0};
    Quat m_spawnOrient{1, 0, 0, 0};
    float m_rot0 = 0;
    float m_rot1 = 0;
    Ref<SceneObject> m_crateInstance;
    Ref<AnimatedCrate> m_crateScript;
    float m_normalizedAnimTime = 0;
    bool m_isValourChest;
};
