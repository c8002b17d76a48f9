#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Component.h"

class Image;
class Sprite;
class TextLabel;

// The player's level, the knight's name and a bar of experience. It follows the saved game, or plays a gain: the bar
// fills for a second, through every level on the way.
class UIPlayerLevelDisplay final : public Component {
public:
    static constexpr float k_fBarFillZero = 0.013f;  // it is never drawn quite empty or quite full
    static constexpr float k_fBarFillOne = 0.992f;

    static void Describe(Fields<UIPlayerLevelDisplay>& f);
    static float BarFill(int level, int xpWithinLevel);

    void Refresh();
    void SetLocked(bool locked);  // what was gained meanwhile is played when it is unlocked

    void InitAnimatedXPGain(int iFromLevel, int iFromXP);  // shows those, and waits for the next
    void BeginAnimatedXPGain();
    void CancelAnimatedXPGain();
    bool HasFinishedAnimating() const { return m_state == EState::Default; }
    bool IsWaitingToAnimate() const { return m_state == EState::AnimatedXPGain_Waiting; }

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    enum class EState { Default, AnimatedXPGain_Waiting, AnimatedXPGain_Animating };

    bool ShowsPresentXP() const;
    void ShowPresent();
    void Animate();

    Ref<TextLabel> m_levelText;
    Ref<TextLabel> m_nameText;  // may be none
    Ref<Image> m_xpBar;

    EState m_state = EState::Default;
    int m_displayedLevel = 0;
    int m_displayedXP = 0;
    std::string m_displayedName;
    float m_xpLerpTimer = 0;  // seconds left
    float m_startingCumulativeXP = 0;
    float m_currentCumulativeXP = 0;
    bool m_locked = false;
    bool m_audioDone = false;  // the impact sounds once in the display's life
};

// The badge of the player's VIP level.
class UIVIPLevelIndicator final : public Component {
public:
    static void Describe(Fields<UIVIPLevelIndicator>& f);
    void OnFrame(float dt) override;

private:
    Ref<Image> m_vipIcon;
    std::vector<std::shared_ptr<Sprite>> m_vipLevels;  // from level 0; the last serves all above

    int m_currentLevel = -1;
};
