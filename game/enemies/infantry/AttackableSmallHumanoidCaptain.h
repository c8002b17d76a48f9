#pragma once

#include "game/enemies/infantry/AttackableSmallHumanoid.h"

class Disappearing_PoolObject;

// A soldier with a banner. On the command Captain_SetUnitID he stops, taunts, and strengthens the weapons and armour of
// the squad that it names, until he falls.
class AttackableSmallHumanoidCaptain final : public AttackableSmallHumanoid {
public:
    static void Describe(Fields<AttackableSmallHumanoidCaptain>& f);

    void Init(bool forceReinitMaterials) override;
    void OnFrame(float dt) override;
    void ProcessCommand(const WaypointCommand& command) override;
    void OnKilled(const AttackInfo* attack) override;
    AttackableLockType BaseType() const override { return AttackableLockType::Captain; }

    Ref<SceneObject> flagInCaptain;
    Ref<Disappearing_PoolObject> flagTemplate;  // what he drops; it has a RigidBody
    float m_delayBuffApply = 3;                 // seconds after the command
    std::string FlagAttachBone;
    Vec3 flagPosOffset{0, 1, -0.45f};     // metres from that bone
    Vec3 flagRotationOffset{90, -90, 0};  // degrees
    std::string BuffAudioID;

private:
    enum class Taunt { None, GettingUp, Playing };

    struct Command {
        std::string unitIDToProtect;
        float timeToBuff = 0;  // seconds
        std::vector<AttackableRef> squad;

        Taunt taunt = Taunt::None;
        float speedMultiplierBeforeTaunt = 1;
        EMovementState stateBeforeTaunt = EMovementState::Holding;
    };

    bool IsFreeToAttack() const override;  // not while he taunts
    void Rally(std::string unitID);
    void EnterTaunt(Taunt taunt);
    void BuffSquad();
    void CarryBanner() const;
    EUnitHighlightType BuffHighlight() const;

    Command m_command;
    int m_bannerBone = -1;
};
