#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/EnumNames.h"
#include "engine/core/Signal.h"
#include "engine/math/Color.h"
#include "engine/scene/Component.h"

class Image;
class RawImage;
class RewardInstance;
class RewardInstanceData;
class RewardInstanceDataCollectableToken;
class RewardInstanceDataConsumable;
class RewardInstanceDataCurrency;
class RewardInstanceDataCustomisation;
class RewardInstanceDataItem;
class RewardInstanceDataVIPToken;
class Sprite;
class TextLabel;
enum class ECurrencyType;
enum class ItemQuality;

// Shows one reward of any kind, wherever the game offers or gives one. The templates ui/rewards/RewardView and its
// variants have all of its parts.
class UIRewardView : public Component {
public:
    enum class Mode { SmallSprite, LargeSprite };  // which picture of a consumable
    friend ENUM_NAMES(Mode, SmallSprite, LargeSprite);

    struct RewardTypeFlags {
        static void Describe(Fields<RewardTypeFlags>& f);

        bool Item = false;
        bool Currency = false;
        bool Consumable = false;
        bool Customisation = false;
        bool VIPToken = false;
        bool CollectableToken = false;
    };

    static void Describe(Fields<UIRewardView>& f);

    // A reward that is none, or whose definition is gone, hides the view until the next. An item's tooltip has the
    // statistics that it will be awarded with, unless another seed is given.
    void ShowReward(const RewardInstance* reward, std::optional<uint32_t> itemGenSeed = {});
    void ShowMystery(std::string_view tooltip);

    const std::string& GetToolTipString() const { return m_tooltipForLastDisplayedItem; }
    Color GetRewardColour() const { return m_keyColourForReward; }

    Signal<> RewardSetEvent;  // whenever it was given a reward to show
    std::string m_tooltipForLastDisplayedItem;

protected:
    virtual void ShowItem(const RewardInstance& reward, const RewardInstanceDataItem& item,
                          std::optional<uint32_t> itemGenSeed);
    virtual void ShowCurrency(const RewardInstanceDataCurrency& currency);
    virtual void ShowConsumable(const RewardInstanceDataConsumable& consumable);
    virtual void ShowCustomisation(const RewardInstanceDataCustomisation& cosmetic);
    virtual void ShowVIPToken(const RewardInstanceDataVIPToken& token);
    virtual void ShowCollectableToken(const RewardInstanceDataCollectableToken& token);
    virtual std::shared_ptr<Sprite> GetCurrencySprite(ECurrencyType type) const;

    void ShowItemType(std::shared_ptr<Sprite> main, std::shared_ptr<Sprite> glow);
    void ShowCrate(std::shared_ptr<Sprite> crate);
    void ShowThumbnailOrColour(const RewardInstanceDataCustomisation& cosmetic);

    Ref<SceneObject> m_currencyGroup, m_consumableGroup, m_itemGroup, m_customisationGroup, m_vipTokenGroup;
    Ref<SceneObject> m_mysteryGroup;  // for a reward that is not revealed; may be none, as may all texts
    Ref<SceneObject> m_collectableGroup;
    Ref<TextLabel> m_currencyText, m_consumableText, m_itemText, m_custText, m_vipTokenText, m_collectableText;
    Ref<Image> m_currencyIcon, m_consumableIcon, m_collectableIcon;
    Ref<Image> m_itemIconPlain;                 // a crate
    Ref<Image> m_itemIconMain, m_itemIconGlow;  // an item whose type is known; the first is tinted with its quality
    Ref<Image> m_itemIconFlames;                // behind wargear for duels; may be none
    Ref<RawImage> m_custThumbnail;
    Ref<Image> m_custColor;  // in place of the thumbnail, for a paint

private:
    void HideAllGroups();
    void ShowKind(const RewardInstance& reward, const RewardInstanceData& data, std::optional<uint32_t> itemGenSeed);
    void SetBackingArt(bool show, const RewardInstanceData& data, bool tintWithKeyColour = false);
    void SetSprite(Image& image, const RewardInstanceData& data) const;
    void ShowItemTooltip(const RewardInstance& reward, const RewardInstanceDataItem& item,
                         std::optional<uint32_t> itemGenSeed);
    void ShowFlames(bool show, ItemQuality quality);

    Mode m_mode = Mode::SmallSprite;
    Ref<Image> m_backingArt;  // rays behind the reward; may be none
    RewardTypeFlags m_showBackingArt;

    Color m_keyColourForReward = Color::Black();
};

// Only an icon and an amount, for rows and small tiles.
class UIRewardViewSimple final : public UIRewardView {
public:
    static void Describe(Fields<UIRewardViewSimple>& f);

private:
    void ShowItem(const RewardInstance& reward, const RewardInstanceDataItem& item,
                  std::optional<uint32_t> itemGenSeed) override;
    void ShowCurrency(const RewardInstanceDataCurrency& currency) override;
    void ShowConsumable(const RewardInstanceDataConsumable& consumable) override;
    void ShowCustomisation(const RewardInstanceDataCustomisation& cosmetic) override;
    std::shared_ptr<Sprite> GetCurrencySprite(ECurrencyType type) const override;

    std::shared_ptr<Sprite> m_OreCurrencySprite, m_GoldCurrencySprite;
};

// A large one, which points out that a livery or an emblem is to be had nowhere else.
class UIRewardViewLarge final : public UIRewardView {
public:
    static void Describe(Fields<UIRewardViewLarge>& f);

private:
    void ShowCustomisation(const RewardInstanceDataCustomisation& cosmetic) override;
    std::shared_ptr<Sprite> GetCurrencySprite(ECurrencyType type) const override;

    std::shared_ptr<Sprite> m_OreCurrencySprite, m_GoldCurrencySprite;
    Ref<TextLabel> m_customisationUniqueCalloutText;  // may be none
};
