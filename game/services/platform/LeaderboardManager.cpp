/*
 * Turns the game's leaderboard names into the service's ids and hands scores and screens on to
 * ZRGPGServicesManager. Init fills the PerRun name table that the static methods share, so it has
 * to come before them; until then a name finds no id and the call quietly does nothing. The kill
 * total comes out of AchievementManager's update of its kill achievements, so submitting it runs
 * that update as well.
 */
#include "game/services/platform/LeaderboardManager.h"

#include <map>
#include <string>

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataStatTracker.h"
#include "game/services/platform/AchievementManager.h"
#include "game/services/platform/ZRGPGServicesManager.h"

namespace leaderboard_manager {

struct Mapping {
    std::map<std::string, std::string, std::less<>> s_leaderboardMapping;  // from the game's names to the service's ids
};

const std::string* Find(std::string_view leaderboard) {
    const auto& mapping = PerRun<Mapping>().s_leaderboardMapping;
    const auto found = mapping.find(leaderboard);
    // The pointer leads into the map, whose entries stay put when others are added. An unknown
    // name gives null, on which the callers send nothing.
    return found == mapping.end() ? nullptr : &found->second;
}

}  // namespace leaderboard_manager

void LeaderboardManager::Describe(Fields<LeaderboardManager>& f) { f.Base<Component>(); }

LeaderboardManager& LeaderboardManager::GetInstance() {
    if (!s_instance) {
        SceneObject& object = SceneObject::Create("[LeaderboardManager]");
        object.KeepAcrossScenes();
        s_instance = &object.Add<LeaderboardManager>();
    }
    return *s_instance;
}

void LeaderboardManager::Init() {
    // try_emplace keeps an id that is already there, so a second Init changes nothing.
    PerRun<leaderboard_manager::Mapping>().s_leaderboardMapping.try_emplace("Leaderboard_TotalKills",
                                                                            ZRGPGServicesManager::ServiceID("L1"));
}

void LeaderboardManager::SubmitKills() {
    SubmitScore("Leaderboard_TotalKills", AchievementManager::GetInstance().UpdateKillsAchievements(
                                              GameData::GetInstance().GetStatTracker().Stats()));
}

void LeaderboardManager::ShowLeaderboards() {
    SubmitKills();  // with those from before the player signed in
    ZRGPGServicesManager::GetInstance().ShowLeaderboards();
}

void LeaderboardManager::ShowLeaderboard(std::string_view leaderboard, ETimeScope) {
    if (const std::string* id = leaderboard_manager::Find(leaderboard))
        ZRGPGServicesManager::GetInstance().ShowLeaderboard(*id);
}

void LeaderboardManager::SubmitScore(std::string_view leaderboard, int score) {
    if (const std::string* id = leaderboard_manager::Find(leaderboard))
        ZRGPGServicesManager::GetInstance().SubmitScore(*id, score);
}

void LeaderboardManager::SubmitScore(std::string_view leaderboard, int64_t score) {
    SubmitScore(leaderboard, static_cast<int>(score));
}

void LeaderboardManager::SubmitScore(std::string_view leaderboard, float score) {
    constexpr float kHundredths = 100;
    // What lies beyond the hundredths is cut off, not rounded: 12.348 becomes 1234.
    SubmitScore(leaderboard, static_cast<int>(score * kHundredths));
}
