#include "game/hud/tutorials/ShieldTutorialSteps.h"

#include <algorithm>
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/render/Screen.h"
#include "game/enemies/NPCWeapon.h"
#include "game/enemies/infantry/AttackableSmallHumanoid.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/records/GameDataTutorials.h"
#include "game/hud/HUD.h"
#include "game/hud/HUDThreatIndicator.h"
#include "game/hud/TutorialHUD.h"
#include "game/hud/tutorials/TutorialScreenManager.h"
#include "game/player/Player.h"
#include "game/player/PlayerShield.h"

namespace {

// A weapon keeps its spent indicator through its cooldown, and that one is neither blocked nor missed either.
bool WarnsOfAShot(const HUDThreatIndicator* indicator) {
    return indicator && !indicator->IsMelee() && indicator->IsStillBlockable() && indicator->IsRunningOrHolding();
}

bool IsInThePicture(const HUDThreatIndicator& indicator) {
    const Vec3 place = indicator.GetScreenPos();
    return indicator.IsRunning() && place.z > 0 && Screen::Area().Contains(Vec2(place));
}

void SetRechargeFactor(const Player& walker, float factor) {
    if (PlayerShield* shield = walker.GetShield()) shield->SetTutorialShieldChargeReloadFactor(factor);
}

}  // namespace

void ShieldTutorial_FindShieldIndicator::Describe(Fields<ShieldTutorial_FindShieldIndicator>& f) {
    f.Base<TutorialStep>();
}

void ShieldTutorial_FindShieldIndicator::Begin() {
    const auto* soldier = Unit() ? UnitAs<AttackableSmallHumanoid>() : nullptr;
    if (Unit() && !soldier) return;
    HUDThreatIndicator* warning =
        soldier && soldier->PrimaryWeapon ? soldier->PrimaryWeapon->GetThreatIndicator() : nullptr;
    if (!WarnsOfAShot(warning)) return OnFailed();
    Tutorial()->ThreatIndicator = warning;
    OnSucceeded();
}

void ShieldTutorial_FindRandomAttackableEnemyWithShieldIndicator::Describe(
    Fields<ShieldTutorial_FindRandomAttackableEnemyWithShieldIndicator>& f) {
    f.Base<TutorialStep>();
}

void ShieldTutorial_FindRandomAttackableEnemyWithShieldIndicator::Update(float) {
    AS_BaseTutorial* tutorial = Tutorial();
    if (!tutorial) return;
    for (const SceneObject* child : Hud().GetThreatIndicatorParent().Children()) {
        auto* indicator = child->Get<HUDThreatIndicator>();
        if (!indicator) OnFailed();
        if (!WarnsOfAShot(indicator)) continue;
        tutorial->ThreatIndicator = indicator;
        OnSucceeded();
    }
}

void ShieldTutorial_WaitForShieldToNearCompletion::Describe(Fields<ShieldTutorial_WaitForShieldToNearCompletion>& f) {
    f.Base<TutorialStep>();
    FIELD(m_timeLeftInShieldIndicatorBeforeNearCompletion);
}

void ShieldTutorial_WaitForShieldToNearCompletion::Update(float) {
    const HUDThreatIndicator* warning = Indicator();
    if (warning && warning->GetTimerValue() <= m_timeLeftInShieldIndicatorBeforeNearCompletion) OnSucceeded();
}

void ShieldTutorial_ShowBlockWithShieldInfo::Describe(Fields<ShieldTutorial_ShowBlockWithShieldInfo>& f) {
    f.Base<TutorialStep>();
    FIELD(m_useThreatIndicatorToLocateScreenPos);
    FIELD(m_timeBeforeAllowingTap);
}

void ShieldTutorial_ShowBlockWithShieldInfo::Begin() {
    Time::SetScale(0);
    m_timerBeforeTapAllowed = m_timeBeforeAllowingTap;
    Listen(Walker().OnTapShieldThreatIndicator, [this] { OnSucceeded(); });
    PointOut();
    const HUDThreatIndicator* warning = m_useThreatIndicatorToLocateScreenPos ? Indicator() : nullptr;
    if (warning && !warning->IsStillBlockable()) OnSucceeded();
}

void ShieldTutorial_ShowBlockWithShieldInfo::PointOut() {
    Vec2 threat;
    if (!m_useThreatIndicatorToLocateScreenPos) {
        if (const AttackableObject* unit = Needed(Unit(), "a unit")) threat = OnScreen(unit->GetCentre());
    } else if (const HUDThreatIndicator* warning = Indicator()) {
        threat = Vec2(warning->GetScreenPos());
    }
    ShowHole(threat);
    Overlay().ToggleShieldTapInfo(true, threat);
    TutorialScreenManager::GetInstance().SetTargetHolePos(threat);
}

void ShieldTutorial_ShowBlockWithShieldInfo::Update(float) {
    if (m_timerBeforeTapAllowed >= 0) {
        m_timerBeforeTapAllowed -= Time::UnscaledDelta();
        if (m_timerBeforeTapAllowed < 0) Walker().SetThreatIndicatorTapEnabled(true);
    }
    const HUDThreatIndicator* first = Hud().GetFirstThreatIndicator();
    if (first && !first->IsMelee() && !first->IsStillBlockable()) return OnSucceeded();
    // Time stands still, so what cannot be blocked now never will be.
    if (m_timerBeforeTapAllowed < 0 && !CouldATapBlock()) OnSucceeded();
}

