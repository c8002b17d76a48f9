#include "game/foundation/data/ZRJSONUtil.h"
#include "game/online/server/ServerCall.h"
#include "game/online/server/ServerState.h"

namespace account_calls {

JsonValue GetTime(const ServerCall& call) {
    const TimeSpan since1970 = call.now - DateTime::UnixEpoch();
    return {JsonValue::Object{{"utc", {since1970.Ticks() / TimeSpan::kTicksPerMillisecond}}}};
}

JsonValue ChangeUserDetails(const ServerCall& call) {
    if (call.attributes.Find("displayName"))
        call.account.DisplayName = ZRJSONUtil::GetString(call.attributes, "displayName");
    return {JsonValue::Object{}};
}

}  // namespace account_calls

std::span<const ServerFunction> AccountCalls() {
    static constexpr ServerFunction kCalls[] = {
        {"GetTime", account_calls::GetTime},
        {"ChangeUserDetailsRequest", account_calls::ChangeUserDetails},
    };
    return kCalls;
}
