/*
 * Describes a command's fields and reads its short form of one to three words: the kind, its
 * parameter and a target ID. The kind decides how the second word is read.
 */
#include "game/mission/scripting/WaypointCommand.h"

#include "engine/data/Fields.h"

void WaypointCommand::Describe(Fields<WaypointCommand>& f) {
    FIELD(eWaypointCommand);
    FIELD(fCommandParam);
    FIELD(fCommandParam2);
    FIELD(oCommandObjParam);
    FIELD(oCommandAssetParam);
    FIELD(sCommandObjParam);
    FIELD(bCommandObjParam);
    FIELD(bCommandObjParam2);
    FIELD(sTargetIDParam);
    FIELD(eWaypointCommParam);
    f.Shorthand("do", &WaypointCommand::Read);
}

bool WaypointCommand::Read(std::string_view text) {
    const std::vector<std::string_view> words = Strings::Words(text);
    if (words.empty() || words.size() > 3 || !ParseValue(words[0], eWaypointCommand)) return false;
    if (words.size() == 1) return true;
    if (words.size() == 3) sTargetIDParam = words[2];
    // This kind takes a text as its parameter; the others take a number.
    if (eWaypointCommand == EWPCommand::Captain_SetUnitID) return ParseValue(words[1], sCommandObjParam);

    EWPCommandMelee melee{};
    // A Melee may name its mode, which is stored as its number: ForceInitiate becomes 2. A word
    // that is no mode is read as a plain number.
    if (eWaypointCommand != EWPCommand::Melee || !ParseValue(words[1], melee))
        return ParseValue(words[1], fCommandParam);
    fCommandParam = static_cast<float>(melee);
    return true;
}
