/*
 * Runs the screen after a lost mission: the reason, a tip, and the choice to revive, restart or
 * give up. Enter sets up the offer, and OnFrame keeps the advert button current. Reviving spends a
 * consumable. Without one the player is led to the shop, while a watched advert adds one, and both
 * ways come back to ReviveButtonPressed. Restarting and giving up first pass the reminder about
 * lost loot, which may take over and go ahead later. Each way out tells the game how the screen
 * was left and then calls OnExitScreen.
 */
#include "game/screens/mission/UIScreen_FailureScreen.h"

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/foundation/text/ZRTextCycler.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataAdvertising.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/gamedata/records/GameDataFailureTips.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/LevelManager.h"
#include "game/mission/score/ScoreData.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/presentation/audio/AudioFades.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/audio/ZRMusic.h"
#include "game/screens/mission/LostLootDisplay.h"
#include "game/screens/mission/UIDialog_InsufficientConsumables.h"
#include "game/screens/mission/UIDialog_LootReviveNag.h"
#include "game/services/adverts/AdvertPoint.h"
#include "game/services/adverts/UIAdButton.h"
#include "game/services/adverts/UIDialog_AdReward.h"
#include "game/services/adverts/ZRAdvertisingRewardedVideo.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/analytics/AnalyticsHelper.h"
#include "game/shell/widgets/UICharacterPortraits.h"
#include "game/shell/widgets/UICurrencyBar.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/UINavButton.h"

namespace failure_screen {

constexpr AdvertPoint kAdvert{.name = "FailureScreen_FreeRevive", .inMission = true};

// Shared by the count on display, the test for the first defeat and the spending, so they all read
// the same consumable. It has to exist in the game's data.
GameDataConsumable& Revives() { return *GameData::GetInstance().GetConsumables().Get(EConsumable::Revive); }

}  // namespace failure_screen

void UIScreen_FailureScreen::Describe(Fields<UIScreen_FailureScreen>& f) {
    f.Base<UIScreen>();
    FIELD(m_lostLootPanel).Required();
    FIELD(m_reasonLabel).Required();
    FIELD(m_dialoguePanel).Required();
    FIELD(m_dialogueText).Required();
    FIELD(m_dialogueImage).Required();
    FIELD(m_abortButton).Required();
    FIELD(m_restartButton).Required();
    FIELD(m_reviveButton).Required();
    FIELD(m_reviveButtonText);
    FIELD(m_reviveInfoTextCycler).Required();
    FIELD(m_firstFallNote);
    FIELD(m_lostLootDisplay).Required();
    FIELD(m_lootReviveNag).Required();
    FIELD(m_buyRevivesDialogDefinition);
    FIELD(m_videoAdButton).Required();
    OPERATION(ReviveButtonPressed);
    OPERATION(RestartButtonPressed);
    OPERATION(ContinueButtonPressed);
    OPERATION(DisplayAdvertDialog);
}

void UIScreen_FailureScreen::Enter() {
    UIScreen::Enter();
    if (UICurrencyBar* bar = UICurrencyBar::GetInstance()) bar->LockDisplay(false, false, false);  // after a new level
    const Game* game = Game::GetInstance();
    const LevelManager* level = game ? game->GetLevelManager() : nullptr;
    // Without a game or level the reason stays empty, and the text for a death is shown, as it is
    // for a level that gives no reason.
    const std::string reason = level ? level->GetFailureMessageID() : "";
    m_reasonLabel->SetText(GameText::Get(reason.empty() ? "STR_FAILURE_DEATH" : reason));
    ShowTip();

    const GameData& data = GameData::GetInstance();
    const bool allowed = data.IsReviveAllowed();
    ShowReviveOffer(allowed);
    // The first defeat teaches the revive. Whoever has none left must not be stuck here.
    const bool mustRevive =
        allowed && !data.GetPlayerData().HasUsedReviveBefore() && failure_screen::Revives().GetCount() > 0;
    // While the revive is being taught, both other ways out are blocked, which leaves the revive
    // button.
    m_restartButton->SetInteractable(!mustRevive);
    m_abortButton->SetInteractable(!mustRevive);
    SceneUtil::SetActive(m_firstFallNote, mustRevive);
    // The exchange sets the flag and returns its old value, so the sound plays once for these
    // results, even if the screen is entered again.
    if (!std::exchange(ScoreData::GetResults().m_fanfareWasPlayed, true))
        ZRAudio::Play("MissionFail", Object().Position());
    UpdateAdvertButton();
}

