#include "game/online/calls/NRewardsData.h"

#include "game/foundation/data/Invariant.h"
#include "game/online/transport/NData.h"

std::optional<NRewardsData> NRewardsData::Read(const NData& reply) {
    const std::optional<NData> id = reply.GetNData("_id");
    if (!id) return {};
    const auto text = [&](const char* name) { return reply.GetString(name).value_or(""); };
    return NRewardsData{
        .ServerRewardUID = id->GetString("$oid").value_or(""),
        .PlayerID = text("PlayerID"),
        .RewardTimeStampRef = text("RewardTimeStampRef"),
        .RewardSource = text("RewardSource"),
        .MessageString = text("MessageString"),
        .ChallengeName = text("ChallengeName"),
        .RewardIDs = reply.GetStringList("RewardIDs").value_or(std::vector<std::string>()),
        .PlayerRankTierAchieved = reply.GetInt("PlayerRankTier").value_or(-1),
        .PlayerLBRank = reply.GetInt("PlayerLBPos").value_or(0),
        .NumParticipants = reply.GetInt("NumParticipants").value_or(0),
        .PlayerScore = reply.GetInt("PlayerScore").value_or(0),
        .BestPlayerName = text("BestPlayerName"),
        .BestPlayerScore = reply.GetInt("BestPlayerScore").value_or(0),
        .isFromPeriodicChallenge = reply.GetBoolean("IsFromPeriodicChallenge").value_or(true),
    };
}

int NRewardsData::GetItemGenerationSeed() const {
    if (const size_t mark = RewardTimeStampRef.find('_'); mark != std::string::npos) {
        const size_t end = RewardTimeStampRef.find('_', mark + 1);
        const std::string number = RewardTimeStampRef.substr(mark + 1, end == std::string::npos ? end : end - mark - 1);
        if (const std::optional<int> seed = Invariant::ParseInt(number)) return *seed;
    }
    return Invariant::ParseInt(RewardTimeStampRef).value_or(-1);
}
