#include "game/items/look/KnightMaterialHack.h"

#include "engine/data/Fields.h"
#include "engine/render/Material.h"

void KnightMaterialHack::Describe(Fields<KnightMaterialHack>& f) {
    f.Base<Component>();
    FIELD(ostrevanKnightThessynMaterial);
    FIELD(ostrevanKnightSelvaneMaterial);
    FIELD(vardrethKnightMaterial);
}

std::shared_ptr<Material> KnightMaterialHack::OstrevanKnightThessynMaterial() const {
    return ostrevanKnightThessynMaterial ? ostrevanKnightThessynMaterial->Copy() : nullptr;
}

std::shared_ptr<Material> KnightMaterialHack::OstrevanKnightSelvaneMaterial() const {
    return ostrevanKnightSelvaneMaterial ? ostrevanKnightSelvaneMaterial->Copy() : nullptr;
}

std::shared_ptr<Material> KnightMaterialHack::VardrethKnightMaterial() const {
    return vardrethKnightMaterial ? vardrethKnightMaterial->Copy() : nullptr;
}
