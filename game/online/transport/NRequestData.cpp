/*
 * Turns dates and lists into plain JSON values and hands them to the adders of the header. It also
 * builds an object from data already gathered, by writing that out as a JSON object and reading it
 * back as texts.
 */
#include "game/online/transport/NRequestData.h"

NRequestData& NRequestData::AddDate(std::string_view name, DateTime local) {
    // Seconds are dropped: 10:30:45 at UTC+1 goes out as 09:30Z, the form that GetDate names.
    return AddString(name, local.ToUniversalTime().ToString("yyyy-MM-ddTHH:mmZ"));
}

NRequestData& NRequestData::AddNumberList(std::string_view name, const std::vector<int>& numbers) {
    return Add(name, {ToJsonList(numbers)});
}

NRequestData& NRequestData::AddNumberList(std::string_view name, const std::vector<int64_t>& numbers) {
    return Add(name, {ToJsonList(numbers)});
}

NRequestData& NRequestData::AddNumberList(std::string_view name, const std::vector<float>& numbers) {
    return Add(name, {ToJsonList(numbers)});
}

NRequestData& NRequestData::AddNumberList(std::string_view name, const std::vector<double>& numbers) {
    return Add(name, {ToJsonList(numbers)});
}

NRequestData& NRequestData::AddStringList(std::string_view name, const std::vector<std::string>& texts) {
    return Add(name, {ToJsonList(texts)});
}

// The data become a JSON object, and the inherited constructor makes each value a text, so a
// number 7 is "7" afterwards. std::get throws if the result holds another kind.
NObject::NObject(const NData& data) : NRequestData(std::get<JsonValue::Object>(Value{data}.ToJsonValue().value)) {}
