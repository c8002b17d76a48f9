/*
 * Finds a resource's class by its dynamic type, so a call through a base pointer gives the
 * subclass's ClassInfo and name.
 */
#include "game/foundation/data/ZRXmlResource.h"

#include "engine/data/Fields.h"

void ZRXmlResource::Describe(Fields<ZRXmlResource>& f) { FIELD(ResourceName); }

const ClassInfo& ZRXmlResource::Class() const {
    const ClassInfo* info = detail::RegisteredClass(typeid(*this));
    assert(info && "a resource class was not added to the ClassRegistry");
    return *info;
}

std::string_view ZRXmlResource::Type() const { return Class().name; }
