#pragma once

#include <limits>
#include <memory>
#include <vector>

#include "engine/core/Signal.h"
#include "game/shell/frontend/UIFrontEndScreen.h"

class EventOverviewPanel;
class GameDataPeriodicChallengeBase;
class ScrollArea;
class UIRect;

// All events that the player may look at, side by side.
class UIScreen_EventsOverview final : public UIFrontEndScreen {
public:
    using EventList = std::vector<std::shared_ptr<GameDataPeriodicChallengeBase>>;

    static void Describe(Fields<UIScreen_EventsOverview>& f);
    // In the server's order. Those that the player has outgrown are left out, or come last if they were entered lately.
    static EventList SortAndFilter(EventList events);

    void RefreshEvents();

    void Enter() override;
    void Exit() override;
    void Process(float fTimeStep) override;
    void OnApplicationResumed() override;

private:
    void RecheckExpiry();
    void ClearPanels();

    Ref<EventOverviewPanel> m_panelTemplate;
    Ref<UIRect> m_panelContainer;
    Ref<ScrollArea> m_scrollArea;  // around the container

    std::vector<Ref<EventOverviewPanel>> m_eventPanels;
    double m_nextExpiryAtRealtime = std::numeric_limits<float>::max();  // unscaled seconds since the start
    EventList m_challengeList;
    Subscription m_refreshed;
};
