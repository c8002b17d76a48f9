#pragma once

#include "game/presentation/cameras/CameraBase.h"

// A camera that plays a shot of fixed length, and may then cut back to the camera before it.
class ShotCamera : public CameraBase {
public:
    static void Describe(Fields<ShotCamera>& f);
    bool CanBeReturnedTo() const override { return false; }

protected:
    // Empty: it stays at the end. In place of a shot, a duel or a death it takes the last game camera before them.
    void BeginShot(const std::string& returnTo);
    // Only while this is the game camera. A shot that ran out behind a duel returns when the duel hands back to it.
    void ReturnFromShot();

    float m_fTimer = 0;  // seconds into the shot

private:
    std::string m_strPrevCamera;
};
