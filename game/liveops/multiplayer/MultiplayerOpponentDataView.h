#pragma once

#include <memory>

#include "game/liveops/multiplayer/MultiplayerPVPStatsDataView.h"

class Image;
class Sprite;
struct MultiplayerOpponentData;

// A rival's card: who they are, what their wargear is worth in a duel, and what is at stake.
class MultiplayerOpponentDataView final : public MultiplayerPVPStatsDataView {
public:
    using OpponentPtr = std::shared_ptr<MultiplayerOpponentData>;

    static void Describe(Fields<MultiplayerOpponentDataView>& f);

    void Setup(OpponentPtr opponent);  // without one the card is empty and hidden
    void ToggleSelectable(bool selectable);
    void ToggleSelection(bool selected);
    const OpponentPtr& GetOpponentData() const { return m_opponentData; }
    bool GetSelectable() const { return m_selectable; }

private:
    Ref<TextLabel> m_displayNameField, m_playerIDField;
    Ref<TextLabel> m_opponentLevel, m_wargearRating, m_rankPoints;
    Ref<TextLabel> m_rankpointWin, m_rankpointLoss;
    Ref<Image> m_rankIcon, m_selectionBrackets;
    std::shared_ptr<Sprite> m_selectedBrackets, m_unselectedBrackets;
    Ref<SceneObject> m_selectedBackground, m_unselectedOverlay, m_selectedPulseObj;

    OpponentPtr m_opponentData;
    bool m_selectable = true;
};
