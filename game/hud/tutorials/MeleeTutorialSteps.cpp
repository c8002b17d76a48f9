#include "game/hud/tutorials/MeleeTutorialSteps.h"

#include <ranges>
#include <utility>
#include "engine/canvas/Image.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "game/enemies/large/AttackableLargeEnemy.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/records/GameDataTutorials.h"
#include "game/hud/HUD.h"
#include "game/hud/HUDMeleeTimingIndicator.h"
#include "game/hud/HUDThreatIndicator.h"
#include "game/hud/TutorialHUD.h"
#include "game/player/Player.h"
#include "game/player/PlayerWeaponControl.h"
#include "game/player/melee/MeleePlayer.h"

namespace {

constexpr std::string_view c_FD01_LevelID = "FD01";

void HoldDuel(MeleePlayer* duel, bool held) {
    Time::SetScale(held ? 0 : 1);
    if (duel) duel->MeleeTutorialPause = held;
}

}  // namespace

void MeleeTutorial_FindMeleeIndicator::Describe(Fields<MeleeTutorial_FindMeleeIndicator>& f) { f.Base<TutorialStep>(); }

void MeleeTutorial_FindMeleeIndicator::Begin() {
    const auto* enemy = dynamic_cast<const AttackableLargeEnemy*>(Unit());
    HUDThreatIndicator* offer = enemy ? enemy->GetMeleeIndicator() : nullptr;
    if (!offer) return OnFailed();
    Tutorial()->ThreatIndicator = offer;
    OnSucceeded();
}

void MeleeTutorial_ToggleMeleeThreatIndicatorTapInfo::Describe(
    Fields<MeleeTutorial_ToggleMeleeThreatIndicatorTapInfo>& f) {
    f.Base<TutorialStep>();
    FIELD(ShowInfoEnabled);
}

void MeleeTutorial_ToggleMeleeThreatIndicatorTapInfo::Begin() {
    HUDThreatIndicator* offer = Indicator();
    if (!offer) return;
    Point(*offer, ShowInfoEnabled);
    OnSucceeded();
}

void MeleeTutorial_ToggleMeleeThreatIndicatorTapInfo::Hide() {
    if (HUDThreatIndicator* offer = ShowInfoEnabled ? Indicator() : nullptr) Point(*offer, false);
}

void MeleeTutorial_ToggleMeleeThreatIndicatorTapInfo::Point(HUDThreatIndicator& offer, bool on) const {
    const GameDataLevel* level = GameData::GetInstance().GetSelectedLevel();
    if (level && level->GetID() == c_FD01_LevelID) {
        offer.TogglePulsing(on);
        if (on) Overlay().LoadMeleeKnightImg();
        Overlay().ToggleMeleeKnightImg(on);
    }
    Overlay().ToggleTapOnMeleeIndicator(on);
    if (!on) return HideHole();
    PlaceInfo(offer);
}

void MeleeTutorial_ToggleMeleeThreatIndicatorTapInfo::PlaceInfo(const HUDThreatIndicator& offer) {
    const Vec2 ring(offer.GetScreenPos());
    Overlay().SetLocalPositionTapOnMeleeIndicator(Hud().ScreenCoordsToCanvasCoords(ring - ScreenCentre()));
    ShowHole(ring);
}

void MeleeTutorial_ToggleMeleeIndicatorTap::Describe(Fields<MeleeTutorial_ToggleMeleeIndicatorTap>& f) {
    f.Base<TutorialStep>();
    FIELD(meleeIndicatorTapEnabled);
}

void MeleeTutorial_ToggleMeleeIndicatorTap::Begin() {
    Walker().SetThreatIndicatorTapEnabled(meleeIndicatorTapEnabled);
    OnSucceeded();
}

void MeleeTutorial_FailedToTapOnMeleeIndicator::Describe(Fields<MeleeTutorial_FailedToTapOnMeleeIndicator>& f) {
    f.Base<TutorialStep>();
}

void MeleeTutorial_FailedToTapOnMeleeIndicator::Begin() {
    Time::SetScale(0);
    OnSucceeded();
}

void MeleeTutorial_TapOnMeleeIndicator::Describe(Fields<MeleeTutorial_TapOnMeleeIndicator>& f) {
    f.Base<TutorialStep>();
}

