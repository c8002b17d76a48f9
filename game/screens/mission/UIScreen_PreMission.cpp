#include "game/screens/mission/UIScreen_PreMission.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/SharedRandom.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/foundation/text/ZRTextCycler.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevelling.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/items/Inventory.h"
#include "game/mission/host/Game.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/screens/mission/UIConsumablePanel.h"
#include "game/screens/mission/UIDialog_InsufficientConsumables.h"
#include "game/services/adverts/AdvertPoint.h"
#include "game/services/adverts/AdvertisingData.h"
#include "game/services/adverts/UIDialog_AdReward.h"
#include "game/services/adverts/ZRAdvertisingRewardedVideo.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/analytics/AnalyticsHelper.h"
#include "game/shell/boot/LoadingScreen.h"
#include "game/shell/boot/LoadingScreenContent.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"

namespace pre_mission {

constexpr AdvertPoint kAdvert{.name = "PreMission_FreeBlessing", .inMission = true};
constexpr EConsumable kBoosts[] = {EConsumable::BoostXP, EConsumable::BoostLoot, EConsumable::BoostCurrency,
                                   EConsumable::BoostKnight};

bool IsOwned(EConsumable type) { return GameData::GetInstance().GetConsumables().Get(type)->GetCount() > 0; }

// At the last level there is nothing left to learn, and a full armoury takes no loot.
bool IsOfUse(EConsumable type) {
    GameData& data = GameData::GetInstance();
    if (type == EConsumable::BoostXP)
        return data.GetPlayerData().GetCurrentLevel() < GameDataLevelling::k_iPlayerLevelCap;
    if (type == EConsumable::BoostLoot)
        return data.GetInventory().UpdateAndCheckLimitStatus(Inventory::LimitStatus::Hard);
    return true;
}

bool IsLacking(EConsumable type) { return !IsOwned(type) && IsOfUse(type); }

// Or they would be spent for nothing.
void LeaveUselessBlessings() {
    for (EConsumable boost : kBoosts) {
        GameDataConsumable* record = GameData::GetInstance().GetConsumables().Get(boost);
        if (record->IsToggledOn() && !IsOfUse(boost)) record->ToggleOnOff();
    }
}

bool AreBlessingsAvailable() {
    const GameData& data = GameData::GetInstance();
    return data.IsFeatureUnlocked(FeatureAccess::Consumables) && !data.IsPeriodicChallengeActive();
}

}  // namespace pre_mission

void UIScreen_PreMission::Describe(Fields<UIScreen_PreMission>& f) {
    f.Base<UIScreen>();
    FIELD(m_ConsumablesRoot).Required();
    FIELD(m_InfoLabel).Required();
    FIELD(m_ConsumablePanels).Required();
    FIELD(m_LoadingScreenContent).Required();
    FIELD(m_InfoTextCycler).Required();
    FIELD(m_buttonBlocker).Required();
}

void UIScreen_PreMission::Enter() {
    PrepareLoadingScreenContent();
    m_needToUnmuteSounds = true;
    const bool available = pre_mission::AreBlessingsAvailable();
    GameDataConsumables& stock = GameData::GetInstance().GetConsumables();
    if (available)
        stock.ToggleOnAllConsumables();
    else
        stock.ToggleOffAllConsumables();
    pre_mission::LeaveUselessBlessings();
    for (UIConsumablePanel* panel : m_ConsumablePanels) {
        panel->SetPreviouslyActive(false);
        panel->Refresh();
        panel->SetInteractible(pre_mission::IsOfUse(panel->GetConsumableType()));
    }
    m_consumeBlessingsTimer = 0;
    m_buttonBlocker->SetActive(false);
    m_adRandomBlessings.clear();
    if (available) OfferFreeBlessings();
    m_ConsumablesRoot->SetActive(available);
    ListBlessings();
    m_ActiveLoadingScreenContent->ShowVideoAdButton(!m_adRandomBlessings.empty() &&
                                                    ZRAdvertisingRewardedVideo::IsVideoAdvertAvailable());
    m_ActiveLoadingScreenContent->SetVideoAdButtonCallback([screen = Ref(this)] {
        if (screen) screen->DisplayAdvertDialog();
    });
}

void UIScreen_PreMission::PrepareLoadingScreenContent() {
    m_LoadingScreenContent->Object().SetActive(false);
    m_ActiveLoadingScreenContent = m_LoadingScreenContent;
    if (LoadingScreen* loading = LoadingScreen::GetInstance()) {
        m_ActiveLoadingScreenContent = loading->GetContent();
        loading->SwitchToMainUILayer();
    } else {
        m_LoadingScreenContent->SetUpForLevel();
    }
    m_ActiveLoadingScreenContent->SwitchToMainUILayer();
    m_ActiveLoadingScreenContent->Object().SetActive(true);
}

void UIScreen_PreMission::OfferFreeBlessings() {
    for (EConsumable boost : pre_mission::kBoosts)
        if (pre_mission::IsLacking(boost)) m_adRandomBlessings.push_back(boost);
    m_adBlessingsReceived = 0;
}

void UIScreen_PreMission::ListBlessings() {
    m_InfoTextCycler->ClearStrings();
    for (const UIConsumablePanel* panel : m_ConsumablePanels) {
        const EConsumable type = panel->GetConsumableType();
        const GameDataConsumable* record = GameData::GetInstance().GetConsumables().Get(type);
        if (type == EConsumable::Revive || !record) continue;
        m_InfoTextCycler->AddString(
            fmt::format("{}: {}", GameText::Get(record->GetNameStringId()), GameText::Get(record->GetDescStringId())));
    }
}

