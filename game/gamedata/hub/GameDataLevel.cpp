#include "game/gamedata/hub/GameDataLevel.h"

#include <fmt/format.h>

#include <algorithm>

#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CampaignXml.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataPatrol.h"
#include "game/presentation/input/ForceTouchProcessor.h"

GameDataLevel::GameDataLevel(pugi::xml_node element)
    : m_devOnly(XmlUtil::GetBool(element, "DevOnly")),
      m_enabled(XmlUtil::GetBool(element, "Enabled")),
      m_isUlveks(XmlUtil::GetBool(element, "IsUlveks")),
      m_isZovov(XmlUtil::GetBool(element, "IsZovov")),
      m_isVehicles(XmlUtil::GetBool(element, "IsVehicles")),
      m_isMeleeEnemies(XmlUtil::GetBool(element, "IsMeleeEnemies")),
      m_id(RequiredCampaignText(element, "ID")),
      m_name(RequiredCampaignText(element, "Name")),
      m_desc(RequiredCampaignText(element, "Desc")),
      m_descCharacter(XmlUtil::GetString(element, "DescChar")),
      m_envScene(XmlUtil::GetString(element, "Env")),
      m_challengeScenePrefixOverride(XmlUtil::GetString(element, "ChallengeScenePrefixOverride")),
      m_tipRandom(XmlUtil::GetString(element, "TipRandom")),
      m_tipOverride(XmlUtil::GetString(element, "TipOverride")),
      m_imageRef(XmlUtil::GetString(element, "Image")),
      m_postFXConfig(XmlUtil::GetString(element, "PostFX")),
      m_npcDamageMod(XmlUtil::GetFloat(element, "NPCDamage", 1)) {
    const bool isPatrolSlot = m_id.find("PL") != std::string::npos;
    for (pugi::xml_node challenge : element.children("Challenge")) {
        if (isPatrolSlot)
            m_challenges.push_back(std::make_unique<GameDataPatrol>(*this, challenge));
        else
            m_challenges.push_back(std::make_unique<GameDataChallenge>(*this, challenge));
    }
}

std::string GameDataLevel::GetMissionTitle() const {
    if (const GameDataPatrol* patrol = GetPatrol()) return patrol->GetObfuscatedName();
    return GameText::Get(m_name);
}

std::string GameDataLevel::GetTipOverride() const {
    using enum GameDataLoadingTip::SubTipEnum;
    if (m_tipOverride.empty()) return {};
    const GameData& game = GameData::GetInstance();
    std::optional<std::string> variant;
    if (ForceTouchProcessor::IsPencilInUse()) variant = game.GetSubTipForOverride(Pencil, m_tipOverride);
    if (!variant && ForceTouchProcessor::Is3DTouchActive())
        variant = game.GetSubTipForOverride(ForceTouch, m_tipOverride);
    return variant.value_or(m_tipOverride);
}

void GameDataLevel::OverrideEnvironment(std::string envScene, std::string loadingImage, std::string description,
                                        std::string postFX) {
    m_envScene = std::move(envScene);
    m_imageRef = std::move(loadingImage);
    m_desc = std::move(description);
    m_postFXConfig = std::move(postFX);
}

GameDataChallenge* GameDataLevel::GetChallenge(int index) const {
    return index >= 0 && index < GetNumChallenges() ? m_challenges[index].get() : nullptr;
}

int GameDataLevel::GetChallengeIndex(std::string_view id) const {
    const auto found = std::ranges::find(m_challenges, id, &GameDataChallenge::GetID);
    return found == m_challenges.end() ? -1 : static_cast<int>(found - m_challenges.begin());
}

GameDataPatrol* GameDataLevel::GetPatrol() const {
    return m_challenges.empty() ? nullptr : m_challenges.front()->AsPatrol();
}

bool GameDataLevel::IsReadyPatrol() const { return GetUnlocked() && GetPatrol() && GetPatrol()->HasRecharged(); }

bool GameDataLevel::GetUnlocked() const { return !m_challenges.empty() && m_challenges.front()->GetUnlocked(); }

bool GameDataLevel::GetUnlocked(bool& neverPlayed) const {
    neverPlayed = !m_challenges.empty() && m_challenges.front()->GetNewlyUnlocked();
    return GetUnlocked();
}

void GameDataLevel::UnlockChallenge(int index) {
    if (GameDataChallenge* challenge = GetChallenge(index)) challenge->SetUnlocked();
    m_selectedChallenge = -1;
}

bool GameDataLevel::HasANewlyUnlockedChallenge() const {
    return std::ranges::any_of(m_challenges, [](const auto& c) { return c->GetUnlocked() && c->GetNewlyUnlocked(); });
}

bool GameDataLevel::GetNeedToPlayUnlockAnimChallenge(int index) const {
    const GameDataChallenge* challenge = GetChallenge(index);
    return challenge && challenge->GetNeedToPlayUnlockAnim();
}

void GameDataLevel::ClearNeedToPlayUnlockAnim(int index) {
    if (!GetNeedToPlayUnlockAnimChallenge(index)) return;
    GetChallenge(index)->ClearNeedToPlayUnlockAnim();
    GameData::GetInstance().RequestSaveGame();
}

int GameDataLevel::GetCurrentStars() const {
    if (m_devOnly) return 0;
    int stars = 0;
    for (const auto& challenge : m_challenges) stars += challenge->GetBestStars();
    return stars;
}

int GameDataLevel::GetMaxPossibleStars() const {
    if (m_devOnly) return 0;
    int stars = 0;
    for (const auto& challenge : m_challenges) stars += challenge->GetMaxPossibleStars();
    return stars;
}

int GameDataLevel::GetStoryStars() const { return m_challenges.empty() ? 0 : m_challenges.front()->GetBestStars(); }

bool GameDataLevel::IsAnyChallengeCleared() const {
    return std::ranges::any_of(m_challenges, [](const auto& challenge) { return challenge->GetBestStars() > 0; });
}

void GameDataLevel::ClearChallenge(int index) {
    constexpr int kDeveloperScore = 1337;
    if (GameDataChallenge* challenge = GetChallenge(index))
        challenge->UpdateHighScore(kDeveloperScore, GameDataChallenge::kMaxStars);
}

void GameDataLevel::Load(const ZRKeyValueStore& store) {
    m_selectedChallenge = -1;  // it may be locked in this saved game
    for (const auto& challenge : m_challenges) challenge->Load(store, KeyPrefixOf(*challenge));
}

void GameDataLevel::Save(ZRKeyValueStore& store) {
    for (const auto& challenge : m_challenges) challenge->Save(store, KeyPrefixOf(*challenge));
}

std::string GameDataLevel::KeyPrefixOf(const GameDataChallenge& challenge) const {
    return fmt::format("Lv.{}.{}", m_id, challenge.GetID());
}
