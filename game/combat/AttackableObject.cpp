#include "game/combat/AttackableObject.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/animation/MorphRenderer.h"
#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/ForEachBelow.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Template.h"
#include "game/combat/ArmorDef.h"
#include "game/combat/AttackInfo.h"
#include "game/combat/AttackableDestructibleBodyPart.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/combat/UnitHighlightManager.h"
#include "game/combat/effects/DamageFX.h"
#include "game/combat/shots/BulletDef.h"
#include "game/enemies/BehaviourHandlerWaypointMovement.h"
#include "game/enemies/NPCWeapon.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChallenge.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/gamedata/records/ScoreDefs.h"
#include "game/gamedata/rewards/LootCrate.h"
#include "game/gamedata/rewards/LootDef.h"
#include "game/gamedata/rewards/LootDrops.h"
#include "game/hud/HUD.h"
#include "game/hud/HUDFuryMeter.h"
#include "game/items/InventoryItem.h"
#include "game/items/ItemEffects.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/GameFeatures.h"
#include "game/mission/score/ScoreData.h"
#include "game/mission/scripting/KeyEventListener.h"
#include "game/mission/scripting/KeyEventManager.h"
#include "game/mission/scripting/KeyEventSub.h"
#include "game/mission/scripting/ObjectiveManager.h"
#include "game/mission/scripting/Spawner.h"
#include "game/player/Player.h"
#include "game/player/melee/MeleePlayer.h"
#include "game/presentation/audio/AudioBankSetup.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/cameras/CameraManager.h"
#include "game/presentation/rendering/PerformanceManager.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/analytics/AnalyticsStatsTracker.h"
#include "game/services/platform/AchievementManager.h"

namespace attackable_object {
namespace {

constexpr float kResistantBelow = 0.05f;  // the share of the damage at which a hit rings off
constexpr float kHealthBarLift = 0.75f;   // metres above its head

const GameDataChallenge* SelectedChallenge() {
    const GameData* data = GameData::IsInitialised() ? &GameData::GetInstance() : nullptr;
    return data && data->GetSelectedLevel() ? data->GetSelectedChallenge() : nullptr;
}

const MultiplayerOpponentData* OpponentPlayedBy(const AttackableObject& unit) {
    if (!unit.IsEnemyKnight() || !Game::IsInMultiplayer()) return nullptr;
    return GameData::GetInstance().GetMultiplayerData().GetCurrentOpponent().get();
}

HUDCombatText::Style TextStyleOf(const AttackInfo& attack) {
    using enum HUDCombatText::Style;
    if (attack.Type == AttackType::Brennet || !attack.DirectHit) return RapidFire;
    return attack.Type == AttackType::Rovededu ? ContinuousStream : Default;
}

HUDFuryMeter* FuryMeterOf(AttackSource attacker, const AttackableLife& victim) {
    if (attacker == AttackSource::Player) return victim.m_playerFuryMeter;
    return attacker == AttackSource::NPCKnight ? victim.m_npcKnightFuryMeter.Get() : nullptr;
}

void TellObjectives(EObjectiveAttackableEvent event, AttackableObject& unit, float damage = 0) {
    ObjectiveManager::GetInstance().OnAttackableObjectEvent(event, unit, damage);
}

}  // namespace
}  // namespace attackable_object

void AttackableObject::Describe(Fields<AttackableObject>& f) {
    f.Base<ZRPoolable>();
    FIELD(Armor);
    FIELD(Loot);
    FIELD(NormalBulletDef);
    FIELD(BuffedBulletDef);
    FIELD(DisplayName);
    FIELD(AllowHealthBar);
    FIELD(ScoreDefID);
    FIELD(Faction);
    FIELD(ApproxHeight);
    FIELD(ApproxRadius);
    FIELD(TargettingOriginOverride);
    FIELD(AttackableTag);
    FIELD(m_MaterialsAlwaysInstanced);
    FIELD(m_SpawnAudioID);
    FIELD(m_GroupSpawnAudioID);
    FIELD(m_GroupSpawnAudioActive);
    FIELD(m_DeathAudioID);
    FIELD(m_ResistantAudioID);
    FIELD(Friendly);
    FIELD(LookedAt);
    FIELD(UnitID);
    FIELD(m_armorBuffFactor);
    OPERATION(StartDefaultBehaviour);
    OPERATION(MarkDespawn);
}

