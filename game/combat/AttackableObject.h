#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Math.h"
#include "game/combat/AttackableObjectMaterials.h"
#include "game/combat/AttackableObjectReference.h"
#include "game/combat/CombatEnums.h"
#include "game/foundation/runtime/ZRPoolable.h"

class ArmorDef;
class BehaviourHandlerBase;
class BulletDef;
class DamageFX;
class HUDFuryMeter;
class KeyEventResponder;
class KeyEventSub;
class LootDef;
class RigidBody;
class Spawner;
class WaypointCommand;
struct AttackInfo;

// What a unit forgets when it goes back to its pool.
struct AttackableLife {
    int m_GroupNumber = 0;  // its place among those that its spawner made
    Ref<Spawner> m_Spawner;
    Vec3 m_vSpawnOfs;
    int m_iSpawnerFlags = 0;
    float m_fTimeAlive = 0;  // seconds
    bool m_bInitialised = false;
    bool m_bMarkedForDespawn = false;
    float m_fDespawnTimer = 0;  // seconds off screen

    bool m_bEnableDamage = true;
    float m_fActiveArmorBuffFactor = 1;  // divides the damage
    float m_armorBuffDisableDelay = 0;   // seconds
    float m_patrolDamageModifier = 1;

    std::string m_sKeyEventListenerID;
    std::string m_sKeyEventRefID;
    bool m_bCancelCommands = false;

    std::string m_sTargetID;  // empty: the player
    std::string m_sPrevTargetID;
    bool m_keepAttackingTarget = false;  // whoever else hits it

    Vec3 m_vVelocity;
    Vec3 m_vPrevPos;
    Ref<HUDFuryMeter> m_playerFuryMeter;  // both only in a match
    Ref<HUDFuryMeter> m_npcKnightFuryMeter;
};

// Everything that can be aimed at and hurt: the walker, its friends and enemies, scenery, a bomb in flight. It has a
// side, a size, armour and hit points, and is listed in the AttackableObjectManager while it is shown and alive.
// A subclass that overrides a step or an operation calls this class's too.
class AttackableObject : public ZRPoolable, public AttackableLife {
public:
    static constexpr float k_fDespawnTime = 0.5f;  // seconds off screen, once it is marked

    static void Describe(Fields<AttackableObject>& f);
    static AttackableObject* FindParentAttackable(const SceneObject* object);  // at or above it
    static void SetLayerRecursively(SceneObject& object, int layer);

    const AttackableRef& GetRef() const { return m_Ref; }  // the handle that others keep

    // What it is.
    virtual AttackableLockType BaseType() const { return AttackableLockType::Default; }
    virtual bool IsSmallInfantry() const { return false; }
    virtual bool IsProjectile() const { return false; }
    virtual bool IsDestructibleBodyPart() const { return false; }
    virtual bool IsEnemyKnight() const { return false; }  // in a match it has the opponent's name and level
    virtual bool BurstsOnDeath() const { return false; }  // infantry that explodes, and so has no death cry
    bool IsFriendly() const { return Friendly; }

    // Coming and going. Init runs once for each life.
    virtual void Init(bool forceReinitMaterials);
    virtual void OnSpawn(Spawner& spawner);
    virtual void MarkForDespawn() { m_bMarkedForDespawn = true; }  // it goes once it has left the screen
    virtual void DespawnAfterDelay(float delay);
    virtual void DespawnNow();
    void FindRenderers();
    void RetrieveBehaviourHandlers();
    int GetSpawnerFlags() const { return m_iSpawnerFlags; }
    void SetSpawnerFlags(int flags) { m_iSpawnerFlags = flags; }
    float GetTimeAlive() const { return m_fTimeAlive; }
    void SetTimeAlive(float seconds) { m_fTimeAlive = seconds; }

    // Level and hit points.
    void SetLevel(int level);  // 0: the mission's, or for the walker the player's. Fills the hit points.
    int GetLevel() const { return m_iLevel; }
    float GetHP() const { return m_fCurrentHP; }
    float GetInitialHP() const { return m_fInitialHP; }  // at least 1
    void AddHP(float hp);
    virtual bool IsDead() const { return m_fCurrentHP <= 0; }
    bool IsDuelling() const;  // with the walker: it fires nothing, and only the duel fells it
    bool CanTakeDamage() const { return m_bEnableDamage; }
    void EnableDamage(bool enable) { m_bEnableDamage = enable; }

    // Damage and death. The attack is changed in place, and the unit may be back in its pool when these return.
    virtual void OnAttacked(AttackInfo& attack);
    virtual void OnAttacked_Internal(AttackInfo& attack, bool bAllowHitFlash, bool ResistancesAlreadyApplied,
                                     bool ignoreArmorBuff);
    virtual void ApplyArmorBuff(AttackInfo& attack);
    virtual void OnKilled(const AttackInfo* attack);  // neither hides nor despawns it
    virtual void HandleQuestEvent() {}                // subclasses report the kill of their kind
    void Kill(AttackType type, AttackSource source);  // whatever its armour; only the walker's duel opponent survives
    void DecrementHPForMelee(float fAmount, float fClampMin);  // the duel decides about death
    void DropLoot();
    static float GetPatrolDamageModifier();
    void ApplyFuryMeterDamageMultiplier(AttackInfo& attack) const;
    float CalculateItemEffectDamageModifier() const;
    void ApplyObjectiveDamage(float damage);
    void UpdateFuryMeter(const AttackInfo* attack) const;
    static float GetFuryIncreaseForUnitKilled(std::string_view unitTypeUID);

