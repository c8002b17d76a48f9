/*
 * Answers questions about campaign progress from the levels and chapters that GameData holds, and
 * opens whatever the player has earned. Nothing is cached here: most questions gather a fresh list
 * through LevelsOfChapters and then sum it or search it. UpdateChapterAndLevelUnlocking drives the
 * opening: it finds the first locked chapter, opens it if its gate is met or else the next level
 * before it, then goes on to challenges, patrol slots and item types. Chapters have no lock of
 * their own; their first level speaks for them.
 */
#include "game/gamedata/hub/GameDataUnlocking.h"

#include <algorithm>

#include "engine/core/Recycled.h"
#include "game/foundation/data/SaturatingAdd.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChapter.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataPatrol.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/liveops/guidance/InterventionData.h"
#include "game/screens/mission/map/UIScreen_CampaignMap.h"
#include "game/services/purchases/ZRStoreManager.h"

namespace {

using LevelList = RecycledVector<GameDataLevel*>;  // the campaign map asks in every frame

GameData& Hub() { return GameData::GetInstance(); }

// Gives null outside the range, so callers may pass -1 or the number of chapters, as happens when
// no chapter or every chapter is open.
GameDataChapter* ChapterAt(int index) {
    return index >= 0 && index < Hub().GetNumChapters() ? &Hub().GetChapter(index) : nullptr;
}

// Takes chapters from `first` up to but not including `pastLast`, clamped to those that exist, so
// chapter -1 yields an empty list. Indices without a level are dropped, so a place in the list
// need not be the place in the chapter.
LevelList LevelsOfChapters(int first, int pastLast) {
    LevelList levels;
    for (int i = std::max(first, 0); i < std::min(pastLast, Hub().GetNumChapters()); ++i)
        for (const int index : Hub().GetChapter(i).GetLevelIndices())
            if (GameDataLevel* level = Hub().GetLevel(index)) levels.push_back(level);
    return levels;
}

LevelList LevelsOfChapter(int index) { return LevelsOfChapters(index, index + 1); }
LevelList LevelsOfCampaign() { return LevelsOfChapters(0, Hub().GetNumChapters()); }
LevelList LevelsOfAvailableChapters(int first) { return LevelsOfChapters(first, Hub().GetNumAvailableChapters()); }

int SumOver(const LevelList& levels, int (GameDataLevel::*count)() const) {
    int sum = 0;
    for (const GameDataLevel* level : levels) sum += (level->*count)();
    return sum;
}

// The -1 for a missing or empty chapter goes on to GetLevelUnlocked, which reports it as locked.
int FirstLevelIndexOf(int chapterIndex) {
    const GameDataChapter* chapter = ChapterAt(chapterIndex);
    return chapter && chapter->GetNumLevels() > 0 ? chapter->GetLevelIndex(0) : -1;
}

// All four conditions must hold, and the existence test comes first because a missing chapter
// requires 0 stars and 0 medals. Chapter 0 never passes, since chapter -1 has no levels and so
// does not count as completed; it has to be opened through UnlockChapter.
bool MeetsChapterGate(int chapterIndex) {
    using Rules = GameDataUnlocking;
    return ChapterAt(chapterIndex) &&
           Rules::GetCurrentTotalStars() >= Rules::GetStarsRequiredForChapter(chapterIndex) &&
           Rules::GetPatrolMedalCount() >= Rules::GetPatrolMedalsRequiredForChapter(chapterIndex) &&
           Rules::GetAllChapterLevelsCompleted(chapterIndex - 1, 0);
}

// Opens at most one level per call. The first level belongs to UnlockChapter, so the search starts
// at the second and ends at the first locked one, whether or not that can open yet. With positions
// 0 and 1 open and 2 locked, only a star in the first challenge of position 1 matters.
void UnlockNextLevelOf(const GameDataChapter& chapter) {
    for (int position = 1; position < chapter.GetNumLevels(); ++position) {
        if (GameDataUnlocking::GetLevelUnlocked(chapter.GetLevelIndex(position))) continue;
        if (GameDataUnlocking::GetLevelCompleted(chapter.GetLevelIndex(position - 1), 0, 0))
            GameDataUnlocking::UnlockLevel(chapter.GetLevelIndex(position), false);
        return;
    }
}

// Looks for the highest unlocked slot and counts every slot below it as open. If only
// SubMissionsSlot3 is unlocked, the answer is 3.
int CountSubMissionSlots() {
    using enum FeatureAccess;
    constexpr FeatureAccess kSlots[] = {SubMissionsSlot1, SubMissionsSlot2, SubMissionsSlot3, SubMissionsSlot4};
    int slots = std::ssize(kSlots);
    while (slots > 0 && !Hub().IsFeatureUnlocked(kSlots[slots - 1])) --slots;
    return slots;
}

// The benefits add up from level 0 to the player's own level inclusive, so VIP level 2 sums three
// rows. A level beyond the table gains nothing more, and a valid subscription adds one slot
// whatever the level.
int CountPatrolSlotsFromVIP(int vipLevel) {
    const auto& benefits = CoreValues::Get().VIPBens;
    int slots = ZRStoreManager::IsSubscriptionValid() ? 1 : 0;
    for (int level = 0; level <= vipLevel && level < std::ssize(benefits); ++level)
        slots = SaturatingAdd(slots, benefits[level].PInc);
    return slots;
}

// What would open the locked patrol slot that is `place` behind the open ones; none leaves what it says.
std::optional<GameDataPatrol::EPatrolLockedReason> WhyPatrolSlotIsLocked(int place, int fromProgression, int vipLevel) {
    using enum GameDataPatrol::EPatrolLockedReason;
    // Adding the progression slots already earned skips the reasons that are used up. With one
    // earned, the first locked slot has step 1 and asks for the second campaign level; with both
    // earned it has step 2 and turns to VIP levels.
    const int step = place + fromProgression;
    if (step == 0) return CampaignProgression_1;
    if (step == 1) return CampaignProgression_2;
    if (vipLevel <= 1 && step == 2) return VIPLevel2;
    // At VIP level 2 each step from 2 on names level 3. At level 1 or below only step 3 does, and
    // later steps have no reason to give.
    if ((vipLevel <= 1 && step == 3) || vipLevel == 2) return VIPLevel3;
    return std::nullopt;
}

}  // namespace

