#pragma once

#include <string>

#include "game/gamedata/hub/GameDataEnums.h"
#include "game/ui/dialogs/ZRUIToolTip.h"

// Tells with which mission the campaign opens what lies behind a button. It stays closed when a screen keeps the button
// shut for another reason, such as a lesson.
class UIFeatureToolTip final : public ZRUIToolTip {
public:
    static void Describe(Fields<UIFeatureToolTip>& f);

    static std::string WhenItOpens(FeatureAccess feature);

protected:
    bool SetUpPositionAndText() override;

private:
    FeatureAccess m_feature = FeatureAccess::Wargear;
};
