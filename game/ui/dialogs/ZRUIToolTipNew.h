#pragma once

#include <string>

#include "game/ui/dialogs/ZRUIToolTipLayout.h"

class UIRewardView;

// On a button: gives it a tooltip, made from a template in its first frame. A subclass supplies the text.
class ZRUIToolTipNew : public Component {
public:
    static constexpr std::string_view c_defaultTemplatePath = "UIComponents/StandardTooltip";

    static void Describe(Fields<ZRUIToolTipNew>& f);

    virtual void Enable() { SetAllowed(true); }
    virtual void Disable() { SetAllowed(false); }
    virtual void SetupVisuals();

    void OnFirstFrame() override;
    void OnDestroyed() override;

protected:
    ZRUIToolTipNew() = default;

    Ref<ZRUIToolTipLayout> m_createdTooltip;

private:
    void SetAllowed(bool allowed);
    void SortOnTop(SceneObject& tooltip) const;

    Ref<ZRUIToolTipLayout> m_templateOrNone;
    // As in ZRUIToolTipLayout:
    ZRUIToolTipLayout::ExpansionTypes m_expansion = ZRUIToolTipLayout::ExpansionTypes::Left;
    ZRUIToolTipLayout::AnchorTypes m_anchor = ZRUIToolTipLayout::AnchorTypes::Left;
    Vec2 m_positionOffset;
    float m_textWidth = -1;
    float m_slide = 0.5f;
    Ref<SceneObject> m_placeOnObject;
    bool m_sortUsingCanvas = true;  // draws it over the rest of its screen

    Ref<Button> m_triggerButton;
    bool m_allowed = true;
};

// Describes the reward that the view on its object shows.
class ZRUIToolTipNew_Reward final : public ZRUIToolTipNew {
public:
    enum class RewardSources { FromRewardObject };
    friend ENUM_NAMES(RewardSources, FromRewardObject);

    static void Describe(Fields<ZRUIToolTipNew_Reward>& f);

    void SetupVisuals() override;
    void OnEnabled() override { RefreshText(); }
    void OnFirstFrame() override;

private:
    void RefreshText();

    RewardSources m_rewardFrom = RewardSources::FromRewardObject;
    Ref<UIRewardView> m_rewardView;
};

// Describes a currency or a medal, or shows any text.
class ZRUIToolTipNew_Simple final : public ZRUIToolTipNew {
public:
    enum class StandardStrings {
        FromID,
        OreDescription,
        GoldDescription,
        CampaignStarDesc,
        PatrolMedalDesc,
        XPDescription,
        ValourDescription
    };
    friend ENUM_NAMES(StandardStrings, FromID, OreDescription, GoldDescription, CampaignStarDesc, PatrolMedalDesc,
                      XPDescription, ValourDescription);

    static constexpr std::string_view ORE_DESC_ID = "STR_TOOLTIP_ORE";
    static constexpr std::string_view GOLD_DESC_ID = "STR_TOOLTIP_GOLD";
    static constexpr std::string_view CAMP_STAR_DESC_ID = "STR_TOOLTIP_STARS";
    static constexpr std::string_view PAT_MEDAL_DESC_ID = "STR_TOOLTIP_PATROLS";
    static constexpr std::string_view XP_DESC_ID = "STR_TOOLTIP_XP";
    static constexpr std::string_view VALOUR_DESC_ID = "STR_TOOLTIP_VALOUR";

    static void Describe(Fields<ZRUIToolTipNew_Simple>& f);

    void SetupVisuals() override;
    void OnEnabled() override { RefreshText(); }  // the language may have changed

private:
    std::string_view StringID() const;
    void RefreshText();

    StandardStrings m_stringToShow = StandardStrings::FromID;
    std::string m_otherStringID;
};
