/*
 * The rewards that are counted: currency, consumables, VIP tokens and collectable tokens. Each
 * kind pairs a definition, read from XML, with instance data that Fill takes from it. Currency and
 * consumable amounts are drawn with the data's own generator, which UpdateData has just seeded,
 * and then scaled to the level; the two kinds of token have a plain count. Nothing reaches the
 * player until Open, which passes the result to the player data, the consumables or the
 * collectables manager. The remaining methods choose icons, colours and tooltips.
 */
#include "game/gamedata/rewards/RewardKinds.h"

#include <vector>

#include "engine/math/Math.h"
#include "game/foundation/data/XmlUtil.h"
#include "game/foundation/runtime/PickOne.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/services/purchases/ZRStoreManager.h"
#include "game/shell/widgets/UIIcons.h"

namespace {

// Picks one of five kinds, or of four once the player is at the level cap, where more XP is of no
// use. The same seed can therefore give another kind after the cap is reached.
EConsumable DrawConsumable(ZRRandom& rng) {
    using enum EConsumable;
    std::vector kinds = {Revive, BoostXP, BoostLoot, BoostCurrency, BoostKnight};
    if (GameData::GetInstance().GetPlayerData().GetCurrentLevel() >= GameDataLevelling::GetPlayerLevelCap())
        std::erase(kinds, BoostXP);
    return PickOne(kinds, rng);
}

}  // namespace

RewardAmount::RewardAmount(pugi::xml_node element)
    : m_count(XmlUtil::GetInt(element, "Count")),
      m_min(XmlUtil::GetInt(element, "Min")),
      m_max(XmlUtil::GetInt(element, "Max")),
      m_scalingTableID(XmlUtil::GetString(element, "Scaling")) {}

// A Count other than 0 is taken as it is and uses up no random number. Only when it is 0 or absent
// is the amount drawn between Min and Max. Scaling applies to both.
int RewardAmount::Draw(ZRRandom& rng, int scalingLevel) const {
    const int amount = m_count != 0 ? m_count : rng.Range(m_min, m_max);
    return GameData::GetInstance().GetRewardSystem().ScaleRewardValue(amount, m_scalingTableID, scalingLevel);
}

// Currency

RewardDefCurrency::RewardDefCurrency(pugi::xml_node element)
    : RewardDef(element),
      m_currencyType(XmlUtil::GetEnum(element, "Type", ECurrencyType::Count)),
      m_amount(element),
      m_concealValue(XmlUtil::GetBool(element, "ConcealValue")) {}

// Accepts a null reward, and gives null for a reward of another kind too.
const RewardInstanceDataCurrency* CurrencyOf(const RewardPtr& reward) {
    return reward ? reward->GetInstanceData<RewardInstanceDataCurrency>() : nullptr;
}

void RewardDefCurrency::Open(RewardInstance& inst) {
    auto* data = inst.GetInstanceData<RewardInstanceDataCurrency>();
    if (!data) return;
    GameDataPlayer& player = GameData::GetInstance().GetPlayerData();
    // The bonus is written back into the data, so opening the same instance twice would add it on
    // top of itself.
    data->m_count = player.WithVIPBonus(data->m_count);  // and is shown so
    player.AddCurrency(data->m_count, data->m_curType);
}

std::unique_ptr<RewardInstanceData> RewardDefCurrency::CreateInstanceData() const {
    return std::make_unique<RewardInstanceDataCurrency>();
}

void RewardDefCurrency::PopulateInstanceData(RewardInstanceDataCurrency& data, ZRRandom& rng, int scalingLevel) const {
    data.m_count = m_amount.Draw(rng, scalingLevel);
    // Applies to valour medals only, after scaling, and drops the fraction: 5 medals at a
    // multiplier of 1.5 would give 7. The subscription is checked when the data is filled, not
    // when the reward is opened, whereas the VIP bonus is added in Open.
    if (m_currencyType == ECurrencyType::ValourMedal && ZRStoreManager::IsSubscriptionValid())
        data.m_count =
            Math::TruncateToInt(static_cast<float>(data.m_count) * CoreValues::Get().MonthlyPassBonuses.VALMEDALMUL);
    data.m_curType = m_currencyType;
    data.m_concealValue = m_concealValue;
}

