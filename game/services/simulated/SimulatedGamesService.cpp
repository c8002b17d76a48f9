#include "game/services/simulated/SimulatedGamesService.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdint>

#include "engine/assets/Assets.h"
#include "engine/core/Files.h"
#include "engine/render/Texture.h"
#include "engine/text/Markup.h"
#include "game/foundation/data/Guid.h"
#include "game/foundation/data/JsonValue.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/online/server/ServerRivals.h"
#include "game/services/platform/AchievementManager.h"
#include "game/services/simulated/SimulatedCloud.h"
#include "game/services/simulated/SimulatedPage.h"

namespace games_service {

constexpr std::string_view kFileName = "account.json";
constexpr float kWholePercent = 100;

constexpr int kKillsPerLevel = 140;  // of a friend, more or less

std::string SignOf(AchievementRank rank) {
    switch (rank) {
    case AchievementRank::Bronze: return "ui/Emblems#Medal";
    case AchievementRank::Silver: return "ui/Emblems#Laurel";
    case AchievementRank::Gold: return "ui/Emblems#Trophy";
    }
    return {};
}

std::string DescriptionOf(const Achievement& achievement) {
    const std::string& text = GameText::Get(achievement.Description());
    const auto* counted = dynamic_cast<const Achievement_Counter*>(&achievement);
    if (!counted || counted->IsUnlocked()) return text;
    return fmt::format("{}  ({} / {})", text, Culture::Format("{0:n0}", counted->Counter()),
                       Culture::Format("{0:n0}", counted->CountTarget()));
}

JsonValue ToJson(const std::map<std::string, int64_t, std::less<>>& counts) {
    JsonValue::Object members;
    for (const auto& [id, count] : counts) members.push_back({id, {count}});
    return {std::move(members)};
}

void Read(const JsonValue& file, std::string_view key, std::map<std::string, int64_t, std::less<>>& counts) {
    const JsonValue* entry = file.Find(key);
    const auto* members = entry ? entry->As<JsonValue::Object>() : nullptr;
    if (!members) return;
    for (const auto& [id, count] : *members)
        if (const auto* number = count.As<int64_t>()) counts[id] = *number;
}

}  // namespace games_service

SimulatedGamesService::SimulatedGamesService() : SimulatedService("games", {"accept", "refuse"}) { Load(); }

void SimulatedGamesService::Load() {
    const std::string text = Files::Read(SimulatedCloud::PathOf(games_service::kFileName)).value_or("");
    if (const auto file = JsonValue::Parse(text)) {
        const JsonValue *id = file->Find("player"), *unlocked = file->Find("unlocked");
        if (id) m_account.playerID = id->ToText();
        if (const auto* list = unlocked ? unlocked->As<JsonValue::List>() : nullptr)
            for (const JsonValue& achievement : *list) m_account.unlocked.insert(achievement.ToText());
        games_service::Read(*file, "scores", m_account.scores);
    }
    if (!m_account.playerID.empty()) return;
    m_account.playerID = NewGuid();
    Save();
}

void SimulatedGamesService::Save() const {
    JsonValue::Object members{{"player", {m_account.playerID}},
                              {"unlocked", ToJsonList(m_account.unlocked)},
                              {"scores", games_service::ToJson(m_account.scores)}};
    Files::Replace(SimulatedCloud::PathOf(games_service::kFileName), JsonValue{std::move(members)}.ToJson());
}

void SimulatedGamesService::SignIn(std::function<void(bool success)> onDone) {
    AnswerLater([this, onDone = std::move(onDone)] {
        m_signedIn = ShallBe("accept");
        onDone(m_signedIn);
    });
}

void SimulatedGamesService::ReportProgress(std::string_view achievementID, float percent) {
    if (percent >= games_service::kWholePercent && m_account.unlocked.emplace(achievementID).second) Save();
}

void SimulatedGamesService::PostScore(std::string_view leaderboardID, int64_t score) {
    int64_t& best = m_account.scores[std::string(leaderboardID)];
    best = std::max(best, score);
    Save();
}

void SimulatedGamesService::ShowAchievements() {
    AnswerLater([] {
        SimulatedPage& page =
            SimulatedPage::Open({.title = GameText::Get("STR_ACHIEVEMENTS"), .back = {GameText::Get("STR_CLOSE")}});
        for (const auto& achievement : AchievementManager::GetInstance().Achievements())
            if (AchievementManager::CanBeEarned(*achievement))
                page.AddRow({.title = GameText::Get(achievement->Name()),
                             .detail = games_service::DescriptionOf(*achievement),
                             .sprite = games_service::SignOf(achievement->GetRank()),
                             .isDone = achievement->IsUnlocked()});
    });
}

// The player among their friends.
void SimulatedGamesService::ShowLeaderboards(std::string_view leaderboardID) {
    AnswerLater([this, id = std::string(leaderboardID)] {
        const auto best = id.empty() ? m_account.scores.begin() : m_account.scores.find(id);
        std::vector<std::pair<int64_t, const ServerRival*>> board{
            {best == m_account.scores.end() ? 0 : best->second, nullptr}};
        for (const ServerRival* rival : ServerRivals::Friends())
            board.emplace_back(games_service::kKillsPerLevel * rival->level, rival);
        std::ranges::stable_sort(board, std::ranges::greater(), [](const auto& line) { return line.first; });

        SimulatedPage& page =
            SimulatedPage::Open({.title = GameText::Get("STR_TOTAL_KILLS"), .back = {GameText::Get("STR_CLOSE")}});
        int rank = 0;
        for (const auto& [kills, rival] : board) {
            const std::string name = rival ? rival->ownName : GameData::GetInstance().GetPlayerData().GetKnightName();
            page.AddRow({.title = fmt::format("{}. {}", ++rank, Markup::Escape(name)),
                         .detail = Culture::Format("{0:n0}", kills),
                         .sprite = "ui/Emblems#Pilot",
                         .picture = rival ? Assets::Load<Texture>("Friends/" + rival->userID) : nullptr,
                         .isPlayer = !rival});
        }
    });
}