AttackableObject* AttackableObject::FindParentAttackable(const SceneObject* object) {
    return object ? object->GetAbove<AttackableObject>() : nullptr;
}

void AttackableObject::SetLayerRecursively(SceneObject& object, int layer) {
    SceneUtil::SetLayerRecursive(object, layer);
}

// Coming and going.

void AttackableObject::OnCreated() {
    if (!m_bInitialised) Init(false);
}

void AttackableObject::OnAllocFromPool() {
    if (!m_bInitialised) Init(false);
}

void AttackableObject::OnEnabled() { AttackableObjectManager::AddObject(*this); }

void AttackableObject::OnDisabled() { AttackableObjectManager::RemoveObject(*this); }

void AttackableObject::OnFirstFrame() {
    if (!IsDead()) AttackableObjectManager::AddObject(*this);
}

void AttackableObject::Init(bool forceReinitMaterials) {
    if (!m_authored) m_authored = {Friendly, LookedAt, UnitID};
    m_bInitialised = true;
    m_cachedRB = Object().Get<RigidBody>();
    SetLevel(0);
    if (const auto* opponent = attackable_object::OpponentPlayedBy(*this)) DisplayName = opponent->KnightName;

    m_bCancelCommands = false;
    m_vVelocity = {};
    m_vPrevPos = Object().Position();
    m_fTimeAlive = 0;
    m_defaultArmorBuffFactor = m_armorBuffFactor;
    m_fActiveArmorBuffFactor = 1;

    for (auto* part : Object().GetAllBelow<AttackableDestructibleBodyPart>(Hidden::Include))
        if (&part->Object() != &Object()) part->Renew();

    FindRenderers();
    m_Materials.Init(Renderers, forceReinitMaterials);
    if (m_MaterialsAlwaysInstanced) m_Materials.UseInstancedMaterials();
    m_DamageFX = Object().Get<DamageFX>();
    if (m_DamageFX) m_DamageFX->Init(*this);

    RetrieveBehaviourHandlers();
    AudioBankSetup::InitializeOn(Object());
    for (BehaviourHandlerBase* handler : m_abBehaviourHandlerList) handler->Init();
    DisableWeaponBuff();
    if (Faction == FactionType::Duskwarden) m_patrolDamageModifier = GetPatrolDamageModifier();
}

void AttackableObject::FindRenderers() {
    Renderers.clear();
    ForEachBelow<Renderer>(Object(), Hidden::Include, [&](Renderer& renderer) {
        if (!renderer.As<MeshRenderer>() && !renderer.As<MorphRenderer>()) return;
        renderer.castShadows = PerformanceManager::ShadowCastingMode(/*frontend=*/false);
        renderer.receiveShadows = PerformanceManager::SelfShadowingEnabled(/*frontend=*/false);
        Renderers.emplace_back(&renderer);
    });
}

void AttackableObject::RetrieveBehaviourHandlers() {
    auto& handlers = m_abBehaviourHandlerList;
    handlers.clear();
    for (const Component* component : Object().Components())
        if (auto* handler = component->As<BehaviourHandlerBase>()) handlers.emplace_back(handler);
    const auto movement = std::ranges::find_if(handlers, [](const auto& handler) {
        return handler->template As<BehaviourHandlerWaypointMovement>() != nullptr;
    });
    if (movement != handlers.end()) std::swap(*movement, handlers.back());
}

void AttackableObject::OnSpawn(Spawner& spawner) {
    m_Spawner = &spawner;
    m_vSpawnOfs = spawner.GetSpawnOffset();
    Friendly = Faction == FactionType::Duskwarden || spawner.IsFriendly();
    m_vPrevPos = Object().Position();
    attackable_object::TellObjectives(EObjectiveAttackableEvent::AttackableSpawned, *this);

    if (spawner.GetNumberToSpawn() <= 1 || !m_GroupSpawnAudioActive) {
        ZRAudio::Play(m_SpawnAudioID, GetPosition());
    } else if (m_GroupNumber == 0) {
        ZRAudio::Play(m_GroupSpawnAudioID, GetPosition());
    }
    if (const HUD* hud = HUD::GetInstance(); hud && Game::IsInMultiplayer()) {
        m_playerFuryMeter = hud->GetPlayerFuryMeter();
        m_npcKnightFuryMeter = hud->GetOpponentFuryMeter();
    }
}

