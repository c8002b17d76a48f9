#pragma once

#include <memory>
#include <string>

#include "game/combat/AttackSource.h"
#include "game/mission/host/GameFeatures.h"
#include "game/mission/scripting/WaypointCommand.h"
#include "game/player/EPlayerMovementSpeed.h"

// What a control point, a waypoint or a piece of scenery does when a key event fires.
class KeyEventSub {
public:
    static void Describe(Fields<KeyEventSub>& f);
    virtual ~KeyEventSub() = default;

    const std::string& GetEventID() const { return m_EventID; }
    void SetEventID(std::string id) { m_EventID = std::move(id); }
    const std::string& GetFunctionName() const { return m_FunctionName; }
    const std::string& GetData() const { return m_Data; }
    bool GetUnsubscribeAll() const { return m_UnsubscribeAll; }

protected:
    std::string m_EventID;
    std::string m_FunctionName;     // a handler of the knight or of a KeyEventObject; empty for a command
    std::string m_Data;             // handed to it
    bool m_UnsubscribeAll = false;  // if it comes after its event, the listener takes no more subscribers
};

class KeyEventSub_Cue final : public KeyEventSub {
public:
    static void Describe(Fields<KeyEventSub_Cue>& f);
};

// Gives a unit a command.
class KeyEventSub_Command : public KeyEventSub {
public:
    static void Describe(Fields<KeyEventSub_Command>& f);
    std::shared_ptr<const WaypointCommand> GetWaypointData() const;  // the same one every time

protected:
    virtual std::shared_ptr<WaypointCommand> MakeCommand() const;

    EWPCommand m_commandType = EWPCommand::Pause;
    float m_commandArg = 0;

private:
    bool ReadCommand(std::string_view text);

    Ref<SceneObject> m_commandObj;
    std::shared_ptr<DataAsset> m_commandAsset;
    std::string m_commandArgStr;
    std::string m_commandTargetIDStr;
    bool m_commandArgBool = false;
    mutable std::shared_ptr<const WaypointCommand> m_command;
};

enum class EPlayerCommand { SetMovementSpeed, SetDirection, AnimTrigger };
ENUM_NAMES(EPlayerCommand, SetMovementSpeed, SetDirection, AnimTrigger);

enum class EWPCommandDirection { Forward, Reverse };
ENUM_NAMES(EWPCommandDirection, Forward, Reverse);

// Gives the knight a command.
class KeyEventSub_Player final : public KeyEventSub_Command {
public:
    static void Describe(Fields<KeyEventSub_Player>& f);

private:
    std::shared_ptr<WaypointCommand> MakeCommand() const override;

    EPlayerMovementSpeed m_movementSpeed = EPlayerMovementSpeed::Walk;
    std::string m_animTrigger;
    EPlayerCommand m_plrCommandType = EPlayerCommand::SetMovementSpeed;  // these two are notes: m_commandType counts
    EWPCommandDirection m_moveDirection = EWPCommandDirection::Forward;
};

// The own fields of the last three are notes for authors: their handlers read m_Data.

class KeyEventSub_Split final : public KeyEventSub {
public:
    static void Describe(Fields<KeyEventSub_Split>& f);

private:
    std::string m_SplineID;
};

class KeyEventSub_KillUnit final : public KeyEventSub {
public:
    static void Describe(Fields<KeyEventSub_KillUnit>& f);

private:
    std::string m_UnitIDToKill;
    AttackSource m_KillAttackSource = AttackSource::Player;
    float m_delay = 0;
};

class KeyEventSub_GameFeatures final : public KeyEventSub {
public:
    static void Describe(Fields<KeyEventSub_GameFeatures>& f);

private:
    GameFeaturesData m_gameFeaturesData;
};
