#include "game/player/Player.h"

#include <fmt/format.h>

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "engine/data/Fields.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/scene/Routine.h"
#include "game/combat/AttackInfo.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/foundation/data/Invariant.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/foundation/runtime/ZRMath.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/gamedata/records/GameDataStatTracker.h"
#include "game/gamedata/rewards/LootCrateManager.h"
#include "game/hud/HUD.h"
#include "game/hud/HUDFuryMeter.h"
#include "game/hud/HUDThreatIndicator.h"
#include "game/hud/tutorials/AS_BaseTutorial.h"
#include "game/items/ItemEffects.h"
#include "game/items/knight/KnightState.h"
#include "game/items/look/WargearManager.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/GameSpline.h"
#include "game/mission/host/LevelManager.h"
#include "game/mission/scripting/KeyEventListener.h"
#include "game/player/FootstepAudio.h"
#include "game/player/PlayerCameraAnimator.h"
#include "game/player/PlayerMeleeWeapon.h"
#include "game/player/PlayerMovement.h"
#include "game/player/PlayerShield.h"
#include "game/player/PlayerWeaponControl.h"
#include "game/player/melee/MeleeEnemy.h"
#include "game/player/melee/MeleePlayer.h"
#include "game/player/weapons/PlayerCannon.h"
#include "game/player/weapons/PlayerCarapaceWeapon.h"
#include "game/player/weapons/PlayerGun.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/audio/ZRMusic.h"
#include "game/presentation/cameras/CameraBase.h"
#include "game/presentation/cameras/CameraManager.h"
#include "game/presentation/input/GestureKit.h"
#include "game/presentation/input/GestureRecognizers.h"
#include "game/presentation/input/Haptics.h"
#include "game/presentation/rendering/PerformanceManager.h"

namespace player {

constexpr float c_fHeadHeight = 8;            // metres; the upper body aims from here
constexpr float c_fUpperBodyYRotLimit = 120;  // degrees
constexpr float c_fUpperBodyXRotLimit = 45;   // degrees
constexpr float kCodeDrivenYaw = 30;          // degrees at the limit; the graph's "LookDirection" gives the rest
constexpr float c_mp_introOutroCamFOV = 56;   // degrees
constexpr float kAimTurnRate = 4.5f;          // share of the angle, per second
constexpr float kReturnTurnRate = 2.25f;

// Seconds.
constexpr float kHoldAfterAim = 0.5f;
constexpr float kDeathCameraBlend = 3;
constexpr float kMusicFadeOnDeath = 4;
constexpr float kSheatheDelay = 3;
constexpr float kShieldHintTime = 3;

constexpr float kDesignHeight = 1080;  // pixels of the screen that gestures are measured for
constexpr float kShortestSwipe = 100;

const KnightState* MainKnight() { return GameData::GetInstance().GetMainKnightState().get(); }

float MainKnightTotal(float (KnightState::*total)() const) { return MainKnight() ? (MainKnight()->*total)() : 1; }

void SwitchCamera(std::string_view name, float blendTime) {
    if (CameraManager* cameras = CameraManager::GetInstance()) cameras->SwitchGameCamera(name, blendTime);
}

// The mission's host may have placed the camera for this frame already, but the fighters have moved since.
void CutTo(std::string_view name) {
    SwitchCamera(name, 0);
    if (CameraManager* cameras = CameraManager::GetInstance()) cameras->Process(0);
}

void FeelHit(float shareOfHealth) {
    using enum Haptics::ImpactTypes;
    constexpr std::pair<float, Haptics::ImpactTypes> kFromShare[] = {{0.1f, Heavy}, {0.06f, Medium}, {0.03f, Light}};
    Haptics* haptics = Haptics::Instance();
    for (const auto& [share, impact] : kFromShare)
        if (haptics && shareOfHealth >= share) return haptics->TriggerImpact(impact);
}

float HealthShare(const AttackableObject* unit) {
    return unit ? std::max(unit->GetHP() / unit->GetInitialHP(), 0.f) : 0;
}

}  // namespace player