    // Buffs.
    void EnableWeaponBuff();
    void DisableWeaponBuff();
    void EnableArmorBuff();
    void DisableArmorBuff();
    void SetArmorBuffFactorValue(float value) { m_armorBuffFactor = value; }
    void DisableArmorBuffAfterDelay(float delay) { m_armorBuffDisableDelay = delay; }

    // Where to aim.
    virtual bool IsLookedAt() const { return LookedAt && !m_bMarkedForDespawn; }
    bool IsOnScreen() const;
    virtual Vec3 GetLocalTargetPoint() const;  // another one on its upper half each time
    virtual Vec3 GetWorldTargetPosition() const;
    virtual Vec3 GetWorldTargetingCenterPos(float normalisedHeight) const;
    virtual Vec3 GetWorldHealthBarPos() const;
    virtual Vec3 GetPosition() const;
    virtual Quat GetRotation() const;
    virtual Vec3 GetVelocity() const { return m_vVelocity; }
    Vec3 GetCentre() const;  // half its height straight above its position

    // Whom it attacks.
    const std::string& TargetID() const { return m_sTargetID; }
    void SetTargetID(std::string id) { m_sTargetID = std::move(id); }
    const std::string& PrevTargetID() const { return m_sPrevTargetID; }
    void SetPrevTargetID(std::string id) { m_sPrevTargetID = std::move(id); }
    bool TargetHasChanged();  // since it was last asked
    void SetStayOnTargetAttack(bool stay) { m_keepAttackingTarget = stay; }
    bool GetStayOnTargetAttack() const { return m_keepAttackingTarget; }

    // Commands and key events. A subscription names its handler, which is any OPERATION that takes a target and a text.
    virtual void ProcessCommand(const WaypointCommand& command);
    virtual void OnProcessCommand(SceneObject* target, const WaypointCommand* command);  // none: move on
    virtual void OnDefaultCommand(SceneObject* target, const WaypointCommand* command);
    virtual void StartDefaultBehaviour(SceneObject* /*target*/, const std::string& /*data*/) {}
    void MarkDespawn(SceneObject* /*target*/, const std::string& /*data*/) { MarkForDespawn(); }
    void Prepare_KeyEvents(const std::string& listenerID, std::span<const std::shared_ptr<KeyEventSub>> subscriptions);
    void UnsubscribeCurrentWaypointEvents(KeyEventResponder* responder);
    void UnsubscribeAllWaypointEvents(Spawner& spawner);
    const std::string& KeyEventRef() const { return m_sKeyEventRefID; }

    void OnAllocFromPool() override;
    void OnReturnToPool() override;
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFirstFrame() override;
    void OnLateFrame(float dt) override;

    // Authored.
    std::shared_ptr<ArmorDef> Armor;
    std::shared_ptr<LootDef> Loot;
    std::shared_ptr<BulletDef> NormalBulletDef;  // what its weapons fire without and with the weapon buff
    std::shared_ptr<BulletDef> BuffedBulletDef;
    std::string DisplayName = "DISPLAYNAME NOT SET!";  // over its health bar: a text ID, or a rival's name
    bool AllowHealthBar = true;
    std::string ScoreDefID;  // empty: its death is not scored
    FactionType Faction = FactionType::Ulvek;
    float ApproxHeight = 1;  // metres above its position
    float ApproxRadius = 1;
    Ref<SceneObject> TargettingOriginOverride;  // from where target points are measured, if not from itself
    std::string AttackableTag;                  // the manager counts by it
    bool m_MaterialsAlwaysInstanced = false;
    std::string m_SpawnAudioID;
    std::string m_GroupSpawnAudioID;  // once for a whole group, in place of each one's own
    bool m_GroupSpawnAudioActive = false;
    std::string m_DeathAudioID;
    std::string m_ResistantAudioID;  // for hits that do next to nothing

    // Authored, changed in play, and as authored again in the next life.
    bool Friendly = false;
    bool LookedAt = false;  // it counts as seen by the player, and can be aimed at
    std::string UnitID;
    float m_armorBuffFactor = 2;

    // Set by Init. A unit that is back in its pool still tells how it ended.
    int m_iLevel = 1;
    float m_fInitialHP = 1;
    float m_fCurrentHP = 1;
    float m_defaultArmorBuffFactor = 2;
    std::vector<Ref<BehaviourHandlerBase>> m_abBehaviourHandlerList;  // the one that moves it comes last
    Ref<RigidBody> m_cachedRB;
    std::vector<Ref<Renderer>> Renderers;
    AttackableObjectMaterials m_Materials;
    Ref<DamageFX> m_DamageFX;

protected:
    void EndLife();  // leaves nothing of this life behind

    int m_livesEnded = 0;  // tells a caller that the unit went back to its pool meanwhile

private:
    struct Beginning {
        bool friendly = false;
        bool lookedAt = false;
        std::string unitID;
    };

    Routine DespawnLater(float delay);
    void ShowCombatText(const AttackInfo& attack);
    void TurnOnAttacker(const AttackInfo& attack);
    void UnsubscribeFromListener();
    void GiveWeapons(const std::shared_ptr<BulletDef>& bullets) const;

    AttackableRef m_Ref = std::make_shared<AttackableObjectReference>();
    std::optional<Beginning> m_authored;
};
