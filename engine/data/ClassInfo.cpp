#include "engine/data/ClassInfo.h"

#include <algorithm>

#include "engine/data/Argument.h"

// Later entries are tried first, so that a subclass's name hides its base's.
const FieldInfo* ClassInfo::FindField(std::string_view fieldName) const {
    const auto found =
        std::find_if(fields.rbegin(), fields.rend(), [&](auto& field) { return field.name == fieldName; });
    return found == fields.rend() ? nullptr : &*found;
}

const OperationInfo* ClassInfo::FindOperation(std::string_view operationName,
                                              std::span<const Argument> arguments) const {
    const auto found = std::find_if(operations.rbegin(), operations.rend(), [&](const OperationInfo& operation) {
        return operation.name == operationName && operation.accepts(arguments);
    });
    return found == operations.rend() ? nullptr : &*found;
}

void ClassInfo::Inherit(const ClassInfo& base, ptrdiff_t offset) {
    const auto append = [offset](auto& own, const auto& inherited) {
        for (const auto& entry : inherited) own.emplace_back(entry).offset += offset;
    };
    append(bases, base.bases);
    append(fields, base.fields);
    append(shorthands, base.shorthands);
    append(operations, base.operations);
}