void Player::Describe(Fields<Player>& f) {
    f.Base<AttackableObject>();
    FIELD(m_GunCameraAttachPoint);
    FIELD(m_UpperBody);
    FIELD(m_Shield);
    FIELD(m_CameraAnimator);
    FIELD(m_dynamicCarapaceTutorialTemplate);
    FIELD(m_multiplayerIntroCutsceneCamAnim);
    FIELD(m_multiplayerOutroCutsceneCamAnim);
    FIELD(m_UnPauseDelay);
    FIELD(m_FocusDistAlongSpline);
    FIELD(c_iMaxTimesBlockableHitNotBlocked);
    OPERATION(StartPlayerSprint);
    OPERATION(StartPlayerRun);
    OPERATION(StartPlayerWalk);
    OPERATION(StartPlayerSlowWalk);
    OPERATION(StartPlayerPause);
    OPERATION(SetGameFeaturesData);
    OPERATION(SwitchSpline);
    OPERATION(PlaySoundEvent);
    OPERATION(StartCutsceneIntroOutro);
    OPERATION(OnEndCutsceneIntroOutro);
}

Player::Player() : m_Movement(std::make_unique<PlayerMovement>(*this)) { Friendly = true; }

Player::~Player() = default;

void Player::OnCreated() {
    m_MeleePlayer = Object().Get<MeleePlayer>();
    m_FootstepAudio = Object().Get<FootstepAudio>();
    m_Hips = Object().FindDescendant("Hips");
    if (IsStandIn()) return AttackableObject::OnCreated();

    if (RigidBody* body = Object().Get<RigidBody>())
        body->SetInterpolated(PerformanceManager::GetPhysicsInterpolationMode());
    GameData::GetInstance().GetPlayerData().RecalcStats();
    const std::shared_ptr<KnightState>& knight = GameData::GetInstance().GetActiveKnightState();
    WargearManagers::Get(KnightInstance::Player).Init(knight, &Object(), nullptr, false);
    GameFeatures::GetInstance().ResetAllWeaponsAndShield(true);
    Init(true);
    const bool magma = knight->m_knightMesh == KnightModel::MeshType::VezidIverod;
    m_Materials.SetShaderKeyword("MAGMA_FX_ON", magma);
    m_Materials.SetShaderKeyword("MAGMA_FX_OFF", !magma);
    Friendly = true;
    ListenForGestures();
    m_Animator = Object().Get<Animator>();
    m_prevUpperBodyRotation = m_UpperBody->LocalRotation();
    WeaponController().Init(*this);
}

void Player::ListenForGestures() {
    GestureKit& kit = GestureKit::Instance();
    kit.runtimeDistanceModifier = Screen::Height() / player::kDesignHeight;
    const auto press = std::make_shared<PressGestureRecognizer>();
    press->gestureRecognizedEvent.Listen(*this, [this](PressGestureRecognizer& gesture) { OnPress(gesture.touch()); });
    m_gestures = {std::make_shared<ArbitrarySwipeGestureRecognizer>(player::kShortestSwipe), press};
    for (const auto& gesture : m_gestures) kit.AddGestureRecognizer(gesture);
}

void Player::OnFrame(float dt) {
    if (IsStandIn()) return;
    if (!IsDead() && HasFallen()) Die();

    InputController().FollowTouches();
    if (!m_updatedThisFrame) WeaponController().DropLiftedAim();
    m_updatedThisFrame = Game::GetInstance() && Game::GetInstance()->IsInActiveState();
    GestureKit::Instance().SetEnabled(m_updatedThisFrame);
    if (!m_updatedThisFrame) return;

    FollowPath();
    m_Movement->Process(dt);
    WeaponController().Process(dt, IsShootingAllowed());
    AimUpperBody(dt);
    UpdateFacing(dt);
    UpdateCutsceneCamera(dt);
    HealOnKill(dt);
}

void Player::OnLateFrame(float dt) {
    AttackableObject::OnLateFrame(dt);
    if (IsStandIn()) return;
    if (m_updatedThisFrame) m_prevUpperBodyRotation = m_UpperBody->LocalRotation() * m_CodeDrivenUpperBodyRotation;
    m_UpperBody->SetLocalRotation(m_prevUpperBodyRotation);
}

