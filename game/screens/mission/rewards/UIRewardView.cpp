/*
 * Fills a reward widget. ShowReward hides all the groups, then ShowKind picks one Show method by
 * the class of the instance data, and that method turns on its group and sets its picture and
 * texts. The tooltip and the key colour stay behind in members for other code to read, and
 * RewardSetEvent goes out once they are settled. The simple and large views override some of the
 * Show methods and the choice of currency sprite; everything else still runs through the base
 * class.
 */
#include "game/screens/mission/rewards/UIRewardView.h"

#include <fmt/format.h>

#include <cmath>

#include "engine/canvas/Image.h"
#include "engine/canvas/RawImage.h"
#include "engine/canvas/Sprite.h"
#include "engine/core/LetterCase.h"
#include "engine/core/Strings.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/gamedata/rewards/RewardDefCustomisation.h"
#include "game/gamedata/rewards/RewardDefItem.h"
#include "game/gamedata/rewards/RewardInstance.h"
#include "game/gamedata/rewards/RewardKinds.h"
#include "game/items/InventoryItem.h"
#include "game/items/ItemEffects.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/shell/widgets/UIIcons.h"

namespace reward_view {

using CosmeticType = RewardDefCustomisation::ECustomisationType;

// An opening colour tag with no end, so it holds until the next colour tag in the same text.
constexpr std::string_view kGold = "<#ffbe06>";
// Stands in for the key colour, since a mystery comes with no reward data to ask for one.
constexpr Color kMysteryColour{0.5f, 0.5f, 0.5f, 1};

// A heading, and below it a line in a paler colour.
std::string TwoLines(std::string_view heading, std::string_view line) {
    // The colour tag comes after the line break, so the heading keeps its own colour.
    return fmt::format("{}\n{}{}", heading, GameText::GetOffWhiteColor(), line);
}

// The text id is put together from the quality and the duel flag, so a new quality needs both a
// case here and texts whose ids match.
std::string CrateTooltip(const RewardInstanceDataItem& item) {
    const auto colour = [&]() -> std::string_view {
        switch (item.m_quality) {
        case ItemQuality::Reinforced: return "GREEN";
        case ItemQuality::Superior: return "BLUE";
        case ItemQuality::Masterwork: return "PURPLE";
        case ItemQuality::Artifact: return "ORANGE";
        // Listed by name instead of under a default, so that a compiler can warn here when a
        // quality is added.
        case ItemQuality::Common:
        case ItemQuality::Mythical:
        case ItemQuality::Count: break;
        }
        return {};
    };
    // A Superior crate for duels, for example, asks for STR_TOOLTIP_REWARD_BLUE_PVP_LOOT_CRATE.
    return GameText::Get(fmt::format("STR_TOOLTIP_REWARD_{}{}_LOOT_CRATE", colour(), item.m_isPVPCrate ? "_PVP" : ""));
}

// Count is no currency and gives an empty id, which TextOrNothing turns into an empty tooltip.
std::string_view TooltipID(ECurrencyType type) {
    switch (type) {
    case ECurrencyType::Soft: return "STR_TOOLTIP_REWARD_SOFT_CURRENCY";
    case ECurrencyType::Hard: return "STR_TOOLTIP_REWARD_HARD_CURRENCY";
    case ECurrencyType::ValourMedal: return "STR_TOOLTIP_REWARD_VALOUR_MEDAL_CURRENCY";
    case ECurrencyType::Count: break;
    }
    return {};
}

// Works as the overload for currencies does: Count and Invalid give an empty id.
std::string_view TooltipID(EConsumable kind) {
    switch (kind) {
    case EConsumable::Revive: return "STR_TOOLTIP_REWARD_BOOST_REVIVE";
    case EConsumable::BoostXP: return "STR_TOOLTIP_REWARD_BOOST_XP";
    case EConsumable::BoostLoot: return "STR_TOOLTIP_REWARD_BOOST_LOOT";
    case EConsumable::BoostCurrency: return "STR_TOOLTIP_REWARD_BOOST_CURRENCY";
    case EConsumable::BoostKnight: return "STR_TOOLTIP_REWARD_BOOST_KNIGHT";
    case EConsumable::Random: return "STR_TOOLTIP_REWARD_BOOST_RANDOM";
    case EConsumable::Count:
    case EConsumable::Invalid: break;
    }
    return {};
}

// Keeps an empty id from reaching the text lookup.
std::string TextOrNothing(std::string_view id) { return id.empty() ? std::string() : GameText::Get(id); }

// What wearing it gives, for a livery or an emblem of the catalogue.
std::string BonusTooltip(std::string_view headingID, const auto* worn) {
    // An id that the catalogue does not know and an entry without a bonus end alike, with no
    // tooltip instead of a heading over nothing.
    if (!worn || worn->m_bonusStatType == EItemEffectType::None) return {};
    constexpr float kHundredths = 100;  // of a per cent, as the effects count
    // The percentage goes in as whole hundredths, cut and not rounded: 2.5 becomes 250, and 0.125
    // becomes 12.5 and then 12.
    return fmt::format(
        "{}:\n<#ffff00>{}", GameText::Get(headingID),
        ItemEffects::GetInstance().GetFormattedEffectString(
            worn->m_bonusStatType, std::trunc(worn->m_bonusStatPercentage * kHundredths), worn->m_bonusStatTime));
}

// Only liveries and emblems can have a bonus to tell of; other types, or a missing database, give
// an empty tooltip.
std::string CosmeticTooltip(const RewardInstanceDataCustomisation& cosmetic) {
    const WargearDatabase* catalogue = WargearDatabase::GetInstance();
    if (!catalogue) return {};
    if (cosmetic.m_type == CosmeticType::Livery)
        return BonusTooltip("STR_LIVERYBONUS", catalogue->GetLivery(cosmetic.m_id));
    if (cosmetic.m_type == CosmeticType::Emblem)
        return BonusTooltip("STR_EMBLEMBONUS", catalogue->GetEmblem(cosmetic.m_id));
    return {};
}

}  // namespace reward_view

