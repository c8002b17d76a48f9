#include "game/liveops/multiplayer/LeaderboardPanel.h"

#include <algorithm>

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/LayoutGroups.h"
#include "engine/canvas/UIRect.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/ScrollArea.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/liveops/events/PeriodicChallengeData.h"
#include "game/liveops/multiplayer/LeaderboardEntry.h"
#include "game/online/facade/BackEnd.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/ui/dialogs/ZRUIDialogBase.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/UINavButton.h"

void LeaderboardPanel::Describe(Fields<LeaderboardPanel>& f) {
    f.Base<Component>();
    FIELD(m_allowViewKnightProfile);
    FIELD(m_leaderboardEntry).Required();
    FIELD(m_leaderboardEntryParent);
    FIELD(m_viewTabButtons);
    FIELD(m_NoDataMessage).Required();
    FIELD(m_NumRows);
    FIELD(m_ScrollRect).Required();
    FIELD(m_Grid).Required();
    FIELD(m_CanvasGroup).Required();
    FIELD(m_profileErrorDialogDef);
    OPERATION(SwitchView);
}

void LeaderboardPanel::OnCreated() { m_leaderboardEntry->Object().SetActive(false); }

void LeaderboardPanel::Refresh(std::string_view leaderboardID, std::string_view partitionName,
                               std::string_view partitionKey, LeaderboardView view, bool requestDataNow) {
    m_profileRequest.Forget();
    const bool isSame = leaderboardID == m_currentLeaderboard && partitionName == m_currentPartitionName &&
                        partitionKey == m_currentPartitionKey;
    const bool keepsView = view == LeaderboardView::Default;
    if (!keepsView) m_selectedView = view;
    if (keepsView || !isSame || !m_hasData) {
        ClearLeaderboardEntries();
        m_noScorePosted = false;
    }
    HideErrorAndProgressInfo();
    SetTabBtnSelected(m_selectedView);
    m_currentLeaderboard = leaderboardID;
    m_currentPartitionName = partitionName;
    m_currentPartitionKey = partitionKey;
    m_leaderboardEntry->Object().SetActive(false);
    if (requestDataNow) RequestRows();
}

void LeaderboardPanel::RefreshEvent(std::string_view eventsLeaderboardID, bool requestDataNow) {
    const LeaderboardAddress address(eventsLeaderboardID);
    Refresh(address.board, address.partitionName, address.partitionKey, LeaderboardView::Default, requestDataNow);
}

void LeaderboardPanel::RefreshView(LeaderboardView view) {
    if (view == m_selectedView) return;
    if (view != LeaderboardView::Default) {
        ClearLeaderboardEntries();
        m_selectedView = view;
    }
    HideErrorAndProgressInfo();
    SetTabBtnSelected(m_selectedView);
    RequestRows();
}

void LeaderboardPanel::SwitchView(std::string_view viewName) {
    const std::optional<LeaderboardView> view = EnumFromName<LeaderboardView>(viewName);
    if (view && view != LeaderboardView::Default) RefreshView(*view);
}

void LeaderboardPanel::RequestRows() {
    BackEnd* backEnd = BackEnd::IfLoggedIn();
    if (!backEnd) return;
    backEnd->RequestLeaderboardData(m_currentLeaderboard, m_currentPartitionName, m_currentPartitionKey, m_NumRows,
                                    m_selectedView, [panel = Ref(this)](const LeaderboardUsers& users) {
                                        if (panel) panel->OnLeaderboardDataRecieved(users);
                                    });
}

void LeaderboardPanel::Reset() {
    HideErrorAndProgressInfo();
    ClearLeaderboardEntries();
}

// The rows

void LeaderboardPanel::OnLeaderboardDataRecieved(const LeaderboardUsers& users) {
    HideErrorAndProgressInfo();
    ClearLeaderboardEntries();
    for (const LeaderboardUser& user : users) CreateLeaderboardEntry(user);
    m_ScrollRect->StopMovement();
    UIRect::Of(m_Grid->Object())
        .SetSize(Axis::Vertical, m_Grid->CellSize().y * static_cast<float>(m_leaderboardEntries.size()));

    const int own = static_cast<int>(std::ranges::find(users, true, &LeaderboardUser::bIsLocalPlayer) - users.begin());
    const bool isListed = own < std::ssize(users);
    if (!users.empty()) FocusOnRow(isListed && m_selectedView != LeaderboardView::Global ? own : 0);
    m_hasData = !users.empty();
    m_noScorePosted = users.empty() && m_selectedView == LeaderboardView::MyScore;
    if (users.empty()) ShowNoDataMessage();
    SetTransparency(0);
}

