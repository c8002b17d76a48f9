#include "game/hud/HUD.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/scene/ForEachBelow.h"
#include "engine/text/Markup.h"
#include "engine/text/TextLabel.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/hud/HUDBuffBar.h"
#include "game/hud/HUDCheckpointNotification.h"
#include "game/hud/HUDCooldown.h"
#include "game/hud/HUDEnemyHealthBar.h"
#include "game/hud/HUDFloatingHealthBars.h"
#include "game/hud/HUDFloatingText.h"
#include "game/hud/HUDFuryMeter.h"
#include "game/hud/HUDHealthBar.h"
#include "game/hud/HUDLockedTarget.h"
#include "game/hud/HUDMPMeleeWarning.h"
#include "game/hud/HUDMeleeTimingIndicator.h"
#include "game/hud/HUDMissionDialog.h"
#include "game/hud/HUDObjective.h"
#include "game/hud/HUDPause.h"
#include "game/hud/HUDThreatIndicator.h"
#include "game/hud/tutorials/TutorialScreenManager.h"
#include "game/items/PlayerStats.h"
#include "game/mission/host/CutsceneSequencer.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/GameFeatures.h"
#include "game/mission/host/LevelManager.h"
#include "game/mission/score/ScoreData.h"
#include "game/player/Player.h"
#include "game/player/PlayerShield.h"
#include "game/player/PlayerWeaponControl.h"
#include "game/player/crosshairs/BaseCrosshair.h"
#include "game/presentation/audio/AudioBankSetup.h"
#include "game/presentation/cameras/CameraBase.h"
#include "game/presentation/cameras/CameraManager.h"
#include "game/shell/Global.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace hud_screen {
namespace {

constexpr float kStreamDecayTime = 0.5f;  // seconds for which a stream's number waits for more damage
constexpr float kNoticeTime = 3;          // seconds; it fades in the last one
constexpr float kButtonRayLength = 1000;  // metres

SceneObject& TakeFromPool(const SceneObject& source, SceneObject& parent, Vec2 canvasPos = {}) {
    SceneObject& widget = ZRPoolManager::AllocFromPool(source, &parent, Vec3(canvasPos, 0), Quat());
    widget.SetLocalScale(Vec3(1));
    return widget;
}

template <class Widget>
Widget* TakeWidget(const Ref<Widget>& source, SceneObject& parent, Vec2 canvasPos = {}) {
    return TakeFromPool(source->Object(), parent, canvasPos).template Get<Widget>();
}

void SetNoticeAlpha(const SceneObject& notice, float alpha) {
    ForEachBelow<Graphic>(notice, Hidden::Include, [alpha](Graphic& part) { part.SetRendererAlpha(alpha); });
}

const MultiplayerOpponentData* Opponent() {
    return GameData::GetInstance().GetMultiplayerData().GetCurrentOpponent().get();
}

}  // namespace
}  // namespace hud_screen

