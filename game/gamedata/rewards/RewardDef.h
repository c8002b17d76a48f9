#pragma once

#include <memory>
#include <pugixml.hpp>
#include <string>
#include <string_view>

#include "game/items/ItemEnums.h"

class RewardInstance;
class RewardInstanceData;

// One entry of a reward set, as a designer wrote it. The kinds are in RewardKinds.h, RewardDefItem.h and
// RewardDefCustomisation.h.
class RewardDef {
public:
    explicit RewardDef(pugi::xml_node element);
    virtual ~RewardDef() = default;

    virtual void Award(RewardInstance& inst, ItemCrateType crateType);  // puts it on the pending list
    virtual void Open(RewardInstance& /*inst*/) {}
    virtual std::string_view GetID() const { return {}; }
    virtual std::unique_ptr<RewardInstanceData> CreateInstanceData() const = 0;
    virtual void Validate() {}
    virtual bool IsOfUse() const { return true; }  // what is of none is drawn only where there is nothing else

    // Draws of cosmetics and supply drops change weights until the game is closed.
    float GetWeight() const { return m_weight; }
    void SetWeight(float weight) { m_weight = weight; }
    float GetAuthoredWeight() const { return m_authoredWeight; }
    int GetPoolSize() const { return m_poolSize; }  // how often a valour chest can give it
    void SetPoolSize(int poolSize) { m_poolSize = poolSize; }
    const std::string& GetSource() const { return m_source; }
    bool IsOfSource(std::string_view source) const { return source.empty() || source == m_source; }
    const std::string& GetSubset() const { return m_subset; }  // the set in which a second draw finds the reward

private:
    float m_authoredWeight;
    float m_weight;
    std::string m_source;
    std::string m_subset;
    int m_poolSize;
};
