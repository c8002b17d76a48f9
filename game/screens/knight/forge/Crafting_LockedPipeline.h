#pragma once

#include <vector>

#include "engine/scene/Component.h"

class CraftingSlot;
class TextLabel;
class UIScreen_Crafting;

// Offers the selected pipeline, which is still locked, for gold.
class Crafting_LockedPipeline final : public Component {
public:
    static void Describe(Fields<Crafting_LockedPipeline>& f);

    void Refresh();
    void UnlockPipeline();  // the selected one
    void UnlockPipeline(int pipelineIndex);

    void OnCreated() override;

private:
    void PurchaseSuccessful(int price);

    Ref<TextLabel> m_lockedPipelineButtonText;
    Ref<SceneObject> m_slotsParent;
    Ref<UIScreen_Crafting> m_parentScreen;

    std::vector<Ref<CraftingSlot>> m_slots;  // that only show their locks
    int m_pipelineToUnlock = -1;             // while its price is being paid
};
