#pragma once

#include <memory>
#include <optional>
#include <string>

#include "game/gamedata/hub/GameDataEnums.h"
#include "game/gamedata/hub/GameDataLevelEntryConditions.h"

class GameDataLevel;
class GameDataPatrol;
class RewardInstance;
class ZRKeyValueStore;
class ZRMultiPostFXConfig;

// One mission that can be played in a level, and the player's best result in it.
class GameDataChallenge {
public:
    static constexpr int kMaxStars = 3;

    GameDataChallenge(GameDataLevel& level, pugi::xml_node element);
    virtual ~GameDataChallenge() = default;

    GameDataLevel& GetLevel() const { return m_level; }
    const std::string& GetID() const { return m_id; }
    const std::string& GetName() const { return m_name; }  // a text id, as are the next two
    const std::string& GetShortDesc() const { return m_shortDesc; }
    std::string GetChallengeIdStringLocalisationId() const;
    const std::string& GetGameplayScene() const { return m_gameplayScene; }
    std::string GetFullGameplaySceneName() const;
    std::shared_ptr<ZRMultiPostFXConfig> GetPostFXConfig() const;  // may be none
    std::string GetPostFXConfigID() const;
    const GameDataLevelEntryConditions& GetEntryConditions() const { return m_entryConditions; }

    EChallengeType GetChallengeType() const { return m_type; }
    bool IsStory() const { return m_type == EChallengeType::Story; }
    bool IsPatrol() const { return m_type == EChallengeType::Patrol; }
    GameDataPatrol* AsPatrol();  // none unless it is the record of a patrol slot
    bool IsPeriodicChallenge() const { return m_type == EChallengeType::Periodic; }
    SpecialMissionType GetSpecialMissionType() const { return m_specialMissionType; }
    bool CanDropLootBeforeFirstCheckpoint() const { return m_revivesDontWorkHere; }

    int GetEnemyLevel() const { return m_enemyLevel; }
    void SetTemporaryEnemyLevel(int level);
    void RestoreEnemyLevel();

    int GetTwoStarScore() const { return m_twoStarScore; }
    int GetThreeStarScore() const { return m_threeStarScore; }
    float GetSlowTime() const { return m_slowTime; }  // seconds
    float GetFastTime() const { return m_fastTime; }
    int GetMaxPossibleStars() const;

    bool GetUnlocked() const { return m_unlocked; }
    void SetUnlocked();
    bool GetNewlyUnlocked() const { return m_newlyUnlocked; }
    void ClearNewlyUnlocked() { m_newlyUnlocked = false; }
    // No longer once it has been won, which is possible before the map has shown it as open.
    bool GetNeedToPlayUnlockAnim() const { return m_needToPlayUnlockAnim && m_bestStars == 0; }
    void ClearNeedToPlayUnlockAnim() { m_needToPlayUnlockAnim = false; }

    bool UpdateHighScore(int score, int stars);  // whether the score is a new best
    int GetBestScore() const { return m_bestScore; }
    std::string GetBestScoreString() const;
    int GetBestStars() const { return m_bestStars; }
    int GetNewlyUnlockedStarCount() const { return m_newlyUnlockedStarCount; }
    void ClearNewlyUnlockedStarCount() { m_newlyUnlockedStarCount = 0; }

    // Ore, paid once for each star.
    int CalcTotalCurrencyRewardForStars() const;
    int GetCurrencyRewardForStar(int star) const;
    int CalcCurrencyRewardForStars(int newStars, int totalStars) const;
    virtual int GetAvailableCurrencyReward() const;
    std::string GetAvailableCurrencyRewardsString() const;

    virtual std::shared_ptr<RewardInstance> GetBonusItem() const;  // may be none
    float GetBonusItemDropChance() const;
    float ScaleBonusItemDropChance(float chance) const;
    int GetBonusItemLootedCount() const { return m_bonusItemLootedCount; }
    void IncBonusItemLootedCount();

    virtual void Load(const ZRKeyValueStore& store, const std::string& prefix);
    virtual void Save(ZRKeyValueStore& store, const std::string& prefix);

protected:
    GameDataLevel& m_level;
    EChallengeType m_type;
    int m_enemyLevel;
    std::string m_shortDesc;

    bool m_unlocked = false;
    bool m_newlyUnlocked = false;  // until it has been played
    bool m_needToPlayUnlockAnim = false;
    int m_newlyUnlockedStarCount = 0;  // until a screen has shown them
    int m_bestScore = 0;
    int m_bestStars = 0;
    int m_bonusItemLootedCount = 0;

private:
    void VisitKeys(const auto& visit);
    int GetRewardSeed() const;

    std::string m_id;
    std::string m_gameplayScene;
    std::string m_name;
    bool m_revivesDontWorkHere;
    SpecialMissionType m_specialMissionType;
    int m_twoStarScore;
    int m_threeStarScore;
    float m_slowTime;
    float m_fastTime;
    GameDataLevelEntryConditions m_entryConditions;
    mutable std::optional<int> m_softCurrencyRewardForStars;  // worked out when first asked for
    std::optional<int> m_enemyLevelBeforeSwap;
};
