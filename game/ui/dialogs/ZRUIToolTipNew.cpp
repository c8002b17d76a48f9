/*
 * Gives an object a tooltip by copying a template under it in the first frame, then handing the
 * copy its sorting, its enabled state and its placement. The base's OnFirstFrame ends in the
 * virtual SetupVisuals, through which the subclasses also supply their text. Until the copy
 * exists, or if no template is found, m_createdTooltip is null, so the methods that use it test
 * for that first.
 */
#include "game/ui/dialogs/ZRUIToolTipNew.h"

#include "engine/canvas/Canvas.h"
#include "engine/data/Fields.h"
#include "engine/scene/Template.h"
#include "engine/widgets/Button.h"
#include "game/foundation/text/GameText.h"
#include "game/screens/mission/rewards/UIRewardView.h"

void ZRUIToolTipNew::Describe(Fields<ZRUIToolTipNew>& f) {
    f.Base<Component>();
    FIELD(m_templateOrNone);
    FIELD(m_expansion);
    FIELD(m_anchor);
    FIELD(m_positionOffset);
    FIELD(m_textWidth);
    FIELD(m_slide);
    FIELD(m_placeOnObject);
    FIELD(m_sortUsingCanvas);
    OPERATION(Enable);
    OPERATION(Disable);
}

void ZRUIToolTipNew::OnFirstFrame() {
    const ZRUIToolTipLayout* original = m_templateOrNone;
    // The standard template is looked up only when the field names none.
    if (const SceneObject* standard = original ? nullptr : Template::Find(c_defaultTemplatePath))
        original = standard->Get<ZRUIToolTipLayout>();
    if (!original) return Log::Slip(Object().AuthoredAt(), "there is no template for the tooltip");

    m_triggerButton = Object().Get<Button>();
    m_createdTooltip = &CopyOf(*original, {.parent = &Object()});
    m_createdTooltip->Object().SetLocalPosition({});
    if (m_sortUsingCanvas) SortOnTop(m_createdTooltip->Object());
    // Enable or Disable may have been called before there was a copy; m_allowed kept the wish and
    // it is applied here.
    SetAllowed(m_allowed);
    SetupVisuals();
}

// While it is shown the tooltip may hang elsewhere, and would stay behind.
void ZRUIToolTipNew::OnDestroyed() {
    if (m_createdTooltip && !m_createdTooltip->Object().IsWithin(Object())) m_createdTooltip->Object().Destroy();
}

// GetOrAdd reuses a canvas that the template already has. The layer comes from the nearest canvas
// above the button, not from the template.
void ZRUIToolTipNew::SortOnTop(SceneObject& tooltip) const {
    constexpr int kSortingOrder = 20;
    Canvas& canvas = tooltip.GetOrAdd<Canvas>();
    canvas.SetOverrideSorting(true);
    canvas.SetSortingOrder(kSortingOrder);
    if (const Canvas* above = Object().GetAbove<Canvas>()) tooltip.SetLayer(above->Object().Layer());
}

void ZRUIToolTipNew::SetAllowed(bool allowed) {
    m_allowed = allowed;
    if (m_createdTooltip) {
        if (allowed)
            m_createdTooltip->Enable();
        else
            m_createdTooltip->Disable();
    }
}

void ZRUIToolTipNew::SetupVisuals() {
    if (!m_createdTooltip) return;
    // The button's own object is the parent while hidden, m_placeOnObject the one while shown.
    m_createdTooltip->Initialise(m_expansion, m_anchor, m_slide, m_positionOffset, m_triggerButton, m_textWidth,
                                 &Object(), m_placeOnObject);
}

void ZRUIToolTipNew_Reward::Describe(Fields<ZRUIToolTipNew_Reward>& f) {
    f.Base<ZRUIToolTipNew>();
    FIELD(m_rewardFrom);
}

void ZRUIToolTipNew_Reward::OnFirstFrame() {
    m_rewardView = Object().Get<UIRewardView>();
    // The view must be known before the base runs, since that reaches RefreshText through
    // SetupVisuals. A reward set earlier is picked up there, a later one by the event.
    if (m_rewardView) m_rewardView->RewardSetEvent.Listen(*this, [this] { RefreshText(); });
    ZRUIToolTipNew::OnFirstFrame();
}

void ZRUIToolTipNew_Reward::SetupVisuals() {
    RefreshText();
    ZRUIToolTipNew::SetupVisuals();
}

void ZRUIToolTipNew_Reward::RefreshText() {
    if (m_createdTooltip && m_rewardView) m_createdTooltip->SetText(m_rewardView->m_tooltipForLastDisplayedItem);
}

void ZRUIToolTipNew_Simple::Describe(Fields<ZRUIToolTipNew_Simple>& f) {
    f.Base<ZRUIToolTipNew>();
    FIELD(m_stringToShow);
    FIELD(m_otherStringID);
}

void ZRUIToolTipNew_Simple::SetupVisuals() {
    ZRUIToolTipNew::SetupVisuals();
    RefreshText();
}

void ZRUIToolTipNew_Simple::RefreshText() {
    // An empty ID skips the lookup and sets an empty text, with which the layout does not open.
    if (m_createdTooltip) m_createdTooltip->SetText(StringID().empty() ? "" : GameText::Get(StringID(), false));
}

// For FromID the view points into m_otherStringID, so it must not be kept beyond a change of that
// string.
std::string_view ZRUIToolTipNew_Simple::StringID() const {
    switch (m_stringToShow) {
    case StandardStrings::FromID: return m_otherStringID;
    case StandardStrings::OreDescription: return ORE_DESC_ID;
    case StandardStrings::GoldDescription: return GOLD_DESC_ID;
    case StandardStrings::CampaignStarDesc: return CAMP_STAR_DESC_ID;
    case StandardStrings::PatrolMedalDesc: return PAT_MEDAL_DESC_ID;
    case StandardStrings::XPDescription: return XP_DESC_ID;
    case StandardStrings::ValourDescription: return VALOUR_DESC_ID;
    }
    // Reached only by a value outside the enumeration.
    return {};
}
