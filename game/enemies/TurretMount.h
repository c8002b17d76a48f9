#pragma once

#include <optional>

#include "engine/core/Ref.h"
#include "engine/math/Math.h"

class SceneObject;
template <class T>
class Fields;

// A gun's mount of two joints, and its eased movements from one bearing to the next. Turret and
// BehaviourHandlerTurretAttack say when it moves, and where to.
class TurretMount {
public:
    enum class EState { Idle, Tracking, Firing, Recentering };

    static void Describe(Fields<TurretMount>& f);

    EState GetState() const { return m_aim.state; }
    void BeginRecentering();
    void SetTrackingRate(float rate) { m_aim.trackingRate = rate; }  // until the mount is reset

    Ref<SceneObject> YRotNode;
    Ref<SceneObject> XRotNode;

protected:
    struct Angles {
        float pitch = 0;  // degrees; below 0 is up
        float yaw = 0;    // to the right
    };
    struct Aim {
        EState state = EState::Idle;
        Angles current, source, target;
        float timer = 0;  // of a movement, from 1 down to 0
        float rateScale = 1;
        std::optional<float> trackingRate;
        bool hasFired = false;  // in this movement
    };

    void ResetMount();  // idle, and in the pose that it was authored in
    float YawTowards(Vec3 direction) const;
    bool CanYawTo(float yaw) const { return IsUnconstrained() || (yaw >= YRotMin && yaw <= YRotMax); }
    void SetDesiredAngles(Angles desired, bool isNewMovement);  // kept within its limits
    void BeginTracking();                                       // to the desired angles
    bool Move(float dt);                                        // whether it has arrived
    float SecondsToArrival() const;
    void Pose() const;

    Aim m_aim;

private:
    bool IsUnconstrained() const { return YRotMax - YRotMin >= 359; }
    float Rate() const { return m_aim.trackingRate.value_or(TrackingRate) * m_aim.rateScale; }
    void ScaleRateToDistance();

    float TrackingRate = 0;  // movements of 45 degrees per second; one twice as wide takes half as long again
    float XRotMin = 20;      // degrees
    float XRotMax = 20;      // degrees
    float YRotMin = -180;    // degrees
    float YRotMax = 180;     // degrees

    std::optional<Angles> m_initial;
};