void AttackableObject::OnLateFrame(float dt) {
    if (m_bMarkedForDespawn) {
        m_fDespawnTimer = IsOnScreen() ? 0 : m_fDespawnTimer + dt;
        if (m_fDespawnTimer > k_fDespawnTime) return DespawnNow();
    }
    if (m_armorBuffDisableDelay > 0 && (m_armorBuffDisableDelay -= dt) <= 0) DisableArmorBuff();
    if (dt != 0) {
        const Vec3 position = Object().Position();
        m_vVelocity = (position - m_vPrevPos) / dt;
        m_vPrevPos = position;
    }
    m_fTimeAlive += dt;
}

void AttackableObject::DespawnAfterDelay(float delay) { StartRoutine(DespawnLater(delay)); }

Routine AttackableObject::DespawnLater(float delay) {
    co_await Wait::Seconds(delay);
    DespawnNow();
}

void AttackableObject::DespawnNow() {
    if (!m_bInitialised) return;  // it is back already
    if (!IsDead()) ScoreData::GetInstance().OnAttackableMissed(ScoreDefID);
    attackable_object::TellObjectives(EObjectiveAttackableEvent::AttackableDespawned, *this);
    ZRPoolManager::ReturnToPool(Object());
}

void AttackableObject::OnReturnToPool() { EndLife(); }

void AttackableObject::EndLife() {
    if (!m_bInitialised) return;
    if (auto* movement = Object().Get<BehaviourHandlerWaypointMovement>()) movement->UnInitAudio(IsDead());
    for (BehaviourHandlerBase* handler : m_abBehaviourHandlerList) handler->UnInit();
    UnsubscribeFromListener();
    if (m_Spawner) m_Spawner->OnDespawn(*this);
    DisableArmorBuff();
    m_Materials.UseSharedMaterials();
    UnitHighlightManager::RemoveAll(m_Ref);  // its next life may begin in this very frame

    static_cast<AttackableLife&>(*this) = {};
    Friendly = m_authored->friendly;
    LookedAt = m_authored->lookedAt;
    UnitID = m_authored->unitID;
    ++m_livesEnded;
}

// Level and hit points.

void AttackableObject::SetLevel(int level) {
    using namespace attackable_object;
    float integrity = 1;
    if (As<Player>()) {
        const GameDataPlayer& player = GameData::GetInstance().GetPlayerData();
        if (level <= 0) level = player.GetCurrentLevel();
        integrity = player.GetStructuralIntegrityMultiplier();
    } else if (const MultiplayerOpponentData* opponent = OpponentPlayedBy(*this)) {
        level = opponent->KnightLevel;
    } else if (level <= 0) {
        level = SelectedChallenge() ? SelectedChallenge()->GetEnemyLevel() : 1;
    }
    m_iLevel = level;
    m_fInitialHP = std::max(1.f, ArmorDef::CalcInitialHP(*this));
    m_fCurrentHP = integrity * m_fInitialHP;
}

void AttackableObject::AddHP(float hp) { m_fCurrentHP = Math::Clamp(m_fCurrentHP + hp, 0.f, m_fInitialHP); }

bool AttackableObject::IsDuelling() const {
    const Player* walker = Game::GetWalker();
    return walker && walker->IsInMeleeMode() && walker->GetMeleeOpponent() == this;
}

// Damage and death.

void AttackableObject::OnAttacked(AttackInfo& attack) {
    if (!m_bEnableDamage || attack.SourceFaction == Faction) return;
    const float before = m_fCurrentHP;
    OnAttacked_Internal(attack, /*bAllowHitFlash=*/true, /*ResistancesAlreadyApplied=*/false,
                        /*ignoreArmorBuff=*/false);
    if (AllowHealthBar && !IsDead() && !Friendly && attack.Source == AttackSource::Player)
        AttackableObjectManager::AttackableHealthbarCandidate(before - m_fCurrentHP, *this);
}

