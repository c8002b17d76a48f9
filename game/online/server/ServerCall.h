#pragma once

#include <span>
#include <string_view>

#include "game/foundation/data/DateTime.h"
#include "game/foundation/data/JsonValue.h"

struct ServerAccount;

// One call as it reaches the server. Its attributes and its reply are one JSON object each.
struct ServerCall {
    ServerAccount& account;  // of whoever calls
    DateTime now;            // by the server's clock
    const JsonValue& attributes;
};

struct ServerFunction {
    std::string_view id;
    JsonValue (*run)(const ServerCall& call);
};

// All calls, a list for each subject.
std::span<const ServerFunction> AccountCalls();