// The fake count replaces the whole sum, so it also moves the chapter gate and the price of
// opening a chapter early.
int GameDataUnlocking::GetCurrentTotalStars() {
    const GameDataPlayer& player = Hub().GetPlayerData();
    if (player.GetUseFakeMedalCount()) return player.GetFakeCampaignMedalCount();
    return SumOver(LevelsOfChapters(1, Hub().GetNumChapters()), &GameDataLevel::GetCurrentStars);
}

// Counts from chapter 0, so the prologue's stars are in this total although GetCurrentTotalStars
// leaves them out.
int GameDataUnlocking::GetMaxPossibleStars() {
    return SumOver(LevelsOfCampaign(), &GameDataLevel::GetMaxPossibleStars);
}

int GameDataUnlocking::GetCurrentStarsInChapter(int chapterIndex) {
    return SumOver(LevelsOfChapter(chapterIndex), &GameDataLevel::GetCurrentStars);
}

int GameDataUnlocking::GetMaxPossibleStarsInChapter(int chapterIndex) {
    return SumOver(LevelsOfChapter(chapterIndex), &GameDataLevel::GetMaxPossibleStars);
}

int GameDataUnlocking::GetPatrolMedalCount() { return Hub().GetPlayerData().GetNumPatrolMedals(); }

int GameDataUnlocking::GetStarsRequiredForChapter(int chapterIndex) {
    return ChapterAt(chapterIndex) ? ChapterAt(chapterIndex)->GetStarsRequired() : 0;
}

int GameDataUnlocking::GetPatrolMedalsRequiredForChapter(int chapterIndex) {
    return ChapterAt(chapterIndex) ? ChapterAt(chapterIndex)->GetPatrolMedalsRequired() : 0;
}

int GameDataUnlocking::GetCurrencyRequiredForChapter(int chapterIndex) {
    const CoreValues& values = CoreValues::Get();
    // Each shortfall stops at 0, so spare medals cannot pay for missing stars. Someone with 25 of
    // 30 stars and 6 of 4 medals pays for 5 stars and no medals. The 64-bit type gives the
    // products room before the sum is brought back to an int.
    const int64_t stars = std::max(0, GetStarsRequiredForChapter(chapterIndex) - GetCurrentTotalStars());
    const int64_t medals = std::max(0, GetPatrolMedalsRequiredForChapter(chapterIndex) - GetPatrolMedalCount());
    // ChapMin is a floor, charged even when nothing is short.
    return std::max(SaturatingAdd(0, stars * values.ChapMultStars + medals * values.ChapMultPatrols), values.ChapMin);
}

