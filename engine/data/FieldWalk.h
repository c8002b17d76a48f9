#pragma once

#include <functional>

#include "engine/data/ClassInfo.h"

// One thing that a described field holds: a plain value, a Ref, an asset or an event.
struct FieldLeaf {
    const FieldInfo& field;
    const FieldType& type;  // in a list, that of its items
    void* value;
};

// Visits all that the fields of a record hold, in their order, going down into records and lists.
void ForEachLeaf(void* record, const ClassInfo& info, const std::function<void(const FieldLeaf&)>& visit);