void Player::Die() {
    if (HUD* hud = HUD::GetInstance()) hud->OnGameOver();
    m_Movement->OnDeath();
    EnterDead();
    WeaponController().ForceStopShooting();  // a volley or burst under way would go on without it
    ZRAudio::StopLoopingSound("Player_Engine");
    ZRAudio::Play("Player_Death", GetPosition());
    if (ZRMusic* music = ZRMusic::GetInstance()) {
        music->StopCurrentMusic(player::kMusicFadeOnDeath);
        music->EnableLowPassFilter();
    }
    if (ZRAudio* audio = ZRAudio::GetInstance()) audio->EnableLowPassFilter();
}

void Player::EnterDead() {
    m_fellInDuel = IsInMeleeMode();
    m_eState = EPlayerState::Dead;
    // The last blow of a duel leaves it in the fight, where others would go on aiming at it, with rings and alarms.
    AttackableObjectManager::RemoveObject(*this);
    GameData::GetInstance().GetStatTracker().Increment("PlayerDeaths", 1);
    player::SwitchCamera("DeathCamera", player::kDeathCameraBlend);
}

void Player::HealOnKill(float dt) {
    const ItemEffect& effect = *ItemEffects::GetInstance().GetEffect(EItemEffectType::HealthGainOnKill);
    if (IsDead() || effect.GetActivePercentage() <= 0 || effect.GetDuration() <= 0) return;
    AddHP(dt / effect.GetDuration() * effect.GetActivePercentage() * GetInitialHP());
}

void Player::Toggle(bool active) {
    // A hidden walker's routines end, and with them the one that would take the hint away.
    if (HUD* hud = HUD::GetInstance(); hud && !active) hud->ToggleShieldAmmoHint(false);
    Object().SetActive(active);
}

void Player::AimUpperBody(float dt) {
    using namespace player;
    const PlayerWeaponControl& weapons = WeaponController();
    float yaw = 0, pitch = 0, rate = kReturnTurnRate;
    if (weapons.State() != WeaponControlState::Idle || m_eState == EPlayerState::Normal) {
        const Vec3 head = Object().Position() + Math::kUp * c_fHeadHeight;
        Vec3 aim = m_FacingTarget ? m_FacingTarget->Position() - head : Object().Forward();
        if (weapons.AimingHasTarget()) {
            aim = weapons.AimingTarget() - head;
            m_fAutoCenterBodyRate = -kHoldAfterAim;
            rate = kAimTurnRate;
        } else {
            m_fAutoCenterBodyRate = std::min(m_fAutoCenterBodyRate + dt, 1.f);
            rate *= Math::Clamp01(m_fAutoCenterBodyRate);
        }
        yaw = ZRMath::XZAngleBetweenVectors(aim, Object().Forward());
        pitch = -std::atan(Math::Normalized(aim).y) * Math::kDegreesPerRadian;
    }
    yaw = Math::Clamp(yaw, -c_fUpperBodyYRotLimit, c_fUpperBodyYRotLimit);
    pitch = Math::Clamp(pitch, -c_fUpperBodyXRotLimit, c_fUpperBodyXRotLimit);
    m_fUpperBodyLocalYRot = Math::Lerp(m_fUpperBodyLocalYRot, yaw, rate * dt);
    m_fUpperBodyLocalXRot = Math::Lerp(m_fUpperBodyLocalXRot, pitch, rate * dt);

    const float look = m_fUpperBodyLocalYRot / c_fUpperBodyYRotLimit;
    if (m_Animator) m_Animator->SetFloat("LookDirection", look);
    m_CodeDrivenUpperBodyRotation = Math::FromEuler({m_fUpperBodyLocalXRot, look * kCodeDrivenYaw, 0});
}

void Player::SetFacingTarget(SceneObject* t, float fBlendTime) {
    m_FacingTarget = t;
    if (fBlendTime <= 0) return;
    m_vPrevLookAtPos = m_vLookAtPos;
    m_qPrevFacingDir = m_qFacingDir;
    m_fFacingTargetBlendDuration = m_fFacingTargetBlendTimer = fBlendTime;
}