void UIScreen_FailureScreen::ShowTip() {
    GameDataFailureTips& tips = GameData::GetInstance().GetFailureTips();
    const std::string tip = GameText::ReplaceTokens(GameText::Get(tips.GetTip()));
    const UICharacterPortrait* speaker = UICharacterPortraits::GetInstance().FindById(tips.GetTipPortraitID());
    // A known speaker's name goes on a coloured line above the tip. Without a speaker the tip
    // stands alone, and the picture is not touched.
    m_dialogueText->SetText(
        speaker ? Culture::Format("<#FEBD06>{0}:</color>\n{1}", GameText::Get(speaker->m_nameStringID), tip) : tip);
    if (speaker) m_dialogueImage->SetSprite(speaker->m_portrait);
}

void UIScreen_FailureScreen::ShowReviveOffer(bool allowed) {
    constexpr float kHintWidth = 440;  // canvas units
    constexpr float kHintWidthBesideAdvert = 330;
    // Where reviving is not allowed, the loot counts as none. That hides its panel, centres the
    // tip and leaves the reminder nothing to list.
    m_lostLoot = allowed ? ScoreData::GetResults().m_loot : ItemList();
    m_hasLostLoot = !m_lostLoot.empty();
    m_reviveButton->Object().SetActive(allowed);
    m_reviveInfoTextCycler->Object().SetActive(allowed);
    m_lostLootPanel->SetActive(m_hasLostLoot);
    UIRect& tip = UIRect::Of(*m_dialoguePanel);
    // Only the horizontal position depends on the loot, and the height set in the scene is kept.
    tip.SetAnchoredPosition({m_hasLostLoot ? k_offsetDialogPanelX : k_centredDialogPanelX, tip.AnchoredPosition().y});

    // The advert needs all three: a revive that is allowed, the server's setting, which is off by
    // default, and a video that is ready.
    const bool advert = allowed && ServerSettingsInterface::GetBool("Gameplay.IsVideoAdFreeRevive", false) &&
                        ZRAdvertisingRewardedVideo::IsVideoAdvertAvailable();
    m_videoAdButton->Object().SetActive(advert);
    // What follows only dresses the offer, which is hidden by now if reviving is not allowed.
    if (!allowed) return;
    if (advert) m_videoAdButton->SetText(GameText::Get("STR_REVIVE"));
    // The hint gives up room when the advert button is shown, shrinking from 440 to 330 units.
    UIRect::Of(m_reviveInfoTextCycler->Object())
        .SetSize(Axis::Horizontal, advert ? kHintWidthBesideAdvert : kHintWidth);
    SetReviveInfoMessages();
    m_lostLootDisplay->Show(m_lostLoot);
    m_reviveCost = 1;
    m_reviveButton->SetHighlighted(true);
}

void UIScreen_FailureScreen::SetReviveInfoMessages() {
    // This also runs after a free revive is granted. Without clearing, the old count would go on
    // cycling beside the new one.
    m_reviveInfoTextCycler->ClearStrings();
    m_reviveInfoTextCycler->AddString(GameText::Get(m_hasLostLoot ? "STR_REVIVETORECOVER" : "STR_REVIVETOCONTINUE"));
    m_reviveInfoTextCycler->AddString(GameText::Format("STR_CURREVIVECOUNT", failure_screen::Revives().GetCount()));
}

void UIScreen_FailureScreen::OnFrame(float) { UpdateAdvertButton(); }

void UIScreen_FailureScreen::UpdateAdvertButton() {
    // An inactive button means that no advert was offered on Enter, and it stays that way here.
    if (!m_videoAdButton->Object().IsActive()) return;
    GameDataAdvertising& adverts = GameData::GetInstance().GetAdvertisingData();
    const bool available = adverts.IsFreeReviveAvailable();
    m_videoAdButton->SetAdActive(available);
    // While no free revive is available, the time left is renewed on each frame. Once one is
    // available, the line above makes the button active again by itself.
    if (!available) m_videoAdButton->UpdateTimer(adverts.GetFreeRevivesLeftTime());
}

// Reviving

void UIScreen_FailureScreen::ReviveButtonPressed() {
    GameDataConsumable& revives = failure_screen::Revives();
    Game* game = Game::GetInstance();
    // Reached from the button, the shop and the advert. The count is therefore read afresh each
    // time, and with none left the shop opens.
    if (revives.GetCount() <= 0) return GoToShop();
    // Tested before anything is spent, so no revive is lost when there is no game to go back to.
    if (!game) return;
    revives.Consume(m_reviveCost);
    ++ScoreData::GetResults().m_reviveCount;
    GameData::GetInstance().GetPlayerData().UseARevive();
    game->ExitUI(EExitUIType::Revive);
    OnExitScreen();
}

