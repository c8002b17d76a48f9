#pragma once

#include <string>
#include <vector>

#include "game/foundation/runtime/tweeners/ZRTweener.h"
#include "game/ui/screens/UIScreen.h"

class Image;
class ParticleEmitter;
class TextLabel;
class UIPlayerLevelDisplay;
class ZRUIScreenButton;
class ZRUITweener;

// Lets one thing that a new level brings appear.
class LevelUpRewardTweener final : public ZRTweener {
public:
    static void Describe(Fields<LevelUpRewardTweener>& f);
    void Play(bool bForward) override;

protected:
    void ApplyValue() override;

private:
    Ref<Image> m_image;
    Ref<TextLabel> m_text;
    std::vector<Ref<ParticleEmitter>> m_particles;
};

// One line of what a new level brings.
class LevelUpRewardItem final : public Component {
public:
    static void Describe(Fields<LevelUpRewardItem>& f);

    void Hide();
    void Init(const std::string& name);  // in its place, still unseen
    void Play();

private:
    Ref<SceneObject> m_root;
    Ref<ZRTweener> m_tweener;
    Ref<TextLabel> m_nameLabel;
    std::string m_audioID;
};

// Comes before a mission's results when it has raised the player's level: the bar fills, and what the level brings
// appears line by line. Its gold is paid on leaving.
class UIScreen_LevelUp final : public UIScreen {
public:
    enum class EPhase { AnimateXP, MoveXPBar, ShowRewardsPanel, DisplayRewards, Idle };

    static constexpr float k_fMoveXPBarDelay = 0.25f;  // seconds, as are the next two
    static constexpr float k_fShowRewardsPanelDelay = 0.25f;
    static constexpr float k_fTimeBetweenRewardPopups = 0.35f;

    static void Describe(Fields<UIScreen_LevelUp>& f);
    static UIScreen_LevelUp* GetInstance() { return s_instance; }

    // The game may be closed before the player comes to "Continue". The hangar then pays what is owed.
    static void OweGoldFor(int level);
    static void PayOwedGold();

    void SetNextScreen(std::string name) { m_nextScreenName = std::move(name); }
    void ContinueButtonPressed();

    void OnLoaded() override { s_instance = this; }
    void Process(float fTimeStep) override;
    void Enter() override;

    std::string m_nextScreenName;  // where "Continue" leads

private:
    void ListRewards(int level);
    void AddReward(LevelUpRewardItem& item, const std::string& name);
    static int GetGoldFor(int level);
    void EnterPhase(EPhase phase);
    void RevealRewards(float seconds);

    static inline Ref<UIScreen_LevelUp> s_instance;

    Ref<UIPlayerLevelDisplay> m_playerLevelDisplay;
    Ref<ParticleEmitter> m_sparkles;
    Ref<ZRUIScreenButton> m_continueButton;
    Ref<ZRUITweener> m_barGroupTweener;
    Ref<ZRUITweener> m_rewardsGroupTweener;
    Ref<LevelUpRewardItem> m_rewardItemForge;  // never shown
    Ref<LevelUpRewardItem> m_rewardItemHP, m_rewardItemCustomisation, m_rewardItemQuest, m_rewardItemGold;

    EPhase m_phase = EPhase::Idle;
    float m_phaseTimer = 0;
    int m_hardCurrencyReward = 0;
    std::vector<Ref<LevelUpRewardItem>> m_rewardItems;  // still to be revealed, in order
};
