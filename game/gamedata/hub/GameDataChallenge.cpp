#include "game/gamedata/hub/GameDataChallenge.h"

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/core/LetterCase.h"
#include "engine/math/Math.h"
#include "game/foundation/data/SaturatingAdd.h"
#include "game/foundation/save/SavedKeys.h"
#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CampaignXml.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/hub/TextHash.h"
#include "game/gamedata/records/GameDataPatrol.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/gamedata/rewards/RewardInstance.h"
#include "game/gamedata/rewards/RewardKinds.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/presentation/rendering/ZRMultiPostFX.h"

GameDataChallenge::GameDataChallenge(GameDataLevel& level, pugi::xml_node element)
    : m_level(level),
      m_enemyLevel(XmlUtil::GetInt(element, "EnemyLevel", 1)),
      m_shortDesc(RequiredCampaignText(element, "ShortDesc")),
      m_id(RequiredCampaignText(element, "ID")),
      m_gameplayScene(XmlUtil::GetString(element, "Gameplay")),
      m_name(RequiredCampaignText(element, "Name")),
      m_revivesDontWorkHere(XmlUtil::GetBool(element, "RevivesDontWorkHere")),
      m_specialMissionType(XmlUtil::GetEnum(element, "SpecialMission", SpecialMissionType::None)),
      m_entryConditions(element.child("Conditions")) {
    m_type = XmlUtil::GetEnum(element, "Type", m_id == "Story" ? EChallengeType::Story : EChallengeType::Challenge);
    const pugi::xml_node scoring = element.child("Scoring");
    m_twoStarScore = XmlUtil::GetInt(scoring, "TwoStar", 100'000);
    m_threeStarScore = XmlUtil::GetInt(scoring, "ThreeStar", 1'000'000);
    m_slowTime = static_cast<float>(XmlUtil::GetInt(scoring, "SlowTime", 120));
    m_fastTime = static_cast<float>(XmlUtil::GetInt(scoring, "FastTime", 0));
}

std::string GameDataChallenge::GetChallengeIdStringLocalisationId() const {
    return "STRL_OBJECTIVE_" + UpperCase(m_id);
}

std::string GameDataChallenge::GetFullGameplaySceneName() const {
    const std::string& prefix = m_level.GetGameplayScenePrefixOverride();
    return (prefix.empty() ? m_level.GetEnvScene() : prefix) + " - " + m_gameplayScene;
}

GameDataPatrol* GameDataChallenge::AsPatrol() { return dynamic_cast<GameDataPatrol*>(this); }

std::string GameDataChallenge::GetPostFXConfigID() const {
    const auto* patrol = dynamic_cast<const GameDataPatrol*>(this);
    const GameDataPatrolEnvironment* environment = patrol ? patrol->GetPatrolEnvironment() : nullptr;
    std::string id = environment ? environment->GetPostFXConfigID() : m_level.GetPostFXConfigID();
    const GameData& game = GameData::GetInstance();
    if (IsPeriodicChallenge() && game.GetActivePeriodicChallenge())
        id = game.GetPostFXIDForPatrolEnv(game.GetActivePeriodicChallenge()->GetEnvironment());
    if (!id.empty()) return id;

    const std::string place = environment ? environment->GetEnvID() : patrol ? "RS" : m_level.GetEnvScene();
    for (const char* region : {"RS", "HB", "HH", "FD"})
        if (place.find(region) != std::string::npos) id = region;
    return id;
}

std::shared_ptr<ZRMultiPostFXConfig> GameDataChallenge::GetPostFXConfig() const {
    return Assets::Load<ZRMultiPostFXConfig>("PostFXConfigs/MultiPostFXConfig_" + GetPostFXConfigID());
}

void GameDataChallenge::SetTemporaryEnemyLevel(int level) {
    if (!m_enemyLevelBeforeSwap) m_enemyLevelBeforeSwap = m_enemyLevel;
    m_enemyLevel = level;
}

void GameDataChallenge::RestoreEnemyLevel() {
    m_enemyLevel = std::exchange(m_enemyLevelBeforeSwap, std::nullopt).value_or(m_enemyLevel);
}

int GameDataChallenge::GetMaxPossibleStars() const {
    return IsStory() || m_type == EChallengeType::Challenge ? kMaxStars : 0;
}

void GameDataChallenge::SetUnlocked() {
    if (m_unlocked) return;
    m_unlocked = m_newlyUnlocked = true;
    if (!IsPatrol()) m_needToPlayUnlockAnim = true;
}

bool GameDataChallenge::UpdateHighScore(int score, int stars) {
    const bool isNewBest = score > m_bestScore;
    m_bestScore = std::max(m_bestScore, score);
    if (stars > m_bestStars) {
        const int starsBefore = std::exchange(m_bestStars, stars);
        m_newlyUnlockedStarCount = stars - starsBefore;
        GameDataUnlocking::OnStarsEarned(*this, starsBefore, stars);
    }
    return isNewBest;
}

std::string GameDataChallenge::GetBestScoreString() const {
    return m_bestScore == 0 ? "-" : Culture::ToString(m_bestScore, "n0");
}

int GameDataChallenge::GetRewardSeed() const { return TextHash(m_level.GetID() + "." + m_id); }

int GameDataChallenge::CalcTotalCurrencyRewardForStars() const {
    if (!m_softCurrencyRewardForStars) {
        const auto reward = GameData::GetInstance().GetRewardSystem().GetRewardInstance(
            "Mission_StarReward", EnumName(m_type), m_enemyLevel, GetRewardSeed(), 0);
        const auto* currency = CurrencyOf(reward);
        m_softCurrencyRewardForStars = currency && currency->m_curType == ECurrencyType::Soft ? currency->m_count : 0;
    }
    return *m_softCurrencyRewardForStars;
}

int GameDataChallenge::GetCurrencyRewardForStar(int star) const {
    constexpr float kFirstStarShare = 0.25f;
    constexpr float kSecondStarShare = 0.35f;
    if (m_specialMissionType != SpecialMissionType::None || star < 1 || star > kMaxStars) return 0;
    const int total = CalcTotalCurrencyRewardForStars();
    const int first = Math::RoundToInt(static_cast<float>(total) * kFirstStarShare);
    const int second = Math::RoundToInt(static_cast<float>(total) * kSecondStarShare);
    return star == 1 ? first : star == 2 ? second : total - first - second;
}

int GameDataChallenge::CalcCurrencyRewardForStars(int newStars, int totalStars) const {
    int reward = 0;
    for (int star = 1; star <= kMaxStars; ++star)
        if (star <= totalStars && star > totalStars - newStars) reward += GetCurrencyRewardForStar(star);
    return reward;
}

int GameDataChallenge::GetAvailableCurrencyReward() const {
    return CalcCurrencyRewardForStars(kMaxStars - m_bestStars, kMaxStars);
}

std::string GameDataChallenge::GetAvailableCurrencyRewardsString() const {
    return GameText::GetCurrencyString(ECurrencyType::Soft, GetAvailableCurrencyReward());
}

std::shared_ptr<RewardInstance> GameDataChallenge::GetBonusItem() const {
    GameData& game = GameData::GetInstance();
    if (game.IsPrologueActive()) return nullptr;
    return game.GetRewardSystem().GetRewardInstance(m_level.GetID(), m_id, m_enemyLevel, GetRewardSeed(), 0);
}

float GameDataChallenge::GetBonusItemDropChance() const {
    const auto bonus = GetBonusItem();
    return bonus && bonus->GetRewardDef() ? ScaleBonusItemDropChance(bonus->GetRewardDef()->GetWeight()) : 0;
}

float GameDataChallenge::ScaleBonusItemDropChance(float chance) const {
    constexpr float kRarerEachTime = 1.5f;
    constexpr int kTimesUntilHopeless = 300;  // nothing is left of a float by then
    if (m_specialMissionType != SpecialMissionType::None) return m_bonusItemLootedCount == 0 ? chance : 0;
    for (int i = 0; i < std::min(m_bonusItemLootedCount, kTimesUntilHopeless); ++i) chance /= kRarerEachTime;
    return chance;
}

void GameDataChallenge::IncBonusItemLootedCount() { m_bonusItemLootedCount = SaturatingAdd(m_bonusItemLootedCount, 1); }

void GameDataChallenge::VisitKeys(const auto& visit) {
    visit(".score", m_bestScore, kSavedCount);
    visit(".stars", m_bestStars, {.least = 0, .most = kMaxStars});
    visit(".unlocked", m_unlocked);
    visit(".new", m_newlyUnlocked);
    visit(".needToPlayUnlockAnim", m_needToPlayUnlockAnim);
    visit(".bonusItemLootedCount", m_bonusItemLootedCount, kSavedCount);
    visit(".newlyUnlockedStarCount", m_newlyUnlockedStarCount, {.least = 0, .most = kMaxStars});
}

void GameDataChallenge::Load(const ZRKeyValueStore& store, const std::string& prefix) {
    VisitKeys(SavedKeyReader{store, prefix});
}

void GameDataChallenge::Save(ZRKeyValueStore& store, const std::string& prefix) {
    VisitKeys(SavedKeyWriter{store, prefix});
}
