/*
 * Builds a knight whose look can be tested: a state with an item in each worn slot, a copy of the
 * bare model that fits it, and the manager that dresses the one from the other.
 */
#pragma once

#include "engine/render/Renderer.h"
#include "engine/scene/Template.h"
#include "game/items/look/WargearManager.h"
#include "tests/support/ItemWorld.h"

// A model of the livery's family, dressed for the front end with the first kind of item in every slot.
struct DressedKnight {
    // The members are built in the order of their declaration. The model's template is found
    // through the state, so `state` has to stay first.
    explicit DressedKnight(KnightInstance instance = KnightInstance::Player, const std::string& livery = "")
        : state(MakeState(livery)),
          model(Template::Find(KnightModel::GetBareTemplatePath(state->m_knightMesh))->Copy()),
          dresser(WargearManagers::Get(instance)) {
        dresser.Init(state, &model, nullptr, true);
    }

    // Changes only the state and gives the dresser no call of its own.
    void Wear(ItemSubType subType) const { PutOn(*state, subType); }
    // The joint must exist and have a renderer, as neither is checked.
    std::shared_ptr<Material> MaterialOf(std::string_view joint) const {
        return model.FindDescendant(joint)->Get<Renderer>()->SharedMaterial();
    }

    std::shared_ptr<KnightState> state;
    SceneObject& model;
    WargearManager& dresser;

private:
    static void PutOn(KnightState& knight, ItemSubType subType) {
        const ItemPtr item = MakeItem(subType, 1);
        item->SetSetID(std::string(WargearDatabase::GetItemDef(subType)->defaultSetId));
        item->SetMainColor("clerkhall_grey");
        knight.GetSlot(item->GetSlot()).PopulateFromItem(item);
    }

    static std::shared_ptr<KnightState> MakeState(const std::string& livery) {
        auto knight = std::make_shared<KnightState>();
        for (const ItemSlot slot : kWornSlots) PutOn(*knight, WargearDatabase::FindItemDef(slot)->subType);
        knight->ApplySpecialLivery(livery);
        return knight;
    }
};
