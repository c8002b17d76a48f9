#include "game/online/server/GameServerData.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "game/foundation/data/Registry.h"

void ServerFriendDef::Describe(Fields<ServerFriendDef>& f) {
    FIELD(Name);
    FIELD(Knight);
    FIELD(Level);
}

void ServerEventSetup::Describe(Fields<ServerEventSetup>& f) {
    FIELD(Environment);
    FIELD(Level);
    FIELD(Livery);
    FIELD(Quality);
    FIELD(Gun);
    FIELD(Cannon);
    FIELD(Carapace);
    FIELD(Melee);
}

void ServerTierDef::Describe(Fields<ServerTierDef>& f) {
    FIELD(Bound);
    FIELD(Rewards);
    FIELD(EachDay);
}

void ServerEventDef::Describe(Fields<ServerEventDef>& f) {
    FIELD(ID);
    FIELD(Days);
    FIELD(Board);
    FIELD(Partition);
    FIELD(Letter);
    FIELD(Name);
    FIELD(Info);
    FIELD(Desc);
    FIELD(SortOrder);
    FIELD(Image);
    FIELD(SpecialType);
    FIELD(RetryCosts);
    FIELD(RetryAttemptsWithAdvert);
    FIELD(GameplayIDs);
    FIELD(Tokens);
    FIELD(TokenCount);
    FIELD(EnemyLevelOffset);
    FIELD(BeginnersKnight);
    FIELD(TypicalScore);
    FIELD(Setups);
    FIELD(Tiers);
}

void ServerMatchDef::Describe(Fields<ServerMatchDef>& f) {
    FIELD(Difficulty);
    FIELD(LevelsAbove);
    FIELD(PointsWon);
    FIELD(PointsLost);
    FIELD(Medals);
}

void ServerCalendarDay::Describe(Fields<ServerCalendarDay>& f) {
    FIELD(Reward);
    FIELD(VIP);
    FIELD(Special);
}

void ServerSaleDef::Describe(Fields<ServerSaleDef>& f) {
    FIELD(Title);
    FIELD(Type);
    FIELD(Items);
    FIELD(Theme);
}

void GameServerData::Describe(Fields<GameServerData>& f) {
    f.Base<DataAsset>();
    FIELD(FirstDay);
    FIELD(RivalCount);
    FIELD(RivalSeed);
    FIELD(FirstNames);
    FIELD(LastNames);
    FIELD(Friends);
    FIELD(Events);
    FIELD(SeasonStartPoints);
    FIELD(MedalsForDefeat);
    FIELD(Matches);
    FIELD(RescanOpponentListCost);
    FIELD(MaxVideoAdsRescansPerDay);
    FIELD(ValourChestRewards);
    FIELD(ValourChestCosts);
    FIELD(WelcomeGift);
    FIELD(WelcomeMessage);
    FIELD(Calendar);
    FIELD(SaleFirstWeekday);
    FIELD(SaleDays);
    FIELD(Sales);
}

const GameServerData& GameServerData::GetInstance() { return LoadRegistry<GameServerData>("GameServerData"); }

const ServerEventDef* GameServerData::FindEvent(std::string_view id) const {
    const auto found = std::ranges::find(Events, id, &ServerEventDef::ID);
    return found == Events.end() ? nullptr : &*found;
}

const ServerMatchDef& GameServerData::MatchOf(EDifficulty difficulty) const {
    static const ServerMatchDef kNone;
    const auto found = std::ranges::find(Matches, difficulty, &ServerMatchDef::Difficulty);
    return found != Matches.end() ? *found : Matches.empty() ? kNone : Matches[Matches.size() / 2];
}
