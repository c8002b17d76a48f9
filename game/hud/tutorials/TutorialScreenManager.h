#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>

#include "engine/core/EnumNames.h"
#include "engine/math/Math.h"
#include "game/hud/TutorialBackgroundWithHole.h"

class AttackableObject;
class AttackableObjectReference;
class HUD;
enum class SelectedWeaponType;

enum class TutorialScreen { DefaultWeapon, CannonWeapon, CarapaceWeapon };
ENUM_NAMES(TutorialScreen, DefaultWeapon, CannonWeapon, CarapaceWeapon);

enum class TutorialAmmoHint { DefaultWeapon, CannonWeapon, CarapaceWeapon };

// Runs the three weapon lessons, which stop the game until the player has used the weapon on a target, and the hints
// for a weapon that is fired empty. A mission's script opens a lesson; the weapon control reports how it goes.
// It lasts the whole run. Screen positions are pixels from the lower left.
class TutorialScreenManager {
public:
    static constexpr int c_maxOutOfAmmoBeforeShowingAmmoHint = 3;
    static constexpr float c_timeShowingTutorialTexts = 3;  // unscaled seconds
    static constexpr float c_timeShowingAmmoHint = 3;       // unscaled seconds

    static TutorialScreenManager& GetInstance();
    TutorialScreenManager();

    void Update();  // in every active frame of a mission

    // A lesson that was taught, or whose weapon the walker lacks, only hands out its weapons.
    void ShowTutorialScreen(TutorialScreen screen, std::string targetID);
    void DelayedShowTutorialScreen(TutorialScreen screen, std::string targetID);  // once no screen is current
    void HideTutorialScreen(TutorialScreen screen);
    void RestartTutorialScreen(TutorialScreen screen, float delay = 0);  // unscaled seconds
    void ForgetLesson() { m_lesson = {}; }                               // and leave screen, time and weapons alone

    bool TutorialDefaultWeaponScrnActive() const { return m_lesson.screen == TutorialScreen::DefaultWeapon; }
    bool TutorialCannonWeaponScrnActive() const { return m_lesson.screen == TutorialScreen::CannonWeapon; }
    bool TutorialCarapaceWeaponScrnActive() const { return m_lesson.screen == TutorialScreen::CarapaceWeapon; }
    bool IsATutorialActive() const { return m_lesson.screen.has_value(); }
    // The cannon's lesson stays up until its shot has landed.
    bool AwaitsShot() const { return IsATutorialActive() && !m_lesson.cannonClosePending; }
    bool AwaitsCannonShot() const { return TutorialCannonWeaponScrnActive() && AwaitsShot(); }
    static SelectedWeaponType GetWeaponTypeFromScreenType(TutorialScreen screen);

    // From the weapon control.
    void OnDefaultTutorialSecondStageStarted();  // the gun fires
    void OnCannonTutorialSecondStageStarted();   // the cannon aims; the screen turns to its second text
    void OnCannonTutorialFirstStageStarted();    // the aim came to nothing
    void SetCrosshairPosition(Vec2 screenPos);
    static void SetCrosshairColor(bool valid);

    // The hole, which tutorials of the shield and of shells borrow.
    bool CheckInputIsInsideFocusCircle(Vec2 screenPos, ETutorialBackgroundHoleScale scale) const;
    void SetTargetHolePos(Vec2 screenPos) { m_TargetHoleScreenPos = screenPos; }
    Vec2 GetTargetHolePos() const { return m_TargetHoleScreenPos; }

    void OnWeaponOutOfAmmo(SelectedWeaponType weapon);
    static void ShowTutorialAmmoHint(TutorialAmmoHint hint);

private:
    struct Lesson {
        std::optional<TutorialScreen> screen;  // the one that is up
        std::optional<TutorialScreen> delayedShow, delayedRestart;
        float restartDelay = 0;                 // of both; unscaled seconds, as are the timers
        std::optional<float> secondStageTimer;  // of the gun's
        float cannonTimer = 0;                  // since the aim began
        bool cannonClosePending = false;
        bool cannonInPressureMode = false;
        bool crosshairFollowsAim = false;
    };

    struct AmmoHint {
        int emptyShots = 0;  // since its last hint went
        int shownCount = 0;
        float timer = 0;  // unscaled seconds that it has been up

        bool IsUp() const { return emptyShots >= c_maxOutOfAmmoBeforeShowingAmmoHint; }
    };

    void Open(TutorialScreen screen, const AttackableObject& target);
    void Close();
    void HideCannonLesson();
    void UpdateBlurHolePosition();
    void BreakOffForAFallenKnight();
    void UpdateWaitingLessons();
    void UpdateDefaultLesson();
    void UpdateCannonLesson();
    void FinishPendingCannonClose();
    void ShowOverheatHintOnce(HUD& hud);
    void UpdateOverheatHint();
    void UpdateAmmoHint(SelectedWeaponType weapon);

    Lesson m_lesson;
    std::string m_LastTargetID;
    std::shared_ptr<AttackableObjectReference> m_LastTargetRef;
    Vec3 m_tutorialTargetPosition;
    Vec2 m_TargetHoleScreenPos;
    Vec2 m_CrossHairCanvasPosition;

    std::array<AmmoHint, 3> m_ammoHints;  // by SelectedWeaponType
    int m_TryOtherWeaponCounter = 0;
    bool m_allowedToShowOutOfAmmoHint = true;
    bool m_bBrennetOutOfAmmoDuring_RS01_Triggered = false;
    float m_fBrennetOutOfAmmoHintTimer = 0;  // unscaled seconds left
};
