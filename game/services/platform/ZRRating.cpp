/*
 * Remembers whether the player has rated the game or declined to, and queues or withdraws the
 * dialog that asks. Answers are written to the saved settings, followed by a request to save; the
 * members hold copies that Init reads when GetInstance makes the object.
 */
#include "game/services/platform/ZRRating.h"

#include <memory>

#include "engine/core/PerRun.h"
#include "game/foundation/data/SaturatingAdd.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/services/platform/ReviewPage.h"
#include "game/ui/dialogs/ZRUIDialogBase.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"

namespace rating {

struct Holder {
    std::unique_ptr<ZRRating> m_instance;
};

// Fetched at each use and not kept, so that a write reaches the settings that GameData has now.
GameDataSettings& Settings() { return GameData::GetInstance().GetSettings(); }
ZRUIDialogBase* Dialog() { return ZRUIDialogManager::GetListedDialog("UIDialog_ReviewGame"); }

}  // namespace rating

ZRRating& ZRRating::GetInstance() {
    auto& instance = PerRun<rating::Holder>().m_instance;
    if (!instance) {
        instance = std::make_unique<ZRRating>();
        instance->Init();
    }
    return *instance;
}

void ZRRating::Init() {
    m_userHasRated = rating::Settings().PlayerHasRatedGameBefore;
    m_userHasRefusedToRateCount = rating::Settings().PlayerDeclinedToRateGameCount;
}

void ZRRating::ShowRatingDialog(float delay) {
    ZRUIDialogManager::QueueDialog(rating::Dialog(), ZRUIDialogManager::BackgroundMode::Blur, delay);
}

// A dialog that is already open stays, so it does not vanish under the player's hand.
void ZRRating::CancelRatingDialog() {
    if (const ZRUIDialogBase* dialog = rating::Dialog()) ZRUIDialogManager::WithdrawUnlessOpen(*dialog);
}

// Asking for the page counts as having rated, as nothing comes back here to tell whether a review
// was written.
void ZRRating::GoToAppStorePageToRate() {
    SetUserHasRated();
    if (ReviewPage::Exists()) ReviewPage::Instance().Open();
}

void ZRRating::SetUserHasRated() {
    m_userHasRated = rating::Settings().PlayerHasRatedGameBefore = true;
    rating::Settings().MissionCompletedCountSinceLastReviewGameDialogPrompted = 0;  // or each mission would ask again
    GameData::GetInstance().RequestSaveGame();
}

void ZRRating::OnUserDeclinedToRate() {
    // Of the settings' own count: another saved game may have been loaded since.
    int& count = rating::Settings().PlayerDeclinedToRateGameCount;
    // Member and setting end up equal: with 0 in the member and 3 in a newly loaded game, both
    // become 4.
    m_userHasRefusedToRateCount = count = SaturatingAdd(count, 1);
    rating::Settings().MissionCompletedCountSinceLastReviewGameDialogPrompted = 0;
    GameData::GetInstance().RequestSaveGame();
}

// Sets only the lasting refusal; the count of refusals and the count of missions stay as they are.
void ZRRating::OnUserDeclinedToRateForever() {
    rating::Settings().PlayerDeclinedToRateGameForever = true;
    GameData::GetInstance().RequestSaveGame();
}