bool GameDataUnlocking::GetChapterUnlocked(int chapterIndex) {
    return GetLevelUnlocked(FirstLevelIndexOf(chapterIndex));
}

// The flag is the one that the chapter's first level reports, and false if there is no such level.
bool GameDataUnlocking::GetChapterUnlocked(int chapterIndex, bool& newlyUnlocked) {
    return GetLevelUnlocked(FirstLevelIndexOf(chapterIndex), newlyUnlocked);
}

bool GameDataUnlocking::GetChapterUnlocked(std::string_view chapterID, bool& newlyUnlocked) {
    return GetChapterUnlocked(Hub().GetChapterIndexByID(chapterID), newlyUnlocked);
}

// Stops at the first gap, and the loop ends by itself because a chapter past the last counts as
// locked. With chapters 0, 1 and 3 open it gives 2, while GetNumChaptersUnlocked gives 3.
int GameDataUnlocking::GetNextLockedChapter() {
    int index = 0;
    while (GetChapterUnlocked(index)) ++index;
    return index;
}

int GameDataUnlocking::GetNumChaptersUnlocked() {
    int count = 0;
    for (int i = 0; i < Hub().GetNumChapters(); ++i) count += GetChapterUnlocked(i);
    return count;
}

// Steps over chapters without levels, which GetNextLockedChapter would stop at. With 0 and 2 open,
// 1 empty and 3 locked, the search halts at 3 and gives 2. The result is 0 even when nothing is
// open.
int GameDataUnlocking::GetChapterIndexFurthestUnlocked() {
    int index = 0;
    while (ChapterAt(index) && (ChapterAt(index)->GetNumLevels() == 0 || GetChapterUnlocked(index))) ++index;
    return std::max(0, index - 1);
}

bool GameDataUnlocking::GetAllChapterLevelsCompleted(int chapterIndex, int starLevel) {
    const LevelList levels = LevelsOfChapter(chapterIndex);
    // The test for an empty list is needed because all_of is true of nothing, and a missing
    // chapter would then open the gate of the next one.
    return !levels.empty() &&
           std::ranges::all_of(levels, [=](const GameDataLevel* level) { return level->GetStoryStars() > starLevel; });
}

// The star count itself serves as the condition, any number but 0 being true. A chapter without
// levels passes here, unlike in GetAllChapterLevelsCompleted, so callers must check the index
// first.
bool GameDataUnlocking::AreAllStoryMissionsCleared(int chapterIndex) {
    return std::ranges::all_of(LevelsOfChapter(chapterIndex), &GameDataLevel::GetStoryStars);
}

bool GameDataUnlocking::GetLevelUnlocked(int levelIndex) {
    const GameDataLevel* level = Hub().GetLevel(levelIndex);
    return level && level->GetUnlocked();
}

bool GameDataUnlocking::GetLevelUnlocked(std::string_view levelID) {
    return GetLevelUnlocked(Hub().GetLevelIndexByID(levelID));
}

bool GameDataUnlocking::GetLevelUnlocked(int levelIndex, bool& neverPlayed) {
    // Set before the lookup, so the caller gets a defined value even when the level does not
    // exist.
    neverPlayed = false;
    const GameDataLevel* level = Hub().GetLevel(levelIndex);
    return level && level->GetUnlocked(neverPlayed);
}

bool GameDataUnlocking::GetLevelUnlocked(std::string_view levelID, bool& newlyUnlocked) {
    return GetLevelUnlocked(Hub().GetLevelIndexByID(levelID), newlyUnlocked);
}

bool GameDataUnlocking::GetLevelEnabled(int levelIndex) {
    const GameDataLevel* level = Hub().GetLevel(levelIndex);
    return level && level->GetEnabled();
}

// The comparison is strict: a `starLevel` of 2 asks for three stars. A missing challenge is never
// completed.
bool GameDataUnlocking::GetLevelCompleted(int levelIndex, int challengeIndex, int starLevel) {
    const GameDataChallenge* challenge = GetChallenge(levelIndex, challengeIndex);
    return challenge && challenge->GetBestStars() > starLevel;
}