void Player::UpdateFacing(float dt) {
    m_vLookAtPos = m_FacingTarget ? m_FacingTarget->Position() : GetSplinePosition(m_FocusDistAlongSpline);
    m_qFacingDir = m_FacingTarget ? Math::LookRotation(m_vLookAtPos - Object().Position()) : Object().Rotation();
    if (m_fFacingTargetBlendTimer <= 0) return;

    const float previous = Math::SmoothStep(0, 1, m_fFacingTargetBlendTimer / m_fFacingTargetBlendDuration);
    m_vLookAtPos = Math::Lerp(m_vLookAtPos, m_vPrevLookAtPos, previous);
    m_qFacingDir = Math::Slerp(m_qFacingDir, m_qPrevFacingDir, previous);
    m_fFacingTargetBlendTimer -= dt;
}

Vec3 Player::GetGunCameraPosition() const {
    return m_GunCameraAttachPoint ? m_GunCameraAttachPoint->Position() : GetPosition();
}

// The clips of a duel and of its fall carry the hips away from the root.
Vec3 Player::GetPosition() const {
    const Vec3 root = Object().Position();
    if (!m_Hips || !(IsInMeleeMode() || IsDead())) return root;
    return {m_Hips->Position().x, root.y, m_Hips->Position().z};
}

Vec3 Player::GetLocalTargetPoint() const {
    const Vec3 point = AttackableObject::GetLocalTargetPoint();
    return m_Hips && IsInMeleeMode() ? point + Math::Horizontal(m_Hips->LocalPosition()) : point;
}

void Player::SetGameSpline(GameSpline* gs, bool bPlaceOnSpline, int iStartPoint) {
    m_CurrentSpline = gs;
    m_iSplineStartPoint = iStartPoint;
    if (gs && bPlaceOnSpline) {
        m_Movement->PlaceOnSpline(iStartPoint);
        m_SplineTracker.Init(gs);
        FollowPath();
        UpdateFacing(0);  // or the camera would first look towards the world's origin
        m_fUpperBodyLocalYRot = m_fUpperBodyLocalXRot = 0;
    }
    m_inMultiplayer = GameData::GetInstance().IsMultiplayerActive();
    if (m_inMultiplayer) SetUpMultiplayer();
}

void Player::FollowPath() {
    if (m_CurrentSpline) m_SplineTracker.Update(Object().Position());
}

Vec3 Player::GetSplinePosition(float fDistanceAhead) const {
    if (!m_CurrentSpline) return Object().Position() + Object().Forward() * fDistanceAhead;
    return m_CurrentSpline->SampleAtDistance(m_SplineTracker.GetDistance() + fDistanceAhead).vPos;
}

int Player::GetFurthestSplinePointPassed() const { return m_SplineTracker.GetFurthestControlPointPassed(); }

bool Player::HasPassedLastCheckpoint() const { return m_SplineTracker.PassedLastCheckpoint(); }

bool Player::IsMovingQuickly() const { return m_Movement->IsMovingQuickly(); }

// The first event of a control point that moves the walker on makes its others pointless.
GameSplineControlPoint* Player::LeaveControlPoint() {
    auto* point = m_CurrentSpline ? m_CurrentSpline->GetControlPoint(GetFurthestSplinePointPassed()) : nullptr;
    KeyEventListener* listener = point ? point->GetKeyEventResponder().FindListener() : nullptr;
    if (listener) listener->MarkUnsubscribe(point->GetKeyEventResponder(), KeyEventRef());
    return point;
}

void Player::StartMotion(EPlayerMovementSpeed speed) {
    LeaveControlPoint();
    m_Movement->RequestSpeed(speed);
}

void Player::StartPlayerSprint(SceneObject*, const std::string&) { StartMotion(EPlayerMovementSpeed::Sprint); }

void Player::StartPlayerRun(SceneObject*, const std::string&) { StartMotion(EPlayerMovementSpeed::Run); }

void Player::StartPlayerWalk(SceneObject*, const std::string&) { StartMotion(EPlayerMovementSpeed::Walk); }

