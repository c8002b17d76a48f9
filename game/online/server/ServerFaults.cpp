#include "game/online/server/ServerFaults.h"

#include <algorithm>

ServerFault ServerFaults::Take(std::string_view call) {
    if (m_offline) return {.kind = ServerFault::Kind::NotReached};
    const auto found = std::ranges::find(m_arranged, call, &ServerFault::call);
    if (found == m_arranged.end()) return {};
    ServerFault fault = std::move(*found);
    m_arranged.erase(found);
    return fault;
}