bool GameDataUnlocking::GetLevelCompleted(std::string_view levelID, int challengeIndex, int starLevel) {
    return GetLevelCompleted(Hub().GetLevelIndexByID(levelID), challengeIndex, starLevel);
}

GameDataChallenge* GameDataUnlocking::GetChallenge(int levelIndex, int challengeIndex) {
    const GameDataLevel* level = Hub().GetLevel(levelIndex);
    return level ? level->GetChallenge(challengeIndex) : nullptr;
}

// The vector is the caller's, but the levels in it still belong to GameData.
std::vector<GameDataLevel*> GameDataUnlocking::GetUnlockedLevels() {
    std::vector<GameDataLevel*> levels;
    for (const auto& level : Hub().GetLevels())
        if (level->GetUnlocked()) levels.push_back(level.get());
    return levels;
}

std::vector<GameDataLevel*> GameDataUnlocking::GetIncompletedLevels() {
    std::vector<GameDataLevel*> levels = GetUnlockedLevels();
    std::erase_if(levels, [](const GameDataLevel* level) { return level->GetCurrentStars() > 0; });
    return levels;
}

// Walks the available chapters in campaign order. The pointers refer to challenges that their
// levels own.
std::vector<GameDataChallenge*> GameDataUnlocking::GetCampaignMissions() {
    std::vector<GameDataChallenge*> missions;
    for (const GameDataLevel* level : LevelsOfAvailableChapters(0)) {
        if (level->GetDevOnly()) continue;
        for (const auto& challenge : level->GetChallenges())
            if (!challenge->IsPatrol() && challenge->GetSpecialMissionType() == SpecialMissionType::None)
                missions.push_back(challenge.get());
    }
    return missions;
}

std::string GameDataUnlocking::GetLevelIDFurthestCompleted() {
    const LevelList levels = LevelsOfCampaign();
    const auto uncleared = std::ranges::find_if_not(levels, &GameDataLevel::IsAnyChallengeCleared);
    // The test against begin() keeps the step back inside the list, and also covers a campaign
    // without levels. If every level is cleared, the step back from end() lands on the last one.
    return uncleared == levels.begin() ? "" : uncleared[-1]->GetID();
}

// Goes by what has been cleared and never asks whether the level found is really unlocked.
std::string GameDataUnlocking::GetLevelIDFurthestUnlocked() {
    const LevelList levels = LevelsOfCampaign();
    const auto uncleared = std::ranges::find_if_not(levels, &GameDataLevel::IsAnyChallengeCleared);
    return uncleared == levels.end() ? "" : (*uncleared)->GetID();
}

// The first ID met on the walk wins, so if only one of the two is in the available chapters, that
// one counts as first. Equal IDs give 0 without a check that the level exists.
int GameDataUnlocking::CheckWhichLevelIsFirst(std::string_view levelIDA, std::string_view levelIDB) {
    if (levelIDA == levelIDB) return 0;
    for (const GameDataLevel* level : LevelsOfAvailableChapters(0)) {
        if (level->GetID() == levelIDA) return -1;
        if (level->GetID() == levelIDB) return 1;
    }
    return -2;
}

float GameDataUnlocking::GetDistanceOneLevelBetweenTwoOther(std::string_view levelID, std::string_view levelIDMin,
                                                            std::string_view levelIDMax) {
    if (levelID == levelIDMin) return 0;
    if (levelID == levelIDMax) return 1;
    const LevelList levels = LevelsOfCampaign();
    const auto target = std::ranges::find(levels, levelID, &GameDataLevel::GetID);
    if (target == levels.end()) return -1;
    const auto min = std::ranges::find(levels, levelIDMin, &GameDataLevel::GetID);
    if (target < min) return 0;
    const auto max = std::ranges::find(levels, levelIDMax, &GameDataLevel::GetID);
    if (max < target) return 1;
    // With the first level at position 2, the second at 6 and the target at 3, this gives 1 / 4 =
    // 0.25. The returns above leave only targets strictly between the two, so the divisor cannot
    // be 0.
    return max == levels.end() ? -1 : static_cast<float>(target - min) / static_cast<float>(max - min);
}

