/*
 * Holds the behaviour of several small dialogs: one that clears the current intervention as it
 * closes, a request to rate the game built on it, a plain text and a taken photo. The rating
 * dialog loads its pictures on opening and lets go of them on closing, and each of its answers is
 * reported to ZRRating before the dialog closes.
 */
#include "game/shell/dialogs/UIGeneralDialogs.h"

#include "engine/assets/Assets.h"
#include "engine/canvas/RawImage.h"
#include "engine/data/Fields.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/liveops/guidance/ZRInterventionSystem.h"
#include "game/services/platform/ZRRating.h"

namespace general_dialogs {

// Checks the image first, so that no texture is loaded without a place to show it.
void ShowPicture(RawImage* image, std::string_view path) {
    if (image) image->SetTexture(Assets::Load<Texture>(path));
}

}  // namespace general_dialogs

void UIDialog_Intervention::Describe(Fields<UIDialog_Intervention>& f) {
    f.Base<ZRUIDialogBase>();
    OPERATION(CloseAndClearIntervention);
}

void UIDialog_Intervention::CloseAndClearIntervention() {
    ZRInterventionSystem::ClearIntervention();
    // Close is virtual, so a rating dialog closed this way also drops its pictures.
    Close();
}

void UIDialog_ReviewGame::Describe(Fields<UIDialog_ReviewGame>& f) {
    f.Base<UIDialog_Intervention>();
    FIELD(m_leftKnightImg);
    FIELD(m_middleKnightImg);
    FIELD(m_righttKnightImg);
    FIELD(m_rateNeverButton);
    OPERATION(OnPressedYes);
    OPERATION(OnPressedNo);
    OPERATION(OnPressedNever);
}

void UIDialog_ReviewGame::Open() {
    UIDialog_Intervention::Open();
    general_dialogs::ShowPicture(m_leftKnightImg, "Offer_Assets/Rate_game_knightL");
    general_dialogs::ShowPicture(m_middleKnightImg, "Offer_Assets/Rate_game_knightMid");
    general_dialogs::ShowPicture(m_righttKnightImg, "Offer_Assets/Rate_game_knightR");
    // The button to refuse for good appears once the count of refusals reaches the limit: with a
    // limit of 2 it is hidden at 0 and 1 and shown from 2 on.
    SceneUtil::SetActive(m_rateNeverButton, GameData::GetInstance().GetSettings().PlayerDeclinedToRateGameCount >=
                                                CoreValues::Get().ReviewGame.MaxShowCountWithoutNeverOption);
}

void UIDialog_ReviewGame::Close() {
    UIDialog_Intervention::Close();
    // Runs on every way out that goes through Close, so the images do not hold the textures while
    // the dialog is shut.
    for (RawImage* image : {m_leftKnightImg, m_middleKnightImg, m_righttKnightImg})
        if (image) image->SetTexture(nullptr);
}

void UIDialog_ReviewGame::OnPressedYes() {
    ZRRating::GetInstance().GoToAppStorePageToRate();
    Close();
}

void UIDialog_ReviewGame::OnPressedNo() {
    ZRRating::GetInstance().OnUserDeclinedToRate();
    Close();
}

void UIDialog_ReviewGame::OnPressedNever() {
    ZRRating::GetInstance().OnUserDeclinedToRateForever();
    Close();
}

void UIDialog_Info::Describe(Fields<UIDialog_Info>& f) {
    f.Base<ZRUIDialogBase>();
    FIELD(m_descriptionText);
}

void UIDialog_Info::SetUp(std::string_view stringID) {
    // The ID is not kept, so the text stays as looked up here until the next call.
    if (m_descriptionText) m_descriptionText->SetText(GameText::Get(stringID));
}

void UIDialog_TakenPhoto::Describe(Fields<UIDialog_TakenPhoto>& f) {
    f.Base<ZRUIDialogBase>();
    FIELD(m_photoImage);
    OPERATION(SavePhoto);
    OPERATION(PostPhoto_Facebook);
    OPERATION(PostPhoto_Twitter);
}

void UIDialog_TakenPhoto::SetPhotoImage(std::shared_ptr<Texture> photo) {
    // The caller's share of the photo is moved into the image and the dialog keeps none. Without
    // an image, that share ends with this call.
    if (m_photoImage) m_photoImage->SetTexture(std::move(photo));
}
