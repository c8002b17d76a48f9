#pragma once

#include <string_view>

#include "engine/scene/Component.h"
#include "game/items/crafting/WargearAdvisorAction.h"

class Image;
class TextLabel;
class WargearAdvisor;

// A row that shows one of the wargear advisor's suggestions, and carries it out when it is pressed.
class Crafting_AdvisorAction final : public Component {
public:
    static void Describe(Fields<Crafting_AdvisorAction>& f);
    // Makes `list` hold a row for each suggestion, copied from `rowTemplate`.
    static void ShowSuggestions(const WargearAdvisor& advisor, const SceneObject& rowTemplate, SceneObject& list);

    void Refresh(const WargearAdvisorAction& action);
    void HighlightButton(bool highlight);
    void Pressed();
    void TryEnterMissionIntegrityOK();

private:
    void ShowPlace(std::string_view topID, std::string_view bottomID);
    void ShowItem(std::string_view top, std::string_view bottom, std::string_view gearScore, ItemSubType subType);
    void ShowTexts(std::string_view top, std::string_view bottom, std::string_view gearScore);
    void PressedInForge();
    void PressedElsewhere();
    void CollectItem();

    Ref<TextLabel> m_actionTextTop, m_actionTextBottom;
    Ref<TextLabel> m_gearScoreText;  // may be none
    Ref<Image> m_itemIconBG;         // may be none
    Ref<Image> m_itemIcon;
    Ref<Image> m_otherIcon;

    WargearAdvisorAction m_action;
};