void AttackableObject::OnAttacked_Internal(AttackInfo& attack, bool /*bAllowHitFlash*/, bool ResistancesAlreadyApplied,
                                           bool ignoreArmorBuff) {
    if (Faction == FactionType::Duskwarden) attack.Damage *= m_patrolDamageModifier;
    if (m_playerFuryMeter && m_npcKnightFuryMeter) ApplyFuryMeterDamageMultiplier(attack);
    if (!ResistancesAlreadyApplied) ArmorDef::ApplyResistances(attack, *this);
    if (m_fCurrentHP <= 0) return;

    const bool byPlayer = attack.Source == AttackSource::Player;
    float modifier = 1;  // of the hit points lost only: neither the record nor the number shown has it
    if (byPlayer) {
        ItemEffects::GetInstance().OnTriggerEvent(EItemEffectTrigger::OnHit);
        modifier = CalculateItemEffectDamageModifier() *
                   GameData::GetInstance().GetPlayerData().GetStructuralIntegrityMultiplier();
    }
    if (!ignoreArmorBuff) ApplyArmorBuff(attack);
    if (byPlayer) ShowCombatText(attack);
    ApplyObjectiveDamage(attack.Damage);

    m_fCurrentHP -= modifier * attack.Damage;
    // Only the duel's own blow may fell its opponent. Bonuses come on top of the cap that the unit sets on outside
    // fire.
    if (m_fCurrentHP <= 0 && attack.Slot != ItemSlot::Weapon_Melee && IsDuelling()) m_fCurrentHP = 1;
    if (ArmorDef::ReturnResistance(attack, *this) <= attackable_object::kResistantBelow)
        ZRAudio::Play(m_ResistantAudioID, GetPosition());
    if (m_fCurrentHP <= 0) {
        const int life = m_livesEnded;
        m_fCurrentHP = 0;
        OnKilled(&attack);
        if (life != m_livesEnded) return;  // the rest would mark its next life
    }
    if (m_DamageFX) m_DamageFX->OnAttacked(&attack);
    TurnOnAttacker(attack);
}

void AttackableObject::ShowCombatText(const AttackInfo& attack) {
    HUD* hud = HUD::GetInstance();
    const int number = Math::RoundToInt(attack.Damage);
    if (!hud || number < 1 || !GameFeatures::GetInstance().IsDamageTextEnabled()) return;
    hud->SpawnCombatText(attack.HitPos, number, attackable_object::TextStyleOf(attack), attack.Crit, this);
}

// Between the walker and a named unit it turns on whichever hit it last; one named unit does not draw it off another.
// Nobody is behind a wreck's blast.
void AttackableObject::TurnOnAttacker(const AttackInfo& attack) {
    if (attack.Source == AttackSource::Environment) return;
    if (m_keepAttackingTarget || attack.SourceUnitID.empty() == m_sTargetID.empty()) return;
    m_sPrevTargetID = m_sTargetID;
    m_sTargetID = attack.SourceUnitID;
}

void AttackableObject::ApplyArmorBuff(AttackInfo& attack) { attack.Damage /= m_fActiveArmorBuffFactor; }

float AttackableObject::GetPatrolDamageModifier() {
    const GameDataChallenge* challenge =
        GameData::IsInitialised() ? GameData::GetInstance().GetSelectedChallenge() : nullptr;
    if (!challenge || !challenge->IsPatrol()) return 1;
    const std::vector<std::string>& levels = CoreValues::Get().Patrols.EnemyPatrolDamageModifierLevelCompleted;
    const std::vector<float>& modifiers = CoreValues::Get().Patrols.EnemyPatrolDamageModifier;
    if (levels.size() < 2 || modifiers.size() < 2) return 1;
    const float progress = GameDataUnlocking::GetDistanceOneLevelBetweenTwoOther(
        GameDataUnlocking::GetLevelIDFurthestCompleted(), levels[0], levels[1]);
    return Math::Lerp(modifiers[0], modifiers[1], progress);
}