void Player::StartPlayerSlowWalk(SceneObject*, const std::string&) { StartMotion(EPlayerMovementSpeed::SlowWalk); }

void Player::StartPlayerPause(SceneObject*, const std::string&) {
    m_Movement->RequestSpeed(EPlayerMovementSpeed::Pause);
}

void Player::SwitchSpline(SceneObject*, const std::string& splineID) {
    const GameSplineControlPoint* fork = LeaveControlPoint();
    GameSpline* next = GameSpline::FindSpline(splineID);
    if (!next) return;
    if (GameSplineControlPoint* start = fork ? next->GetControlPoint(0) : nullptr) {
        start->m_vPos = next->Object().PointToLocal(m_CurrentSpline->Object().PointToWorld(fork->m_vPos));
        next->Resample();
    }
    SetGameSpline(next, true, 0);
}

void Player::SetGameFeaturesData(SceneObject*, const std::string& data) {
    std::vector<bool> available;
    for (const std::string_view word : Strings::Split(data, ','))
        if (const std::optional<bool> flag = Invariant::ParseBool(Strings::Trim(word))) available.push_back(*flag);
    if (available.size() < 4)
        return Log::Warning(fmt::format("SetGameFeaturesData needs four times true or false, not \"{}\"", data));

    GameFeatures& features = GameFeatures::GetInstance();
    features.SetWeaponAvailability(SelectedWeaponType::Default, available[0]);
    features.SetWeaponAvailability(SelectedWeaponType::PrimaryCannon, available[1]);
    features.SetWeaponAvailability(SelectedWeaponType::CarapaceWeapon, available[2]);
    features.SetShieldAvailability(available[3]);
}

void Player::OnPress(const Touch& touch) {
    const HUD* hud = HUD::GetInstance();
    const bool onButton = hud && hud->IsTouchOverHUDButton(touch.position);
    const bool onCrate = LootCrateManager::CheckForTaps(touch.position);
    if (onButton) return;
    m_onTapDel.Emit();
    TapDuel();
    if (onCrate || IsInMeleeMode() || TapThreat(touch.position) || !IsShootingAllowed()) return;
    if (OnWeaponPress.HasListeners()) OnWeaponPress.Emit(WeaponController().AimsInsideFocusCircle(touch.position));
    const bool isLate =
        LootCrateManager::WasCrateJustCollectedAt(touch.position) || (hud && hud->HasRingJustEndedAt(touch.position));
    WeaponController().OnPress(touch, isLate);
}

void Player::OnShortClick() {
    m_onTapDel.Emit();
    TapDuel();
    if (!IsInMeleeMode() && !TapThreat({}) && IsShootingAllowed()) InputController().EngageSecondary_DualTouch();
}

void Player::TapDuel() {
    if (IsInMeleeMode() && m_ThreatIndicatorTapAllowed && m_MeleePlayer) m_MeleePlayer->OnTap();
}

// The indicator itself raises the shield or begins the duel. False when there is none.
bool Player::TapThreat(Vec2 screenPos) {
    HUD* hud = HUD::GetInstance();
    const bool canAnswer = hud && m_ThreatIndicatorTapAllowed && !IsDead();
    const HUDThreatIndicator* threat = canAnswer ? hud->CheckForShieldBlockTaps(screenPos) : nullptr;
    if (!threat) return false;
    if (threat->IsMelee()) {
        OnTapMeleeThreatIndicator.Emit();
    } else {
        GameData::GetInstance().GetStatTracker().Increment(PlayerShield::kBlocksStat, 1);
        OnTapShieldThreatIndicator.Emit();
    }
    return true;
}

bool Player::IsTouchOverPlayer(Vec2 screenPoint) {
    constexpr float kRange = 1000;  // metres
    const Camera* camera = Camera::Main();
    return camera && Physics::Raycast(camera->ScreenToRay(screenPoint), kRange,
                                      LayerMask::Of(LayerHelper::GetWeaponSelectLayer()));
}