void HUD::Describe(Fields<HUD>& f) {
    f.Base<ZRUIScreen>();
    FIELD(m_HUDRoot_Gameplay).Required();
    FIELD(m_HUDRoot_Letterboxed).Required();
    FIELD(m_HUDRoot_Dialogue).Required();
    FIELD(m_MultiplayerElementsRoot).Required();
    FIELD(m_ScoreboxRoot).Required();
    FIELD(m_TimerRoot).Required();
    FIELD(m_ShieldChargesRoot).Required();
    FIELD(m_PlayerHealthRoot).Required();
    FIELD(m_CrosshairTemplates).Required();
    FIELD(m_ThreatIndicatorTemplate).Required();
    FIELD(m_MeleeIndicatorTemplate).Required();
    FIELD(m_FloatingTextTemplate).Required();
    FIELD(m_LockedTargetTemplate).Required();
    FIELD(m_CombatTextTemplate).Required();
    FIELD(m_ObjectiveTemplates).Required();
    FIELD(m_CrosshairParent).Required();
    FIELD(m_ThreatIndicatorParent).Required();
    FIELD(m_ObjectivesRoot).Required();
    FIELD(m_WeaponButtonsRoot).Required();
    FIELD(m_CannonCooldowns).Required();
    FIELD(m_CarapaceCooldowns).Required();
    FIELD(m_BrennetCooldowns).Required();
    FIELD(m_ShieldCooldown).Required();
    FIELD(m_HealthBar).Required();
    FIELD(m_EnemyHealthBar).Required();
    FIELD(m_FloatingHealthBars).Required();
    FIELD(m_MeleeIndicatorsRoot).Required();
    FIELD(m_MeleeTimingIndicator).Required();
    FIELD(m_CheckpointNotification).Required();
    FIELD(m_DialogPopups).Required();
    FIELD(m_BuffBar).Required();
    FIELD(m_PauseBtn).Required();
    FIELD(m_TryOtherWeaponsPanel).Required();
    FIELD(m_WeaponOverHeatingPanel).Required();
    FIELD(m_ShieldAmmoHint).Required();
    FIELD(m_cutsceneWeaponsDisabled).Required();
    FIELD(m_meleeWeaponsDisabled).Required();
    FIELD(m_cannonDisabled).Required();
    FIELD(m_playerFuryMeter).Required();
    FIELD(m_opponentFuryMeter).Required();
    FIELD(m_playerLevelText).Required();
    FIELD(m_opponentLevelText).Required();
    FIELD(m_hiddenInMultiplayer).Required();
    FIELD(m_multiplayerMeleeWarning).Required();
    FIELD(m_multiplayerWinBannersRoot).Required();
    FIELD(m_multiplayerLossBannersRoot).Required();
    FIELD(m_multiplayerWinSubText).Required();
    FIELD(m_multiplayerLossSubText).Required();
    FIELD(m_HUDDebugText).Required();
    FIELD(m_MeleeDebugPlayerDmg).Required();
    FIELD(m_MeleeDebugEnemyDmg).Required();
    FIELD(m_MeleeDebugDifficulty).Required();
    FIELD(m_MeleeDebugCam).Required();
    OPERATION(PauseButtonPressed);
}

HUD* HUD::GetInstance() {
    const Game* game = Game::GetInstance();
    return game ? game->GetHUD() : nullptr;
}

// A mission's beginning and end

void HUD::OnLoaded() {
    m_Canvas = Canvas::RootOf(Object());
    for (const HUDObjective* objective : m_ObjectiveTemplates) objective->Object().SetActive(false);
}

void HUD::LateInit() {
    // A sprite is painted when its texture is first asked for, and the first shot must not wait for that.
    for (const SceneObject* crosshair : m_CrosshairTemplates)
        for (const Image* image : crosshair->GetAllBelow<Image>(Hidden::Include)) image->MainTexture();

    const GameData& data = GameData::GetInstance();
    Object().SetActive(true);
    // These stand in the scene, so FightSupplies does not take them for templates.
    for (const HUDObjective* row : m_ObjectiveTemplates) ZRPoolManager::InitPool(row->Object(), row->MadeAhead);
    Reset();  // a scene that is loaded over a running mission has not tidied up
    for (SceneObject* layer :
         {m_HUDRoot_Gameplay, m_HUDRoot_Letterboxed, m_HUDRoot_Dialogue, m_MultiplayerElementsRoot})
        layer->GetOrAdd<CanvasGroup>().SetAlpha(data.HideHUD ? 0 : 1);
    m_HUDCamera = ZRUIScreenManager::GetBackgroundCamera();
    SetMeleeMode(false);
    SelectWeaponDisplays();
    AudioBankSetup::InitializeOn(Object());
    for (SceneObject* part : {m_ScoreboxRoot, m_TimerRoot, m_ShieldChargesRoot, m_PlayerHealthRoot})
        part->SetActive(!data.IsPrologueActive());
    m_mission = {.needToFlashHealthbar = CheckIfNeedToFlashHealthBar()};
    SetUpMatch();
    HideMultiplayerBanners();
    ForgetBrokenOffTutorials();
}

void HUD::SelectWeaponDisplays() {
    const PlayerStats& stats = GameData::GetInstance().GetPlayerData().GetStats();
    m_CannonWeaponCooldown = m_CannonCooldowns->SelectWeapon(stats.m_cannonSubtype);
    m_CarapaceWeaponCooldown = m_CarapaceCooldowns->SelectWeapon(stats.m_carapaceSubtype);
    m_BrennetWeaponCooldown = m_BrennetCooldowns->SelectWeapon(stats.m_gunSubtype);
}

