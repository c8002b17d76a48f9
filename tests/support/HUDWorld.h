/*
 * Checks the HUD's text through session lines, and its objects and images through their scene
 * paths.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/core/Time.h"
#include "engine/render/Screen.h"
#include "engine/session/Session.h"
#include "engine/text/TextLabel.h"
#include "game/hud/HUD.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"
#include "tests/support/MissionWorld.h"

// A mission in which a test reads the HUD as a player would.
class HUDWorld : public MissionWorld {
public:
    using MissionWorld::MissionWorld;

    static HUD& Hud() { return *HUD::GetInstance(); }

    // Run returns the failure as text, so a check that does not hold gives false here, where Do
    // would throw.
    bool Holds(const std::string& check) { return Session().Run("expect " + check).empty(); }
    // The text is put between quotes as it is, so it must contain none.
    bool Reads(const std::string& text) { return Holds("text \"" + text + "\""); }
    bool Shows(std::string_view path) const { return Find(path).IsActiveInHierarchy(); }
    float FillOf(std::string_view path) const { return Get<Image>(path).FillAmount(); }

    void RestartMission() {
        Host().PauseButtonPressed();
        // The pause gets three frames before the restart is requested.
        Step(3);
        Host().ExitUI(EExitUIType::Restart);
        Deploy();
    }
};