void AttackableObject::ApplyFuryMeterDamageMultiplier(AttackInfo& attack) const {
    if (const HUDFuryMeter* meter = attackable_object::FuryMeterOf(attack.Source, *this))
        attack.Damage *= meter->GetFuryDamageMultiplier();
}

float AttackableObject::CalculateItemEffectDamageModifier() const {
    const auto bonus = [&](EItemEffectType effect, std::string_view enemy) {
        const float share = ItemEffects::GetInstance().GetItemEffectPercentage(effect);
        return share > 0 && GameData::GetInstance().GetScoreDefs().IsOfSide(ScoreDefID, enemy) ? share : 0;
    };
    return 1 + bonus(EItemEffectType::BonusDamageVsZovov, "Zovov") +
           bonus(EItemEffectType::BonusDamageVsUlveks, "Ulvek");
}

void AttackableObject::ApplyObjectiveDamage(float damage) {
    attackable_object::TellObjectives(EObjectiveAttackableEvent::AttackableAttacked, *this,
                                      std::min(damage, m_fCurrentHP));
}

void AttackableObject::OnKilled(const AttackInfo* attack) {
    DropLoot();
    UpdateFuryMeter(attack);
    const bool playersKill =
        !Friendly && (!attack || attack->Source == AttackSource::Player) && Faction != FactionType::DestructibleObject;
    if (playersKill) {
        ItemEffects::GetInstance().OnTriggerEvent(EItemEffectTrigger::OnKill);
    } else if (!BurstsOnDeath()) {
        ZRAudio::Play(m_DeathAudioID, GetPosition());
    }

    ScoreData::GetInstance().OnAttackableKilled(*this, ScoreDefID, m_fTimeAlive);
    GameData::GetInstance().GetQuestSystem().HandleQuestEvent(EQuestEvent::Kill, this, attack);
    Analytics::GetStatsTracker().OnAttackableKilled(attack, this);
    AchievementManager::GetInstance().OnAttackableKilled(attack, *this);
    if (!Friendly) HandleQuestEvent();  // tasks are about enemies

    if (m_Spawner) m_Spawner->OnDespawn(*this);
    AttackableObjectManager::RemoveObject(*this);
    attackable_object::TellObjectives(EObjectiveAttackableEvent::AttackableKilled, *this);
    UnsubscribeFromListener();
    UnitHighlightManager::Remove(m_Ref, EUnitHighlightType::BuffEnemy);
}

void AttackableObject::DropLoot() {
    if (!Loot || GameData::GetInstance().IsPeriodicChallengeActive()) return;
    const ItemPtr item = LootDrops::GetInstance().DoLootRoll(*Loot, m_iLevel);
    if (!item) return;
    const std::string name = fmt::format("LootCrateQ{}", static_cast<int>(item->GetQuality()));
    const SceneObject* source = Template::Find(name);
    if (!source || !source->Get<LootCrate>()) return Log::Warning(fmt::format("there is no loot crate \"{}\"", name));
    ZRPoolManager::AllocFromPool(*source, ZRPoolManager::EObjectType::FX, GetPosition(), GetRotation())
        .Get<LootCrate>()
        ->Spawn(item, *this);
}

void AttackableObject::UpdateFuryMeter(const AttackInfo* attack) const {
    if (HUDFuryMeter* meter = attack ? attackable_object::FuryMeterOf(attack->Source, *this) : nullptr)
        meter->IncreaseFury(GetFuryIncreaseForUnitKilled(Armor ? Armor->UnitTypeUID : ""));
}

float AttackableObject::GetFuryIncreaseForUnitKilled(std::string_view unitTypeUID) {
    const CoreValues::MultiplayerCV& values = CoreValues::Get().MultiplayerValues;
    const std::pair<std::string_view, float> gains[] = {
        {"Assault", values.FuryGainForKill_Assault},
        {"Grenadiers", values.FuryGainForKill_Grenadiers},
        {"RocketLauncher", values.FuryGainForKill_RocketLauncher},
        {"Captain", values.FuryGainForKill_Captain},
        {"Choppers", values.FuryGainForKill_Choppers},
        {"Plane", values.FuryGainForKill_Plane},
        {"Skyrazor", values.FuryGainForKill_Skyrazor},
        {"DropPod", values.FuryGainForKill_DropPod},
        {"Biker", values.FuryGainForKill_Biker},
        {"Warbuggy", values.FuryGainForKill_Warbuggy},
    };
    for (const auto& [kind, gain] : gains)
        if (kind == unitTypeUID) return gain;
    return values.FuryGainForKill_Default;
}