// The HUD, the weapon control and the lessons all outlast a mission that was left in the middle of a tutorial.
void HUD::ForgetBrokenOffTutorials() {
    m_AllowedToBlockShield = true;
    HideHints();
    for (SceneObject* notice : WeaponNotices()) notice->SetActive(false);
    PlayerWeaponControl& control = PlayerWeaponControl::GetInstance();
    control.m_playerZoomingAllowed = true;
    control.m_defaultWeaponInputOnlyAllowedInsideLargeFocusCircle = false;
    TutorialScreenManager::GetInstance().ForgetLesson();
}

// What they advise can be followed neither in a duel nor once the fight is over.
void HUD::HideHints() {
    for (SceneObject* hint : {m_TryOtherWeaponsPanel, m_WeaponOverHeatingPanel, m_ShieldAmmoHint})
        hint->SetActive(false);
}

bool HUD::CheckIfNeedToFlashHealthBar() {
    const GameData& data = GameData::GetInstance();
    const auto& rules = CoreValues::Get().StrInt;
    return data.GetPlayerData().GetStructuralIntegrity() < std::max(rules.MH, rules.TFP) &&
           !data.IsPeriodicChallengeActive();
}

void HUD::Reset() {
    DespawnPoolableChildren(*m_ThreatIndicatorParent, false);
    DespawnAllCrosshairs();
    DespawnPoolableChildren(*m_ObjectivesRoot, true);  // spares the templates
    m_stream = {};
    ScoreData& score = ScoreData::GetInstance();
    while (score.GetCurrentScoreEventPopup()) score.PopScorePopup();  // or the last kills' would open the next mission
    m_DialogPopups->Reset();
    m_HealthBar->Reset();
    m_EnemyHealthBar->Reset();
    m_FloatingHealthBars->Reset();
    m_MeleeTimingIndicator->Reset();
    m_playerFuryMeter->Reset();
    m_opponentFuryMeter->Reset();
    m_CheckpointNotification->Object().SetActive(false);
    SetMeleeMode(false);
    StopMeleeWarningHUDAnim();
    HideMultiplayerBanners();
}

// The frame

void HUD::OnFrame(float dt) {
    Player* walker = Game::GetWalker();
    if (!walker) return;
    const LevelManager* level = Game::GetInstance()->GetLevelManager();
    const bool ending = level && level->IsLevelEnding();
    const bool inMatch = Game::IsInMultiplayer();

    if (ending)
        HideHints();
    else
        m_mission.cinematic = IsCinematicViewActive();
    m_HUDRoot_Letterboxed->SetActive(m_mission.cinematic);
    m_HUDRoot_Gameplay->SetActive(!m_mission.cinematic);
    if (inMatch && ending && !m_mission.multiplayerBannersShown)
        ShowMatchResult(level->GetLevelOutcome() == LevelOutcome::Success);
    // Whoever has fallen is the picture. A victory's banner comes a moment after the rival's fall.
    if (walker->HasWonMatch() || m_mission.multiplayerBannersShown)
        m_HUDRoot_Gameplay->GetOrAdd<CanvasGroup>().SetAlpha(0);

    ProcessCooldowns(*walker);
    m_HealthBar->Process(*walker);
    m_EnemyHealthBar->Process();
    m_BuffBar->Process(dt);
    ProcessHealthBarWarning(dt);
    m_FloatingHealthBars->ActivateBar(AttackableObjectManager::GetCurrentEnemyForHealthBar());
    ProcessWeaponsDisabledNotices(*walker);
    if (inMatch && IsMultiplayerMeleeWarningVisible()) RefreshMeleeWarningColor();
    if (m_stream.target && (m_stream.timer += dt) >= hud_screen::kStreamDecayTime) m_stream = {};
}

bool HUD::IsCinematicViewActive() {
    const CameraManager* cameras = CameraManager::GetInstance();
    const CameraBase* camera = cameras ? cameras->GetCurrentGameCamera() : nullptr;
    return (camera && camera->m_CameraName == "CinematicCamera") || CutsceneSequencer::IsActive();
}

void HUD::ProcessCooldowns(Player& walker) {
    if (m_CannonWeaponCooldown) m_CannonWeaponCooldown->Process(walker.GetPrimaryWeaponCooldown());
    if (m_CarapaceWeaponCooldown) m_CarapaceWeaponCooldown->Process(walker.GetSpecialWeaponCooldown());
    if (m_BrennetWeaponCooldown) m_BrennetWeaponCooldown->Process(walker.GetBrennetWeaponCooldown());
    m_ShieldCooldown->Process(walker.GetShield() ? &walker.GetShield()->GetCooldown() : nullptr);
}

