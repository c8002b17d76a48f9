#include "game/foundation/data/ZRJSONUtil.h"
#include "game/online/server/GameServerData.h"
#include "game/online/server/ServerCall.h"

namespace sale_calls {

constexpr int kDaysAWeek = 7;

// The week's sale, while it lasts.
JsonValue BroadSale(DateTime now) {
    const GameServerData& data = GameServerData::GetInstance();
    const int day = (now - data.FirstDay).Days();
    const int sinceSale = day % kDaysAWeek - data.SaleFirstWeekday;
    if (data.Sales.empty() || day < 0 || sinceSale < 0 || sinceSale >= data.SaleDays) return {JsonValue::Object{}};
    const ServerSaleDef& sale = data.Sales[static_cast<size_t>(day / kDaysAWeek) % data.Sales.size()];
    const DateTime end = now.Date().AddDays(data.SaleDays - sinceSale);
    return {JsonValue::Object{{"textHeader", {sale.Title}},
                              {"decisionPointKey", {"BroadSale"}},
                              {"saleType", {sale.Type}},
                              {"itemFilter", {sale.Items}},
                              {"themeRef", {sale.Theme}},
                              {"slot", {"broad"}},
                              {"endDate", {end.ToString()}}}};
}

// There are neither sales for single players nor contests here.
JsonValue RequestDecisionPoint(const ServerCall& call) {
    if (ZRJSONUtil::GetString(call.attributes, "keyToQuery") == "BroadSale") return BroadSale(call.now);
    return {JsonValue::Object{}};
}

}  // namespace sale_calls

std::span<const ServerFunction> SaleCalls() {
    static constexpr ServerFunction kCalls[] = {{"RequestDecisionPoint", sale_calls::RequestDecisionPoint}};
    return kCalls;
}
