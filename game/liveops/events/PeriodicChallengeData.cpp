#include "game/liveops/events/PeriodicChallengeData.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "game/foundation/data/Invariant.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/online/transport/NData.h"

namespace periodic_challenge_data {

template <class T>
T Required(std::optional<T> value, std::string_view name) {
    if (!value) throw NData::ParseFailure(fmt::format("an event lacks its '{}'", name));
    return std::move(*value);
}

std::vector<PeriodicChallengeRewards::RewardIDs> RewardsByTier(const JsonValue::List& tiers) {
    std::vector<PeriodicChallengeRewards::RewardIDs> perTier;
    for (const JsonValue& tier : tiers) {
        const auto* ids = tier.As<JsonValue::List>();
        if (!ids) throw NData::ParseFailure("an event's tier is no list of rewards");
        std::ranges::transform(*ids, std::back_inserter(perTier.emplace_back()), &JsonValue::ToText);
    }
    return perTier;
}

DateTime Moment(const NData& state, std::string_view name) {
    return DateTime::UnixEpoch().AddMilliseconds(state.GetDouble(name).value_or(0));
}

// By its name, or by its number.
template <NamedEnum E>
std::optional<E> Member(std::string_view text) {
    if (const std::optional<E> named = EnumFromName<E>(text)) return named;
    const std::optional<int> number = Invariant::ParseInt(text);
    if (!number || EnumName(static_cast<E>(*number)).empty()) return {};
    return static_cast<E>(*number);
}

bool IsWeapon(ItemSubType type) {
    using enum ItemSubType;
    constexpr ItemSubType kNoWeapons[] = {None, Helm, Shield, Carapace, Pauldrons, Chest, Legs};
    return std::ranges::find(kNoWeapons, type) == std::end(kNoWeapons);
}

}  // namespace periodic_challenge_data

LeaderboardAddress::LeaderboardAddress(std::string_view leaderboardID) {
    const std::vector<std::string_view> parts = Strings::Split(leaderboardID, '.');
    if (parts.size() < 3) return;
    board = parts[0];
    partitionName = parts[1];
    partitionKey = leaderboardID.substr(board.size() + partitionName.size() + 2);
}

int LeaderboardAddress::OccurrenceNumber() const {
    const std::vector<std::string_view> parts = Strings::Split(partitionKey, '_');
    if (parts.size() < 2) return 0;
    return Invariant::ParseInt(parts[1].substr(0, parts[1].find_first_not_of("0123456789"))).value_or(0);
}

std::string PeriodicChallengeRewards::GetTopPlayersString(StringType type, int tier) const {
    if (tier < 0 || tier >= std::ssize(Tiers)) return "";
    constexpr float kEverybody = 100;  // per cent
    const float bound = Tiers[tier];
    const float amount = std::abs(bound);
    switch (type) {
    case StringType::TopX:
        if (bound < 0) return GameText::Format("STR_TOP_X_PLAYERS_SHORT", amount);
        return bound < kEverybody ? GameText::Format("STR_TOP_X_PERCENTAGE", amount) : "";
    case StringType::TopXPlayers:
        if (bound < 0) return GameText::Format("STR_TOP_X_PLAYERS", amount);
        return bound < kEverybody ? GameText::Format("STR_TOP_X_PERCENTAGE", amount) : "";
    case StringType::TopNPlayersWin:
        return GameText::Format(bound < 0 ? "STR_EVENT_TOP_X_PLAYERS_WIN" : "STR_EVENT_TOP_XPC_PLAYERS_WIN", amount);
    }
    return "";
}

// Reading what the server sends

void PeriodicChallengeData::Init(const NData& challenge) {
    *this = {};
    m_challengeID = NDataHelper::GetStringWithDefault(challenge, "ChallengeID", "");
    if (const auto def = challenge.GetNData("PeriodicChallengeDef")) ParseDef(*def);
    if (const auto state = challenge.GetNData("PeriodicChallengeState")) ParseState(*state);
    if (const auto knight = challenge.GetNData("PeriodicChallengeKnight")) ParseKnight(*knight);
    if (const auto rewards = challenge.GetNData("PeriodicChallengeRewards")) ParseRewards(*rewards);
    m_ChallengeRewards.Context = m_ChallengeDef.GetSpecialType() == PeriodicChallengeSpecialType::Multiplayer
                                     ? PeriodicChallengeContext::Multiplayer
                                     : PeriodicChallengeContext::Singleplayer;
}

