#include "game/liveops/multiplayer/LeaderboardPanel.h"

#include "engine/data/Fields.h"

void LeaderboardPanel::Describe(Fields<LeaderboardPanel>& f) { f.Base<Component>(); }

void LeaderboardPanel::Refresh(std::string_view, std::string_view, std::string_view, LeaderboardView, bool) {}
void LeaderboardPanel::RefreshView(LeaderboardView) {}
void LeaderboardPanel::SwitchView(const std::string&) {}
void LeaderboardPanel::Reset() {}
void LeaderboardPanel::OnLeaderboardDataRecieved(const std::vector<LeaderboardUser>&) {}
void LeaderboardPanel::OnEntryTapped(const std::string&) {}
void LeaderboardPanel::ProcessKnightProfileRequests() {}
