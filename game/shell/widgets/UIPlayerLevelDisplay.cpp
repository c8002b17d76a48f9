/*
 * Draws level, name and experience from a displayed copy of them, and can run that copy from an
 * earlier standing up to the present one. In the default state OnFrame renews the copy when the
 * profile differs, unless the display is locked. InitAnimatedXPGain holds a given standing until
 * BeginAnimatedXPGain starts the timer; Animate then counts in cumulative experience until
 * ShowPresent takes over. The VIP badge works apart from this and changes its sprite when the
 * level does.
 */
#include "game/shell/widgets/UIPlayerLevelDisplay.h"

#include <algorithm>

#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevelling.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/presentation/audio/ZRAudio.h"

namespace level_display {

constexpr float kGainSeconds = 1;

GameDataPlayer& Profile() { return GameData::GetInstance().GetPlayerData(); }

}  // namespace level_display

void UIPlayerLevelDisplay::Describe(Fields<UIPlayerLevelDisplay>& f) {
    f.Base<Component>();
    FIELD(m_levelText);
    FIELD(m_nameText);
    FIELD(m_xpBar);
}

// At the level cap the bar is full whatever the experience. Below it, the share is mapped between
// the two fills: 50 of 200 is 0.25, which gives 0.013 + 0.25 * 0.979, about 0.258.
float UIPlayerLevelDisplay::BarFill(int level, int xpWithinLevel) {
    if (level >= GameDataLevelling::GetPlayerLevelCap()) return k_fBarFillOne;
    return Math::Lerp(k_fBarFillZero, k_fBarFillOne,
                      Math::InverseLerp(0, GameDataPlayer::GetXPInLevel(level), xpWithinLevel));
}

void UIPlayerLevelDisplay::OnCreated() {
    // A gain may have been set up before this runs, and its starting figures must not be
    // overwritten.
    if (m_state == EState::Default) ShowPresent();
}

void UIPlayerLevelDisplay::Refresh() {
    // Level 0 means that no figures have been set yet, so there is nothing to write.
    if (m_displayedLevel <= 0) return;
    if (m_levelText) m_levelText->SetText(GameText::Format("STR_FORMAT_INT", m_displayedLevel));
    if (m_xpBar) m_xpBar->SetFillAmount(BarFill(m_displayedLevel, m_displayedXP));
    if (m_nameText) m_nameText->SetPlainText(m_displayedName);
}

bool UIPlayerLevelDisplay::ShowsPresentXP() const {
    const GameDataPlayer& profile = level_display::Profile();
    return m_displayedLevel == profile.GetCurrentLevel() && m_displayedXP == profile.GetCurrentXP();
}

void UIPlayerLevelDisplay::ShowPresent() {
    const GameDataPlayer& profile = level_display::Profile();
    m_displayedLevel = profile.GetCurrentLevel();
    m_displayedXP = profile.GetCurrentXP();
    m_displayedName = profile.GetKnightName();
    Refresh();
}

void UIPlayerLevelDisplay::SetLocked(bool locked) {
    // Only the change from locked to unlocked counts; unlocking twice does nothing. The displayed
    // figures were left alone meanwhile, so they serve as the start of the gain.
    const bool released = std::exchange(m_locked, locked) && !locked;
    if (!released || m_displayedLevel <= 0 || ShowsPresentXP()) return;
    InitAnimatedXPGain(m_displayedLevel, m_displayedXP);
    BeginAnimatedXPGain();
}

void UIPlayerLevelDisplay::InitAnimatedXPGain(int iFromLevel, int iFromXP) {
    m_state = EState::AnimatedXPGain_Waiting;
    m_displayedLevel = iFromLevel;
    m_displayedXP = iFromXP;
    m_displayedName = level_display::Profile().GetKnightName();
    Refresh();
}

void UIPlayerLevelDisplay::BeginAnimatedXPGain() {
    // Level and remainder become one running total, so that the interpolation can cross the
    // borders between levels.
    m_startingCumulativeXP = static_cast<float>(GameDataPlayer::CalcCumulativeXP(m_displayedLevel, m_displayedXP));
    m_currentCumulativeXP = static_cast<float>(level_display::Profile().GetTotalCumulativeXP());
    m_xpLerpTimer = level_display::kGainSeconds;
    m_state = EState::AnimatedXPGain_Animating;
    ZRAudio::Play2D("InGameUI_LevelUp_Bar");
}

void UIPlayerLevelDisplay::CancelAnimatedXPGain() {
    // The displayed figures stay where they are; the next frame brings them up to date if the
    // display is not locked.
    m_xpLerpTimer = 0;
    m_state = EState::Default;
}

void UIPlayerLevelDisplay::OnFrame(float) {
    switch (m_state) {
    case EState::Default:
        if (!m_locked && (!ShowsPresentXP() || m_displayedName != level_display::Profile().GetKnightName()))
            ShowPresent();
        break;
    case EState::AnimatedXPGain_Waiting: break;
    case EState::AnimatedXPGain_Animating: Animate(); break;
    }
}

void UIPlayerLevelDisplay::Animate() {
    m_xpLerpTimer = std::max(0.f, m_xpLerpTimer - Time::UnscaledDelta());
    if (m_xpLerpTimer > 0) {
        // The timer runs down, so this is the share still to come. Halfway it is 0.5, and a gain
        // from 100 to 300 then stands at 200.
        const float left = Math::SmoothStep(0, 1, m_xpLerpTimer / level_display::kGainSeconds);
        const int total = Math::TruncateToInt(Math::Lerp(m_currentCumulativeXP, m_startingCumulativeXP, left));
        m_displayedLevel = GameDataPlayer::CalcLevelFromCumulativeXP(total);
        // The total at which the level begins is taken off, which leaves the experience within it.
        m_displayedXP = Math::Clamp(total - GameDataPlayer::CalcCumulativeXP(m_displayedLevel, 0), 0,
                                    GameDataPlayer::GetXPInLevel(m_displayedLevel));
        Refresh();
    } else if (!std::exchange(m_audioDone, true)) {
        // The first gain to finish gives this one frame to the sound; ShowPresent follows in the
        // next.
        ZRAudio::Play2D("InGameUI_LevelUp_Impact");
    } else {
        ShowPresent();
        m_state = EState::Default;
    }
}

void UIVIPLevelIndicator::Describe(Fields<UIVIPLevelIndicator>& f) {
    f.Base<Component>();
    FIELD(m_vipIcon);
    FIELD(m_vipLevels);
}

void UIVIPLevelIndicator::OnFrame(float) {
    const int level = level_display::Profile().GetVIPLevel();
    // The exchange comes first, so the level is noted even when there is nothing to draw it with.
    if (std::exchange(m_currentLevel, level) == level || !m_vipIcon || m_vipLevels.empty()) return;
    // With five sprites, level 7 takes index 4. An empty list must be ruled out beforehand, or the
    // upper bound would be -1, below the lower one, which std::clamp does not allow.
    m_vipIcon->SetSprite(m_vipLevels[std::clamp(level, 0, static_cast<int>(m_vipLevels.size()) - 1)]);
}
