#pragma once

#include "game/gamedata/hub/GameDataEnums.h"
#include "game/gamedata/rewards/RewardDef.h"
#include "game/gamedata/rewards/RewardInstanceData.h"
#include "game/liveops/guidance/ZRCollectablesManager.h"

// The rewards that are a number of something: currency, consumables, VIP tokens and collectable tokens.

// A fixed or a drawn amount, which a scaling table may grow with the level.
class RewardAmount {
public:
    explicit RewardAmount(pugi::xml_node element);

    int Draw(ZRRandom& rng, int scalingLevel) const;  // a fixed amount leaves `rng` alone

private:
    int m_count;
    int m_min;
    int m_max;  // itself never drawn
    std::string m_scalingTableID;
};

class RewardInstanceDataCurrency final : public RewardInstanceData {
public:
    Color GetKeyColor() const override;
    std::shared_ptr<Sprite> GetSmallSprite() const override;
    std::shared_ptr<Sprite> GetBackingArt() const override;
    std::string_view GetTooltipStringID() const override;

    int m_count = 0;  // as shown; the VIP bonus comes on top when it is opened
    ECurrencyType m_curType = ECurrencyType::Soft;
    bool m_concealValue = false;

private:
    void Fill(const RewardInstance& inst, int scalingLevel) override;
};

const RewardInstanceDataCurrency* CurrencyOf(const std::shared_ptr<RewardInstance>& reward);  // none: it is no currency

class RewardDefCurrency final : public RewardDef {
public:
    explicit RewardDefCurrency(pugi::xml_node element);

    void Open(RewardInstance& inst) override;
    std::unique_ptr<RewardInstanceData> CreateInstanceData() const override;
    void PopulateInstanceData(RewardInstanceDataCurrency& data, ZRRandom& rng, int scalingLevel) const;
    ECurrencyType GetCurrencyType() const { return m_currencyType; }

private:
    ECurrencyType m_currencyType;
    RewardAmount m_amount;
    bool m_concealValue;
};

class RewardInstanceDataConsumable final : public RewardInstanceData {
public:
    Color GetKeyColor() const override;
    std::shared_ptr<Sprite> GetSmallSprite() const override;
    std::shared_ptr<Sprite> GetBackingArt() const override;
    std::string_view GetTooltipStringID() const override;

    int m_count = 0;
    EConsumable m_consumable = EConsumable::Revive;

private:
    void Fill(const RewardInstance& inst, int scalingLevel) override;
};

class RewardDefConsumable final : public RewardDef {
public:
    explicit RewardDefConsumable(pugi::xml_node element);

    void Open(RewardInstance& inst) override;
    std::unique_ptr<RewardInstanceData> CreateInstanceData() const override;
    void PopulateInstanceData(RewardInstanceDataConsumable& data, ZRRandom& rng, int scalingLevel) const;
    EConsumable GetConsumableType() const { return m_consumable; }

private:
    EConsumable m_consumable;
    RewardAmount m_amount;
};

class RewardInstanceDataVIPToken final : public RewardInstanceData {
public:
    Color GetKeyColor() const override;
    std::shared_ptr<Sprite> GetSmallSprite() const override;

    int m_count = 0;

private:
    void Fill(const RewardInstance& inst, int scalingLevel) override;
};

class RewardDefVIPToken final : public RewardDef {
public:
    explicit RewardDefVIPToken(pugi::xml_node element);

    void Open(RewardInstance& inst) override;
    std::unique_ptr<RewardInstanceData> CreateInstanceData() const override;
    bool IsOfUse() const override;
    void PopulateInstanceData(RewardInstanceDataVIPToken& data) const { data.m_count = m_count; }

private:
    int m_count;
};

class RewardInstanceDataCollectableToken final : public RewardInstanceData {
public:
    Color GetKeyColor() const override { return Color::White(); }
    std::shared_ptr<Sprite> GetSmallSprite() const override;
    std::shared_ptr<Sprite> GetBackingArt() const override;

    int m_count = 0;
    ZRCollectablesManager::KnownTokenTypes m_tokenType = ZRCollectablesManager::KnownTokenTypes::Unset;

private:
    void Fill(const RewardInstance& inst, int scalingLevel) override;
};

class RewardDefCollectableToken final : public RewardDef {
public:
    explicit RewardDefCollectableToken(pugi::xml_node element);

    void Open(RewardInstance& inst) override;
    std::unique_ptr<RewardInstanceData> CreateInstanceData() const override;
    void PopulateInstanceData(RewardInstanceDataCollectableToken& data) const;

private:
    ZRCollectablesManager::KnownTokenTypes m_tokenType;
    int m_count;
};
