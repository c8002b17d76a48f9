#include "game/liveops/multiplayer/MultiplayerOpponentDataView.h"

#include <fmt/format.h>

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/online/calls/MultiplayerReplies.h"
#include "game/shell/widgets/UIIcons.h"

void MultiplayerOpponentDataView::Describe(Fields<MultiplayerOpponentDataView>& f) {
    f.Base<MultiplayerPVPStatsDataView>();
    FIELD(m_displayNameField).Required();
    FIELD(m_playerIDField);
    FIELD(m_opponentLevel).Required();
    FIELD(m_wargearRating).Required();
    FIELD(m_rankPoints).Required();
    FIELD(m_rankpointWin).Required();
    FIELD(m_rankpointLoss).Required();
    FIELD(m_rankIcon).Required();
    FIELD(m_selectionBrackets);
    FIELD(m_selectedBrackets);
    FIELD(m_unselectedBrackets);
    FIELD(m_selectedBackground);
    FIELD(m_unselectedOverlay);
    FIELD(m_selectedPulseObj);
}

void MultiplayerOpponentDataView::Setup(OpponentPtr opponent) {
    m_opponentData = std::move(opponent);
    Object().SetActive(m_opponentData != nullptr);
    if (!m_opponentData) return;
    const MultiplayerOpponentData& rival = *m_opponentData;
    m_displayNameField->SetPlainText(rival.KnightName);
    m_opponentLevel->SetText(std::to_string(rival.KnightLevel));
    m_wargearRating->SetText(GameText::GetGearScoreString(rival.WargearRating));
    m_rankPoints->SetText(fmt::format("{}: {}", GameText::Get("STR_MP_RANK_POINTS"), rival.RankPoints));
    m_rankIcon->SetSprite(UIIcons::GetInstance().GetMultiplayerRankIcon(rival.Rank - 1));
    if (rival.m_knightState) UpdateStatsBars(*rival.m_knightState);
    m_rankpointWin->SetText(fmt::format("{}<#0099ff> +{}", GameText::Get("STR_WIN"), rival.RankpointWin));
    m_rankpointLoss->SetText(fmt::format("{} {}", GameText::Get("STR_LOSE"), rival.RankpointLoss));
    if (m_playerIDField) m_playerIDField->Object().SetActive(false);
    ToggleSelectable(true);
}

void MultiplayerOpponentDataView::ToggleSelectable(bool selectable) {
    constexpr float kFaded = 0.3f;
    m_selectable = selectable;
    CanvasGroup* group = Object().Get<CanvasGroup>();
    if (!group) return;
    group->SetAlpha(selectable ? 1 : kFaded);
    group->SetInteractable(selectable);
}

void MultiplayerOpponentDataView::ToggleSelection(bool selected) {
    if (m_selectionBrackets) m_selectionBrackets->SetSprite(selected ? m_selectedBrackets : m_unselectedBrackets);
    SceneUtil::SetActive(m_selectedPulseObj, selected);
    SceneUtil::SetActive(m_selectedBackground, selected);
    SceneUtil::SetActive(m_unselectedOverlay, !selected);
}
