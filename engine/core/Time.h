#pragma once

#include <cstdint>

// The clocks of a frame, in seconds. All but RealSinceStart stand still within a frame. Keep a moment in a double:
// after some days of running, a float tells only sixteenths of a second apart.
class Time {
public:
    static constexpr float kLongestStep = 1 / 3.f;  // of unscaled time that one scaled frame may cover

    static float Delta() { return s_now.delta; }  // 0 while the scale is 0
    static float UnscaledDelta() { return s_now.unscaledDelta; }
    static double Now() { return s_now.time; }
    static double UnscaledNow() { return s_now.unscaledTime; }
    static float SinceSceneLoaded() { return static_cast<float>(s_now.time - s_now.sceneLoadedAt); }  // scaled
    static double RealSinceStart();
    static int64_t Frame() { return s_now.frame; }

    // A new scale reads back at once; Delta follows from the next frame.
    static float Scale() { return s_now.scale; }
    static void SetScale(float scale);

private:
    friend class Engine;
    friend class Scenes;

    static void Begin(bool steppedByHand);
    static void Advance(float unscaledSeconds);
    static void NoteSceneLoaded() { s_now.sceneLoadedAt = s_now.time; }

    struct Clocks {
        float delta = 0;
        float unscaledDelta = 0;
        float scale = 1;
        double time = 0;
        double unscaledTime = 0;
        double sceneLoadedAt = 0;
        double startedAt = 0;  // on the system's steady clock
        int64_t frame = 0;
        bool steppedByHand = true;
    };
    static Clocks s_now;
};
