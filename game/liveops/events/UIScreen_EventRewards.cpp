#include "game/liveops/events/UIScreen_EventRewards.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/liveops/events/EventBanner.h"
#include "game/liveops/events/PeriodicChallengeRewardTierBar.h"
#include "game/online/facade/BackEnd.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/widgets/UICurrencyBar.h"
#include "game/ui/actions/UIActions.h"

void UIScreen_EventRewards::Describe(Fields<UIScreen_EventRewards>& f) {
    f.Base<UIFrontEndScreen>();
    FIELD(m_title).Required();
    FIELD(m_tierBar).Required();
    FIELD(m_banner).Required();
    FIELD(m_eventIcon).Required();
}

void UIScreen_EventRewards::Enter() {
    UIFrontEndScreen::Enter();
    m_bResetKnightOnExit = false;
    m_periodicChallengeData = GameDataPeriodicChallengeBase::GetActive();
    if (!m_periodicChallengeData) return;
    m_tierBar->Init(*m_periodicChallengeData, true);
    m_title->SetText(m_periodicChallengeData->GetFormattedEventName());
    EventBanner::ShowPicture(*m_banner, *m_periodicChallengeData);
    EventBanner::ShowIcon(*m_eventIcon, *m_periodicChallengeData);
}

bool UIScreen_EventRewards::CheckEventIsStillActive() const {
    return m_periodicChallengeData && m_periodicChallengeData->IsChallengeEnterable();
}

void UIScreen_EventRewards::Process(float fTimeStep) {
    UIFrontEndScreen::Process(fTimeStep);
    if (GetState() != ZRUIScreenState::Active || BackEnd::IsTimeOnItsWay()) return;
    if (CheckEventIsStillActive() || m_bResetKnightOnExit) return;
    m_bResetKnightOnExit = true;
    UIActions::GoBackToScreen("Home");
}

void UIScreen_EventRewards::Exit() {
    UIFrontEndScreen::Exit();
    if (!m_bResetKnightOnExit) return;
    // The event's page leaves both to this one: a lent knight, and the bar that is shut for him.
    UICurrencyBar::EnableButtons(true);
    if (FrontEnd* frontEnd = FrontEnd::GetInstance()) frontEnd->SetupKnight(FEKnightLocation::Default, nullptr, true);
}