void RewardInstanceDataCurrency::Fill(const RewardInstance& inst, int scalingLevel) {
    // A definition of another kind leaves the data untouched.
    if (const auto* def = dynamic_cast<const RewardDefCurrency*>(inst.GetRewardDef()))
        def->PopulateInstanceData(*this, m_rng, scalingLevel);
}

Color RewardInstanceDataCurrency::GetKeyColor() const {
    return UIIcons::GetInstance().GetCurrencyIconColour(m_curType);
}

std::shared_ptr<Sprite> RewardInstanceDataCurrency::GetSmallSprite() const {
    return UIIcons::GetInstance().GetCurrencyIcon(m_curType);
}

std::shared_ptr<Sprite> RewardInstanceDataCurrency::GetBackingArt() const {
    if (m_curType == ECurrencyType::Soft) return UIIcons::GetInstance().GetRewardBacking(ERewardBackings::Ore);
    if (m_curType == ECurrencyType::Hard) return UIIcons::GetInstance().GetRewardBacking(ERewardBackings::Gold);
    // Other currencies have no backing art, so callers must expect null.
    return nullptr;
}

std::string_view RewardInstanceDataCurrency::GetTooltipStringID() const {
    // Every currency other than Hard gets the soft currency text.
    return m_curType == ECurrencyType::Hard ? "STR_TOOLTIP_REWARD_HARD_CURRENCY" : "STR_TOOLTIP_REWARD_SOFT_CURRENCY";
}

// Consumables

RewardDefConsumable::RewardDefConsumable(pugi::xml_node element)
    : RewardDef(element), m_consumable(XmlUtil::GetEnum(element, "Type", EConsumable::Invalid)), m_amount(element) {}

void RewardDefConsumable::Open(RewardInstance& inst) {
    // Gives the kind and count settled in Fill, so a Random definition hands out what the screens
    // have shown.
    if (const auto* data = inst.GetInstanceData<RewardInstanceDataConsumable>())
        GameData::GetInstance().GetConsumables().AddConsumables(data->m_consumable, data->m_count);
}

std::unique_ptr<RewardInstanceData> RewardDefConsumable::CreateInstanceData() const {
    return std::make_unique<RewardInstanceDataConsumable>();
}

void RewardDefConsumable::PopulateInstanceData(RewardInstanceDataConsumable& data, ZRRandom& rng,
                                               int scalingLevel) const {
    // The amount is drawn before the kind, and both come from one generator. Swapping the two
    // lines would change what an already saved seed gives whenever the amount is drawn from a
    // range.
    data.m_count = m_amount.Draw(rng, scalingLevel);
    // Random is replaced here by a real kind, which the icon, the tooltip and Open then rely on.
    data.m_consumable = m_consumable == EConsumable::Random ? DrawConsumable(rng) : m_consumable;
}

void RewardInstanceDataConsumable::Fill(const RewardInstance& inst, int scalingLevel) {
    if (const auto* def = dynamic_cast<const RewardDefConsumable*>(inst.GetRewardDef()))
        def->PopulateInstanceData(*this, m_rng, scalingLevel);
}

Color RewardInstanceDataConsumable::GetKeyColor() const {
    return UIIcons::GetInstance().GetConsumableIconColour(m_consumable);
}

std::shared_ptr<Sprite> RewardInstanceDataConsumable::GetSmallSprite() const {
    return UIIcons::GetInstance().GetConsumableIcon(m_consumable);
}

std::shared_ptr<Sprite> RewardInstanceDataConsumable::GetBackingArt() const {
    return UIIcons::GetInstance().GetRewardBacking(ERewardBackings::Blessings);
}

