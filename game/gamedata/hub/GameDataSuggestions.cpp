// The hub's advice on what to play next.

#include <climits>

#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChapter.h"
#include "game/gamedata/hub/GameDataLevel.h"

namespace {

constexpr int kFromPrologue = 0;
// Starting from index 1 leaves out chapter 0.
constexpr int kAfterPrologue = 1;

// The indices of the levels that can be played, in the campaign's order.
std::vector<int> OpenLevelIndices(const GameData& game, int firstChapter) {
    std::vector<int> open;
    for (int i = firstChapter; i < game.GetNumChapters(); ++i) {
        if (!game.GetChapter(i).IsAvailable()) continue;
        for (int index : game.GetChapter(i).GetLevelIndices())
            if (game.IsAccessibleByLevel(index)) open.push_back(index);
    }
    return open;
}

// Gives the first open level in campaign order that suits, or -1 if none does.
template <class Predicate>
int FirstOpenLevel(const GameData& game, int firstChapter, Predicate suits) {
    for (int index : OpenLevelIndices(game, firstChapter))
        if (suits(*game.GetLevel(index))) return index;
    return -1;
}

// Each kind asked for must be present, while a kind not asked for is ignored. An empty request
// therefore matches every level.
bool HasEnemyKinds(const GameDataLevel& level, GameData::EnemyKinds kinds) {
    return (!kinds.ulveks || level.GetIsUlveks()) && (!kinds.zovov || level.GetIsZovov()) &&
           (!kinds.vehicles || level.GetIsVehicles()) && (!kinds.meleeEnemies || level.GetIsMeleeEnemies());
}

// The limit is exclusive and tightens with each pick, so on a tie the earlier level stays: stars
// of 3, 1, 1 pick the second level. With a limit of 1 only levels without stars qualify, and -1
// means none did.
int LevelWithFewestStars(const GameData& game, int fewerThan, GameData::EnemyKinds required) {
    int pick = -1;
    for (int index : OpenLevelIndices(game, kAfterPrologue)) {
        const GameDataLevel& level = *game.GetLevel(index);
        if (level.GetCurrentStars() >= fewerThan || !HasEnemyKinds(level, required)) continue;
        fewerThan = level.GetCurrentStars();
        pick = index;
    }
    return pick;
}

}  // namespace

int GameData::SuggestPatrolMission() const {
    if (!IsFeatureUnlocked(FeatureAccess::Patrols)) return -1;
    for (int index : m_patrolChapter->GetLevelIndices())
        if (GetLevel(index) && GetLevel(index)->IsReadyPatrol()) return index;
    return -1;
}

// A ready patrol goes before any chapter level, and the required enemy kinds are not applied to
// it. Chapters are searched only if no patrol was found or patrols were left out.
int GameData::SuggestMission(bool includePatrols, bool includeChapters, EnemyKinds required) const {
    const int patrol = includePatrols ? SuggestPatrolMission() : -1;
    return patrol < 0 && includeChapters ? LevelWithFewestStars(*this, INT_MAX, required) : patrol;
}

GameDataLevel* GameData::SuggestChapterMission(int maxStars) const {
    // A maxStars of 0 means no limit; any other value is exclusive, so 3 considers levels with up
    // to 2 stars.
    return GetLevel(LevelWithFewestStars(*this, maxStars == 0 ? INT_MAX : maxStars, {}));
}

int GameData::SuggestUnplayedMissionIndex() const {
    return FirstOpenLevel(*this, kFromPrologue, [](const GameDataLevel& level) { return level.GetStoryStars() == 0; });
}

// A limit of 1 leaves only levels with no stars. Chapter 0 is not searched, unlike in
// SuggestUnplayedMissionIndex, which also looks at story stars alone.
GameDataLevel* GameData::SuggestUnplayedMission() const { return SuggestChapterMission(1); }

// One unlocked challenge without stars is enough for a level to be chosen; locked ones do not
// count.
int GameData::SuggestMissionWithUnplayedObjective() const {
    return FirstOpenLevel(*this, kFromPrologue, [](const GameDataLevel& level) {
        for (const auto& challenge : level.GetChallenges())
            if (challenge->GetUnlocked() && challenge->GetBestStars() == 0) return true;
        return false;
    });
}

int GameData::SuggestMissionWithPreferredItem(ItemSubType subType) const {
    int pick = -1;
    int pickGearScore = INT_MAX;
    int pickStars = INT_MAX;
    for (int index : OpenLevelIndices(*this, kAfterPrologue)) {
        const GameDataChallenge& story = *GetLevel(index)->GetChallenge(0);
        const ItemSlotCondition* condition = story.GetEntryConditions().GetSubTypeCondition(subType);
        // A story without a condition for this item type counts as asking for gear score 0.
        const int gearScore = condition ? condition->m_gearScore : 0;
        // A later level must be lower in both gear score and stars to replace the pick. After one
        // with 200 and 2 stars, 100 with 2 stars is passed over, but 50 with 1 star is taken.
        if (gearScore >= pickGearScore || story.GetBestStars() >= pickStars) continue;
        pick = index;
        pickGearScore = gearScore;
        pickStars = story.GetBestStars();
    }
    return pick;
}

// Returns the level and sets challengeIndex to the challenge within it; both are -1 if nothing is
// left to improve.
int GameData::SuggestBestMissionAndChallenge(bool includeCampaignObjectives, int& challengeIndex) const {
    int pick = challengeIndex = -1;
    // Starting at the maximum keeps challenges that already have all their stars from being
    // suggested.
    int fewerThan = GameDataChallenge::kMaxStars;
    for (int index : OpenLevelIndices(*this, kAfterPrologue)) {
        const GameDataLevel& level = *GetLevel(index);
        // Challenge 0 is the campaign objective, so leaving it out means starting at 1.
        for (int i = includeCampaignObjectives ? 0 : 1; i < level.GetNumChallenges(); ++i) {
            const GameDataChallenge& challenge = *level.GetChallenge(i);
            if (!challenge.GetUnlocked() || challenge.GetBestStars() >= fewerThan) continue;
            fewerThan = challenge.GetBestStars();
            pick = index;
            challengeIndex = i;
        }
    }
    return pick;
}
