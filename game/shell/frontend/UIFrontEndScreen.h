#pragma once

#include <string>

#include "game/ui/screens/UIScreen.h"

// The base of the front end's screens: each has its view of the hangar, and may lay tips over itself that a tap ends.
class UIFrontEndScreen : public UIScreen {
public:
    static void Describe(Fields<UIFrontEndScreen>& f);

    const std::string& GetSceneCamera() const { return m_SceneCamera; }
    void OverrideSceneCamera(std::string name) { m_SceneCamera = std::move(name); }
    void TriggerInterventionToolTips();

    void InternalEnter(ZRUIScreenActivate eScreenActivate) override;
    void BeginEnter() override;
    void Process(float fTimeStep) override;

protected:
    // For a page that finds nothing to show. Once a visit, and not before it is up. Without a name: to the one before.
    void LeaveOnce(std::string_view screen = {});
    bool HasLeft() const { return m_hasLeft; }
    virtual void ProcessEndToolTips() {}

private:
    std::string m_SceneCamera = "Default";    // empty: the view stays
    Ref<SceneObject> m_interventionToolTips;  // may be none; it has a ZRUITweener
    bool m_hasLeft = false;
};
