#pragma once

#include "engine/scene/Component.h"

class ScrollArea;
class TextLabel;

// Says why nothing can be forged, and what the wargear advisor suggests instead.
class Crafting_MessageArea final : public Component {
public:
    static void Describe(Fields<Crafting_MessageArea>& f);
    static void GoToSuggestedMission(int missionIndex);  // on the campaign map

    void Refresh();
    void GoToPatrols() {}
    void GoToChapter() {}

private:
    Ref<TextLabel> m_messageText;
    Ref<SceneObject> m_actionsAreaParent;
    Ref<ScrollArea> m_actionsScrollArea;
    Ref<SceneObject> m_actionsList;
    Ref<SceneObject> m_actionsTemplate;
};
