#pragma once

#include <string>
#include <string_view>
#include <vector>

class GameDataChallenge;
class GameDataLevel;

// The rules by which the campaign opens, and every question about how far the player has come. Chapter 0 is the
// prologue. A chapter, level or challenge that does not exist counts as locked and not cleared.
class GameDataUnlocking {
public:
    static int GetCurrentTotalStars();  // without the prologue's
    static int GetMaxPossibleStars();
    static int GetCurrentStarsInChapter(int chapterIndex);
    static int GetMaxPossibleStarsInChapter(int chapterIndex);
    static int GetPatrolMedalCount();
    static int GetStarsRequiredForChapter(int chapterIndex);
    static int GetPatrolMedalsRequiredForChapter(int chapterIndex);
    static int GetCurrencyRequiredForChapter(int chapterIndex);  // gold, to open it early

    static bool GetChapterUnlocked(int chapterIndex);
    static bool GetChapterUnlocked(int chapterIndex, bool& newlyUnlocked);
    static bool GetChapterUnlocked(std::string_view chapterID, bool& newlyUnlocked);
    static int GetNextLockedChapter();  // the number of chapters when all are open
    static int GetNumChaptersUnlocked();
    static int GetChapterIndexFurthestUnlocked();
    static bool GetAllChapterLevelsCompleted(int chapterIndex, int starLevel);
    static bool AreAllStoryMissionsCleared(int chapterIndex);

    static bool GetLevelUnlocked(int levelIndex);
    static bool GetLevelUnlocked(std::string_view levelID);
    static bool GetLevelUnlocked(int levelIndex, bool& neverPlayed);
    static bool GetLevelUnlocked(std::string_view levelID, bool& newlyUnlocked);
    static bool GetLevelEnabled(int levelIndex);
    // With more stars than `starLevel`: 0 asks whether it is cleared.
    static bool GetLevelCompleted(int levelIndex, int challengeIndex, int starLevel);
    static bool GetLevelCompleted(std::string_view levelID, int challengeIndex, int starLevel);
    static GameDataChallenge* GetChallenge(int levelIndex, int challengeIndex);
    static std::vector<GameDataLevel*> GetIncompletedLevels();
    static std::vector<GameDataLevel*> GetUnlockedLevels();
    static std::vector<GameDataChallenge*> GetCampaignMissions();  // without patrols, special and developers' missions

    // Either side of the first level that is not cleared.
    static std::string GetLevelIDFurthestCompleted();  // empty for a new player
    static std::string GetLevelIDFurthestUnlocked();   // empty once all are cleared
    // -1 for A, 1 for B, 0 when they are the same and -2 when neither is found.
    static int CheckWhichLevelIsFirst(std::string_view levelIDA, std::string_view levelIDB);
    // 0 at the first or before it, 1 at the second or after it; -1 when it cannot be told.
    static float GetDistanceOneLevelBetweenTwoOther(std::string_view levelID, std::string_view levelIDMin,
                                                    std::string_view levelIDMax);
    static int GetPatrolNumFromProgression();
    static int GetAmountOfLevelsLeftToUnlockBeforeMultiplayer();
    static bool IsFullCraftingAvailable();

    static void UpdateChapterAndLevelUnlocking();  // after every mission
    static void UpdateChallengeUnlocking();
    static void UpdatePatrolUnlocking();
    static void UnlockChapter(int chapterIndex);
    static void UnlockLevel(int levelIndex, bool clearChallenge);  // RS09 opens its side mission RS09A too
    static void OnStarsEarned(const GameDataChallenge& challenge, int starsBefore, int starsAfter);

    // For developers, and for skipping the prologue.
    static void UnlockMissionsInOrder(int numMissions, bool clearChallenge);
    static void UnlockAllMissions();
    static void UnlockAllChallenges();
    static void ApplyFakeMissionResults(int levelIndex, int challengeIndex);  // one star better than the best
};
