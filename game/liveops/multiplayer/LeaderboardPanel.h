#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "game/liveops/multiplayer/KnightProfileRequest.h"
#include "game/online/calls/LeaderboardReplies.h"

class CanvasGroup;
class GridLayout;
class LeaderboardEntry;
class ScrollArea;
class TextLabel;
class UINavButton;
class ZRUIDialogDefinition;

// The best scores in something, one row for each pilot: those around the player's own, those of friends, or the very
// best. The screen that holds it asks for rows, and hands it its frames.
class LeaderboardPanel final : public Component {
public:
    static void Describe(Fields<LeaderboardPanel>& f);

    // The Default view is the one that was shown last.
    void Refresh(std::string_view leaderboardID, std::string_view partitionName, std::string_view partitionKey,
                 LeaderboardView view, bool requestDataNow);
    void RefreshEvent(std::string_view eventsLeaderboardID, bool requestDataNow);  // "Daily.date.01062026"
    void RefreshView(LeaderboardView view);
    void SwitchView(std::string_view viewName);  // the tabs'
    LeaderboardView SelectedView() const { return m_selectedView; }
    void SetSelectedView(LeaderboardView view) { m_selectedView = view; }  // shown from the next refresh on
    void Reset();
    void OnLeaderboardDataRecieved(const LeaderboardUsers& users);
    void OnEntryTapped(const std::string& playerID);
    void ProcessKnightProfileRequests();  // every frame

    void OnCreated() override;
    void OnFrame(float dt) override;
    void OnDisabled() override { m_profileRequest.Forget(); }

private:
    void RequestRows();
    void CreateLeaderboardEntry(const LeaderboardUser& user);
    void ClearLeaderboardEntries();
    void FocusOnRow(int row);
    void SetTabBtnSelected(LeaderboardView view);
    void ShowNoDataMessage();
    void HideErrorAndProgressInfo();
    void SetTransparency(float alpha);

    bool m_allowViewKnightProfile = true;
    Ref<LeaderboardEntry> m_leaderboardEntry;        // copied for each row
    Ref<SceneObject> m_leaderboardEntryParent;       // may be none
    std::vector<Ref<UINavButton>> m_viewTabButtons;  // MyScore, Friends, Global
    Ref<TextLabel> m_NoDataMessage;
    int m_NumRows = 9;  // asked from the server
    Ref<ScrollArea> m_ScrollRect;
    Ref<GridLayout> m_Grid;
    Ref<CanvasGroup> m_CanvasGroup;
    Ref<ZRUIDialogDefinition> m_profileErrorDialogDef;

    std::vector<Ref<LeaderboardEntry>> m_leaderboardEntries, m_unusedLeaderboardEntries;
    LeaderboardView m_selectedView = LeaderboardView::MyScore;
    std::string m_currentLeaderboard, m_currentPartitionName, m_currentPartitionKey;
    bool m_hasData = false;
    bool m_noScorePosted = false;  // the player's own surroundings came back empty
    KnightProfileRequest m_profileRequest;
};
