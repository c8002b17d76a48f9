#pragma once

#include <string_view>
#include <vector>

#include "engine/core/Signal.h"
#include "engine/math/Math.h"
#include "game/hud/tutorials/AS_BaseTutorial.h"
#include "game/ui/tutorial/ZRTutorialStage.h"

class GameDataTutorials;
class HUD;
class MeleePlayer;
class Player;
class TutorialHUD;

// A step of an AS_BaseTutorial. It sets itself up anew in Begin, watches in Update, and tidies up in End. What it shows
// for later steps it takes away in Hide, when its tutorial is broken off; End and Hide may both be called twice.
class TutorialStep : public ZRTutorialStage {
public:
    static void Describe(Fields<TutorialStep>& f);

    void OnEnter() final;
    bool Process(float fTimeStep) final;
    void OnExit() final;

protected:
    static constexpr int kNoNumber = -1;  // for a text without a {0}

    float SecondsShown() const { return m_secondsShown; }  // real ones, without those in the pause menu

    virtual void Begin() {}
    // Shows where in the picture the player has to look. For Begin, and then called again when that place has moved:
    // while time stands still until it is touched, an aim's zoom may end and the window change its size.
    virtual void PointOut() {}
    virtual void Update(float /*dt*/) {}  // scaled seconds
    virtual void End() {}

    void Finish(bool succeeded);

    // Until the step is left, whichever way.
    template <class... Args>
    void Listen(Signal<Args...>& signal, typename Signal<Args...>::Handler handler) {
        m_subscriptions.push_back(signal.Listen(std::move(handler)));
    }

    // None, with a slip in the log, when the tutorial or its unit is of another kind than the step needs.
    template <class Kind = AS_BaseTutorial>
    Kind* Tutorial() const {
        return Needed(m_parentTutorial ? m_parentTutorial->As<Kind>() : nullptr, "another kind of tutorial");
    }
    AttackableObject* Unit() const;  // none also when none has been found, and that is no slip
    template <class Kind>
    Kind* UnitAs() const {
        return Needed(dynamic_cast<Kind*>(Unit()), "a unit of another kind");
    }
    HUDThreatIndicator* Indicator() const;

    static Player& Walker();
    static HUD& Hud();
    static TutorialHUD& Overlay();
    static GameDataTutorials& ShowCounts();
    static void CountShowing(int& counter);
    MeleePlayer* Duel() const;

    // A duel, a cinematic or the mission's end has the screen, and a reminder would be in its way.
    static bool IsShootingOver();

    // In pixels from the lower left.
    static Vec2 OnScreen(Vec3 worldPoint);
    static Vec2 ScreenCentre();
    static void ShowHole(Vec2 at);  // dims all but a large circle
    static void HideHole();

    template <class T>
    T* Needed(T* thing, std::string_view what) const {
        if (!thing) ReportLack(what);
        return thing;
    }

private:
    void ReportLack(std::string_view what) const;

    std::vector<Subscription> m_subscriptions;
    float m_secondsShown = 0;
    Mat4 m_picture;
    mutable bool m_lackReported = false;
};
