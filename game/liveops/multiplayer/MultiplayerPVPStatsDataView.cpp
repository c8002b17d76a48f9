#include "game/liveops/multiplayer/MultiplayerPVPStatsDataView.h"

#include <cmath>

#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/items/knight/KnightState.h"

void MultiplayerPVPStatsDataView::Describe(Fields<MultiplayerPVPStatsDataView>& f) {
    f.Base<Component>();
    FIELD(m_stat1Image).Required();
    FIELD(m_stat2Image).Required();
    FIELD(m_stat3Image).Required();
    FIELD(m_stat4Image).Required();
    FIELD(m_stat1Percent).Required();
    FIELD(m_stat2Percent).Required();
    FIELD(m_stat3Percent).Required();
    FIELD(m_stat4Percent).Required();
}

void MultiplayerPVPStatsDataView::UpdateStatsBars(const KnightState& knight) {
    constexpr float kPointsOfASum = 10;  // as the player reads it
    const KnightState::PVPStats sums = knight.GetPVPStatsPercentages();
    const KnightState::PVPStats spread = KnightState::GetPVPStatsSpread(sums);
    UIRect* const bars[] = {m_stat1Image, m_stat2Image, m_stat3Image, m_stat4Image};
    TextLabel* const texts[] = {m_stat1Percent, m_stat2Percent, m_stat3Percent, m_stat4Percent};
    float from = 0;
    for (size_t i = 0; i < sums.size(); ++i) {
        const float to = from + spread[i];
        bars[i]->SetAnchors({from, 0}, {to, 1});
        bars[i]->SetOffsets({}, {});
        texts[i]->SetText(std::to_string(std::lrint(sums[i] * kPointsOfASum)));
        from = to;
    }
}
