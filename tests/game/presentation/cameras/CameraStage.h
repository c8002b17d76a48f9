/*
 * Provides the scene that the camera tests share: a camera rig, a walker with attachment points
 * for the gun and animation-driven cameras, and short names for reading the lens. The constructor
 * films one frame, so a test starts with a view already in place. Changes made by a test show once
 * Film() has run the world and then the cameras.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/scene/SceneObject.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"
#include "game/presentation/cameras/CameraBase.h"
#include "game/presentation/cameras/CameraManager.h"
#include "tests/support/TestWorld.h"

// The tolerance is a distance between the two points, not a limit for each axis.
inline testing::AssertionResult IsAbout(Vec3 seen, Vec3 wanted, float tolerance = 0.01f) {
    if (glm::distance(seen, wanted) <= tolerance) return testing::AssertionSuccess();
    return testing::AssertionFailure() << "it is " << seen.x << " " << seen.y << " " << seen.z;
}

// A mission's camera rig on a 16:9 screen, and a walker at the origin that looks along +z.
class CameraStage : public testing::Test {
protected:
    CameraStage() {
        // Set for each test anew, because a test may change the size of the screen.
        Screen::SetSize(1280, 720);
        m_world.Load(R"(<template src="cameras/MissionCameras"/>
            <object name="Walker">
              <Player ApproxHeight="10" ApproxRadius="3" m_GunCameraAttachPoint="Gun" m_CameraAnimator="Rig"/>
              <object name="Gun" position="3 6 0"/>
              <object name="Rig" position="0 5 9"><PlayerCameraAnimator m_CameraPosObj="." m_FoV="33"/></object>
            </object>)");
        Game::s_Instance = &m_game;
        m_game.m_Player = &m_world.Get<Player>("Walker");
        Walker().m_vLookAtPos = {0, 0, 40};
        Film();
    }

    void Film(float seconds = 1 / 60.f) {
        // Time is rounded to whole frames: 0.5 s makes 30, and less than half a frame makes none.
        for (int frame = 0; frame < Math::RoundToInt(seconds * 60); ++frame) {
            m_world.Step();
            Cameras().Process(1 / 60.f);
        }
    }

    template <class T>
    T& Kind() {
        // T must be in the rig, as the result is dereferenced unchecked.
        return *m_world.Find("MissionCameras").GetBelow<T>();
    }
    Player& Walker() { return *m_game.m_Player; }
    CameraManager& Cameras() { return *CameraManager::GetInstance(); }
    Camera& Lens() { return *Cameras().GetMainCamera(); }
    Vec3 Eye() { return Lens().Object().Position(); }
    Vec3 Gaze() { return Lens().Object().Forward(); }
    // A camera's own place, which differs from Eye() during a blend.
    Vec3 PlaceOf(std::string_view camera) { return Cameras().FindCamera(camera)->GetState().vPos; }
    std::string GameCamera() { return Cameras().GetCurrentGameCamera()->m_CameraName; }

    TestWorld m_world;
    Game m_game;
};