void Player::OnAttacked(AttackInfo& atk) {
    if (!CanTakeDamage() || IsDead() || atk.SourceFaction == Faction || atk.Source == AttackSource::Player) return;
    // What is still in the air must not fell a knight that has won, or that a cutscene has switched off.
    if (!IsEnabled() || m_hasWonMatch || Game::GetLevelOutcome() == LevelOutcome::Success) return;

    const float reduction = ItemEffects::GetInstance().GetItemEffectPercentage(EItemEffectType::DamageReduction);
    if (reduction > 0) atk.Damage *= std::max(1 - reduction, 0.f);
    if (atk.Blockable && !atk.Blocked && !m_inMultiplayer) CountMissedBlock();
    if (m_inMultiplayer && atk.Source == AttackSource::NPCKnight)
        atk.Damage *= m_playerWargearStatDmgResistance * m_npcKnightWargearStatDmgMultiplier;
    if (const Game* game = Game::GetInstance(); game && game->IsInMultiplayerEasyMode())
        atk.Damage *= game->GetMultiplayerEasyModeDamageScale();

    OnAttacked_Internal(atk, /*bAllowHitFlash=*/true, /*ResistancesAlreadyApplied=*/false, /*ignoreArmorBuff=*/false);

    player::FeelHit(atk.Damage / GetInitialHP());
    if (!m_inMultiplayer)
        OfferCarapaceTutorial(atk.SourceUnitID);
    else if (m_playerFuryMeter)
        m_playerFuryMeter->ApplyDamageTakeFury(atk.Damage);
    if (HUD* hud = HUD::GetInstance(); hud && atk.HitFlash != AttackHitFlash::Off) hud->TriggerHitFlash(&atk);
}

void Player::CountMissedBlock() {
    if (!m_Shield || m_Shield->IsOnCooldown() || ++m_iBlockableAttacksMissed < c_iMaxTimesBlockableHitNotBlocked)
        return;
    m_iBlockableAttacksMissed = 0;
    if (HUD* hud = HUD::GetInstance()) hud->ToggleShieldAmmoHint(true);
    StartRoutine(DelayedDisableShieldAmmoHint());
}

Routine Player::DelayedDisableShieldAmmoHint() {
    co_await Wait::Seconds(player::kShieldHintTime);
    if (HUD* hud = HUD::GetInstance()) hud->ToggleShieldAmmoHint(false);
}

void Player::OfferCarapaceTutorial(const std::string& attackerID) {
    if (attackerID.empty() || !m_CarapaceWeapon || !m_dynamicCarapaceTutorialTemplate) return;
    // Its only showing is not for a falling knight, nor for a cutscene, nor while the weapon reloads.
    if (HasFallen() || !m_CarapaceWeapon->GetCooldown().IsFull() || !IsShootingAllowed() ||
        !GameFeatures::GetInstance().IsWeaponAvailable(SelectedWeaponType::CarapaceWeapon))
        return;
    GameData& data = GameData::GetInstance();
    if (data.GetPlayerData().GetHasFirstTimeUseCarapaceDynamicTutBeenShown()) return;
    const std::string& lesson = CoreValues::Get().Tutorials.DynamicCarapaceWeaponAllowFromLvlCompleted;
    if (!GameDataUnlocking::GetLevelCompleted(lesson, 0, 0)) return;
    AttackableObject* attacker = UnitOf(AttackableObjectManager::GetFirstActiveObjectRefWithID(attackerID));
    if (!attacker) return;

    AS_BaseTutorial& tutorial = CopyOf(*m_dynamicCarapaceTutorialTemplate);
    tutorial.AttackableObject = attacker;
    tutorial.Show();
    data.GetPlayerData().SetFirsttimeUseCarapaceDynamicTutShown(true);
    data.RequestSaveGame();
}

float Player::Demo_ScaleDamageToKeepMeAlive(float dmgIn) const {
    constexpr float kLowestHealth = 0.1f;
    return Math::Clamp01(Math::Clamp01((GetHP() - dmgIn) / GetInitialHP()) - kLowestHealth) * dmgIn;
}

float Player::GetHealthBarFillValue() const { return player::HealthShare(this); }

float Player::GetEnemyHealthBarFillValue() const { return player::HealthShare(GetMeleeOpponent()); }

