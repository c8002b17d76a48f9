#include "game/screens/knight/forge/UIScreen_Crafting.h"

#include "engine/data/Fields.h"

void UIScreen_Crafting::Describe(Fields<UIScreen_Crafting>& f) { f.Base<UIFrontEndScreen>(); }

void UIScreen_Crafting::SetEntryMode(CraftingScreenMode mode, ItemSlot hotlinkedSlot) {
    State& state = Now();
    state.s_entryMode = mode;
    state.s_hotlinkedSlot = hotlinkedSlot;
    state.s_restartFlowOnReentry = true;
}

void UIScreen_Crafting::ForgetSavedGame() {
    Now().s_hotlinkedSlot = ItemSlot::None;
    Now().s_selectedCraftingQuest = nullptr;
}

void UIScreen_Crafting::Enter() { s_instance = this; }

void UIScreen_Crafting::Exit() {
    s_instance = nullptr;
    UIFrontEndScreen::Exit();
}
