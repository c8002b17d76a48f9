#include "game/mission/scripting/NameScope.h"

#include "engine/data/FieldWalk.h"
#include "engine/data/Fields.h"

void NameScope::Describe(Fields<NameScope>& f) { f.Base<Component>(); }

void NameScope::OnLoaded() {
    const auto fillIn = [this](const FieldLeaf& leaf) {
        if (leaf.type.id != kClassId<std::string>) return;
        std::string& text = *static_cast<std::string*>(leaf.value);
        if (const size_t mark = text.find('$'); mark != text.npos) text.replace(mark, 1, Object().Name());
    };
    for (const Component* component : Object().GetAllBelow<Component>(Hidden::Include))
        ForEachLeaf(component->WholeObject(), component->Class(), fillIn);
}
