#include "game/online/server/ServerCall.h"

#include "game/foundation/data/ZRJSONUtil.h"

const ServerFunction* FindServerFunction(std::string_view id) {
    for (const auto calls : {AccountCalls(), BoardCalls(), EventCalls(), MatchCalls(), RewardCalls(), SaleCalls()})
        for (const ServerFunction& function : calls)
            if (function.id == id) return &function;
    return nullptr;
}

JsonValue ServerRefusal(std::string_view id, const JsonValue& attributes, std::string_view code) {
    const std::string text(code);
    const auto withKey = [&text](const char* key) { return JsonValue{JsonValue::Object{{key, {text}}}}; };
    if (id == "RequestRemovePendingRewards") return {JsonValue::Object{{"custom_errors", {JsonValue::List{{text}}}}}};
    if (code == "timeout") return {JsonValue::Object{{"error", withKey("error")}}};
    if (id == "StopMultiplayerMatch") return {JsonValue::Object{{"error", withKey("custom_error")}}};
    if (id == "GetPCRankAndTierAndParticipantCountAndOptionallyPostScore")
        return {JsonValue::Object{{"error", withKey("PCActionFailed")},
                                  {"score", {ZRJSONUtil::GetInt(attributes, "Score", -1)}}}};
    return {JsonValue::Object{{"error", withKey("error")}}};
}
