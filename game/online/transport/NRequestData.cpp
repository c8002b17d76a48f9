#include "game/online/transport/NRequestData.h"

namespace {

template <class Kind, class T>
JsonValue ListOf(const std::vector<T>& values) {
    JsonValue::List list;
    for (const T& value : values) list.push_back({Kind(value)});
    return {std::move(list)};
}

}  // namespace

NRequestData& NRequestData::AddDate(std::string_view name, DateTime local) {
    return AddString(name, local.ToUniversalTime().ToString("yyyy-MM-ddTHH:mmZ"));
}

NRequestData& NRequestData::AddNumberList(std::string_view name, const std::vector<int>& numbers) {
    return Add(name, {ListOf<int64_t>(numbers)});
}

NRequestData& NRequestData::AddNumberList(std::string_view name, const std::vector<int64_t>& numbers) {
    return Add(name, {ListOf<int64_t>(numbers)});
}

NRequestData& NRequestData::AddNumberList(std::string_view name, const std::vector<float>& numbers) {
    return Add(name, {ListOf<double>(numbers)});
}

NRequestData& NRequestData::AddNumberList(std::string_view name, const std::vector<double>& numbers) {
    return Add(name, {ListOf<double>(numbers)});
}

NRequestData& NRequestData::AddStringList(std::string_view name, const std::vector<std::string>& texts) {
    return Add(name, {ListOf<std::string>(texts)});
}

NObject::NObject(const NData& data) : NRequestData(std::get<JsonValue::Object>(Value{data}.ToJsonValue().value)) {}
