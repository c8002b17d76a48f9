#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Curve.h"
#include "engine/scene/Component.h"

class Image;
class TextLabel;

// What one VIP level brings: a panel of the patrons' page. That of the player's own level pulses.
class VIPBenefitsList final : public Component {
public:
    static void Describe(Fields<VIPBenefitsList>& f);

    void Refresh(int level);  // one that does not exist is not shown
    void ShowRequirement(bool shown);

    void OnFrame(float dt) override;

private:
    enum Benefit { Loot, Currency, Repair, Crafting, Patrols, Special, BenefitCount };

    static std::string MultiplierToPercentageString(float factor);  // "-" for none
    static std::string GetCraftingBonusString(int level);
    static std::string GetPipelineBonusString(int level);  // empty for none
    static std::string GetPatrolBonusString(int level);
    static std::string GetSpecialBenefitString(int level);

    Ref<TextLabel> m_title;
    Ref<TextLabel> m_requires;
    std::array<Ref<TextLabel>, BenefitCount> m_benefits;
    std::vector<Ref<Image>> m_panels;
    Ref<Image> m_vipIconBG;
    Curve m_highlightinFadeCurve;  // over a second, between the two colours
    std::array<Color, 2> m_highlightingColors{Color::White(), Color::White()};

    bool m_highlighted = false;
    float m_highlightTimer = 0;  // seconds
};

// A button in the colour of the player's VIP level.
class VIPButton final : public Component {
public:
    static void Describe(Fields<VIPButton>& f);

    void Refresh();

private:
    Ref<Image> m_image;
};