// One switch for each kind that ShowKind tells apart. The base Show methods hand theirs to
// SetBackingArt.
void UIRewardView::RewardTypeFlags::Describe(Fields<RewardTypeFlags>& f) {
    FIELD(Item);
    FIELD(Currency);
    FIELD(Consumable);
    FIELD(Customisation);
    FIELD(VIPToken);
    FIELD(CollectableToken);
}

// The fields marked Required are used without a null check by the Show methods. Taking the mark
// off one means adding a check wherever it is used; the unmarked ones are checked or go through
// SceneUtil.
void UIRewardView::Describe(Fields<UIRewardView>& f) {
    f.Base<Component>();
    FIELD(m_mode);
    FIELD(m_currencyGroup).Required();
    FIELD(m_consumableGroup).Required();
    FIELD(m_itemGroup).Required();
    FIELD(m_customisationGroup).Required();
    FIELD(m_vipTokenGroup).Required();
    FIELD(m_mysteryGroup);
    FIELD(m_collectableGroup).Required();
    FIELD(m_backingArt);
    FIELD(m_currencyText);
    FIELD(m_currencyIcon).Required();
    FIELD(m_consumableText);
    FIELD(m_consumableIcon).Required();
    FIELD(m_itemText);
    FIELD(m_itemIconPlain).Required();
    FIELD(m_itemIconMain).Required();
    FIELD(m_itemIconGlow).Required();
    FIELD(m_itemIconFlames);
    FIELD(m_custText);
    FIELD(m_custThumbnail).Required();
    FIELD(m_custColor).Required();
    FIELD(m_vipTokenText);
    FIELD(m_collectableText);
    FIELD(m_collectableIcon).Required();
    FIELD(m_showBackingArt);
}

