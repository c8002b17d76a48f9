#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/math/Math.h"
#include "engine/scene/Component.h"
#include "game/combat/AttackableObjectReference.h"
#include "game/combat/CombatEnums.h"

class Material;
class Mesh;

struct UnitHighlightDef {
    static void Describe(Fields<UnitHighlightDef>& f);

    std::string m_Name;
    std::shared_ptr<Material> m_Material;  // none: this type has no marker
    float m_Scale = 3;                     // times the unit's radius
    Vec3 m_Offset{0, 0.1f, 0};             // metres
};

struct UnitHighlight {
    AttackableRef m_AttackableRef;
    EUnitHighlightType m_eHighlightType = EUnitHighlightType::None;
    std::shared_ptr<Material> m_MtlInst;
};

// Draws turning markers on the ground under the units that matter: targets, wards, the buffed.
class UnitHighlightManager final : public Component {
public:
    static void Describe(Fields<UnitHighlightManager>& f);
    static UnitHighlightManager* GetInstance() { return s_Instance; }

    // These do nothing in a scene without a manager. A marker also goes when its unit does.
    static void Add(const AttackableRef& unit, EUnitHighlightType type);
    static void Remove(const AttackableRef& unit, EUnitHighlightType type);
    static void RemoveAll(const AttackableRef& unit);

    void OnCreated() override { s_Instance = this; }
    void OnFrame(float dt) override;

private:
    const UnitHighlightDef* FindDef(EUnitHighlightType type) const;
    std::vector<UnitHighlight>::iterator Find(const AttackableRef& unit, EUnitHighlightType type);

    static inline Ref<UnitHighlightManager> s_Instance;

    std::vector<UnitHighlightDef> m_HighlightDefs;  // by EUnitHighlightType
    std::shared_ptr<Mesh> m_QuadMesh;

    std::vector<UnitHighlight> m_Highlights;
};
