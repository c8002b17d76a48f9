#pragma once

#include <string>
#include <string_view>
#include <variant>

#include "engine/core/ClassId.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Ref.h"

class SceneObject;

// A value on its way to an operation that is called by name, from an event, a clip or a message.
struct Argument {
    struct EnumMember {
        std::string name;
    };
    struct Record {
        ClassId type;
        void* address;
    };

    Argument(bool flag) : value(flag) {}
    Argument(int number) : value(number) {}
    Argument(float number) : value(number) {}
    Argument(std::string text) : value(std::move(text)) {}
    Argument(std::string_view text) : value(std::string(text)) {}
    Argument(const char* text) : value(std::string(text)) {}
    Argument(SceneObject* object);  // fits a parameter that is the object, or one of its components
    Argument(EnumMember member) : value(std::move(member)) {}
    template <NamedEnum E>
    Argument(E member) : value(EnumMember{std::string(EnumName(member))}) {}
    Argument(Record record) : value(record) {}

    // Anything else, lent for the call. It fits a parameter of exactly that type, by value, reference or pointer.
    template <class T>
    static Argument Of(const T& record) {
        return Record{kClassId<T>, const_cast<T*>(&record)};
    }

    std::variant<bool, int, float, std::string, Ref<SceneObject>, EnumMember, Record> value;
};
