#include "game/services/simulated/SimulatedGamesService.h"

#include <fmt/format.h>
#include <openssl/rand.h>

#include <algorithm>
#include <cstdint>

#include "engine/core/Files.h"
#include "engine/render/Texture.h"
#include "game/foundation/data/JsonValue.h"
#include "game/services/simulated/SimulatedCloud.h"

namespace games_service {

constexpr std::string_view kFileName = "account.json";
constexpr float kWholePercent = 100;

std::string NewPlayerID() {
    uint8_t bytes[16]{};
    RAND_bytes(bytes, sizeof bytes);
    return fmt::format("{:02x}", fmt::join(bytes, ""));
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
        const JsonValue *id = file->Find("player"), *signedOut = file->Find("signedOut"),
                        *unlocked = file->Find("unlocked");
        if (id) m_account.playerID = id->ToText();
        m_account.signedIn = !signedOut;
        if (const auto* list = unlocked ? unlocked->As<JsonValue::List>() : nullptr)
            for (const JsonValue& achievement : *list) m_account.unlocked.insert(achievement.ToText());
        games_service::Read(*file, "steps", m_account.steps);
        games_service::Read(*file, "scores", m_account.scores);
    }
    if (!m_account.playerID.empty()) return;
    m_account.playerID = games_service::NewPlayerID();
    Save();
}

void SimulatedGamesService::Save() const {
    JsonValue::List unlocked;
    for (const std::string& id : m_account.unlocked) unlocked.push_back({id});
    JsonValue::Object members{{"player", {m_account.playerID}},
                              {"unlocked", {std::move(unlocked)}},
                              {"steps", games_service::ToJson(m_account.steps)},
                              {"scores", games_service::ToJson(m_account.scores)}};
    if (!m_account.signedIn) members.push_back({"signedOut", {true}});
    Files::Replace(SimulatedCloud::PathOf(games_service::kFileName), JsonValue{std::move(members)}.ToJson());
}

void SimulatedGamesService::SignIn(std::function<void(bool success)> onDone) {
    AnswerLater([this, onDone = std::move(onDone)] {
        m_account.signedIn = ShallBe("accept");
        Save();
        onDone(m_account.signedIn);
    });
}

void SimulatedGamesService::SignOut() {
    m_account.signedIn = false;
    Save();
}

void SimulatedGamesService::ReportProgress(std::string_view achievementID, float percent) {
    if (percent >= games_service::kWholePercent && m_account.unlocked.emplace(achievementID).second) Save();
}

void SimulatedGamesService::IncrementAchievement(std::string_view achievementID, int steps) {
    m_account.steps[std::string(achievementID)] += steps;
    Save();
}

void SimulatedGamesService::PostScore(std::string_view leaderboardID, int64_t score) {
    int64_t& best = m_account.scores[std::string(leaderboardID)];
    best = std::max(best, score);
    Save();
}

void SimulatedGamesService::ShowAchievements() {}
void SimulatedGamesService::ShowLeaderboards(std::string_view) {}
