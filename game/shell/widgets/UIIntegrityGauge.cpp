/*
 * Fills and tints a ring from the player's structural integrity in every frame, and requests the
 * repair dialog when asked.
 */
#include "game/shell/widgets/UIIntegrityGauge.h"

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"

void UIIntegrityGauge::Describe(Fields<UIIntegrityGauge>& f) {
    f.Base<Component>();
    FIELD(m_ring);
    FIELD(m_colors);
    OPERATION(ShowRepairs);
}

void UIIntegrityGauge::ShowRepairs() {
    UIActions::RequestDialog(ZRUIDialogManager::GetListedDialog("UIDialog_RepairKnight"));
}

void UIIntegrityGauge::OnFrame(float) {
    if (!m_ring) return;
    // One reading serves both the fill and the gradient, so the length of the ring and its colour
    // cannot disagree.
    const float integrity = GameData::GetInstance().GetPlayerData().GetStructuralIntegrity();
    m_ring->SetFillAmount(integrity);
    m_ring->SetColor(m_colors.Evaluate(integrity));
}