void UIRewardView::ShowReward(const RewardInstance* reward, std::optional<uint32_t> itemGenSeed) {
    // Cleared first because some paths set no tooltip, such as an item that cannot be generated or
    // the simple view's methods. The previous reward's text would otherwise remain.
    m_tooltipForLastDisplayedItem.clear();
    HideAllGroups();
    // No reward and a reward without instance data both end as null, and so hide the view.
    const RewardInstanceData* data = reward ? reward->GetInstanceData() : nullptr;
    Object().SetActive(data != nullptr);
    // Without data the key colour stays as it was last set, although the tooltip is already empty.
    if (data) {
        ShowKind(*reward, *data, itemGenSeed);
        m_keyColourForReward = data->GetKeyColor();
    }
    // Comes last, so that listeners read the new tooltip and colour. It is sent for a hidden view
    // too.
    RewardSetEvent.Emit();
}

// The class of the data decides the kind. Data of a class not listed here leaves all the groups
// hidden, while the view itself stays active.
void UIRewardView::ShowKind(const RewardInstance& reward, const RewardInstanceData& data,
                            std::optional<uint32_t> itemGenSeed) {
    if (const auto* item = dynamic_cast<const RewardInstanceDataItem*>(&data)) {
        ShowItem(reward, *item, itemGenSeed);
    } else if (const auto* currency = dynamic_cast<const RewardInstanceDataCurrency*>(&data)) {
        ShowCurrency(*currency);
    } else if (const auto* consumable = dynamic_cast<const RewardInstanceDataConsumable*>(&data)) {
        ShowConsumable(*consumable);
    } else if (const auto* cosmetic = dynamic_cast<const RewardInstanceDataCustomisation*>(&data)) {
        ShowCustomisation(*cosmetic);
    } else if (const auto* vip = dynamic_cast<const RewardInstanceDataVIPToken*>(&data)) {
        ShowVIPToken(*vip);
    } else if (const auto* collectable = dynamic_cast<const RewardInstanceDataCollectableToken*>(&data)) {
        ShowCollectableToken(*collectable);
    }
}

// Unlike ShowReward, this neither activates the view's object nor emits RewardSetEvent.
void UIRewardView::ShowMystery(std::string_view tooltip) {
    // The group is optional. Without it the groups stay as they are, and only the tooltip, the
    // colour and the backing art change.
    if (m_mysteryGroup) {
        HideAllGroups();
        m_mysteryGroup->SetActive(true);
    }
    m_tooltipForLastDisplayedItem = tooltip;
    m_keyColourForReward = reward_view::kMysteryColour;
    if (m_backingArt) m_backingArt->SetEnabled(false);
}

void UIRewardView::HideAllGroups() {
    for (SceneObject* group : {m_itemGroup, m_currencyGroup, m_consumableGroup, m_customisationGroup, m_vipTokenGroup,
                               m_collectableGroup, m_mysteryGroup})
        SceneUtil::SetActive(group, false);
    // The simple view's ShowItem never touches the flames, so for that view this is the only place
    // that turns them off.
    if (m_itemIconFlames) m_itemIconFlames->Object().SetActive(false);
}

void UIRewardView::SetBackingArt(bool show, const RewardInstanceData& data, bool tintWithKeyColour) {
    if (!m_backingArt) return;
    // A switch that is off and a reward without art take the same way out: the image is disabled.
    const std::shared_ptr<Sprite> art = show ? data.GetBackingArt() : nullptr;
    m_backingArt->SetEnabled(art != nullptr);
    if (!art) return;
    // Untinted art is set back to white explicitly, because the image may still carry the key
    // colour of an item shown before.
    const Color colour = tintWithKeyColour ? data.GetKeyColor() : Color::White();
    m_backingArt->SetSprite(art);
    // Only the hue is replaced. An image set up with an alpha of 0.4 keeps 0.4 under any key
    // colour.
    m_backingArt->SetColor(colour.WithAlpha(m_backingArt->GetColor().a));
}

// The mode counts only here, and of the Show methods only the base ShowConsumable comes this way.
void UIRewardView::SetSprite(Image& image, const RewardInstanceData& data) const {
    image.SetSprite(m_mode == Mode::LargeSprite ? data.LoadLargeSprite() : data.GetSmallSprite());
}

