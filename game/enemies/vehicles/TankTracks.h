#pragma once

#include <optional>
#include <vector>

#include "engine/math/Math.h"
#include "game/foundation/runtime/ZRPoolable.h"

class Renderer;

struct TankTrackWheel {
    static void Describe(Fields<TankTrackWheel>& f);

    Ref<SceneObject> m_transform;  // an axle, with the wheels of both sides
    float m_radius = 0;            // metres
};

// Runs a tank's tracks and road wheels by how far each side has really moved. It sits on the tank's own object.
class TankTracks final : public ZRPoolable {
public:
    static void Describe(Fields<TankTracks>& f);

    float LeftScroll() const { return m_left.scroll; }  // -1 to 1
    float RightScroll() const { return m_right.scroll; }

    void OnAllocFromPool() override { m_left = m_right = {}; }
    void OnFrame(float dt) override;

private:
    struct Side {
        std::optional<Vec3> contact;  // in the last frame
        float scroll = 0;
    };

    float Run(Side& side, Renderer* track, float offset) const;  // gives the metres

    Ref<Renderer> m_leftTrack;
    Ref<Renderer> m_rightTrack;
    float m_halfWidth = 3;       // metres from the middle to a track
    float m_metresPerVWrap = 8;  // of travel, for the texture to come round once
    std::vector<TankTrackWheel> m_wheels;

    Side m_left, m_right;
};
