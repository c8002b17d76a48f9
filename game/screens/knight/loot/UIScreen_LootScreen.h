#pragma once

#include "game/shell/frontend/UIFrontEndScreen.h"

class ZRCollectableCounter;

// The supplies page: the ways to crates, and how far the collection of the Ostrevan knight has come.
class UIScreen_LootScreen final : public UIFrontEndScreen {
public:
    static void Describe(Fields<UIScreen_LootScreen>& f);

    static void ShowCollectionDialog();

    void Enter() override;

private:
    Ref<ZRCollectableCounter> m_thessynCounterPanel;
};
