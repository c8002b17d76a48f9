#pragma once

// Keeps a loop to a frame rate by the real clock.
class FramePacer {
public:
    FramePacer();

    // Sleeps until this frame has lasted `shortestSeconds`, and gives how long it really was.
    float AwaitFrame(float shortestSeconds);

private:
    double m_frameBegan;  // seconds on the steady clock
    double m_due;
};
