#pragma once

#include <map>
#include <optional>
#include <string>

#include "engine/core/EnumNames.h"
#include "engine/input/Controls.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class AttackableObject;
class HUDThreatIndicator;
class Player;
class MeleePlayer;

// Plays missions with the mouse or with fingers, as a person does: it sees only what is on the screen, reacts late and
// aims roughly. Missions are tested and tuned with it. It leaves the menus alone.
class AutoPlayer final : public Component {
public:
    enum class Skill { careless, skilled };
    friend ENUM_NAMES(Skill, careless, skilled);

    static void Describe(Fields<AutoPlayer>& f);
    static void TakeOver(Skill skill, bool withFingers = false);  // of this mission and all that follow
    static void HandBack();
    static std::string Report();  // on the mission that has just ended

    void OnFirstFrame() override;
    void OnFrame(float dt) override;
    void OnDestroyed() override { LetGo(); }

private:
    // Times are real seconds, lengths shares of the screen's height.
    struct Habits {
        float reactionTime;
        float handSpeed;  // per second
        float tremor;
        float blockChance;
        float heavyWeaponPause;  // between two uses of the cannon or the shoulder weapon
        float duelTimingError;
        bool mindsHeat;
        bool soldiersFirst;  // or it stays on a tank while its escort fires
    };
    struct Sighting {
        float since = 0, last = 0;  // real seconds since the start
        bool inTheOpen = false;
    };

    Routine Play();
    Routine Click(Vec2 at);
    Routine Duel(Ref<MeleePlayer> duel);
    Routine FollowLesson();
    Routine Hold(bool secondButton, Ref<AttackableObject> target, float seconds);
    Routine LockOn(Ref<AttackableObject> target);
    void UseGun(const Player& knight, const AttackableObject& target);

    void LookAround();
    AttackableObject* ChooseTarget() const;
    const HUDThreatIndicator* ChooseRing(const Player& knight);
    bool IsWorthAShell(const AttackableObject& target) const;
    float Aim(const AttackableObject& target);  // gives how far off it still is
    void MoveTowards(Vec2 point);
    void Press(MouseButton button, bool aiming = true);  // the right button is two fingers
    void FeedPointer() const;
    void LetGo();

    static inline Ref<AutoPlayer> s_instance;

    Habits m_habits{};
    bool m_withFingers = false;
    int m_fingersDown = 0;
    bool m_fingersAim = false;  // they then rest below what they aim at
    Vec2 m_pointer;             // pixels
    std::map<const AttackableObject*, Sighting> m_sightings;
    std::map<int, std::optional<float>> m_threats;  // by attack: when it is to be blocked, if at all
    Ref<AttackableObject> m_target;
    float m_heavyWeaponsRestUntil = 0;
    float m_lastSawEnemy = 0;
    bool m_gunCools = false;
    int m_lessonTries = 0;
};