void HUD::ProcessHealthBarWarning(float dt) {
    if (m_mission.minTimeBeforeHealthBarWarning > 0) m_mission.minTimeBeforeHealthBarWarning -= dt;
    if (!m_mission.needToFlashHealthbar || m_mission.cinematic || m_mission.minTimeBeforeHealthBarWarning > 0) return;
    m_HealthBar->TriggerWarningFlash();
    m_mission.needToFlashHealthbar = false;
}

// Places

Vec2 HUD::ScreenCoordsToCanvasCoords(Vec2 screenPos) const { return screenPos / m_Canvas->PixelsPerUnit(); }

Vec3 HUD::WorldToScreen(Vec3 point) {
    const Camera* camera = Global::GetMainCamera();
    return camera ? camera->WorldToScreen(point) : Vec3();
}

Vec2 HUD::WorldToCanvas(Vec3 point) {
    const HUD* hud = GetInstance();
    const Vec3 onScreen = WorldToScreen(point);
    if (!hud || onScreen.z <= 0) return {0, kBehindCameraY};
    return hud->ScreenCoordsToCanvasCoords(onScreen);
}

bool HUD::IsTouchOverHUDButton(Vec2 screenPos) const {
    return m_HUDCamera && Physics::Raycast(m_HUDCamera->ScreenToRay(screenPos), hud_screen::kButtonRayLength,
                                           LayerHelper::HUDLayerMask());
}

// Pooled widgets

HUDThreatIndicator* HUD::AllocThreatIndicator() {
    return hud_screen::TakeWidget(m_ThreatIndicatorTemplate, *m_ThreatIndicatorParent);
}

HUDThreatIndicator* HUD::AllocMeleeIndicator() {
    return hud_screen::TakeWidget(m_MeleeIndicatorTemplate, *m_ThreatIndicatorParent);
}

HUDLockedTarget* HUD::AllocLockedTargetIndicator() {
    return hud_screen::TakeWidget(m_LockedTargetTemplate, *m_ThreatIndicatorParent);
}

void HUD::SpawnFloatingText(std::string_view text, Color color, Vec2 canvasPos) {
    hud_screen::TakeWidget(m_FloatingTextTemplate, *m_ThreatIndicatorParent, canvasPos)->Init(text, color);
}

void HUD::SpawnCombatText(Vec3 worldPos, int damage, HUDCombatText::Style style, bool crit, AttackableObject* target) {
    const bool isStream = style == HUDCombatText::Style::ContinuousStream;
    // Numbers run in real time, so in slow motion the stream's is back in its pool before its time here is up.
    const bool goesOn = isStream && m_stream.target && m_stream.target == target && m_stream.number &&
                        m_stream.number->IsRunningStream();
    HUDCombatText* number =
        goesOn ? m_stream.number.Get() : hud_screen::TakeWidget(m_CombatTextTemplate, *m_ThreatIndicatorParent);
    if (isStream) m_stream = {target, number};
    number->Init(worldPos, damage, style, crit);
}

HUDObjective* HUD::AddObjective(EHUDObjectiveLayout layout) {
    const SceneObject* source = nullptr;
    for (const HUDObjective* candidate : m_ObjectiveTemplates)
        if (candidate->Layout == layout) source = &candidate->Object();
    if (!source) {
        Log::Slip(Object().AuthoredAt(), "m_ObjectiveTemplates lacks the layout " + FormatValue(layout));
        return nullptr;
    }
    SceneObject& copy =
        ZRPoolManager::AllocFromPool(*source, source->Parent(), source->LocalPosition(), source->LocalRotation());
    copy.SetLocalScale(source->LocalScale());
    HUDObjective* objective = copy.Get<HUDObjective>();
    objective->Activate();
    return objective;
}

void HUD::DespawnPoolableChildren(const SceneObject& parent, bool onlyEnabled) {
    for (SceneObject* child : parent.Children()) {
        if (!child->Get<ZRPoolable>() || (onlyEnabled && !child->IsActive())) continue;
        child->SetActive(false);  // this frame is still to be drawn
        child->Destroy();
    }
}