bool Player::BeginMelee(AttackableObject& meleeAttackable, MeleeEnemy& meleeEnemy, bool bEnemyForcesMelee,
                        bool isJoustingMelee) {
    const bool decided = Game::GetLevelOutcome() != LevelOutcome::None;  // the results would cut the duel off
    if (HasFallen() || decided || IsInMeleeMode() || !m_MeleePlayer || !meleeEnemy.CanFight(isJoustingMelee))
        return false;

    if (m_MeleeWeapon) {
        m_MeleeWeapon->SetActive(true, 0);
        m_MeleeWeapon->SwitchToLegacyAnimMode();
    }
    EnableDamage(false);
    m_eState = EPlayerState::Melee;
    WeaponController().CancelShooting();  // not a frame later, or the duel would open through the sights
    m_meleeOpponent = &meleeAttackable;   // first: the timing bar names him
    m_MeleePlayer->BeginMelee(meleeAttackable, meleeEnemy, bEnemyForcesMelee, isJoustingMelee);
    m_invMeleeTimeScale = m_MeleePlayer->InvMeleeTimeScale();
    CutToOwnCamera();
    if (HUD* hud = HUD::GetInstance()) hud->SetMeleeMode(true);
    m_ThreatIndicatorTapAllowed = true;
    return true;
}

void Player::EndMelee() {
    m_meleeOpponent = nullptr;
    if (IsDead()) return;
    EnableDamage(true);
    if (!HasFallen()) {
        ReturnToPlay();
        if (m_MeleeWeapon) m_MeleeWeapon->SetActive(false, player::kSheatheDelay);
        if (m_MeleeWeapon) m_MeleeWeapon->SwitchToAnimatorMode();
    } else {
        EnterDead();
        if (m_MeleeWeapon) m_MeleeWeapon->SetActive(false, 0);
    }
    if (HUD* hud = HUD::GetInstance()) hud->SetMeleeMode(false);
}

void Player::CutToOwnCamera() {
    CameraManager* cameras = CameraManager::GetInstance();
    if (const CameraBase* current = cameras ? cameras->GetCurrentGameCamera() : nullptr)
        m_strCamBeforeMelee = current->m_CameraName;
    if (cameras) cameras->ZoomInOn({}, 0, false);  // which the cut ends
    player::CutTo("AnimDrivenCamera");
}

void Player::ReturnToPlay() {
    m_eState = EPlayerState::Normal;
    player::CutTo(m_strCamBeforeMelee);
}

bool Player::HasPowerFist() const { return m_MeleeWeapon && m_MeleeWeapon->IsPowerFist(); }

PlayerInputControl& Player::InputController() { return PlayerInputControl::GetInstance(); }

PlayerWeaponControl& Player::WeaponController() { return PlayerWeaponControl::GetInstance(); }

PlayerCooldown* Player::GetPrimaryWeaponCooldown() const {
    return m_PrimaryCannon ? &m_PrimaryCannon->GetCooldown() : nullptr;
}

PlayerCooldown* Player::GetSpecialWeaponCooldown() const {
    return m_CarapaceWeapon ? &m_CarapaceWeapon->GetCooldown() : nullptr;
}

PlayerCooldown* Player::GetBrennetWeaponCooldown() const { return m_SmallGun ? &m_SmallGun->GetCooldown() : nullptr; }

bool Player::IsPrimaryWeaponActive() {
    return WeaponController().SelectedWeapon() == SelectedWeaponType::PrimaryCannon;
}

bool Player::IsSpecialWeaponActive() {
    return WeaponController().SelectedWeapon() == SelectedWeaponType::CarapaceWeapon;
}

bool Player::IsBrennetWeaponActive() { return WeaponController().SelectedWeapon() == SelectedWeaponType::Default; }

void Player::WeaponButtonPressed() { WeaponController().WeaponButtonPressed(); }

void Player::SpecialWeaponButtonPressed() { WeaponController().SpecialWeaponButtonPressed(); }