void AttackableObject::Kill(AttackType type, AttackSource source) {
    if (!m_bInitialised) return;
    AttackInfo attack(type, source, m_fCurrentHP);
    attack.HitPos = attack.SourcePos = attack.OriginPos = GetCentre();
    const int life = m_livesEnded;
    OnAttacked_Internal(attack, /*bAllowHitFlash=*/true, /*ResistancesAlreadyApplied=*/true, /*ignoreArmorBuff=*/true);
    if (life != m_livesEnded || m_fCurrentHP <= 0) return;

    // Wear, or a patrol's or a match's factor, has left it something; a mission may be waiting for this death.
    if (IsDuelling()) return;
    m_fCurrentHP = 0;
    OnKilled(&attack);
    if (life == m_livesEnded && m_DamageFX) m_DamageFX->OnAttacked(&attack);
}

void AttackableObject::DecrementHPForMelee(float fAmount, float fClampMin) {
    ApplyObjectiveDamage(fAmount);
    m_fCurrentHP = std::max(fClampMin, m_fCurrentHP - fAmount);
    if (const auto* walker = As<Player>(); walker && m_fCurrentHP <= 0 && walker->GetMeleePlayer())
        walker->GetMeleePlayer()->ReleaseMeleeEnemyIndicator();
    if (m_DamageFX) m_DamageFX->OnAttacked(nullptr);
}

// Buffs.

void AttackableObject::EnableWeaponBuff() { GiveWeapons(BuffedBulletDef); }

void AttackableObject::DisableWeaponBuff() { GiveWeapons(NormalBulletDef); }

void AttackableObject::GiveWeapons(const std::shared_ptr<BulletDef>& bullets) const {
    if (!bullets) return;
    for (NPCWeapon* weapon : Object().GetAllBelow<NPCWeapon>(Hidden::Include))
        if (weapon->BulletDefinition) weapon->BulletDefinition = bullets;
}

void AttackableObject::EnableArmorBuff() { m_fActiveArmorBuffFactor = m_armorBuffFactor > 0 ? m_armorBuffFactor : 1; }

void AttackableObject::DisableArmorBuff() {
    m_fActiveArmorBuffFactor = 1;
    m_armorBuffFactor = m_defaultArmorBuffFactor;
}

// Where to aim.

bool AttackableObject::IsOnScreen() const {
    const CameraManager* cameras = CameraManager::GetInstance();
    return !cameras || cameras->FrustumCheck(GetPosition(), ApproxRadius);
}

Vec3 AttackableObject::GetLocalTargetPoint() const {
    const Vec3 chest{0, 0.75f * ApproxHeight, 0};
    const Vec3 spread{ApproxRadius / 4, ApproxHeight / 4, ApproxRadius / 8};
    const Vec3 point = chest + SharedRandom::InsideSphere() * spread;
    return TargettingOriginOverride ? Object().PointToLocal(TargettingOriginOverride->PointToWorld(point)) : point;
}

Vec3 AttackableObject::GetWorldTargetPosition() const { return Object().PointToWorld(GetLocalTargetPoint()); }

Vec3 AttackableObject::GetWorldTargetingCenterPos(float normalisedHeight) const {
    const SceneObject& origin = TargettingOriginOverride ? *TargettingOriginOverride : Object();
    return origin.PointToWorld({0, ApproxHeight * normalisedHeight, 0});
}

Vec3 AttackableObject::GetWorldHealthBarPos() const {
    return GetWorldTargetingCenterPos(1) + Math::kUp * attackable_object::kHealthBarLift;
}

Vec3 AttackableObject::GetPosition() const { return Object().Position(); }

Quat AttackableObject::GetRotation() const { return Object().Rotation(); }

Vec3 AttackableObject::GetCentre() const { return GetPosition() + Math::kUp * (ApproxHeight / 2); }