// Threats

HUDThreatIndicator* HUD::CheckForShieldBlockTaps(Vec2 screenPos) {
    const Vec2 tap = ScreenCoordsToCanvasCoords(screenPos);
    HUDThreatIndicator* nearest = nullptr;  // in a large crowd they overlap
    float reach = kTapRadius;
    for (const SceneObject* child : m_ThreatIndicatorParent->Children()) {
        HUDThreatIndicator* threat = child->Get<HUDThreatIndicator>();
        const float distance = glm::distance(Vec2(child->LocalPosition()), tap);
        if (!threat || distance >= reach || !threat->AcceptsTap()) continue;
        if (!threat->IsMelee() && !m_AllowedToBlockShield) continue;
        nearest = threat;
        reach = distance;
    }
    if (nearest) nearest->ThreatBlocked();
    return nearest;
}

bool HUD::HasRingJustEndedAt(Vec2 screenPos) const {
    const Vec2 tap = ScreenCoordsToCanvasCoords(screenPos);
    return std::ranges::any_of(HUDThreatIndicator::ActiveInstances(), [&](const Ref<HUDThreatIndicator>& ring) {
        return ring->HasJustEnded() && glm::distance(Vec2(ring->Object().LocalPosition()), tap) < kTapRadius;
    });
}

HUDThreatIndicator* HUD::GetFirstThreatIndicator() const {
    const SceneObject& parent = *m_ThreatIndicatorParent;
    return parent.ChildCount() > 0 ? parent.Child(0).Get<HUDThreatIndicator>() : nullptr;
}

// Weapons

void HUD::SetCrosshairState(const CrosshairState& state) {
    const auto type = static_cast<size_t>(state.type);
    if (state.active && !m_CurrentCrosshair && type < m_CrosshairTemplates.size())
        m_CurrentCrosshair =
            hud_screen::TakeFromPool(*m_CrosshairTemplates[type], *m_CrosshairParent).Get<BaseCrosshair>();
    if (!m_CurrentCrosshair) return;
    const Player* walker = Game::GetWalker();
    const PlayerCooldown* cannon = walker ? walker->GetPrimaryWeaponCooldown() : nullptr;
    m_CurrentCrosshair->SetState({
        .active = state.active,
        .position = state.active ? ScreenCoordsToCanvasCoords(state.screenPos) : Vec2(),
        .showSurround = cannon && cannon->GetNumCharges() > 0,
        .colorLerp = state.colorLerp,
        .overheatFactor = state.overheatFactor,
        .zoomTimer = state.zoomTimer,
        .noAmmoID = state.type == ECrosshairType::MachineGun ? "STRHUD_RELOADING" : "STRHUD_NO_AMMO",
        .deactivateImmediately = !state.active && state.deactivateImmediately,
    });
    if (!state.active) m_CurrentCrosshair = nullptr;
}

void HUD::DespawnAllCrosshairs() {
    DespawnPoolableChildren(*m_CrosshairParent, false);
    m_CurrentCrosshair = nullptr;
}

HUDCooldownSet* HUD::SetOf(SelectedWeaponType weapon) const {
    switch (weapon) {
    case SelectedWeaponType::Default: return m_BrennetCooldowns;
    case SelectedWeaponType::PrimaryCannon: return m_CannonCooldowns;
    case SelectedWeaponType::CarapaceWeapon: return m_CarapaceCooldowns;
    }
    return nullptr;
}

HUDCooldown* HUD::DisplayOf(SelectedWeaponType weapon) const {
    switch (weapon) {
    case SelectedWeaponType::Default: return m_BrennetWeaponCooldown;
    case SelectedWeaponType::PrimaryCannon: return m_CannonWeaponCooldown;
    case SelectedWeaponType::CarapaceWeapon: return m_CarapaceWeaponCooldown;
    }
    return nullptr;
}

void HUD::ToggleCooldownSet(SelectedWeaponType weapon, bool shown) {
    if (HUDCooldownSet* set = SetOf(weapon)) set->ToggleCooldownSet(shown && DisplayOf(weapon));
}

