/*
 * Animates two panels between a resting state (progress 0) and a comparison (progress 1). Requests
 * arrive with a list row's world position, which becomes the point where the compared panel's path
 * begins or ends. A slide or an equip then runs on m_startTime, OnFrame turns the elapsed time
 * into m_progress, and the Draw methods turn that into positions and alphas. Slides and equips
 * share m_progress, so a request that cannot start at once is kept in m_queuedSlide or
 * m_isEquipQueued and taken up when the slide has ended. OnCreated must have run first, as it
 * fetches the rects and measures the resting place.
 */
#include "game/screens/knight/wargear/ItemCompareLayout.h"

#include <utility>

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/UIRect.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "game/screens/knight/wargear/WargearItemInfoPanel.h"

namespace item_compare_layout {
constexpr Vec2 kThrownAwayTo{-1500, 280};  // where the old item's panel flies
}

void ItemCompareLayout::Describe(Fields<ItemCompareLayout>& f) {
    f.Base<Component>();
    FIELD(m_equippedItemInfo).Required();
    FIELD(m_comparingItemInfo).Required();
    FIELD(m_backgroundFade).Required();
    FIELD(m_equipButton).Required();
    FIELD(m_slideDuration);
    FIELD(m_slideCurveX);
    FIELD(m_slideCurveY);
    FIELD(m_equippedDestination);
    FIELD(m_comparingDestination);
    FIELD(m_rowOffset);
    FIELD(m_equipDuration);
}

// The order matters: the rects and the group must be set before the measurements and
// SetComparisonLive use them.
void ItemCompareLayout::OnCreated() {
    m_equippedRect = &UIRect::Of(m_equippedItemInfo->Object());
    m_comparingRect = &UIRect::Of(m_comparingItemInfo->Object());
    m_comparingGroup = &m_comparingItemInfo->Object().GetOrAdd<CanvasGroup>();
    m_equippedTop = m_equippedItemInfo->Object().LocalPosition();
    // The gap between the parent's bottom edge and the panel's. With the top at 200, a height of
    // 300 and the parent's bottom at -400 it is 300, and EquippedTopFor adds it back for a panel
    // of another height.
    m_equippedBottom = m_equippedTop.y - m_equippedRect->Height() - ParentBottom();
    m_comparingStart = m_comparingItemInfo->Object().LocalPosition();
    SetComparisonLive(false);
}

// Goes through the parent of the worn item's panel, because the positions set below are local to
// it. Without a parent the result is the origin, and the row offset is not added.
Vec2 ItemCompareLayout::ToPanelSpace(Vec3 worldPosition) const {
    const SceneObject* parent = m_equippedRect->Object().Parent();
    return parent ? Vec2(parent->PointToLocal(worldPosition)) + m_rowOffset : Vec2();
}

void ItemCompareLayout::RevealComparison(Vec3 rowPosition) { StartSlideIn(ToPanelSpace(rowPosition)); }

void ItemCompareLayout::HideComparison(Vec3 rowPosition) { StartSlideOut(ToPanelSpace(rowPosition)); }

// Starts at once only from rest. While an equip or a slide out runs, the wish is queued, and a
// later one replaces it. With the comparison already open and still, nothing happens.
void ItemCompareLayout::StartSlideIn(Vec2 from) {
    if (m_isEquipping || (m_isSliding && m_direction < 0)) {
        m_queuedSlide = {.show = true, .position = from};
    } else if (m_isSliding) {
        m_queuedSlide.reset();  // to hide it: the later wish counts
    } else if (m_progress <= 0) {
        ShowFade(0);
        // Live from the first frame of the slide, so the equip button can be tapped before the
        // panel has arrived; EquipComparedItem queues that tap.
        SetComparisonLive(true);
        StartSlide(1, from);
    }
}

// The mirror of StartSlideIn: a slide in is allowed to finish before the queued hide starts, and a
// slide that is already on its way out just loses a queued show.
void ItemCompareLayout::StartSlideOut(Vec2 to) {
    if (m_isSliding && m_direction > 0) {
        m_queuedSlide = {.show = false, .position = to};
    } else if (m_isSliding) {
        m_queuedSlide.reset();  // to show the next
    } else if (m_progress >= 1) {
        ShowFade(1);
        SetComparisonLive(false);
        // The worn item's panel may have changed its height since its top was last worked out, so
        // the place it returns to is measured again.
        m_equippedTop.y = EquippedTopFor(*m_equippedRect);
        StartSlide(-1, to);
    }
}

void ItemCompareLayout::StartSlide(float direction, Vec2 rowPosition) {
    // The row is the end of the path at progress 0 in both directions: a slide in leaves from it,
    // a slide out arrives at it.
    m_comparingStart = rowPosition;
    m_direction = direction;
    m_startTime = Time::Now();
    m_isSliding = true;
}

// Keeps one callback, so a second call before the equip has ended replaces the first one. It runs
// from EndEquip, and is dropped uncalled if the component is disabled before that.
void ItemCompareLayout::EquipComparedItem(VoidCallback onDone) {
    m_onEquipped = std::move(onDone);
    if (m_isSliding)
        m_isEquipQueued = true;
    else
        StartEquip();
}

void ItemCompareLayout::StartEquip() {
    ShowFade(1);
    SetComparisonLive(false);
    // Measured with the compared panel's height, since that panel is the one that lands there.
    // With the numbers from OnCreated and a height of 350 the top comes to -400 + 300 + 350 = 250,
    // and the bottom edge stays at -100.
    m_equippedTop.y = EquippedTopFor(*m_comparingRect);  // which becomes the worn item's panel
    m_startTime = Time::Now();
    m_isEquipping = true;
}

