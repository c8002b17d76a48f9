#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Ref.h"
#include "game/items/ItemEnums.h"

class Material;
class SceneObject;
class Template;
struct WargearItemDef;
struct WargearLiveryData;

// The liveries that change more of a knight than its paint.
struct SpecialLiveries {
    static constexpr std::string_view kOstrevanThessyn = "LP47";
    static constexpr std::string_view kOstrevanSelvane = "LP48";
    static constexpr std::string_view kIronsunder = "LP49";
    static constexpr std::string_view kVardreth = "LP50";
};

// What one slot of a knight's model shows at present.
struct WargearSlotState {
    std::shared_ptr<Template> m_loadedTemplate;
    std::string m_loadedTemplateFilename;
    std::shared_ptr<Material> m_instancedMtl;            // this knight's copy of the slot's template material
    std::vector<std::shared_ptr<Material>> m_otherMtls;  // and of the other materials of the item's model
    const WargearItemDef* m_itemDef = nullptr;
    ItemSlot m_slot = ItemSlot::None;
    const WargearLiveryData* m_livery = nullptr;
    std::shared_ptr<Template> m_attachedTemplate;
    std::vector<Ref<SceneObject>> m_attachedObjects;
    std::string m_setId;
    std::string m_primaryCol;
    std::string m_secondaryCol;
    ItemPaintState m_paintState = ItemPaintState::Unpainted;
    float m_FEGlow = 0;
};
