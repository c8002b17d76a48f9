/*
 * Sizes the photo overlay to the photo and fills in its texts from the player's data. Setup does
 * this in one pass, so it has to run again when the size or the knight changes. A label or camera
 * that is not assigned is skipped.
 */
#include "game/screens/knight/photo/KnightPhotoOverlay.h"

#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/items/knight/KnightState.h"
#include "game/services/analytics/DDNADrivenOverlay.h"

void KnightPhotoOverlay::Describe(Fields<KnightPhotoOverlay>& f) {
    f.Base<Component>();
    FIELD(m_knightName);
    FIELD(m_knightLevel);
    FIELD(m_knightGearRating);
    FIELD(m_overlayCamera);
}

void KnightPhotoOverlay::Setup(int width, int height) {
    // Half the height, in whole numbers: 1080 gives 540, and so does 1081.
    if (m_overlayCamera) m_overlayCamera->orthographicSize = static_cast<float>(height / 2);
    UIRect::Of(Object()).SetSize(Vec2(width, height));

    const GameData& data = GameData::GetInstance();
    const GameDataPlayer& player = data.GetPlayerData();
    if (m_knightName) m_knightName->SetPlainText(Culture::ToUpper(player.GetKnightName()));
    if (m_knightLevel) m_knightLevel->SetText(std::to_string(player.GetCurrentLevel()));
    if (m_knightGearRating)
        m_knightGearRating->SetText(GameText::GetGearScoreString(data.GetMainKnightState()->CalcTotalGearScore()));
    // Hidden::Include also finds marks that are switched off, which is what lets them be activated
    // here.
    for (DDNADrivenOverlay* mark : Object().GetAllBelow<DDNADrivenOverlay>(Hidden::Include))
        mark->ActivateIfNecessary();
}
