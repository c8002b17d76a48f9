#pragma once

#include "engine/scene/Component.h"

class TextLabel;

// Lists the gear that the selected mission asks for, with a tick or a cross for each.
class OverviewPanel final : public Component {
public:
    static void Describe(Fields<OverviewPanel>& f);

    static bool MissionAsksForGear();  // the selected one
    void Refresh();                    // only while the wargear screen prepares a mission

private:
    Ref<TextLabel> OverviewTitle;
    Ref<TextLabel> OverviewLabels;
    Ref<TextLabel> OverviewStatValues;
};