int GameDataUnlocking::GetPatrolNumFromProgression() {
    const auto isCleared = [](const std::string& id) {
        const GameDataLevel* level = Hub().GetLevelByID(id);
        return level && level->IsAnyChallengeCleared();
    };
    const auto& patrols = CoreValues::Get().Patrols;
    // Each cleared level adds 1, so the result is 0, 1 or 2. An ID that names no level adds
    // nothing.
    return isCleared(patrols.FirstProgressionPatrolSlotLevelID) + isCleared(patrols.SecondProgressionPatrolSlotLevelID);
}

// Counts the levels without a story star that come before the one that opens multiplayer, which is
// not counted itself. If no such level is found, the loop never breaks and counts through all
// available chapters.
int GameDataUnlocking::GetAmountOfLevelsLeftToUnlockBeforeMultiplayer() {
    const GameDataLevel* opensMultiplayer = Hub().GetLevel(Hub().GetFeatureUnlockAt(FeatureAccess::Multiplayer));
    int left = 0;
    for (const GameDataLevel* level : LevelsOfAvailableChapters(1)) {
        if (level == opensMultiplayer) break;
        left += level->GetStoryStars() == 0;
    }
    return left;
}

bool GameDataUnlocking::IsFullCraftingAvailable() {
    return Hub().IsFeatureUnlocked(FeatureAccess::FullCrafting) || InterventionData::IsDone("UJ03Crafting_05");
}

// Takes one step per call, either a new chapter or one more level. Once all chapters are open, the
// index lies past the end, the gate fails, and the last chapter still goes on opening its levels.
// If not even chapter 0 is open, neither branch does anything.
void GameDataUnlocking::UpdateChapterAndLevelUnlocking() {
    const int nextChapter = GetNextLockedChapter();
    if (MeetsChapterGate(nextChapter)) {
        UnlockChapter(nextChapter);
        UIScreen_CampaignMap::GoToFurthestChapter(true);
    } else if (const GameDataChapter* current = ChapterAt(nextChapter - 1)) {
        UnlockNextLevelOf(*current);
    }
    // Has to follow the step above, because it passes over chapters that are still locked.
    UpdateChallengeUnlocking();
    UpdatePatrolUnlocking();
    WargearDatabase::UpdateItemSubTypeUnlocking(false);
}

void GameDataUnlocking::UpdateChallengeUnlocking() {
    const int slots = CountSubMissionSlots();
    for (int chapter = 0; chapter < Hub().GetNumChapters(); ++chapter) {
        if (!GetChapterUnlocked(chapter)) continue;
        for (const GameDataLevel* level : LevelsOfChapter(chapter)) {
            // Each challenge needs a star in the one before it, and the slots limit how far the
            // chain goes. With 2 slots and 4 challenges, numbers 1 and 2 can open but 3 cannot.
            // Challenge 0 is left to UnlockLevel.
            for (int i = 1; i <= slots && i < level->GetNumChallenges(); ++i)
                if (level->GetChallenge(i - 1)->GetBestStars() > 0) level->GetChallenge(i)->SetUnlocked();
        }
    }
}

void GameDataUnlocking::UpdatePatrolUnlocking() {
    if (!Hub().IsFeatureUnlocked(FeatureAccess::Patrols)) return;
    const int vipLevel = Hub().GetPlayerData().GetVIPLevel();
    const int fromProgression = GetPatrolNumFromProgression();
    // One slot is open to everybody who has the feature. Without VIP or subscription slots and
    // with one progression level cleared, 2 are open, so position 2 is the first locked one and
    // gets CampaignProgression_2.
    const int open = SaturatingAdd(CountPatrolSlotsFromVIP(vipLevel), 1 + fromProgression);
    const std::vector<GameDataLevel*> slots = Hub().GetLevelsOf(Hub().GetPatrols());
    for (int position = 0; position < std::ssize(slots); ++position) {
        GameDataPatrol* patrol = slots[position]->GetPatrol();
        // A level without a patrol still uses up its position.
        if (!patrol) continue;
        if (position < open) {
            slots[position]->UnlockChallenge(0);
            patrol->SetLockedReason(GameDataPatrol::EPatrolLockedReason::None);
        } else if (const auto reason = WhyPatrolSlotIsLocked(position - open, fromProgression, vipLevel)) {
            patrol->SetLockedReason(*reason);
        }
    }
}