void UIRewardView::ShowItem(const RewardInstance& reward, const RewardInstanceDataItem& item,
                            std::optional<uint32_t> itemGenSeed) {
    m_itemGroup->SetActive(true);
    const Color quality = InventoryItem::GetQualityColor(item.m_quality);
    if (m_itemText) {
        // The name has no tag and so takes the label's colour, which is set to the quality below;
        // the tag makes the gear score white.
        m_itemText->SetText(fmt::format("{}\n<#ffffff>{}", GameText::Get(item.m_nameStringID),
                                        GameText::GetGearScoreString(item.m_gearScore)));
        m_itemText->SetColor(quality);
    }
    m_itemIconMain->SetColor(quality);
    // Both tests are needed: a known type whose sub-type is None is still shown as a crate.
    if (item.m_itemTypeKnown && item.m_subType != ItemSubType::None) {
        ShowItemType(item.GetWeaponSprite_Main(), item.GetWeaponSprite_Glow());
        ShowItemTooltip(reward, item, itemGenSeed);
    } else {
        ShowCrate(item.GetCrateSprite());
        // For a crate the reward data decides on the flames. For wargear the generated item does,
        // in ShowItemTooltip.
        ShowFlames(item.m_isPVPCrate, item.m_quality);
        m_tooltipForLastDisplayedItem = reward_view::CrateTooltip(item);
    }
    // Items are the one kind whose backing art is tinted with the key colour.
    SetBackingArt(m_showBackingArt.Item, item, true);
}

// Generates the item from the reward's definition just to read its text and duel statistics; the
// item is dropped on return.
void UIRewardView::ShowItemTooltip(const RewardInstance& reward, const RewardInstanceDataItem& item,
                                   std::optional<uint32_t> itemGenSeed) {
    // Turned off before the early returns below, as only a generated item can tell whether it has
    // duel statistics.
    ShowFlames(false, item.m_quality);
    const auto* definition = dynamic_cast<const RewardDefItem*>(reward.GetRewardDef());
    if (!definition) return;
    // A given seed wins, even if it is 0; otherwise the reward's own seed is used, so that showing
    // it again describes the same item.
    ZRRandom rng(itemGenSeed.value_or(static_cast<uint32_t>(reward.RandomSeed())));
    const ItemPtr generated = definition->GenerateItemFromRewardInst(item, rng);
    if (!generated) return;
    if (generated->GetFullStrNameById().empty()) generated->SetName(item.m_nameStringID);  // it is named when opened
    m_tooltipForLastDisplayedItem = Strings::Trim(generated->GetInfoPanelText());
    ShowFlames(generated->HasPVPStats(), generated->GetQuality());
}

// The quality matters only when the flames are shown, as it picks their material.
void UIRewardView::ShowFlames(bool show, ItemQuality quality) {
    if (!m_itemIconFlames) return;
    m_itemIconFlames->Object().SetActive(show);
    if (show) m_itemIconFlames->SetMaterial(UIIcons::GetInstance().GetItemQualityPVPFlameMaterial(quality));
}

// This and ShowCrate each set the enabled state of all three icons, because the view is reused and
// the last reward may have been of the other sort.
void UIRewardView::ShowItemType(std::shared_ptr<Sprite> main, std::shared_ptr<Sprite> glow) {
    m_itemIconMain->SetSprite(std::move(main));
    m_itemIconGlow->SetSprite(std::move(glow));
    m_itemIconMain->SetEnabled(true);
    m_itemIconGlow->SetEnabled(true);
    m_itemIconPlain->SetEnabled(false);
}

void UIRewardView::ShowCrate(std::shared_ptr<Sprite> crate) {
    m_itemIconPlain->SetSprite(std::move(crate));
    m_itemIconMain->SetEnabled(false);
    m_itemIconGlow->SetEnabled(false);
    m_itemIconPlain->SetEnabled(true);
}

void UIRewardView::ShowCurrency(const RewardInstanceDataCurrency& currency) {
    m_currencyGroup->SetActive(true);
    // The amount is asked for without its icon, since m_currencyIcon shows the picture separately.
    SceneUtil::SetText(m_currencyText,
                       GameText::GetCurrencyName(currency.m_curType) + "\n" +
                           GameText::GetCurrencyStringWithoutIcon(currency.m_curType, currency.m_count));
    m_tooltipForLastDisplayedItem = reward_view::TextOrNothing(reward_view::TooltipID(currency.m_curType));
    // A virtual call: the large view inherits this method but supplies its own sprites.
    m_currencyIcon->SetSprite(GetCurrencySprite(currency.m_curType));
    SetBackingArt(m_showBackingArt.Currency, currency);
}

