#include "game/liveops/events/UIScreen_EventsOverview.h"

#include <algorithm>

#include "engine/canvas/UIRect.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/widgets/ScrollArea.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/liveops/events/EventOverviewPanel.h"
#include "game/liveops/events/PeriodicChallengeCollection.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/screens/ZRUIScreenManager.h"

void UIScreen_EventsOverview::Describe(Fields<UIScreen_EventsOverview>& f) {
    f.Base<UIFrontEndScreen>();
    FIELD(m_panelTemplate).Required();
    FIELD(m_panelContainer).Required();
    FIELD(m_scrollArea);
    OPERATION(RefreshEvents);
}

void UIScreen_EventsOverview::Enter() {
    RefreshEvents();
    m_refreshed =
        GameData::GetInstance().GetPeriodicChallengeCollection().SubscribeToPCRefreshed([this] { RefreshEvents(); });
    UIFrontEndScreen::Enter();
}

void UIScreen_EventsOverview::Exit() {
    ClearPanels();
    PeriodicChallengeCollection::UnSubscribeFromPCRefreshed(m_refreshed);
    UIFrontEndScreen::Exit();
}

UIScreen_EventsOverview::EventList UIScreen_EventsOverview::SortAndFilter(EventList events) {
    constexpr int kLatelyEntered = 3;  // occurrences before the present one
    const int playerLevel = GameData::GetInstance().GetPlayerData().GetCurrentLevel();
    const auto order = [](const auto& event) {
        return event->GetChallengeData()->m_ChallengeDef.ChallengeListSortOrder;
    };
    std::erase_if(events, [](const auto& event) { return !event->GetChallengeData(); });
    std::ranges::stable_sort(events, {}, order);

    EventList shown, outgrown;
    for (auto& event : events) {
        if (event->GetChallengeData()->m_ChallengeDef.MaxLevel >= playerLevel) {
            if (event->GetSpecialType() != PeriodicChallengeSpecialType::Multiplayer) shown.push_back(std::move(event));
        } else if (event->WasRecentlyEntered(kLatelyEntered)) {
            outgrown.push_back(std::move(event));
        }
    }
    std::ranges::move(outgrown, std::back_inserter(shown));
    return shown;
}

void UIScreen_EventsOverview::RefreshEvents() {
    constexpr size_t kFewestThatScroll = 3;
    RecheckExpiry();
    ClearPanels();
    m_challengeList = SortAndFilter(GameData::GetInstance().GetPeriodicChallengeCollection().GetChallengeList());
    m_panelTemplate->Object().SetActive(false);
    for (const auto& event : m_challengeList) {
        EventOverviewPanel& panel = CopyOf(*m_panelTemplate, {.parent = &m_panelContainer->Object()});
        panel.Object().SetName("EventOverViewPanel_" + event->GetChallengeID());
        panel.Object().SetActive(true);
        panel.Setup(event, EventOverviewPanel::StateOf(*event));
        m_eventPanels.push_back(&panel);
    }
    const bool scrolls = m_eventPanels.size() >= kFewestThatScroll;
    const float edge = scrolls ? 0 : 0.5f;
    m_panelContainer->SetAnchors({edge, 0.5f}, {edge, 0.5f});
    m_panelContainer->SetPivot({edge, 0.5f});
    m_panelContainer->SetAnchoredPosition({0, 0});
    if (m_scrollArea) m_scrollArea->SetHorizontal(scrolls);
}

void UIScreen_EventsOverview::RecheckExpiry() {
    m_nextExpiryAtRealtime = std::numeric_limits<float>::max();
    for (const auto& event : GameData::GetInstance().GetPeriodicChallengeCollection().GetChallengeList()) {
        const PeriodicChallengeData* data = event->GetChallengeData();
        const float left = static_cast<float>(event->TimeRemaining().TotalSeconds());
        if (data && data->m_ChallengeState.Active && left > 0)
            m_nextExpiryAtRealtime = std::min(m_nextExpiryAtRealtime, Time::UnscaledNow() + left);
    }
}

void UIScreen_EventsOverview::ClearPanels() {
    for (const auto& panel : std::exchange(m_eventPanels, {}))
        if (panel) panel->Object().DestroyNow();
}

void UIScreen_EventsOverview::Process(float fTimeStep) {
    if (m_challengeList.empty()) {
        if (GetState() == ZRUIScreenState::Active) UIActions::GoToPreviousScreen();
    } else if (Time::UnscaledNow() >= m_nextExpiryAtRealtime) {
        RefreshEvents();
    }
    UIFrontEndScreen::Process(fTimeStep);
}

void UIScreen_EventsOverview::OnApplicationResumed() {
    if (GetState() == ZRUIScreenState::Active) UIActions::GoBackToScreen("Home");
}