bool ShieldTutorial_ShowBlockWithShieldInfo::CouldATapBlock() const {
    const PlayerShield* shield = Walker().GetShield();
    if (!shield || shield->IsOnCooldown() || !Hud().IsAllowedToBlockWithShield()) return false;
    if (Walker().IsInMeleeMode()) return false;  // every tap goes to the duel
    return std::ranges::any_of(HUDThreatIndicator::ActiveInstances(), [](const HUDThreatIndicator* warning) {
        return WarnsOfAShot(warning) && IsInThePicture(*warning);
    });
}

void ShieldTutorial_ShowBlockWithShieldInfo::OnSucceeded() {
    TutorialStep::OnSucceeded();
    Walker().SetThreatIndicatorTapEnabled(true);
}

void ShieldTutorial_ShowBlockWithShieldInfo::End() {
    HideHole();
    Overlay().ToggleShieldTapInfo(false, {});
    Time::SetScale(1);
}

void ShieldTutorial_BlockShieldXTimes::Describe(Fields<ShieldTutorial_BlockShieldXTimes>& f) {
    f.Base<TutorialStep>();
    FIELD(m_shieldBlockTimes);
    FIELD(m_giveUpAfter);
    FIELD(StringIDMultiBlock);
    FIELD(StringIDSingleBlock);
}

void ShieldTutorial_BlockShieldXTimes::Begin() {
    m_shieldBlockedCounter = 0;
    m_quietFor = 0;
    ShowBlocksLeft();
    Listen(Walker().OnTapShieldThreatIndicator, [this] {
        ++m_shieldBlockedCounter;
        ShowBlocksLeft();
    });
}

void ShieldTutorial_BlockShieldXTimes::ShowBlocksLeft() const {
    const int left = m_shieldBlockTimes - m_shieldBlockedCounter;
    Overlay().ToggleLargeTopDialog(left > 0, left > 1 ? StringIDMultiBlock : StringIDSingleBlock, left);
}

void ShieldTutorial_BlockShieldXTimes::Update(float dt) {
    if (m_shieldBlockedCounter >= m_shieldBlockTimes) return OnSucceeded();
    m_quietFor = std::ranges::any_of(HUDThreatIndicator::ActiveInstances(), WarnsOfAShot) ? 0 : m_quietFor + dt;
    if (m_giveUpAfter <= 0 || m_quietFor < m_giveUpAfter) return;
    Hide();
    OnFailed();
}

void ShieldTutorial_BlockShieldXTimes::Hide() { Overlay().ToggleLargeTopDialog(false, "", kNoNumber); }

void ShieldTutorial_ToggleBlockWithShieldInfoWithoutTarget::Describe(
    Fields<ShieldTutorial_ToggleBlockWithShieldInfoWithoutTarget>& f) {
    f.Base<TutorialStep>();
    FIELD(m_enabled);
}

void ShieldTutorial_ToggleBlockWithShieldInfoWithoutTarget::Begin() {
    m_timer = 0;
    Overlay().ToggleShieldTapInfoWithoutTarget(m_enabled);
    if (!m_enabled) OnSucceeded();
}

void ShieldTutorial_ToggleBlockWithShieldInfoWithoutTarget::Update(float) {
    if (m_enabled) Overlay().UpdateShieldTapInfoWithoutTargetAnim(Time::UnscaledDelta());
    m_timer += Time::UnscaledDelta();
    if (m_timer > CoreValues::Get().Tutorials.DynamicShieldTutorialDisplayTime || IsShootingOver()) OnSucceeded();
}

void ShieldTutorial_ToggleBlockWithShieldInfoWithoutTarget::End() { Overlay().ToggleShieldTapInfoWithoutTarget(false); }

void ShieldTutorial_ModifyShieldChargeReloadSpeed::Describe(Fields<ShieldTutorial_ModifyShieldChargeReloadSpeed>& f) {
    f.Base<TutorialStep>();
    FIELD(m_shieldChargeReloadModFactor);
}

void ShieldTutorial_ModifyShieldChargeReloadSpeed::Begin() {
    SetRechargeFactor(Walker(), m_shieldChargeReloadModFactor);
    OnSucceeded();
}

void ShieldTutorial_ModifyShieldChargeReloadSpeed::Hide() { SetRechargeFactor(Walker(), 1); }

void ShieldTutorial_ToggleShieldAmmoHint::Describe(Fields<ShieldTutorial_ToggleShieldAmmoHint>& f) {
    f.Base<TutorialStep>();
    FIELD(visible);
}

void ShieldTutorial_ToggleShieldAmmoHint::Begin() {
    Hud().ToggleShieldAmmoHint(visible);
    OnSucceeded();
}

void ShieldTutorial_ToggleShieldAvailability::Describe(Fields<ShieldTutorial_ToggleShieldAvailability>& f) {
    f.Base<TutorialStep>();
    FIELD(m_available);
}

void ShieldTutorial_ToggleShieldAvailability::Begin() {
    Hud().ToggleAbilityToBlockWithShield(m_available);
    OnSucceeded();
}

void ShieldTutorial_End::Describe(Fields<ShieldTutorial_End>& f) { f.Base<TutorialStep>(); }

void ShieldTutorial_End::Begin() {
    CountShowing(ShowCounts().ShieldTutorial_RS02ShowCount);
    OnSucceeded();
}
