/*
 * Gathers named values for a request. Each adder wraps its value in one of the three forms that a
 * Value can hold, a plain JSON value, nested data or a list of data, and passes it through Add to
 * the base's Set. Each returns the object itself, so calls can be chained. NObject is the same
 * container with its kind kept as one more text among the values.
 */
#pragma once

#include "game/online/transport/NData.h"

// What the game tells its server. The values keep their kinds, and the last one added under a name counts.
class NRequestData : public NData {
public:
    using NData::NData;
    // Needed beside the using line, since inherited constructors leave out the one that copies the
    // base. It takes the values by sharing, while NObject's constructor from data writes them out
    // anew.
    explicit NRequestData(const NData& shared) : NData(shared) {}

    NRequestData& Add(std::string_view name, Value value) { return Set(name, std::move(value)), *this; }
    NRequestData& AddString(std::string_view name, std::string text) { return AddPlain(name, std::move(text)); }
    // Widened, so that both integer overloads store the same kind.
    NRequestData& AddNumber(std::string_view name, int number) { return AddPlain(name, int64_t{number}); }
    NRequestData& AddNumber(std::string_view name, int64_t number) { return AddPlain(name, number); }
    // The float's exact value is kept, so 0.1f is held as about 0.10000000149.
    NRequestData& AddNumber(std::string_view name, float number) { return AddPlain(name, double{number}); }
    NRequestData& AddNumber(std::string_view name, double number) { return AddPlain(name, number); }
    NRequestData& AddBoolean(std::string_view name, bool flag) { return AddPlain(name, flag); }
    NRequestData& AddDate(std::string_view name, DateTime local);  // goes out in UTC
    NRequestData& AddNumberList(std::string_view name, const std::vector<int>& numbers);
    NRequestData& AddNumberList(std::string_view name, const std::vector<int64_t>& numbers);
    NRequestData& AddNumberList(std::string_view name, const std::vector<float>& numbers);
    NRequestData& AddNumberList(std::string_view name, const std::vector<double>& numbers);
    NRequestData& AddStringList(std::string_view name, const std::vector<std::string>& texts);
    NRequestData& AddObject(std::string_view name, const NData& child) { return Add(name, {child}); }  // shared
    NRequestData& AddObjectList(std::string_view name, std::vector<NData> children) {
        return Add(name, {std::move(children)});
    }
    NRequestData& AddJSONStringAsObject(std::string_view name, std::string_view /*json*/) {
        return Add(name, {JsonValue()});  // it is not read
    }

private:
    template <class T>
    NRequestData& AddPlain(std::string_view name, T value) {
        // The inner braces make the JSON value, the outer ones the Value around it.
        return Add(name, {JsonValue{std::move(value)}});
    }
};

// Such data with a kind, under "@class".
class NObject : public NRequestData {
public:
    NObject() = default;
    // The kind is an ordinary entry: a later AddString under "@class" replaces it, and an object
    // made without it has no Type.
    explicit NObject(std::string type) { AddString("@class", std::move(type)); }
    explicit NObject(const NData& data);                                                        // a copy, as texts
    static std::optional<NObject> FromJson(std::string_view /*json*/) { return std::nullopt; }  // it has no reader

    std::optional<std::string> Type() const { return GetString("@class"); }
};
