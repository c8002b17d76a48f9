/*
 * Gives typed access to what the server has answered. NEnumerable keeps the raw list of an answer
 * and turns an element into a record through the creator at the moment a loop reaches it.
 * NTypedResponse holds one answer and passes questions on to it, so that kinds of answers can
 * build on it.
 */
#pragma once

#include <functional>

#include "game/online/transport/NData.h"

// The records of a list in an answer, each read when it is come to. Nulls are left out.
template <class Record>
class NEnumerable {
public:
    using Creator = std::function<Record(const NData&)>;

    // A missing list counts as an empty one, and a loop over it ends at once.
    NEnumerable(std::optional<JsonValue::List> list, Creator creator)
        : m_list(std::move(list).value_or(JsonValue::List())), m_creator(std::move(creator)) {
        // Done before any iterator exists, so positions and end() count real elements: [a, null,
        // b] is walked as two.
        std::erase_if(m_list, [](const JsonValue& element) { return element.IsNull(); });
    }

    class Iterator {
    public:
        // Refers to the records without owning them, so they must outlive it.
        Iterator(const NEnumerable& records, size_t at) : m_records(records), m_at(at) {}
        // The creator runs again at each dereference, so keep the record if it is needed twice.
        // The position is not checked and must lie before end().
        Record operator*() const {  // throws a ParseFailure
            const auto* object = m_records.m_list[m_at].template As<JsonValue::Object>();
            if (!object) throw NData::ParseFailure("a record is no object");
            return m_records.m_creator(NData(*object));
        }
        Iterator& operator++() { return ++m_at, *this; }
        // Compares positions alone, so both sides must come from the same records.
        bool operator==(const Iterator& other) const { return m_at == other.m_at; }

    private:
        const NEnumerable& m_records;
        size_t m_at;
    };
    Iterator begin() const { return {*this, 0}; }
    Iterator end() const { return {*this, m_list.size()}; }

private:
    JsonValue::List m_list;
    Creator m_creator;
};

// An answer of the game's server. Each kind adds names for what it holds.
class NTypedResponse {
public:
    NTypedResponse() = default;
    explicit NTypedResponse(NData response) : m_response(std::move(response)) {}
    explicit NTypedResponse(const JsonValue::Object& response) : m_response(response) {}

    const NData& BaseData() const { return m_response; }
    const NData& ScriptData() const { return m_response; }
    std::string JSONString() const { return m_response.JSON(); }
    const NData::Dictionary& JSONData() const { return m_response.BaseData(); }
    bool HasErrors() const { return m_response.HasErrors(); }
    // An "error" of null counts for HasErrors but gives none here; one that is no object throws a
    // ParseFailure.
    std::optional<NData> Errors() const { return m_response.GetNData("error"); }
    std::optional<std::string> RequestId() const { return m_response.GetString("requestId"); }

private:
    NData m_response;
};
