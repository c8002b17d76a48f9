#pragma once

#include <vector>

#include "engine/scene/Component.h"

class TextLabel;
class ZRUIScreenButton;
struct PremiumCrate;

// Offers a premium crate in packs of several sizes.
class UISupplyDropsPackPanel final : public Component {
public:
    static void Describe(Fields<UISupplyDropsPackPanel>& f);

    void SetUp(const PremiumCrate& crate);
    void SetPackFree(bool isFree);
    bool IsPackFree() const { return m_isFree; }
    const PremiumCrate* GetPremiumPack() const { return m_premiumPack; }

private:
    void ShowPurchaseButtons(bool shown);

    Ref<TextLabel> m_titleText, m_descriptionText, m_gearScoreText;
    std::vector<Ref<TextLabel>> m_priceText;  // for each pack of the crate
    std::vector<Ref<ZRUIScreenButton>> m_buttons;
    Ref<TextLabel> m_freeText;
    Ref<ZRUIScreenButton> m_freeButton;
    Ref<SceneObject> m_itemCosmetics;  // shown while the crate may hold paint that the player lacks

    const PremiumCrate* m_premiumPack = nullptr;
    bool m_isFree = false;
};