void HUD::ToggleCooldownSetOutOfAmmo(SelectedWeaponType weapon, bool enabled, bool highlight) {
    HUDCooldown* display = DisplayOf(weapon);
    if (!display) return;
    for (HUDCooldown* other : {m_BrennetWeaponCooldown, m_CannonWeaponCooldown, m_CarapaceWeaponCooldown})
        if (enabled && other && other != display) other->ToggleOutOfAmmoPanel(false);
    display->ToggleOutOfAmmoPanel(enabled);
    if (highlight) display->TriggerHighlight(TutorialScreenManager::c_timeShowingAmmoHint);
}

void HUD::ToggleTryAlternativeWeapons(bool shown) { m_TryOtherWeaponsPanel->SetActive(shown); }

void HUD::ToggleWeaponOverheating(bool shown) { m_WeaponOverHeatingPanel->SetActive(shown); }

void HUD::ToggleShieldAmmoHint(bool shown) {
    if (!GameData::GetInstance().IsPrologueActive()) m_ShieldAmmoHint->SetActive(shown);
}

std::array<SceneObject*, 3> HUD::WeaponNotices() const {
    return {m_cutsceneWeaponsDisabled, m_meleeWeaponsDisabled, m_cannonDisabled};
}

void HUD::ShowWeaponsDisabledNotice(SceneObject& notice) {
    if (GameDataUnlocking::GetLevelUnlocked(CoreValues::Get().Tutorials.CutsceneAndMeleeWeaponLockoutInfoLevelCap))
        return;
    for (SceneObject* each : WeaponNotices()) each->SetActive(each == &notice);
    hud_screen::SetNoticeAlpha(notice, 1);
    m_mission.weaponDisabledInfoTimer = hud_screen::kNoticeTime;
}

void HUD::OnPressWithoutWeapon() {
    const GameFeatures& features = GameFeatures::GetInstance();
    if (!features.IsAnyWeaponAvailable()) return TriggerCutsceneWeaponsDisabledText();
    if (!features.IsWeaponAvailable(SelectedWeaponType::Default)) return;
    if (!features.IsWeaponAvailable(SelectedWeaponType::PrimaryCannon))
        return ShowWeaponsDisabledNotice(*m_cannonDisabled);
    ToggleCooldownSetOutOfAmmo(SelectedWeaponType::PrimaryCannon, true, false);
}

void HUD::ProcessWeaponsDisabledNotices(const Player& walker) {
    // A scene can outlast the notice, which then comes back for whoever tries to shoot.
    const bool inScene = CutsceneSequencer::IsActive() && Game::GetInstance()->IsInActiveState();
    const bool pressing = Input::IsHeld(MouseButton::Left) || Input::IsHeld(MouseButton::Right);
    if (inScene && pressing && !walker.IsInMeleeMode() && !IsTouchOverHUDButton(Input::MousePosition()))
        TriggerCutsceneWeaponsDisabledText();

    float& timer = m_mission.weaponDisabledInfoTimer;
    if (timer <= 0) return;
    const GameFeatures& features = GameFeatures::GetInstance();
    const bool isBack = m_cannonDisabled->IsActive() ? features.IsWeaponAvailable(SelectedWeaponType::PrimaryCannon)
                                                     : features.IsAnyWeaponAvailable();
    const bool isOver = Game::GetLevelOutcome() != LevelOutcome::None;
    timer = isOver || (isBack && walker.IsShootingAllowed()) ? 0 : timer - RealTime::deltaTime();
    for (SceneObject* notice : WeaponNotices()) {
        if (timer <= 0) notice->SetActive(false);
        if (timer <= 1 && notice->IsActive()) hud_screen::SetNoticeAlpha(*notice, timer);
    }
}

// The duel

void HUD::SetMeleeMode(bool inMelee) {
    const bool debugging = inMelee && GameData::GetInstance().MeleeDebugTextEnabled;
    for (const TextLabel* line : {m_MeleeDebugPlayerDmg, m_MeleeDebugEnemyDmg, m_MeleeDebugDifficulty, m_MeleeDebugCam})
        line->Object().SetActive(debugging);
    m_MeleeIndicatorsRoot->SetActive(inMelee);
    m_WeaponButtonsRoot->SetActive(!inMelee);
    if (inMelee) HideHints();
}

void HUD::ToggleMeleeBar(bool shown) { m_MeleeIndicatorsRoot->SetActive(shown); }