void UIScreen_FailureScreen::GoToShop() {
    UIDialog_InsufficientConsumables* shop = UIDialog_InsufficientConsumables::FindListed();
    if (!shop) return;
    ZRUIDialogManager::QueueDialog(shop, ZRUIDialogManager::BackgroundMode::Blur, 0);
    // The purchase ends in the same method as the button, which then finds a revive to spend. Both
    // references are tested, as the screen or the shop may be gone by the time the callback runs.
    shop->PopulatePanels(EConsumable::Revive, {}, [screen = Ref<UIScreen_FailureScreen>(this), shop = Ref(shop)] {
        if (shop) shop->Close();  // or it would cover the mission
        if (screen) screen->ReviveButtonPressed();
    });
}

void UIScreen_FailureScreen::WatchAdForFreeRevive() {
    failure_screen::kAdvert.ShowVideo(
        [screen = Ref<UIScreen_FailureScreen>(this)](bool isAllowReward) {
            // The revive is granted only if the reward was allowed and the screen still exists,
            // while the end of the video is recorded in either case.
            if (screen && isAllowReward) screen->GrantFreeRevive();
            failure_screen::kAdvert.RecordFinished(isAllowReward);
        },
        [] { failure_screen::kAdvert.RecordClosed(); });
}

void UIScreen_FailureScreen::GrantFreeRevive() {
    GameData& data = GameData::GetInstance();
    // The free revive is counted, added and put up for saving before the announcement, so it does
    // not depend on what the player does next.
    data.GetAdvertisingData().IncrementUsedFreeReviveCounter();
    data.GetConsumables().AddConsumables(EConsumable::Revive, 1);
    data.RequestSaveGame();
    SetReviveInfoMessages();
    // Closing the circle, ReviveButtonPressed spends the revive just added: a count of 0 rises to
    // 1 here and falls back to 0 there.
    UIDialog_AdReward::Announce(GameText::Format("STR_WATCH_VIDEO_COMPLETION_EVENT",
                                                 GameText::Get(failure_screen::Revives().GetNameStringId())),
                                [screen = Ref<UIScreen_FailureScreen>(this)] {
                                    if (screen) screen->ReviveButtonPressed();
                                });
    // The gift is reported as a transaction of one revive for 0 hard currency.
    ZRDeltaDNAProducts received;
    received.AddItem(AnalyticsHelper::CreateConsumableItem(EConsumable::Revive, 1));
    Analytics::GetCastedInstance().RecordEvent_Transaction(
        AnalyticsHelper::CreatePurchaseTransaction("Supersonic Ad", "supersonic_free_revive", ECurrencyType::Hard, 0,
                                                   received),
        false);
}

// Restarting and giving up

void UIScreen_FailureScreen::RestartButtonPressed() {
    // The restart runs from the callback of the check. That may come when the screen is gone, so
    // the reference is tested first.
    GameData::GetInstance().GetPlayerData().DoIntegrityCheckForMissionStart(
        [screen = Ref<UIScreen_FailureScreen>(this)] {
            if (screen) screen->RequestRestartMission();
        });
}

void UIScreen_FailureScreen::RequestRestartMission() {
    // False means that the reminder did not step in, so the restart goes ahead now. True means
    // that it took over, and goes on through goAhead if the player insists.
    if (!DoLootReviveNag(ELootNagFunction::Restart)) RestartMission();
}

void UIScreen_FailureScreen::RestartMission() {
    if (Game* game = Game::GetInstance()) game->ExitUI(EExitUIType::Restart);
    OnExitScreen();
}

void UIScreen_FailureScreen::ContinueButtonPressed() {
    if (!DoLootReviveNag(ELootNagFunction::Quit)) DoContinue();
}

void UIScreen_FailureScreen::DoContinue() {
    if (Game* game = Game::GetInstance()) game->ExitUI(EExitUIType::ExitToFE);
    OnExitScreen();
    Analytics::GetCastedInstance().RecordEvent_MissionAbandoned();
}

bool UIScreen_FailureScreen::DoLootReviveNag(ELootNagFunction function) {
    return UIDialog_LootReviveNag::Ask(
        *m_lootReviveNag, m_lostLoot,
        {.location = ELootNagLocation::FailureScreen, .function = function, .goAhead = [this, function] {
             // Calls the final steps and not the methods behind the buttons, which would ask the
             // same question again.
             function == ELootNagFunction::Restart ? RestartMission() : DoContinue();
         }});
}

void UIScreen_FailureScreen::OnExitScreen() {
    // Revive, restart and giving up all end here, so the loot is forgotten and the muffled sound
    // lifted whichever way is taken.
    m_lostLoot.clear();
    AudioFades::DisableLowPassFilters();
}