bool AttackableObject::TargetHasChanged() {
    if (m_sTargetID == m_sPrevTargetID) return false;
    m_sPrevTargetID = m_sTargetID;
    return true;
}

// Commands and key events.

void AttackableObject::ProcessCommand(const WaypointCommand& command) {
    const int life = m_livesEnded;
    for (size_t i = 0; i < m_abBehaviourHandlerList.size() && !m_bCancelCommands && life == m_livesEnded; ++i)
        m_abBehaviourHandlerList[i]->ProcessCommand(command);
}

void AttackableObject::OnProcessCommand(SceneObject* /*target*/, const WaypointCommand* command) {
    const WaypointCommand moveOn(EWPCommand::SetMovementSpeed, 1);
    if (!command) command = &moveOn;
    const bool toggles = command->eWaypointCommand == EWPCommand::ToggleDestructibleBodyPart;
    if (toggles && command->fCommandParam == 0) return EnableDamage(command->bCommandObjParam);
    if (toggles || !IsDead()) ProcessCommand(*command);
}

void AttackableObject::OnDefaultCommand(SceneObject* /*target*/, const WaypointCommand* /*command*/) {
    m_bCancelCommands = true;
}

void AttackableObject::Prepare_KeyEvents(const std::string& listenerID,
                                         std::span<const std::shared_ptr<KeyEventSub>> subscriptions) {
    if (!m_sKeyEventRefID.empty()) {
        UnsubscribeFromListener();
        m_sKeyEventListenerID.clear();
    }
    if (listenerID.empty() || subscriptions.empty()) return;
    m_sKeyEventListenerID = listenerID;
    KeyEventListener* listener = KeyEventManager::GetInstance().GetListenerToAwait(listenerID);
    if (!listener) return;

    // A listener calls from a copy of its list, in which this life may have ended by its turn.
    const auto inThisLife = [self = Ref(this), life = m_livesEnded](auto handler) {
        return [=](SceneObject* target, const auto& value) {
            if (self && self->m_livesEnded == life) std::invoke(handler, *self, target, value);
        };
    };
    const int life = m_livesEnded;
    for (const std::shared_ptr<KeyEventSub>& sub : subscriptions) {
        if (life != m_livesEnded) return;  // an event that has fired already is answered at once
        if (sub->GetFunctionName().empty()) {
            using Callback = KeyEventListener::OnCommandNotify;
            listener->Subscribe(*sub, Callback(inThisLife(&AttackableObject::OnProcessCommand)),
                                Callback(inThisLife(&AttackableObject::OnDefaultCommand)), m_sKeyEventRefID);
            continue;
        }
        const auto callNamed = [name = sub->GetFunctionName()](AttackableObject& unit, SceneObject* target,
                                                               const std::string& data) {
            const Argument arguments[] = {target, data};
            if (!unit.Call(name, arguments))
                Log::Warning(fmt::format("{} has no key-event handler \"{}\"", unit.Object().Name(), name));
        };
        using Callback = KeyEventListener::OnNotify;
        listener->Subscribe(*sub, Callback(inThisLife(callNamed)),
                            Callback(inThisLife(&AttackableObject::StartDefaultBehaviour)), m_sKeyEventRefID);
    }
}

void AttackableObject::UnsubscribeFromListener() {
    if (m_sKeyEventListenerID.empty()) return;
    if (KeyEventListener* listener = KeyEventManager::GetInstance().GetListenerByID(m_sKeyEventListenerID))
        listener->UnsubscribeAll(m_sKeyEventRefID);
}

void AttackableObject::UnsubscribeCurrentWaypointEvents(KeyEventResponder* responder) {
    KeyEventListener* listener = responder ? responder->FindListener() : nullptr;
    if (!listener) return;
    for (const auto& sub : responder->GetKeyEventSubs()) listener->Unsubscribe(sub->GetEventID(), m_sKeyEventRefID);
}

void AttackableObject::UnsubscribeAllWaypointEvents(Spawner& spawner) {
    for (SpawnerWaypoint& waypoint : spawner.GetWaypoints())
        UnsubscribeCurrentWaypointEvents(&waypoint.GetKeyEventResponder());
}
