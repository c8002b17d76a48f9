#pragma once

#include <memory>

#include "engine/scene/Component.h"

class Material;

// On the Ostrevan and Vardreth knights: the materials of those of their parts that no livery texture covers.
class KnightMaterialHack final : public Component {
public:
    static void Describe(Fields<KnightMaterialHack>& f);

    // Each gives a new copy; null where none is authored.
    std::shared_ptr<Material> OstrevanKnightThessynMaterial() const;
    std::shared_ptr<Material> OstrevanKnightSelvaneMaterial() const;
    std::shared_ptr<Material> VardrethKnightMaterial() const;

private:
    std::shared_ptr<Material> ostrevanKnightThessynMaterial;
    std::shared_ptr<Material> ostrevanKnightSelvaneMaterial;
    std::shared_ptr<Material> vardrethKnightMaterial;
};