void UIRewardView::ShowConsumable(const RewardInstanceDataConsumable& consumable) {
    m_consumableGroup->SetActive(true);
    const GameDataConsumable* record = GameData::GetInstance().GetConsumables().Get(consumable.m_consumable);
    // A consumable without a record gets an empty name, and its amount still appears on the second
    // line.
    const std::string name = record ? GameText::Get(record->GetNameStringId()) : std::string();
    // The gold covers only the name, as TwoLines starts a new colour for the amount. A count of 3
    // reads x3.
    SceneUtil::SetText(m_consumableText, reward_view::TwoLines(fmt::format("{}{}", reward_view::kGold, name),
                                                               fmt::format("x{}", consumable.m_count)));
    m_tooltipForLastDisplayedItem = reward_view::TextOrNothing(reward_view::TooltipID(consumable.m_consumable));
    SetSprite(*m_consumableIcon, consumable);
    SetBackingArt(m_showBackingArt.Consumable, consumable);
}

void UIRewardView::ShowCustomisation(const RewardInstanceDataCustomisation& cosmetic) {
    m_customisationGroup->SetActive(true);
    SceneUtil::SetText(m_custText, reward_view::TwoLines(GameText::Get(cosmetic.m_nameStringID),
                                                         GameText::Get(cosmetic.m_typeStringID)));
    ShowThumbnailOrColour(cosmetic);
    m_tooltipForLastDisplayedItem = reward_view::CosmeticTooltip(cosmetic);
    SetBackingArt(m_showBackingArt.Customisation, cosmetic);
}

// Shared with the simple view. Exactly one of the two objects is left active, and the colour is
// written only when there is no thumbnail.
void UIRewardView::ShowThumbnailOrColour(const RewardInstanceDataCustomisation& cosmetic) {
    const bool hasThumbnail = cosmetic.m_thumbnail != nullptr;
    m_custThumbnail->SetTexture(cosmetic.m_thumbnail);
    if (!hasThumbnail) m_custColor->SetColor(cosmetic.m_uiColor);
    m_custThumbnail->Object().SetActive(hasThumbnail);
    m_custColor->Object().SetActive(!hasThumbnail);
}

void UIRewardView::ShowVIPToken(const RewardInstanceDataVIPToken& token) {
    m_vipTokenGroup->SetActive(true);
    const std::string& name = GameText::Get("STR_VIP");
    SceneUtil::SetText(m_vipTokenText, reward_view::TwoLines(name, fmt::to_string(token.m_count)));
    // The name serves as the tooltip as well, without the amount.
    m_tooltipForLastDisplayedItem = name;
    SetBackingArt(m_showBackingArt.VIPToken, token);
}

void UIRewardView::ShowCollectableToken(const RewardInstanceDataCollectableToken& token) {
    // Both text ids come from the enumerator's name in capitals, plus _TOOLTIP or _SI. Renaming an
    // enumerator changes the ids, and a new one needs both texts.
    const std::string name = "STR_COLLECTABLE_TOKEN_" + UpperCase(EnumName(token.m_tokenType));
    m_tooltipForLastDisplayedItem = GameText::Get(name + "_TOOLTIP");
    m_collectableGroup->SetActive(true);
    SceneUtil::SetText(m_collectableText, GameText::Get(name + "_SI"));
    // Takes the small sprite whatever the mode, unlike ShowConsumable.
    m_collectableIcon->SetSprite(token.GetSmallSprite());
    SetBackingArt(m_showBackingArt.CollectableToken, token);
}

std::shared_ptr<Sprite> UIRewardView::GetCurrencySprite(ECurrencyType type) const {
    return UIIcons::GetInstance().GetCurrencyIcon(type);
}

void UIRewardViewSimple::Describe(Fields<UIRewardViewSimple>& f) {
    f.Base<UIRewardView>();
    FIELD(m_OreCurrencySprite);
    FIELD(m_GoldCurrencySprite);
}

