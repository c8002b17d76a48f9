#pragma once

#include <string_view>

#include "engine/core/EnumNames.h"

// Which of the two knights that can be shown at once.
enum class KnightInstance { Player, Opponent, Count };
ENUM_NAMES(KnightInstance, Player, Opponent);

// The model families of knights, and the templates of each.
struct KnightModel {
    enum class MeshType { None, ZerazoduRadove, VezidIverod, OstrevanKnight, VardrethKnight };
    friend ENUM_NAMES(MeshType, None, ZerazoduRadove, VezidIverod, OstrevanKnight, VardrethKnight);

    // Model and animator alone, to be looked at. The other two are built on it, and fight.
    static constexpr std::string_view GetBareTemplatePath(MeshType mesh) {
        switch (mesh) {
        case MeshType::ZerazoduRadove: return "Player/BareKnight";
        case MeshType::VezidIverod: return "Player/BareZovov";
        case MeshType::OstrevanKnight: return "Player/BareOstrevan";
        case MeshType::VardrethKnight: return "Player/BareVardreth";
        case MeshType::None: break;
        }
        return "Unknown";
    }

    static constexpr std::string_view GetPlayerTemplatePath(MeshType mesh) {
        switch (mesh) {
        case MeshType::ZerazoduRadove: return "Player/Player";
        case MeshType::VezidIverod: return "Player/ZovovPlayer";
        case MeshType::OstrevanKnight: return "Player/OstrevanPlayer";
        case MeshType::VardrethKnight: return "Player/VardrethPlayer";
        case MeshType::None: break;
        }
        return "Unknown";
    }

    static constexpr std::string_view GetNPCTemplatePath(MeshType mesh) {
        switch (mesh) {
        case MeshType::ZerazoduRadove: return "Player/NPC_Knight";
        case MeshType::VezidIverod: return "Player/NPC_VezidIverod";
        case MeshType::OstrevanKnight: return "Player/NPC_OstrevanKnight";
        case MeshType::VardrethKnight: return "Player/NPC_VardrethKnight";
        case MeshType::None: break;
        }
        return "Unknown";
    }
};