void HUD::InitMeleeTimingIndicator(bool enemyFirstStrike, float hitWindow, float critWindow) {
    m_MeleeTimingIndicator->Init(enemyFirstStrike, hitWindow, critWindow);
}

void HUD::UpdateMeleeTimingIndicator(float timeOffset) { m_MeleeTimingIndicator->SetState(timeOffset); }

void HUD::SetMeleeTimingIndicatorResult(EMeleeOutcomeType outcome) { m_MeleeTimingIndicator->SetOutcome(outcome); }

void HUD::SetDetailedMeleeDescriptionActive(bool active) {
    m_MeleeTimingIndicator->SetDetailedMeleeDescriptionActive(active);
}

void HUD::SetMeleeDebugInfo(float playerDamage, float enemyDamage, float difficulty) {
    m_MeleeDebugPlayerDmg->SetText(Culture::ToString(playerDamage, "n0"));
    m_MeleeDebugEnemyDmg->SetText(Culture::ToString(enemyDamage, "n0"));
    m_MeleeDebugDifficulty->SetText(Culture::ToString(difficulty, "n2"));
}

void HUD::SetMeleeCameraDebugInfo(std::string_view text) { m_MeleeDebugCam->SetText(text); }

// A match

void HUD::SetUpMatch() {
    const bool inMatch = Game::IsInMultiplayer();
    m_MultiplayerElementsRoot->SetActive(inMatch);
    for (SceneObject* part : m_hiddenInMultiplayer) part->SetActive(!inMatch);
    if (!inMatch) return;
    const Player* walker = Game::GetWalker();
    const MultiplayerOpponentData* opponent = hud_screen::Opponent();
    m_playerLevelText->SetText(walker ? std::to_string(walker->GetLevel()) : "");
    m_opponentLevelText->SetText(opponent ? std::to_string(opponent->KnightLevel) : "");
    m_multiplayerMeleeWarning->Init();
}

void HUD::ShowMatchResult(bool won) {
    const MultiplayerOpponentData* opponent = hud_screen::Opponent();
    const std::string name = opponent ? Markup::Escape(Culture::ToUpper(opponent->KnightName)) : "";
    m_multiplayerWinBannersRoot->SetActive(won);
    m_multiplayerLossBannersRoot->SetActive(!won);
    m_multiplayerWinSubText->SetText(GameText::Format("STR_MULTIPLAYER_RESULT_VICTORY_LONG", name));
    m_multiplayerLossSubText->SetText(GameText::Format("STR_MULTIPLAYER_RESULT_DEFEAT_LONG", name));
    m_mission.multiplayerBannersShown = true;
}

void HUD::HideMultiplayerBanners() {
    m_multiplayerWinBannersRoot->SetActive(false);
    m_multiplayerLossBannersRoot->SetActive(false);
}

void HUD::StartMeleeWarningHUDAnim(SceneObject* highlight, SceneObject* opponentRoot, Vec3 endPosition) {
    m_multiplayerMeleeWarning->ShowAndAnimate(highlight, opponentRoot, endPosition);
    RefreshMeleeWarningColor();
}

void HUD::StopMeleeWarningHUDAnim() { m_multiplayerMeleeWarning->EndAndHideHUD(); }

bool HUD::IsMultiplayerMeleeWarningVisible() const { return m_multiplayerMeleeWarning->IsVisible(); }

void HUD::RefreshMeleeWarningColor() {
    m_multiplayerMeleeWarning->UpdateColor(m_opponentFuryMeter->GetFuryPercentage(),
                                           m_playerFuryMeter->GetFuryPercentage());
}

// The rest

void HUD::TriggerHitFlash(const AttackInfo* attack) { m_HealthBar->TriggerHitFlash(attack); }

void HUD::ShowCheckpointReached() { m_CheckpointNotification->Show(); }

void HUD::ClearDialogPopups() { m_DialogPopups->ClearDialogs(); }

void HUD::PauseButtonPressed() {
    // A click can still arrive in the frame after a lesson has opened, and the menu would take that lesson's place.
    if (Game* game = Game::GetInstance(); game && PauseButtonEnabled()) game->PauseButtonPressed();
}

bool HUD::PauseButtonEnabled() const { return m_PauseBtn->IsEnabled(); }

void HUD::SetDebugText(std::string_view text) {
    m_HUDDebugText->SetText(text);
    m_HUDDebugText->Object().SetActive(true);
}