void MeleeTutorial_TapOnMeleeIndicator::Begin() {
    Listen(Walker().OnTapMeleeThreatIndicator, [this] { OnSucceeded(); });
}

void MeleeTutorial_TapOnMeleeIndicator::PointOut() {
    if (const HUDThreatIndicator* offer = Indicator())
        MeleeTutorial_ToggleMeleeThreatIndicatorTapInfo::PlaceInfo(*offer);
}

void MeleeTutorial_TapOnMeleeIndicator::Update(float) {
    if (Walker().IsInMeleeMode()) OnSucceeded();
}

void MeleeTutorial_TapOnMeleeIndicator::Hide() {
    HideHole();
    Overlay().ToggleTapOnMeleeIndicator(false);
}

void MeleeTutorial_WaitForMeleeInitiatedByEnemy::Describe(Fields<MeleeTutorial_WaitForMeleeInitiatedByEnemy>& f) {
    f.Base<TutorialStep>();
}

void MeleeTutorial_WaitForMeleeInitiatedByEnemy::Begin() {
    auto* enemy = Tutorial<MeleeTutorial>() ? UnitAs<AttackableLargeEnemy>() : nullptr;
    if (enemy) Listen(enemy->OnMeleeForceStart, [this] { OnSucceeded(); });
}

void MeleeTutorial_WaitForMeleeInitiatedByEnemy::Update(float) {
    if (Unit() && Unit()->IsDead()) OnFailed();
}

void MeleeTutorial_WarningAboutMeleeInitiatedByEnemy::Describe(
    Fields<MeleeTutorial_WarningAboutMeleeInitiatedByEnemy>& f) {
    f.Base<TutorialStep>();
    FIELD(m_WarningStringID);
}

void MeleeTutorial_WarningAboutMeleeInitiatedByEnemy::Begin() {
    MeleePlayer* duel = Duel();
    if (!duel) return;
    PlayerWeaponControl::ForceHideCrosshairs();
    HoldDuel(duel, true);
    Listen(duel->OnTapDuringMelee, [this] { OnSucceeded(); });
    Overlay().ToggleLargeCentralDialog(true, m_WarningStringID, kNoNumber);
    Overlay().ToggleAnimatedMeleeIndicatorAnim(true);
    CountShowing(ShowCounts().MeleeTutorial_EnemyInitiatedShowCount);
}

void MeleeTutorial_WarningAboutMeleeInitiatedByEnemy::End() {
    HoldDuel(Duel(), false);
    Overlay().ToggleLargeCentralDialog(false, "", kNoNumber);
    Overlay().ToggleAnimatedMeleeIndicatorAnim(false);
}

void MeleeTutorial_ShowMeleeBarInteraction::Describe(Fields<MeleeTutorial_ShowMeleeBarInteraction>& f) {
    f.Base<TutorialStep>();
    FIELD(m_minTimeBeforeSkip);
}

void MeleeTutorial_ShowMeleeBarInteraction::Begin() {
    auto* tutorial = Tutorial<MeleeTutorial>();
    if (!tutorial) return;
    tutorial->didShowMeleeBarInteractionHint = true;
    skipTimer = 0;
    Overlay().ToggleDemoText(true);
    Demonstrate(true);
    Listen(Walker().m_onTapDel, [this] {
        if (skipTimer >= m_minTimeBeforeSkip) OnSucceeded();
    });
}

void MeleeTutorial_ShowMeleeBarInteraction::Update(float) {
    Overlay().UpdateMeleeBarInteractionAnim(Time::UnscaledDelta());
    skipTimer += Time::UnscaledDelta();
    if (skipTimer > m_minTimeBeforeSkip) Overlay().ToggleDemoText(false);
}

void MeleeTutorial_ShowMeleeBarInteraction::End() { Demonstrate(false); }

void MeleeTutorial_ShowMeleeBarInteraction::Demonstrate(bool on) const {
    HoldDuel(Duel(), on);
    Hud().ToggleMeleeBar(!on);
    Overlay().ToggleMeleeBarInteraction(on);
}

void MeleeTutorial_WaitForMeleeBarToProgressBeforeAllowingTap::Describe(
    Fields<MeleeTutorial_WaitForMeleeBarToProgressBeforeAllowingTap>& f) {
    f.Base<TutorialStep>();
    FIELD(m_timeBeforeAllowingInputAfterMarkerReachedHitZone);
    FIELD(m_localisationTextId_HitZoneTapInfo);
}