void Player::SetUpMultiplayer() {
    const HUD* hud = HUD::GetInstance();
    m_playerFuryMeter = hud ? hud->GetPlayerFuryMeter() : nullptr;
    m_npcKnightFuryMeter = hud ? hud->GetOpponentFuryMeter() : nullptr;

    GameData& data = GameData::GetInstance();
    const auto& opponent = data.GetMultiplayerData().GetCurrentOpponent();
    const KnightState unarmed;
    const KnightState& own = *player::MainKnight();
    const KnightState& other = opponent && opponent->m_knightState ? *opponent->m_knightState : unarmed;
    m_playerWargearStatDmgResistance = own.CalcMultiplayerDamageTakenFactor();
    m_npcKnightWargearStatDmgMultiplier = other.CalcTotalMultiplayerOpponentDmgMultiplier();
    if (!m_playerFuryMeter || !m_npcKnightFuryMeter) return;

    const auto furyGain = [](const KnightState& knight, const KnightState& against) {
        return knight.CalcTotalMultiplayerFuryMeterBuildupMultiplier() *
               against.CalcMultiplayerOpponentFuryGainFactor();
    };
    m_playerFuryMeter->SetKnightName(data.GetPlayerData().GetKnightName());
    m_playerFuryMeter->SetFuryMeterGainMultiplier(furyGain(own, other));
    m_npcKnightFuryMeter->SetKnightName(opponent ? opponent->KnightName : "");
    m_npcKnightFuryMeter->SetFuryMeterGainMultiplier(furyGain(other, own));
}

float Player::GetFuryPercentage() const { return m_playerFuryMeter ? m_playerFuryMeter->GetFuryPercentage() : 0; }

float Player::GetMultiplayerWargearStatOpponentDmgResistance() {
    return player::MainKnightTotal(&KnightState::CalcTotalMultiplayerOpponentDmgResistance);
}

float Player::GetMultiplayerWargearStatOpponentDmgMultiplier() {
    return player::MainKnightTotal(&KnightState::CalcTotalMultiplayerOpponentDmgMultiplier);
}

float Player::GetMultiplayerWargearStatFuryBuildupMultiplier() {
    return player::MainKnightTotal(&KnightState::CalcTotalMultiplayerFuryMeterBuildupMultiplier);
}

float Player::GetMultiplayerWargearStatFuryBuildupResistance() {
    return player::MainKnightTotal(&KnightState::CalcTotalMultiplayerFuryMeterBuildupResistance);
}

void Player::StartCutsceneIntroOutro(int introOutroVal) {
    if (m_CameraAnimator) m_CameraAnimator->SetFoV(player::c_mp_introOutroCamFOV);
    ClipPlayer* rig = m_CameraAnimator ? m_CameraAnimator->m_Animation.Get() : nullptr;
    for (const auto& clip : {m_multiplayerIntroCutsceneCamAnim, m_multiplayerOutroCutsceneCamAnim})
        if (rig && clip) rig->AddClip(clip, clip->AssetName());
    m_fMPIntroOutroCamAnimTimer = 0;
    if (introOutroVal == 1) m_eState = EPlayerState::MPCutscene_Intro;
    if (introOutroVal == 2) m_eState = EPlayerState::MPCutscene_Outro;
    UpdateCutsceneCamera(0);
    CutToOwnCamera();
}

void Player::UpdateCutsceneCamera(float dt) {
    if (m_eState != EPlayerState::MPCutscene_Intro && m_eState != EPlayerState::MPCutscene_Outro) return;
    m_fMPIntroOutroCamAnimTimer += dt;
    ClipPlayer* rig = m_CameraAnimator ? m_CameraAnimator->m_Animation.Get() : nullptr;
    const auto& clip = m_eState == EPlayerState::MPCutscene_Intro ? m_multiplayerIntroCutsceneCamAnim
                                                                  : m_multiplayerOutroCutsceneCamAnim;
    if (!rig) return;
    for (ClipState& state : rig->States()) {
        state.enabled = state.clip == clip;
        state.weight = state.enabled ? 1 : 0;
        state.time = m_fMPIntroOutroCamAnimTimer;
        state.speed = 0;
    }
    rig->Sample();
}

void Player::OnEndCutsceneIntroOutro() { ReturnToPlay(); }