void LeaderboardPanel::CreateLeaderboardEntry(const LeaderboardUser& user) {
    SceneObject& parent = m_leaderboardEntryParent ? *m_leaderboardEntryParent : Object();
    if (m_unusedLeaderboardEntries.empty())
        m_unusedLeaderboardEntries.push_back(&CopyOf(*m_leaderboardEntry, {.parent = &parent}));
    LeaderboardEntry& entry = *m_unusedLeaderboardEntries.back();
    m_unusedLeaderboardEntries.pop_back();
    entry.Init(user, m_allowViewKnightProfile);
    entry.Object().SetSiblingIndex(parent.ChildCount() - 1);
    entry.Object().SetActive(true);
    m_leaderboardEntries.push_back(&entry);
}

void LeaderboardPanel::ClearLeaderboardEntries() {
    for (const auto& entry : m_leaderboardEntries) {
        entry->Object().SetActive(false);
        m_unusedLeaderboardEntries.push_back(entry);
    }
    m_leaderboardEntries.clear();
    SetTransparency(0);
    m_hasData = false;
}

// Puts a row into the middle of the view, as far as the list reaches.
void LeaderboardPanel::FocusOnRow(int row) {
    UIRect& grid = UIRect::Of(m_Grid->Object());
    const float cell = m_Grid->CellSize().y;
    const float view = m_ScrollRect->Viewport().Height();
    const float position = cell * static_cast<float>(row) - (view / 2 - cell);
    const float furthest = std::max(0.f, grid.Height() - view);
    grid.SetAnchoredPosition({grid.AnchoredPosition().x, std::clamp(position, 0.f, furthest)});
}

void LeaderboardPanel::OnFrame(float) {
    constexpr float kFadeIn = 3;  // share per second
    const float alpha = m_CanvasGroup->Alpha();
    if (m_hasData && alpha < 1) SetTransparency(std::min(1.f, alpha + kFadeIn * Time::UnscaledDelta()));
}

void LeaderboardPanel::SetTransparency(float alpha) { m_CanvasGroup->SetAlpha(alpha); }

// Around them

void LeaderboardPanel::SetTabBtnSelected(LeaderboardView view) {
    constexpr LeaderboardView kTabs[] = {LeaderboardView::MyScore, LeaderboardView::Friends, LeaderboardView::Global};
    for (size_t i = 0; i < m_viewTabButtons.size() && i < std::size(kTabs); ++i)
        m_viewTabButtons[i]->SetSelected(kTabs[i] == view);
}

void LeaderboardPanel::ShowNoDataMessage() {
    const bool noScore = m_noScorePosted && !GameData::GetInstance().IsMultiplayerActive();
    if (!noScore && m_hasData) return;
    m_NoDataMessage->Object().SetActive(true);
    m_NoDataMessage->SetText(GameText::Get(noScore ? "STR_LB_NOSCOREYET" : "STR_LB_NODATA"));
}

void LeaderboardPanel::HideErrorAndProgressInfo() { m_NoDataMessage->Object().SetActive(false); }

// The knight of whoever is tapped

void LeaderboardPanel::OnEntryTapped(const std::string& playerID) {
    if (m_allowViewKnightProfile) m_profileRequest.Send(playerID);
}

void LeaderboardPanel::ProcessKnightProfileRequests() {
    if (m_profileRequest.Process() != KnightProfileRequest::Outcome::Failed) return;
    constexpr auto kBlur = ZRUIDialogManager::BackgroundMode::Blur;
    if (ServerSettingsInterface::IsGameUpdateAvailable())
        ZRUIDialogManager::QueueDialog(
            ZRUIDialogManager::GetListedDialog("UIDialog_KnightStateIncompatibleBecauseNotOnLatestUpdate"), kBlur, 0);
    else
        ZRUIDialogManager::QueueDialog(m_profileErrorDialogDef, kBlur, 0);
}
