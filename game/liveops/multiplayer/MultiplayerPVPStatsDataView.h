#pragma once

#include "engine/scene/Component.h"

class KnightState;
class TextLabel;
class UIRect;

// What a knight's wargear is worth in a duel, as one bar of four parts: damage, protection, fury gained, and fury
// withheld.
class MultiplayerPVPStatsDataView : public Component {
public:
    static void Describe(Fields<MultiplayerPVPStatsDataView>& f);

    void UpdateStatsBars(const KnightState& knight);

private:
    Ref<UIRect> m_stat1Image, m_stat2Image, m_stat3Image, m_stat4Image;
    Ref<TextLabel> m_stat1Percent, m_stat2Percent, m_stat3Percent, m_stat4Percent;
};
