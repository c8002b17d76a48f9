#pragma once

#include "engine/core/Signal.h"
#include "engine/scene/Component.h"

class TextLabel;

// How many days the monthly pass still runs: green, then yellow, then red.
class UIMonthlyPassEmblem final : public Component {
public:
    enum class EmblemColorType { Green, Yellow, Red };

    static void Describe(Fields<UIMonthlyPassEmblem>& f);

    void UpdateMonthlyPassUI();
    void SetEmblemColour(EmblemColorType colour);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    Ref<SceneObject> m_greenMonthlyPassEmblem, m_yellowMonthlyPassEmblem, m_redMonthlyPassEmblem;
    Ref<TextLabel> m_daysRemainingText;
    int m_boundaryForYellowEmblem = 15;  // days; with fewer it is yellow
    int m_boundaryForRedEmblem = 7;

    Subscription m_initialised, m_purchased;
};
