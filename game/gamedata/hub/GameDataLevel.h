#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/gamedata/hub/GameDataChallenge.h"

class GameDataPatrol;

// A place on the campaign map: its story mission (the first challenge) and its further objectives.
class GameDataLevel {
public:
    explicit GameDataLevel(pugi::xml_node element);
    GameDataLevel(const GameDataLevel&) = delete;
    GameDataLevel& operator=(const GameDataLevel&) = delete;

    const std::string& GetID() const { return m_id; }
    const std::string& GetName() const { return m_name; }  // a text id, as are the description and the tips
    std::string GetMissionTitle() const;                   // for the player to read
    const std::string& GetDescription() const { return m_desc; }
    const std::string& GetDescriptionCharacter() const { return m_descCharacter; }
    const std::string& GetEnvScene() const { return m_envScene; }
    const std::string& GetGameplayScenePrefixOverride() const { return m_challengeScenePrefixOverride; }
    const std::string& GetTipRandom() const { return m_tipRandom; }
    std::string GetTipOverride() const;  // worded for the input in use; empty for none
    const std::string& GetImage() const { return m_imageRef; }
    const std::string& GetPostFXConfigID() const { return m_postFXConfig; }
    float GetNPCDamage() const { return m_npcDamageMod; }
    bool GetDevOnly() const { return m_devOnly; }
    bool GetEnabled() const { return m_enabled; }
    bool GetIsUlveks() const { return m_isUlveks; }
    bool GetIsZovov() const { return m_isZovov; }
    bool GetIsVehicles() const { return m_isVehicles; }
    bool GetIsMeleeEnemies() const { return m_isMeleeEnemies; }

    // Patrols and events play one level in changing surroundings.
    void OverrideEnvironment(std::string envScene, std::string loadingImage, std::string description,
                             std::string postFX);
    void OverrideEnvironment(std::string envScene) { m_envScene = std::move(envScene); }

    const std::vector<std::unique_ptr<GameDataChallenge>>& GetChallenges() const { return m_challenges; }
    int GetNumChallenges() const { return static_cast<int>(m_challenges.size()); }
    GameDataChallenge* GetChallenge(int index) const;
    GameDataChallenge* GetChallenge(std::string_view id) const { return GetChallenge(GetChallengeIndex(id)); }
    int GetChallengeIndex(std::string_view id) const;  // -1: none
    GameDataPatrol* GetPatrol() const;                 // the first challenge, if it is one
    bool IsReadyPatrol() const;                        // open and recharged
    void SetSelectedChallenge(int index) { m_selectedChallenge = index; }
    int GetSelectedChallenge() const { return m_selectedChallenge; }  // -1: none

    bool GetUnlocked() const;
    bool GetUnlocked(bool& neverPlayed) const;
    void UnlockChallenge(int index);
    bool HasANewlyUnlockedChallenge() const;
    bool GetNeedToPlayUnlockAnimOnMap() const { return GetNeedToPlayUnlockAnimChallenge(0); }
    bool GetNeedToPlayUnlockAnimChallenge(int index) const;
    void ClearNeedToPlayUnlockAnim(int index);

    int GetCurrentStars() const;
    int GetMaxPossibleStars() const;
    int GetStoryStars() const;  // of the first challenge
    bool IsAnyChallengeCleared() const;
    void ClearChallenge(int index);  // for developers: gives it three stars

    void Load(const ZRKeyValueStore& store);
    void Save(ZRKeyValueStore& store);

private:
    std::string KeyPrefixOf(const GameDataChallenge& challenge) const;

    bool m_devOnly;  // counts no stars
    bool m_enabled;
    bool m_isUlveks;
    bool m_isZovov;
    bool m_isVehicles;
    bool m_isMeleeEnemies;
    std::string m_id;
    std::string m_name;
    std::string m_desc;
    std::string m_descCharacter;
    std::string m_envScene;
    std::string m_challengeScenePrefixOverride;
    std::string m_tipRandom;
    std::string m_tipOverride;
    std::string m_imageRef;
    std::string m_postFXConfig;
    std::vector<std::unique_ptr<GameDataChallenge>> m_challenges;
    float m_npcDamageMod;
    int m_selectedChallenge = -1;
};