void GameDataUnlocking::UnlockChapter(int chapterIndex) {
    const int firstLevel = FirstLevelIndexOf(chapterIndex);
    // An index of 0 or more also proves that the chapter exists, so GetChapter needs no check of
    // its own below.
    if (firstLevel < 0) return;
    if (chapterIndex > 1) Hub().GetChapter(chapterIndex).SetNeedToPlayUnlockAnim(true);  // the map opens on chapter 1
    UnlockLevel(firstLevel, false);
}

void GameDataUnlocking::UnlockLevel(int levelIndex, bool clearChallenge) {
    GameDataLevel* level = Hub().GetLevel(levelIndex);
    if (!level) return;
    level->UnlockChallenge(0);
    // Applies to this level only; the side mission below is opened but not cleared.
    if (clearChallenge) level->ClearChallenge(0);
    if (level->GetID() != "RS09") return;
    if (GameDataLevel* sideMission = Hub().GetLevelByID("RS09A")) sideMission->UnlockChallenge(0);
}

// Acts only on the first clearing of an ordinary story mission. The new stars must already be
// stored when this is called, or the chapter's last mission would still count as uncleared.
void GameDataUnlocking::OnStarsEarned(const GameDataChallenge& challenge, int starsBefore, int /*starsAfter*/) {
    if (!challenge.IsStory() || starsBefore > 0 || challenge.GetSpecialMissionType() != SpecialMissionType::None)
        return;
    const int chapter = Hub().GetChapterIndexFromLevel(Hub().GetLevelIndexByID(challenge.GetLevel().GetID()));
    // The index test matters, because a chapter that does not exist would count as having all its
    // missions cleared.
    if (chapter >= 0 && AreAllStoryMissionsCleared(chapter)) UIScreen_CampaignMap::GoToFurthestChapter(true);
}

// Counts levels across chapters. For 3 with `clearChallenge`, the first two are opened and cleared
// and the third is only opened. A count of 0 or less is never reached, so every available chapter
// is worked through.
void GameDataUnlocking::UnlockMissionsInOrder(int numMissions, bool clearChallenge) {
    int unlocked = 0;
    for (int chapter = 0; chapter < Hub().GetNumAvailableChapters(); ++chapter) {
        UnlockChapter(chapter);
        for (int levelIndex : Hub().GetChapter(chapter).GetLevelIndices()) {
            const bool isLast = ++unlocked == numMissions;
            UnlockLevel(levelIndex, clearChallenge && !isLast);
            if (isLast) return;
        }
        // Lets the challenges and patrol slots follow from the stars just given before the next
        // chapter is opened.
        UpdateChapterAndLevelUnlocking();
    }
    WargearDatabase::UpdateItemSubTypeUnlocking(false);
}

void GameDataUnlocking::UnlockAllMissions() { UnlockMissionsInOrder(Hub().GetNumLevels(), false); }

// Opens the challenges directly, without asking for stars in the one before or for a sub-mission
// slot.
void GameDataUnlocking::UnlockAllChallenges() {
    UnlockAllMissions();
    for (GameDataLevel* level : LevelsOfAvailableChapters(0))
        for (int i = 0; i < level->GetNumChallenges(); ++i) level->UnlockChallenge(i);
}

// Picks a score just under the next threshold to go with the star count. With thresholds of 5000
// and 9000, a best of 0 leads to 4999 and one star, 4999 to 8999 and two, and 8999 to 9100 and
// three.
void GameDataUnlocking::ApplyFakeMissionResults(int levelIndex, int challengeIndex) {
    GameDataChallenge* challenge = GetChallenge(levelIndex, challengeIndex);
    if (!challenge) return;
    challenge->ClearNewlyUnlocked();
    if (GameDataPatrol* patrol = challenge->AsPatrol())
        patrol->UpdatePatrolResult(true);
    else if (challenge->GetBestScore() == 0)
        challenge->UpdateHighScore(SaturatingAdd(challenge->GetTwoStarScore(), -1), 1);
    else if (challenge->GetBestScore() < challenge->GetTwoStarScore())
        challenge->UpdateHighScore(SaturatingAdd(challenge->GetThreeStarScore(), -1), 2);
    else
        challenge->UpdateHighScore(SaturatingAdd(challenge->GetThreeStarScore(), 100), 3);
    // Comes last, so that the new result can open what depends on it.
    UpdateChapterAndLevelUnlocking();
}
