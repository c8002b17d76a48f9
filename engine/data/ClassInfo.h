#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/ClassId.h"

class Asset;
class BoundCalls;
class ClassInfo;
struct Argument;

// What the reader, the writer and the copier must know of a field's C++ type. Fields.h makes one for each type.
struct FieldType {
    enum class Kind {
        Value,      // whatever ParseValue reads
        Reference,  // Ref<T>
        Asset,      // shared_ptr to an asset
        Event,
        Record,  // a described class, by value
        Owned,   // unique_ptr, shared_ptr or optional of a described class; a pointer's may be a subclass
        List,    // vector or array of any of these
    };

    Kind kind;
    ClassId id;  // of the value, of what is referred to, or of the record

    void (*assign)(void* to, const void* from) = nullptr;  // only where plain assignment is the right copy

    bool (*parse)(std::string_view text, void* value) = nullptr;
    std::string (*format)(const void* value) = nullptr;

    bool (*loadAsset)(std::string_view path, void* value) = nullptr;
    const Asset* (*asset)(const void* value) = nullptr;

    BoundCalls& (*calls)(void* event) = nullptr;
    std::optional<Argument> (*sample)() = nullptr;

    const ClassInfo& (*record)() = nullptr;
    struct Held {
        void* object;  // the whole object, or null
        const ClassInfo* info;
    };
    Held (*held)(const void* owner) = nullptr;
    void* (*renew)(void* owner, const ClassInfo* info) = nullptr;  // holds a new object of that class, or none

    const FieldType* item = nullptr;
    size_t (*size)(const void* list) = nullptr;
    size_t (*refill)(void* list, size_t count) = nullptr;  // with new items; gives how many of them it can hold
    void (*truncate)(void* list, size_t count) = nullptr;
    void (*withItem)(void* list, size_t index, const std::function<void(void* item)>& use) = nullptr;
};

struct FieldInfo {
    std::string_view name;
    const FieldType* type;
    ptrdiff_t offset;        // from the whole object
    bool asElement = false;  // how a single value is written; both forms are read
    std::string_view itemName = "item";
    bool unwrapped = false;  // a list whose items stand directly in the record, each named like the field
    bool required = false;   // a Ref that may not be none, or a list of such

    void* In(void* object) const { return static_cast<char*>(object) + offset; }
    const void* In(const void* object) const { return static_cast<const char*>(object) + offset; }
};

// An attribute that is no field but sets some; it is neither copied nor written.
struct ShorthandInfo {
    std::string_view name;
    ptrdiff_t offset;
    std::function<bool(void* self, std::string_view text)> apply;
};

// A member function that can be called by name.
struct OperationInfo {
    std::string_view name;
    ptrdiff_t offset;
    bool (*accepts)(std::span<const Argument> arguments);
    std::function<void(void* self, std::span<const Argument> arguments)> call;
};

// The table of one described class, built once from its Describe function. It includes all that its bases describe.
class ClassInfo {
public:
    struct Base {
        ClassId id;
        ptrdiff_t offset;
    };

    std::string name;
    ClassId id = nullptr;
    void* (*create)() = nullptr;  // with `new`; null for a class that is abstract or needs arguments
    std::vector<Base> bases;      // itself first
    std::vector<FieldInfo> fields;
    std::vector<ShorthandInfo> shorthands;
    std::vector<OperationInfo> operations;

    // Of components:
    uint32_t steps = 0;  // the bits of each Step that it overrides
    int stepOrder = 0;
    ptrdiff_t componentOffset = 0;

    bool IsA(ClassId base) const { return FindBase(base) != nullptr; }
    const Base* FindBase(ClassId base) const {
        for (const Base& candidate : bases)
            if (candidate.id == base) return &candidate;
        return nullptr;
    }
    // `object` is the whole object. Null when the class is no `base`.
    void* Cast(void* object, ClassId base) const {
        const Base* found = FindBase(base);
        return found ? static_cast<char*>(object) + found->offset : nullptr;
    }

    const FieldInfo* FindField(std::string_view fieldName) const;
    const OperationInfo* FindOperation(std::string_view operationName, std::span<const Argument> arguments) const;

    void Inherit(const ClassInfo& base, ptrdiff_t offset);
};
