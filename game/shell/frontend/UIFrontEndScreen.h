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

    void BeginEnter() override;
    void Process(float fTimeStep) override;

protected:
    virtual void ProcessEndToolTips() {}

private:
    std::string m_SceneCamera = "Default";    // empty: the view stays
    Ref<SceneObject> m_interventionToolTips;  // may be none; it has a ZRUITweener
};
