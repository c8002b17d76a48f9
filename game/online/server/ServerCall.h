#pragma once

#include <span>
#include <string_view>

#include "game/foundation/data/DateTime.h"
#include "game/foundation/data/JsonValue.h"

struct ServerAccount;

// One call as it reaches the server. Its attributes and its reply are one JSON object each. The functions in the
// "…Calls.cpp" files know their names there; the rules lie elsewhere.
struct ServerCall {
    ServerAccount& account;  // of whoever calls
    DateTime now;            // by the server's clock
    const JsonValue& attributes;
};

struct ServerFunction {
    std::string_view id;
    JsonValue (*run)(const ServerCall& call);
};

// All functions, a list for each subject.
std::span<const ServerFunction> AccountCalls();
std::span<const ServerFunction> BoardCalls();
std::span<const ServerFunction> EventCalls();
std::span<const ServerFunction> MatchCalls();
std::span<const ServerFunction> RewardCalls();
std::span<const ServerFunction> SaleCalls();

const ServerFunction* FindServerFunction(std::string_view id);

// The reply that the function gives instead of its own when it refuses a call. Several put the code in a place of
// their own.
JsonValue ServerRefusal(std::string_view id, const JsonValue& attributes, std::string_view code);
