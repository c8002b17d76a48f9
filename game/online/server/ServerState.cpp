#include "game/online/server/ServerState.h"

#include "engine/data/Fields.h"

void ServerAccount::Describe(Fields<ServerAccount>& f) {
    FIELD(UserID);
    FIELD(UserName);
    FIELD(DisplayName);
}

void ServerState::Describe(Fields<ServerState>& f) {
    FIELD(Device);
    FIELD(Player);
    FIELD(ClockMovedBy);
}
