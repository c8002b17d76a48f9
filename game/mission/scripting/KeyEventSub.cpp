#include "game/mission/scripting/KeyEventSub.h"

#include "engine/data/Fields.h"
#include "game/player/PlayerCommand.h"

void KeyEventSub::Describe(Fields<KeyEventSub>& f) {
    FIELD(m_EventID);
    FIELD(m_FunctionName);
    FIELD(m_Data);
    FIELD(m_UnsubscribeAll);
}

void KeyEventSub_Cue::Describe(Fields<KeyEventSub_Cue>& f) { f.Base<KeyEventSub>(); }

void KeyEventSub_Command::Describe(Fields<KeyEventSub_Command>& f) {
    f.Base<KeyEventSub>();
    FIELD(m_commandType);
    FIELD(m_commandObj);
    FIELD(m_commandAsset);
    FIELD(m_commandArg);
    FIELD(m_commandArgStr);
    FIELD(m_commandTargetIDStr);
    FIELD(m_commandArgBool);
    f.Shorthand("do", &KeyEventSub_Command::ReadCommand);
}

bool KeyEventSub_Command::ReadCommand(std::string_view text) {
    WaypointCommand command;
    if (!command.Read(text)) return false;
    m_commandType = command.eWaypointCommand;
    m_commandArg = command.fCommandParam;
    m_commandArgStr = command.sCommandObjParam;
    m_commandTargetIDStr = command.sTargetIDParam;
    return true;
}

std::shared_ptr<const WaypointCommand> KeyEventSub_Command::GetWaypointData() const {
    if (!m_command) m_command = MakeCommand();
    return m_command;
}

std::shared_ptr<WaypointCommand> KeyEventSub_Command::MakeCommand() const {
    const auto command = std::make_shared<WaypointCommand>(m_commandType, m_commandArg);
    command->oCommandObjParam = m_commandObj;
    command->oCommandAssetParam = m_commandAsset;
    command->bCommandObjParam = m_commandArgBool;
    command->sCommandObjParam = m_commandArgStr;
    command->sTargetIDParam = m_commandTargetIDStr;
    return command;
}

void KeyEventSub_Player::Describe(Fields<KeyEventSub_Player>& f) {
    f.Base<KeyEventSub_Command>();
    FIELD(m_plrCommandType);
    FIELD(m_movementSpeed);
    FIELD(m_moveDirection);
    FIELD(m_animTrigger);
}

std::shared_ptr<WaypointCommand> KeyEventSub_Player::MakeCommand() const {
    return std::make_shared<PlayerCommand>(m_commandType, m_commandArg, m_movementSpeed, m_animTrigger);
}

void KeyEventSub_Split::Describe(Fields<KeyEventSub_Split>& f) {
    f.Base<KeyEventSub>();
    FIELD(m_SplineID);
}

void KeyEventSub_KillUnit::Describe(Fields<KeyEventSub_KillUnit>& f) {
    f.Base<KeyEventSub>();
    FIELD(m_UnitIDToKill);
    FIELD(m_KillAttackSource);
    FIELD(m_delay);
}

void KeyEventSub_GameFeatures::Describe(Fields<KeyEventSub_GameFeatures>& f) {
    f.Base<KeyEventSub>();
    FIELD(m_gameFeaturesData);
}
