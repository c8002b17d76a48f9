#pragma once

#include <memory>

#include "engine/core/PerRun.h"
#include "game/items/ItemEnums.h"
#include "game/shell/frontend/UIFrontEndScreen.h"

struct QuestTypeCrafting;

enum class CraftingScreenMode { Normal, Crafting, Upgrading };
ENUM_NAMES(CraftingScreenMode, Normal, Crafting, Upgrading);

// The forge, where spare items become a new one, and ore makes an item stronger.
class UIScreen_Crafting final : public UIFrontEndScreen {
public:
    using Quest = std::shared_ptr<const QuestTypeCrafting>;

    static void Describe(Fields<UIScreen_Crafting>& f);
    static UIScreen_Crafting* GetInstance() { return s_instance; }  // while it is entered
    static bool IsInstanced() { return s_instance.Get() != nullptr; }

    // For whoever opens it, right before. The linked slot is the one whose gear falls short of a mission.
    static void SetEntryMode(CraftingScreenMode mode, ItemSlot hotlinkedSlot);
    static void SetDoingQuestCrafting(Quest quest) { Now().s_selectedCraftingQuest = std::move(quest); }
    static void RestartFlowOnReentry() { Now().s_restartFlowOnReentry = true; }
    static CraftingScreenMode GetMode() { return Now().s_mode; }  // never Normal once it has been entered
    static void SetMode(CraftingScreenMode mode) { Now().s_mode = mode; }
    static void ForgetSavedGame();  // another one is loaded: what the forge was opened for belongs to the old one

    void Enter() override;
    void Exit() override;

private:
    // How it opens next. It lasts from one visit to the next.
    struct State {
        CraftingScreenMode s_entryMode = CraftingScreenMode::Normal;
        ItemSlot s_hotlinkedSlot = ItemSlot::None;
        CraftingScreenMode s_mode = CraftingScreenMode::Normal;
        bool s_restartFlowOnReentry = false;
        Quest s_selectedCraftingQuest;
    };
    static State& Now() { return PerRun<State>(); }

    static inline Ref<UIScreen_Crafting> s_instance;
};
