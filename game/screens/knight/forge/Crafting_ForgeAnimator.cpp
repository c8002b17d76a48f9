/*
 * Works out the pose of the whole forge anew on each frame from the time the selected pipeline has
 * been running. OnFrame turns that time into a progress where 1 is the end of the opening
 * sequence, ShareOf cuts out the part that belongs to one movement, and DrawFrame applies the
 * parts to the mould, the wipe and the slots.
 */
#include "game/screens/knight/forge/Crafting_ForgeAnimator.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/screens/knight/forge/CraftingSlot.h"
#include "game/screens/knight/forge/Crafting_Cast.h"
#include "game/screens/knight/forge/ForgeAccess.h"

void Crafting_ForgeAnimator::Describe(Fields<Crafting_ForgeAnimator>& f) {
    f.Base<Component>();
    FIELD(m_castStart);
    FIELD(m_castEnd);
    FIELD(m_lidRotateStart);
    FIELD(m_lidRotateEnd);
    FIELD(m_slotFillStart);
    FIELD(m_slotFillEnd);
    FIELD(m_lidLockStart);
    FIELD(m_lidLockEnd);
    FIELD(m_valveMoveStart);
    FIELD(m_valveMoveEnd);
    FIELD(m_maskStart);
    FIELD(m_maskEnd);
    FIELD(m_totalDuration);
    FIELD(m_cast).Required();
    FIELD(m_fadeInOutCastElements).Required();
    FIELD(m_slots).Required();
    FIELD(m_wipeArea).Required();
    FIELD(m_castFill).Required();
}

void Crafting_ForgeAnimator::OnCreated() {
    // The total duration must not be zero. The sizes below have to be measured before the first
    // DrawFrame overwrites them.
    m_invDuration = 1 / m_totalDuration;
    m_wipeAreaWidth = m_wipeArea->Width();
    m_castFillHeight = m_castFill->Height();
}

void Crafting_ForgeAnimator::OnFrame(float) {
    const GameDataCrafting& pipelines = forge::Pipelines();
    const int pipeline = pipelines.GetCurrentlySelectedPipelineIndex();
    // With no pipeline selected or no craft running, the forge is drawn in its starting pose.
    if (pipeline < 0 || !pipelines.GetPipelineIsInProgress(pipeline)) return DrawFrame(0, 0);

    const auto left = static_cast<float>(pipelines.GetContinuousPipelineTimeRemaining(pipeline).TotalSeconds());
    // A craft of 600 seconds with 598.5 left has run for 1.5, which is 0.5 of a 3 second opening.
    // Progress goes on past 1 for the rest of the craft.
    const float progress = (pipelines.GetPipelineDuration(pipeline) - left) * m_invDuration;
    DrawFrame(progress, progress >= 1 ? pipelines.GetPipelineProgressFraction(pipeline, m_totalDuration)
                                      : ShareOf(progress, m_slotFillStart, m_slotFillEnd));
}

// Progress is a share of the opening sequence, the bounds are seconds of it.
float Crafting_ForgeAnimator::ShareOf(float progress, float start, float end) const {
    start *= m_invDuration;
    end *= m_invDuration;
    // Testing the start first keeps the division away from a zero or negative span. For 2.2 to
    // 2.15 the share is 0 up to 2.2 seconds and 1 right after; for 0.9 to 2 it is 0.5 at 1.45
    // seconds.
    if (progress <= start) return 0;
    return progress > end ? 1 : (progress - start) / (end - start);
}

void Crafting_ForgeAnimator::DrawFrame(float progress, float slotFill) {
    const float closed = ShareOf(progress, m_castStart, m_castEnd);
    m_cast->Close(closed);
    m_fadeInOutCastElements->SetAlpha(1 - closed);

    const bool pours = progress >= 1;
    // The mould gains what the slots lose: a slot fill of 0.75 leaves it a quarter full. Before
    // the pour it is kept empty, although the slots are already filling.
    m_castFill->SetSize(Axis::Vertical, pours ? (1 - slotFill) * m_castFillHeight : 0);
    m_wipeArea->SetSize(Axis::Horizontal, ShareOf(progress, m_maskStart, m_maskEnd) * m_wipeAreaWidth);

    for (CraftingSlot* slot : m_slots)
        slot->Animate({.lift = closed,
                       .angle = ShareOf(progress, m_lidRotateStart, m_lidRotateEnd),
                       .lock = ShareOf(progress, m_lidLockStart, m_lidLockEnd),
                       .fill = pours ? slotFill : ShareOf(progress, m_slotFillStart, m_slotFillEnd),
                       .valve = ShareOf(progress, m_valveMoveStart, m_valveMoveEnd),
                       .gearScoreAlpha = 1 - closed});
}
