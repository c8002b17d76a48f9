#pragma once

#include "game/screens/knight/wargear/WargearRequirements.h"

class Crafting_AdvisorArea;
class ScrollArea;
class UINavButton;

// A row for a slot whose gear is too weak for the selected mission.
class Crafting_AdvisorRequirement final : public WargearRequirements {
public:
    static void Describe(Fields<Crafting_AdvisorRequirement>& f);

    void Refresh(const ItemPtr& item, int index, bool selected);
    void Pressed();

private:
    Ref<UINavButton> m_button;
    Ref<Crafting_AdvisorArea> m_advisorArea;
    int m_requirementIndex = 0;
};

// What falls short for the selected mission, and what would help with the chosen slot.
class Crafting_AdvisorArea final : public Component {
public:
    static void Describe(Fields<Crafting_AdvisorArea>& f);

    void Refresh();
    void SelectRequirement(int index);

private:
    void RefreshRequirements();
    void RefreshActions();

    Ref<TextLabel> m_noRequirementsText;
    Ref<ScrollArea> m_requirementsScrollArea;
    Ref<SceneObject> m_requirementsList;
    Ref<SceneObject> m_requirementTemplate;
    Ref<ScrollArea> m_actionsScrollArea;
    Ref<SceneObject> m_actionsList;
    Ref<SceneObject> m_actionsTemplate;
};