void PeriodicChallengeData::ParseDef(const NData& data) {
    PeriodicChallengeDef& def = m_ChallengeDef;
    def.ChallengeName = data.GetString("ChallengeName").value_or("");
    def.ChallengeInfo = data.GetString("ChallengeInfo").value_or("");
    def.ChallengeDesc = data.GetString("ChallengeDesc").value_or("");
    def.ChallengeListSortOrder = data.GetInt("ChallengeListSortOrder").value_or(def.ChallengeListSortOrder);
    def.ChallengeImage = data.GetString("ChallengeImage").value_or("");
    def.xpMultiplier = data.GetFloat("xpMultiplier").value_or(def.xpMultiplier);
    def.MinLevel = data.GetInt("MinLevel").value_or(def.MinLevel);
    def.MaxLevel = data.GetInt("MaxLevel").value_or(def.MaxLevel);
    def.MinGearRating = data.GetInt("MinGearRating").value_or(def.MinGearRating);
    def.MaxGearRating = data.GetInt("MaxGearRating").value_or(def.MaxGearRating);
    def.SpecialType = data.GetString("SpecialType").value_or("");
    def.RetryCosts = periodic_challenge_data::Required(data.GetIntList("RetryCosts"), "RetryCosts");
    def.RetryAttemptsWithAdvert = data.GetInt("RetryAttemptsWithAdvert").value_or(def.RetryAttemptsWithAdvert);
    def.AllowLootDrops = data.GetBoolean("AllowLootDrops").value_or(def.AllowLootDrops);
    def.AllowedGameplayIDs = data.GetStringList("AllowedGameplayIDs").value_or(def.AllowedGameplayIDs);
    def.AllowedAltEnvironmentIDs =
        data.GetStringList("AllowedAlternativeEnvironmentIDs").value_or(def.AllowedAltEnvironmentIDs);
    std::erase_if(def.AllowedAltEnvironmentIDs,
                  [](const std::string& id) { return !GameData::GetInstance().GetLevelByID(id); });

    const auto tokens = data.GetNData("CollectableTokens");
    if (!tokens) return;
    const std::optional<std::string> type = tokens->GetString("Type");
    const std::optional<int> amount = tokens->GetInt("Amount");
    if (!type || !amount)
        return Log::Error("Did not receive valid collectable tokens with periodic challenge: " + def.ChallengeName);
    def.CollectablesType = *type;
    def.CollectablesTotal = *amount;
}

void PeriodicChallengeData::ParseState(const NData& data) {
    using namespace periodic_challenge_data;
    PeriodicChallengeState& state = m_ChallengeState;
    state.Active = data.GetInt("Active") == 1;
    state.WasAutoRestarted = data.GetBoolean("WasAutoRestarted").value_or(state.WasAutoRestarted);
    state.StartDay = data.GetString("StartDay").value_or("");
    state.StartDate = Moment(data, "StartDate");
    state.EndDate = Moment(data, "EndDate");
    state.ChallengeIndex = data.GetInt("ChallengeIndex").value_or(state.ChallengeIndex);
    state.Seed = data.GetInt("Seed").value_or(state.Seed);
    state.Environment = data.GetString("Environment").value_or("");
    state.History = Required(data.GetStringList("History"), "History");
    state.LeaderboardID = data.GetString("LeaderboardID").value_or("");
    if (state.History.empty()) state.History = {state.LeaderboardID};
    state.RescanOpponentCost = data.GetInt("RescanOpponentListCost").value_or(state.RescanOpponentCost);
    state.MaxVideoAdsRescansPerDay = data.GetInt("MaxVideoAdsRescansPerDay").value_or(state.MaxVideoAdsRescansPerDay);
}

void PeriodicChallengeData::ParseKnight(const NData& data) {
    PeriodicChallengeKnight& knight = m_ChallengeKnight;
    knight.UsePlayerKnight = data.GetBoolean("UsePlayerKnight").value_or(false);
    knight.Level = data.GetInt("Level").value_or(knight.Level);
    if (knight.UsePlayerKnight) return;
    const auto text = [&data](std::string_view name) { return data.GetString(name).value_or(""); };
    knight.Livery = text("Livery");
    knight.Quality = ParseWeaponQuality(text("Quality"));
    knight.GunSlot = ParseWeapon(text("GunSlot"), knight.GunSlot);
    knight.CannonSlot = ParseWeapon(text("CannonSlot"), knight.CannonSlot);
    knight.CarapaceSlot = ParseWeapon(text("CarapaceSlot"), knight.CarapaceSlot);
    knight.MeleeSlot = ParseWeapon(text("MeleeSlot"), knight.MeleeSlot);
}

// An event whose knight cannot be made as it was meant is closed.
ItemQuality PeriodicChallengeData::ParseWeaponQuality(std::string_view text) {
    const std::optional<ItemQuality> quality = periodic_challenge_data::Member<ItemQuality>(text);
    if (!quality) m_ChallengeState.Active = false;
    return quality.value_or(ItemQuality::Masterwork);
}

ItemSubType PeriodicChallengeData::ParseWeapon(std::string_view text, ItemSubType fallback) {
    const std::optional<ItemSubType> weapon = periodic_challenge_data::Member<ItemSubType>(text);
    if (weapon && periodic_challenge_data::IsWeapon(*weapon)) return *weapon;
    m_ChallengeState.Active = false;
    return fallback;
}

void PeriodicChallengeData::ParseRewards(const NData& data) {
    using namespace periodic_challenge_data;
    const NData rewards = Required(data.GetNData("RewardData"), "RewardData");
    m_ChallengeRewards.Tiers = Required(rewards.GetFloatList("Tiers"), "Tiers");
    m_ChallengeRewards.Rewards = RewardsByTier(Required(rewards.GetObjectList("Rewards"), "Rewards"));
    m_ChallengeRewards.DailyParticipationRewards =
        RewardsByTier(rewards.GetObjectList("DailyParticipationRewards").value_or(JsonValue::List()));
}

std::string_view PeriodicChallengeData::WhatIsMissing() const {
    const auto names = [](const std::string& leaderboardID) {
        return !LeaderboardAddress(leaderboardID).board.empty();
    };
    if (m_challengeID.empty()) return "its id";
    const std::vector<int>& prices = m_ChallengeDef.RetryCosts;
    if (prices.empty() || std::ranges::min(prices) < 0) return "a price";  // each attempt would be paid to the player
    if (m_ChallengeRewards.Tiers.empty()) return "tiers";
    if (!names(m_ChallengeState.LeaderboardID)) return "a leaderboard";
    if (!std::ranges::all_of(m_ChallengeState.History, names)) return "an earlier leaderboard";
    return "";
}
