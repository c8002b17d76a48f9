#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/assets/Asset.h"
#include "engine/core/EnumNames.h"
#include "engine/scene/SceneObject.h"

// What the number of each kind means is in docs/missions.md.
enum class EWPCommand {
    SetDirection,
    SetMovementSpeed,
    Pause,
    SpawnUnits,
    Despawn,
    Jump,
    PrimaryWeapon,
    SecondaryWeapon,
    Melee,
    Captain_SetUnitID,
    ToggleDestructibleBodyPart,
    TertiaryWeapon,
    QuaternaryWeapon,
    WaypCommSequence,
    WaypCommSeqGOTO,
    MP_MeleeStartingSoon,
    AnimTrigger,
};
ENUM_NAMES(EWPCommand, SetDirection, SetMovementSpeed, Pause, SpawnUnits, Despawn, Jump, PrimaryWeapon, SecondaryWeapon,
           Melee, Captain_SetUnitID, ToggleDestructibleBodyPart, TertiaryWeapon, QuaternaryWeapon, WaypCommSequence,
           WaypCommSeqGOTO, MP_MeleeStartingSoon, AnimTrigger);

enum class EWPCommandMelee { Enable_CamA, Enable_CamB, ForceInitiate, Disable, Enable_CamC };  // a Melee's number
ENUM_NAMES(EWPCommandMelee, Enable_CamA, Enable_CamB, ForceInitiate, Disable, Enable_CamC);

enum class EWPCondition { HealthOver, HealthUnder };
ENUM_NAMES(EWPCondition, HealthOver, HealthUnder);

// One scripted order to a unit or to the knight.
class WaypointCommand {
public:
    static void Describe(Fields<WaypointCommand>& f);
    WaypointCommand() = default;
    WaypointCommand(EWPCommand command, float param) : eWaypointCommand(command), fCommandParam(param) {}
    virtual ~WaypointCommand() = default;

    // Its object, as a component in the scene (a spawner, a sequencer) or as an asset (a duel's tuning).
    template <class T>
    T* GetObjParam() const {
        return oCommandObjParam ? oCommandObjParam->Get<T>() : nullptr;
    }
    template <class T>
    std::shared_ptr<T> GetAssetParam() const {
        return std::dynamic_pointer_cast<T>(oCommandAssetParam);
    }

    // "Despawn", "Pause 3", "Melee ForceInitiate", "Captain_SetUnitID Squad", "PrimaryWeapon 2 Convoy".
    bool Read(std::string_view text);

    EWPCommand eWaypointCommand = EWPCommand::SetDirection;
    float fCommandParam = 0;
    float fCommandParam2 = 0;  // the share of health that a jump compares with
    Ref<SceneObject> oCommandObjParam;
    std::shared_ptr<DataAsset> oCommandAssetParam;
    std::string sCommandObjParam;
    bool bCommandObjParam = false;
    bool bCommandObjParam2 = false;
    std::string sTargetIDParam;  // a unit ID
    EWPCondition eWaypointCommParam = EWPCondition::HealthOver;
};
