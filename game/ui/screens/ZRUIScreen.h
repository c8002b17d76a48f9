#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "game/ui/screens/ZRUIScreenActivate.h"

class ZRTweener;

enum class ZRUIScreenState { Inactive, Active, ExitPending, FadingIn, FadingOut };
ENUM_NAMES(ZRUIScreenState, Inactive, Active, ExitPending, FadingIn, FadingOut);

// One full page of the UI. The screen manager says when it enters and leaves; it fades by the tweeners on those of its
// objects that are tagged "UIScreenTweener".
class ZRUIScreen : public Component {
public:
    static constexpr std::string_view k_strTweenerTag = "UIScreenTweener";

    static void Describe(Fields<ZRUIScreen>& f);

    // The screen manager's steps.
    virtual void InternalInit();
    virtual void InternalProcess(float fTimeStep);
    virtual void InternalEnter(ZRUIScreenActivate eScreenActivate);
    virtual void InternalBeginExit(ZRUIScreenActivate eScreenActivate, ZRUIScreen* nextScreen);
    virtual void InternalExit(ZRUIScreenActivate eScreenActivate);

    virtual bool CanProcessInput() const { return m_eScreenState == ZRUIScreenState::Active; }

    // What a screen of the game fills in.
    virtual void Init() {}                        // for the screen to call itself
    virtual void Deinit() {}                      // its group is about to be unloaded
    virtual void Process(float /*fTimeStep*/) {}  // unscaled seconds; every frame while it is current, fading or not
    virtual void Enter() {}
    virtual void BeginExit(ZRUIScreenActivate /*eScreenActivate*/) {}
    virtual void Exit() {}
    virtual void BeginEnter() {}  // the screen before it leaves; if another one comes up instead, only Deinit follows

    bool IsFading();
    float GetFadeValue();  // 0 gone to 1 shown

    const std::string& GetName() const { return ScreenName; }
    ZRUIScreenState GetState() const { return m_eScreenState; }
    void SetState(ZRUIScreenState eState) { m_eScreenState = eState; }

    std::string ScreenName = "<Unnamed>";

private:
    void CollectTweeners(const SceneObject& object);

    ZRUIScreenState m_eScreenState = ZRUIScreenState::Inactive;
    std::vector<Ref<ZRTweener>> m_Tweeners;
    float m_fadeValue = 0;
};