std::string_view RewardInstanceDataConsumable::GetTooltipStringID() const {
    switch (m_consumable) {
    case EConsumable::Revive: return "STR_TOOLTIP_REWARD_BOOST_REVIVE";
    case EConsumable::BoostXP: return "STR_TOOLTIP_REWARD_BOOST_XP";
    case EConsumable::BoostLoot: return "STR_TOOLTIP_REWARD_BOOST_LOOT";
    case EConsumable::BoostCurrency: return "STR_TOOLTIP_REWARD_BOOST_CURRENCY";
    case EConsumable::BoostKnight: return "STR_TOOLTIP_REWARD_BOOST_KNIGHT";
    case EConsumable::Count:
    // A filled reward no longer holds Random, as Fill has put a drawn kind in its place.
    case EConsumable::Random:
    case EConsumable::Invalid: break;
    }
    return {};
}

// VIP tokens

RewardDefVIPToken::RewardDefVIPToken(pugi::xml_node element)
    : RewardDef(element), m_count(XmlUtil::GetInt(element, "Count")) {}

void RewardDefVIPToken::Open(RewardInstance& inst) {
    if (const auto* data = inst.GetInstanceData<RewardInstanceDataVIPToken>())
        GameData::GetInstance().GetPlayerData().AddVIPTokens(data->m_count);
}

// At the highest VIP level further tokens would achieve nothing, so the reward then counts as of
// no use for draws.
bool RewardDefVIPToken::IsOfUse() const { return !GameData::GetInstance().GetPlayerData().IsMaxVIPLevel(); }

std::unique_ptr<RewardInstanceData> RewardDefVIPToken::CreateInstanceData() const {
    return std::make_unique<RewardInstanceDataVIPToken>();
}

// The scaling level is ignored: the count is the same at every level.
void RewardInstanceDataVIPToken::Fill(const RewardInstance& inst, int) {
    if (const auto* def = dynamic_cast<const RewardDefVIPToken*>(inst.GetRewardDef())) def->PopulateInstanceData(*this);
}

Color RewardInstanceDataVIPToken::GetKeyColor() const {
    return UIIcons::GetInstance().GetMiscIconColour(EMiscUIIcon::VIPToken);
}

std::shared_ptr<Sprite> RewardInstanceDataVIPToken::GetSmallSprite() const {
    return UIIcons::GetInstance().GetMiscIcon(EMiscUIIcon::VIPToken);
}

// Collectable tokens

RewardDefCollectableToken::RewardDefCollectableToken(pugi::xml_node element)
    : RewardDef(element),
      m_tokenType(XmlUtil::GetEnum(element, "Type", ZRCollectablesManager::KnownTokenTypes::Unset)),
      m_count(XmlUtil::GetInt(element, "Count")) {}

void RewardDefCollectableToken::Open(RewardInstance&) {
    // Takes type and count from the definition rather than from the instance data, which serves
    // for display. The manager is given the type by its enum name, so renaming an enumerator
    // changes what it receives.
    ZRCollectablesManager::Instance().OnCollectTokens(EnumName(m_tokenType), m_count);
}

std::unique_ptr<RewardInstanceData> RewardDefCollectableToken::CreateInstanceData() const {
    return std::make_unique<RewardInstanceDataCollectableToken>();
}

// Copies both values unchanged, with neither a draw nor scaling.
void RewardDefCollectableToken::PopulateInstanceData(RewardInstanceDataCollectableToken& data) const {
    data.m_count = m_count;
    data.m_tokenType = m_tokenType;
}

void RewardInstanceDataCollectableToken::Fill(const RewardInstance& inst, int) {
    if (const auto* def = dynamic_cast<const RewardDefCollectableToken*>(inst.GetRewardDef()))
        def->PopulateInstanceData(*this);
}

std::shared_ptr<Sprite> RewardInstanceDataCollectableToken::GetSmallSprite() const {
    // The icon is found by the enum's number, so the order of KnownTokenTypes has to match what
    // UIIcons expects. The background below depends on it in the same way.
    return UIIcons::GetInstance().GetCollectableTokenIcon(static_cast<int>(m_tokenType));
}

std::shared_ptr<Sprite> RewardInstanceDataCollectableToken::GetBackingArt() const {
    return UIIcons::GetInstance().GetCollectableTokenBackground(static_cast<int>(m_tokenType));
}