void ItemCompareLayout::RepositionEquippedStatPanel() {
    m_equippedTop.y = EquippedTopFor(*m_equippedRect);
    m_equippedRect->Object().SetLocalPosition({m_equippedTop, 0});
}

float ItemCompareLayout::EquippedTopFor(const UIRect& panel) const {
    return ParentBottom() + m_equippedBottom + panel.Height();
}

float ItemCompareLayout::ParentBottom() const {
    const UIRect* parent = m_equippedRect->ParentRect();
    return parent ? parent->LocalRect().Min().y : 0;
}

// An equip takes precedence over a slide. Its progress runs backwards from 1 to 0, so that the
// same easing and alphas serve as for a slide out: 0.1 s into 0.3 s it is about 0.67.
void ItemCompareLayout::OnFrame(float) {
    if (m_isEquipping) {
        m_progress = 1 - (Time::Now() - m_startTime) / m_equipDuration;
        if (m_progress > 0)
            DrawEquip();
        else
            EndEquip();
    } else if (m_isSliding) {
        StepSlide();
    }
}

// The next visit begins without a comparison.
void ItemCompareLayout::OnDisabled() {
    // Cleared before DrawSlide, which at progress 0 puts both panels back at their starting points
    // and makes the compared one transparent.
    m_isSliding = m_isEquipping = m_isEquipQueued = false;
    m_queuedSlide.reset();
    m_onEquipped = nullptr;
    m_progress = 0;
    HideFade();
    SetComparisonLive(false);
    DrawSlide();
}

// The compared panel has just reached m_equippedTop. The worn item's panel is set down on that
// same spot while the other goes back to its row, unseen at alpha 0.
void ItemCompareLayout::EndEquip() {
    m_progress = 0;
    m_isEquipping = false;
    m_queuedSlide.reset();  // of an item that was tapped meanwhile: nothing is selected any more
    m_equippedRect->Object().SetLocalPosition({m_equippedTop, 0});
    m_comparingRect->Object().SetLocalPosition({m_comparingStart, 0});
    m_comparingGroup->SetAlpha(0);
    HideFade();
    // Taken out of the member before the call, and called last, so that a callback which starts
    // another equip finds the state settled and its own callback is not wiped.
    if (const VoidCallback onEquipped = std::exchange(m_onEquipped, nullptr)) onEquipped();
}

void ItemCompareLayout::StepSlide() {
    const float travelled = (Time::Now() - m_startTime) / m_slideDuration;
    // Progress is clamped because the last frame usually overshoots. Sliding out, 0.1 s of 0.3 s
    // gives 1 - 0.33, about 0.67.
    m_progress = Math::Clamp01(m_direction > 0 ? travelled : 1 - travelled);
    if (travelled >= 1) {
        // Must be cleared before the queued wish is taken up, or StartSlideIn and StartSlideOut
        // would take the finished slide for a running one and queue or drop the wish.
        m_isSliding = false;
        if (m_direction < 0) HideFade();
        const auto queued = std::exchange(m_queuedSlide, std::nullopt);
        if (queued && queued->show) StartSlideIn(queued->position);
        if (queued && !queued->show) StartSlideOut(queued->position);
        // A queued slide that has just started sets m_isSliding again, and the equip then stays
        // queued until that one ends too.
        if (!m_isSliding && std::exchange(m_isEquipQueued, false)) StartEquip();
    }
    DrawSlide();
}

// Progress 0 gives from and 1 gives to, as long as the curves run from 0 to 1 as the default ones
// do. Each axis has its own curve, so the path can bend.
Vec2 ItemCompareLayout::Eased(Vec2 from, Vec2 to) const {
    return {Math::Lerp(from.x, to.x, m_slideCurveX.Evaluate(m_progress)),
            Math::Lerp(from.y, to.y, m_slideCurveY.Evaluate(m_progress))};
}

void ItemCompareLayout::DrawSlide() {
    m_equippedRect->Object().SetLocalPosition({Eased(m_equippedTop, m_equippedDestination), 0});
    m_comparingRect->Object().SetLocalPosition({Eased(m_comparingStart, m_comparingDestination), 0});
    m_backgroundFade->SetAlpha(m_progress);
    m_equipButton->SetAlpha(m_progress);
    m_comparingGroup->SetAlpha(m_progress);
}

// Since progress falls, each panel moves from its destination towards the first argument: the old
// one out to kThrownAwayTo, the new one into the worn item's place. The compared group's alpha is
// left alone, so that panel stays visible until EndEquip.
void ItemCompareLayout::DrawEquip() {
    m_equippedRect->Object().SetLocalPosition({Eased(item_compare_layout::kThrownAwayTo, m_equippedDestination), 0});
    m_comparingRect->Object().SetLocalPosition({Eased(m_equippedTop, m_comparingDestination), 0});
    m_backgroundFade->SetAlpha(m_progress);
    m_equipButton->SetAlpha(m_progress);
}

void ItemCompareLayout::ShowFade(float alpha) {
    m_backgroundFade->Object().SetActive(true);
    m_backgroundFade->SetAlpha(alpha);
    m_equipButton->Object().SetActive(true);
}

void ItemCompareLayout::HideFade() {
    m_backgroundFade->Object().SetActive(false);
    m_equipButton->Object().SetActive(false);
}

// A panel that is on its way out takes no taps, nor does its button.
void ItemCompareLayout::SetComparisonLive(bool live) {
    for (CanvasGroup* group : {m_comparingGroup.Get(), m_equipButton.Get()}) {
        group->SetInteractable(live);
        group->SetBlocksPointer(live);
    }
}
