#pragma once

#include "engine/core/EnumNames.h"
#include "game/gamedata/rewards/RewardDef.h"
#include "game/gamedata/rewards/RewardInstanceData.h"

class RewardInstanceDataCustomisation;
class Texture;

// A livery, pattern, emblem or colour of the wargear catalogue, which is unlocked when the reward is opened.
class RewardDefCustomisation final : public RewardDef {
public:
    enum class ECustomisationType { Livery, Pattern, Emblem, Paint, Trim, Subset, Invalid };  // Subset: only a pointer
    friend ENUM_NAMES(ECustomisationType, Livery, Pattern, Emblem, Paint, Trim, Subset, Invalid);

    explicit RewardDefCustomisation(pugi::xml_node element);

    void Open(RewardInstance& inst) override;
    std::unique_ptr<RewardInstanceData> CreateInstanceData() const override;
    void Validate() override;
    void PopulateInstanceData(RewardInstanceDataCustomisation& data) const;

    const std::string& GetId() const { return m_id; }
    const std::string& GetUnlockId();  // empty when the catalogue has no such thing
    bool FindUnlockId();

private:
    ECustomisationType m_type;
    std::string m_id;
    std::string m_unlockId;
};

class RewardInstanceDataCustomisation final : public RewardInstanceData {
public:
    Color GetKeyColor() const override { return m_uiColor; }

    RewardDefCustomisation::ECustomisationType m_type = RewardDefCustomisation::ECustomisationType::Invalid;
    std::string m_id;
    std::string m_typeStringID;
    std::string m_nameStringID;
    std::shared_ptr<Texture> m_thumbnail;  // a colour has none
    Color m_uiColor = Color::White();
    std::string m_unlockID;

private:
    void Fill(const RewardInstance& inst, int scalingLevel) override;
};