void MeleeTutorial_WaitForMeleeBarToProgressBeforeAllowingTap::Begin() {
    Walker().SetThreatIndicatorTapEnabled(false);
    m_fMarkerInHitZoneTimer = 0;
}

void MeleeTutorial_WaitForMeleeBarToProgressBeforeAllowingTap::Update(float) {
    const MeleePlayer* duel = Duel();
    // Until the bar runs, the marker is where the last exchange left it.
    const bool barRuns = duel && duel->GetActionState() == MeleePlayer::EMeleeActionState::Active;
    if (!barRuns || !duel->IsMeleeMarkerInHitWindow()) return;
    m_fMarkerInHitZoneTimer += Time::UnscaledDelta();
    if (m_fMarkerInHitZoneTimer < m_timeBeforeAllowingInputAfterMarkerReachedHitZone) return;
    // It asks for a tap, so it comes up no earlier than a tap counts.
    Overlay().ToggleLargeCentralDialog(true, m_localisationTextId_HitZoneTapInfo, kNoNumber);
    OnSucceeded();
}

void MeleeTutorial_WaitForMeleeBarToProgressBeforeAllowingTap::End() { Walker().SetThreatIndicatorTapEnabled(true); }

void MeleeTutorial_MeleeTap::Describe(Fields<MeleeTutorial_MeleeTap>& f) {
    f.Base<TutorialStep>();
    FIELD(m_chevronScaleAnimCurve);
}

void MeleeTutorial_MeleeTap::Begin() {
    m_chevronScaleTimer = 0;
    if (MeleePlayer* duel = Duel()) Listen(duel->OnTapDuringMelee, [this] { OnSucceeded(); });
}

void MeleeTutorial_MeleeTap::Update(float) {
    m_chevronScaleTimer = Math::Repeat(m_chevronScaleTimer + Time::UnscaledDelta(), 1);
    ScaleChevrons(m_chevronScaleAnimCurve.Evaluate(m_chevronScaleTimer));
}

void MeleeTutorial_MeleeTap::End() {
    Overlay().ToggleLargeCentralDialog(false, "", kNoNumber);
    ScaleChevrons(1);
}

void MeleeTutorial_MeleeTap::ScaleChevrons(float scale) const {
    for (const auto& chevron : Hud().GetMeleeTimingIndicator().GetChevrons() | std::views::take(2))
        if (chevron) chevron->Object().SetLocalScale(Vec3(scale));
}

void MeleeTutorial_CheckIfUnitKilled::Describe(Fields<MeleeTutorial_CheckIfUnitKilled>& f) {
    f.Base<TutorialStep>();
    FIELD(m_timesToMissHitBeforeRestart);
}

void MeleeTutorial_CheckIfUnitKilled::Begin() {
    m_amountMissedMeleeHits = 0;
    m_meleeUnitKilled = m_startedNewMeleeBar = false;
    MeleePlayer* duel = Duel();
    if (!duel) return;
    Listen(duel->OnMeleeKill, [this] { m_meleeUnitKilled = true; });
    Listen(duel->OnStartShowingMeleeBar, [this] { m_startedNewMeleeBar = true; });
    Listen(duel->OnMeleeHitMissed, [this] { NoteBlow(m_amountMissedMeleeHits + 1); });
    Listen(duel->OnMeleeHitSuccess, [this] { NoteBlow(0); });
}

void MeleeTutorial_CheckIfUnitKilled::NoteBlow(int missesInARow) {
    m_amountMissedMeleeHits = missesInARow;
    Overlay().ToggleLargeCentralDialog(false, "", kNoNumber);
}

void MeleeTutorial_CheckIfUnitKilled::Update(float) {
    if (m_meleeUnitKilled) return OnSucceeded();
    if (std::exchange(m_startedNewMeleeBar, false) && m_amountMissedMeleeHits >= m_timesToMissHitBeforeRestart)
        OnFailed();
}

void MeleeTutorial_CheckIfUnitKilled::OnSucceeded() {
    const auto* tutorial = Tutorial<MeleeTutorial>();
    if (!tutorial) return;
    TutorialStep::OnSucceeded();
    if (tutorial->didShowMeleeBarInteractionHint)
        CountShowing(ShowCounts().MeleeTutorial_MeleeBarInteractionHintShowCount);
}