void UIScreen_PreMission::Process(float fTimeStep) {
    LoadingScreenContent* content = m_ActiveLoadingScreenContent;
    if (!content) return;
    const bool isInFront = GetState() == ZRUIScreenState::Active && !ZRUIDialogManager::IsDialogActiveOrQueued();
    if (isInFront && !content->IsAnimActive() && m_consumeBlessingsTimer == 0) ShowArrivals();
    UIScreen::Process(fTimeStep);
    if (!isInFront) return;  // no mission begins behind a dialog
    if (m_consumeBlessingsTimer > 0) {
        m_consumeBlessingsTimer -= Time::UnscaledDelta();
        if (m_consumeBlessingsTimer <= 0) ContinueButtonPressed();
    } else if (content->WasContinueButtonPressed() && !ZRAdvertisingRewardedVideo::IsVideoPlaying()) {
        Consume();
    }
}

void UIScreen_PreMission::ShowArrivals() {
    // First the sounds: the blessings that light up at once are to be heard.
    if (m_needToUnmuteSounds && GameData::GetInstance().GetSettings().SfxVolume != 0) {
        m_needToUnmuteSounds = false;
        ZRAudio::MuteSoundEffects(false);
    }
    bool anyArrived = false;
    for (UIConsumablePanel* panel : m_ConsumablePanels) {
        panel->RefreshIfNeeded();
        anyArrived |= panel->TriggerActivateFXIfNeeded();
    }
    if (anyArrived) ZRAudio::Play2D(k_blessingUpAudioID);
}

void UIScreen_PreMission::Consume() {
    GameData::GetInstance().GetConsumables().OnMissionStart();
    bool anyConsumed = false;
    for (UIConsumablePanel* panel : m_ConsumablePanels) {
        panel->SetInteractible(false);
        anyConsumed |= panel->TriggerConsumeBlessingAnimIfNeeded();
    }
    if (!anyConsumed) return ContinueButtonPressed();
    m_consumeBlessingsTimer = k_consumeBlessingsTimerDuration;
    m_buttonBlocker->SetActive(true);
    ZRAudio::Play2D(k_blessingConsumedAudioID);
}

void UIScreen_PreMission::ContinueButtonPressed() {
    m_ActiveLoadingScreenContent->Continue();
    if (Game* game = Game::GetInstance()) game->ExitUI(EExitUIType::Resume);
    Analytics::GetCastedInstance().RecordEvent_BlessingUsed();
}

// The shop

void UIScreen_PreMission::GoToShop(EConsumable type) {
    UIDialog_InsufficientConsumables* shop = UIDialog_InsufficientConsumables::FindListed();
    if (!shop) return;
    ZRUIDialogManager::QueueDialog(shop, ZRUIDialogManager::BackgroundMode::Blur, 0);
    shop->PopulatePanels(type, [screen = Ref(this)] {
        if (screen) screen->PurchaseSuccessful();
    });
}

void UIScreen_PreMission::PurchaseSuccessful() {
    RefreshPanels();
    if (HasAllConsumables() && m_ActiveLoadingScreenContent) m_ActiveLoadingScreenContent->ShowVideoAdButton(false);
}

bool UIScreen_PreMission::HasAllConsumables() {
    return std::ranges::none_of(pre_mission::kBoosts, pre_mission::IsLacking);
}

void UIScreen_PreMission::RefreshPanels() {
    pre_mission::LeaveUselessBlessings();  // a bundle lights up all that it holds
    for (UIConsumablePanel* panel : m_ConsumablePanels) panel->Refresh();
}

// A blessing for a video

void UIScreen_PreMission::WatchAdForFreeBlessing() {
    const Game* game = Game::GetInstance();
    if (!game || (game->GetState() != Game::EState::PreMission && game->GetState() != Game::EState::PreMissionTutorial))
        return;
    pre_mission::kAdvert.ShowVideo(
        [screen = Ref(this)](bool isAllowReward) {
            if (screen) screen->FinishedWatchingAd(isAllowReward);
        },
        ClosedVideoAd);
}

void UIScreen_PreMission::FinishedWatchingAd(bool isAllowReward) {
    if (isAllowReward && !m_adRandomBlessings.empty()) GrantRandomBlessing();
    pre_mission::kAdvert.RecordFinished(isAllowReward);
}

void UIScreen_PreMission::ClosedVideoAd() { pre_mission::kAdvert.RecordClosed(); }

void UIScreen_PreMission::GrantRandomBlessing() {
    const auto drawn =
        m_adRandomBlessings.begin() + SharedRandom::Range(0, static_cast<int>(m_adRandomBlessings.size()));
    const EConsumable blessing = *drawn;
    m_adRandomBlessings.erase(drawn);
    ++m_adBlessingsReceived;
    GameDataConsumables& stock = GameData::GetInstance().GetConsumables();
    stock.AddConsumables(blessing, 1);
    GameData::GetInstance().RequestSaveGame();
    RefreshPanels();
    if (m_ActiveLoadingScreenContent &&
        (m_adRandomBlessings.empty() || m_adBlessingsReceived >= AdvertisingData::Get().RandomBlessingsPerMission))
        m_ActiveLoadingScreenContent->ShowVideoAdButton(false);
    UIDialog_AdReward::Announce(
        GameText::Format("STR_WATCH_VIDEO_COMPLETION_BLESSING", GameText::Get(stock.Get(blessing)->GetNameStringId())));

    ZRDeltaDNAProducts received;
    received.AddItem(AnalyticsHelper::CreateConsumableItem(blessing, 1));
    Analytics::GetCastedInstance().RecordEvent_Transaction(
        AnalyticsHelper::CreatePurchaseTransaction("Supersonic Ad", "supersonic_free_revive", ECurrencyType::Hard, 0,
                                                   received),
        false);
}