// Sets no text, tooltip, flames or backing art, so the seed is not needed. VIP and collectable
// tokens are not overridden and keep the base class's full treatment.
void UIRewardViewSimple::ShowItem(const RewardInstance&, const RewardInstanceDataItem& item, std::optional<uint32_t>) {
    const UIIcons& icons = UIIcons::GetInstance();
    m_itemGroup->SetActive(true);
    m_itemIconMain->SetColor(InventoryItem::GetQualityColor(item.m_quality));
    // The flag passed to GetWargearIconSmall tells the main icon from the glow. The cast for
    // crates needs EUICrateIcon to number its entries as ItemQuality does, so a change to one
    // order must be made in both.
    if (item.m_itemTypeKnown && item.m_subType != ItemSubType::None)
        ShowItemType(icons.GetWargearIconSmall(item.m_subType, false), icons.GetWargearIconSmall(item.m_subType, true));
    else
        ShowCrate(icons.GetCrateIcon(static_cast<EUICrateIcon>(item.m_quality)));
}

void UIRewardViewSimple::ShowCurrency(const RewardInstanceDataCurrency& currency) {
    m_currencyGroup->SetActive(true);
    SceneUtil::SetText(m_currencyText, GameText::GetCurrencyStringWithoutIcon(currency.m_curType, currency.m_count));
    m_currencyIcon->SetSprite(GetCurrencySprite(currency.m_curType));
}

void UIRewardViewSimple::ShowConsumable(const RewardInstanceDataConsumable& consumable) {
    m_consumableGroup->SetActive(true);
    // With no second tag the whole text stays gold; a count of 3 reads X3 after a space.
    SceneUtil::SetText(m_consumableText, fmt::format("{} X{}", reward_view::kGold, consumable.m_count));
    m_consumableIcon->SetSprite(UIIcons::GetInstance().GetConsumableIcon(consumable.m_consumable));
}

void UIRewardViewSimple::ShowCustomisation(const RewardInstanceDataCustomisation& cosmetic) {
    m_customisationGroup->SetActive(true);
    ShowThumbnailOrColour(cosmetic);
}

// Only Soft is told apart; any other type takes the second sprite.
std::shared_ptr<Sprite> UIRewardViewSimple::GetCurrencySprite(ECurrencyType type) const {
    return type == ECurrencyType::Soft ? m_OreCurrencySprite : m_GoldCurrencySprite;
}

void UIRewardViewLarge::Describe(Fields<UIRewardViewLarge>& f) {
    f.Base<UIRewardView>();
    FIELD(m_OreCurrencySprite);
    FIELD(m_GoldCurrencySprite);
    FIELD(m_customisationUniqueCalloutText);
}

void UIRewardViewLarge::ShowCustomisation(const RewardInstanceDataCustomisation& cosmetic) {
    // The base class fills in the group, the tooltip and the backing art; only the callout is
    // added here.
    UIRewardView::ShowCustomisation(cosmetic);
    if (!m_customisationUniqueCalloutText) return;
    const bool isEmblem = cosmetic.m_type == reward_view::CosmeticType::Emblem;
    const bool isLivery = cosmetic.m_type == reward_view::CosmeticType::Livery;
    // Set on every call, so that a cosmetic of another type hides the callout left by an earlier
    // emblem or livery.
    m_customisationUniqueCalloutText->Object().SetActive(isEmblem || isLivery);
    if (isEmblem) m_customisationUniqueCalloutText->SetText(GameText::Get("STR_DAILY_EVENT_UNIQUE_EMBLEM"));
    if (isLivery) m_customisationUniqueCalloutText->SetText(GameText::Get("STR_DAILY_EVENT_UNIQUE_LIVERY"));
}

// Reached through the inherited ShowCurrency, which otherwise works as in the base class.
std::shared_ptr<Sprite> UIRewardViewLarge::GetCurrencySprite(ECurrencyType type) const {
    return type == ECurrencyType::Soft ? m_OreCurrencySprite : m_GoldCurrencySprite;
}
