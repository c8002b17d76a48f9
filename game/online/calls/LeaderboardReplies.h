#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/EnumNames.h"
#include "game/online/transport/NTypedResponse.h"

class Texture;

// What the game and its server tell each other about leaderboards.

enum class LeaderboardView { Friends, Global, MyScore, Default };
ENUM_NAMES(LeaderboardView, Friends, Global, MyScore, Default);

// One row of a board.
struct LeaderboardUser {
    std::string strUID = "NULL";
    std::string strDisplayName = "UNKNOWN";  // as its owner typed it
    int64_t iRank = 0;
    int64_t iScore = 0;
    int iLevel = 1;
    int iGearRating = 0;
    bool bIsLocalPlayer = false;
    bool bIsFriend = false;
    std::string strFacebookID;
    std::string strGameCenterID;
    int iDefaultAvatar = 0;              // the number of a built-in picture
    std::shared_ptr<Texture> texAvatar;  // of a friend; may be none
};
using LeaderboardUsers = std::vector<LeaderboardUser>;

class NLeaderboardDataResponse : public NTypedResponse {
public:
    class Entry : public NTypedResponse {
    public:
        using NTypedResponse::NTypedResponse;
        std::optional<std::string> UserId() const { return BaseData().GetString("userId"); }
        std::optional<std::string> UserName() const { return BaseData().GetString("userName"); }
        std::optional<int64_t> Rank() const { return BaseData().GetLong("rank"); }
        std::optional<std::string> City() const { return BaseData().GetString("city"); }
        std::optional<std::string> Country() const { return BaseData().GetString("country"); }
        std::optional<std::string> When() const { return BaseData().GetString("when"); }
        std::optional<NData> ExternalIds() const { return BaseData().GetNData("externalIds"); }
        std::optional<int64_t> GetNumberValue(std::string_view key) const { return BaseData().GetLong(key); }
        std::optional<std::string> GetStringValue(std::string_view key) const { return BaseData().GetString(key); }
    };

    using NTypedResponse::NTypedResponse;
    NEnumerable<Entry> Data() const { return Entries("data"); }
    NEnumerable<Entry> First() const { return Entries("first"); }
    NEnumerable<Entry> Last() const { return Entries("last"); }
    std::optional<std::string> LeaderboardShortCode() const { return BaseData().GetString("leaderboardShortCode"); }
    std::optional<std::string> ChallengeInstanceId() const { return BaseData().GetString("challengeInstanceId"); }

private:
    NEnumerable<Entry> Entries(std::string_view name) const {
        return {BaseData().GetObjectList(name), [](const NData& data) { return Entry(data); }};
    }
};

class NAroundMeLeaderboardResponse : public NLeaderboardDataResponse {
public:
    using NLeaderboardDataResponse::NLeaderboardDataResponse;
    std::optional<bool> Social() const { return BaseData().GetBoolean("social"); }
};
