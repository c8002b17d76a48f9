/*
 * Turns two joints from one bearing to another with an eased start and stop. A movement remembers
 * where it began and blends towards the target as its timer runs from 1 to 0, so the target may
 * shift on the way without a jump. The Begin methods start a movement, Move advances the angles,
 * and only Pose writes them to the joints.
 */
#include "game/enemies/TurretMount.h"

#include "engine/data/Fields.h"
#include "game/foundation/runtime/ZRMath.h"

namespace turret_mount {
constexpr float kUsualSwing = 45;  // degrees; even the smallest movement takes half as long as this one
}

void TurretMount::Describe(Fields<TurretMount>& f) {
    FIELD(YRotNode);
    FIELD(XRotNode);
    FIELD(TrackingRate);
    FIELD(XRotMin);
    FIELD(XRotMax);
    FIELD(YRotMin);
    FIELD(YRotMax);
}

void TurretMount::ResetMount() {
    const bool hadMoved = m_initial.has_value();
    // The first call records the authored pose, which later calls restore. DeltaAngle makes the
    // angles signed, so 350 is kept as -10.
    if (!hadMoved) {
        m_initial = Angles{.pitch = XRotNode ? Math::DeltaAngle(0, XRotNode->LocalEuler().x) : 0,
                           .yaw = YRotNode ? Math::DeltaAngle(0, YRotNode->LocalEuler().y) : 0};
    }
    m_aim = {.current = *m_initial, .source = *m_initial, .target = *m_initial};
    if (hadMoved) Pose();
}

float TurretMount::YawTowards(Vec3 direction) const {
    const SceneObject* base = YRotNode ? YRotNode->Parent() : nullptr;
    return ZRMath::XZAngleBetweenVectors(base ? base->DirectionToLocal(direction) : direction, Math::kForward);
}

void TurretMount::SetDesiredAngles(Angles desired, bool isNewMovement) {
    m_aim.target.pitch = Math::Clamp(desired.pitch, XRotMin, XRotMax);
    m_aim.target.yaw = IsUnconstrained() ? desired.yaw : Math::Clamp(desired.yaw, YRotMin, YRotMax);
    // A full circle may take the short way round. From 170 to -170 is 340 degrees, but with
    // current at -190 it is 20. Source shifts by the same turn, which keeps the easing intact, and
    // the pose looks the same. A limited mount must not do this, as it could swing through its
    // forbidden arc.
    if (IsUnconstrained()) {
        const float longWay = std::abs(desired.yaw - m_aim.current.yaw);
        for (const float turn : {360.f, -360.f}) {
            if (std::abs(desired.yaw - (m_aim.current.yaw + turn)) >= longWay) continue;
            m_aim.current.yaw += turn;
            m_aim.source.yaw += turn;
            break;
        }
    }
    if (isNewMovement) ScaleRateToDistance();
}

void TurretMount::ScaleRateToDistance() {
    using turret_mount::kUsualSwing;
    const float swing =
        std::max(std::abs(m_aim.target.pitch - m_aim.source.pitch), std::abs(m_aim.target.yaw - m_aim.source.yaw));
    // A swing of 45 degrees gives 1, one of 90 gives 2/3, and a tiny one nearly 2.
    m_aim.rateScale = 2 * kUsualSwing / (swing + kUsualSwing);
}

void TurretMount::BeginTracking() {
    m_aim.state = EState::Tracking;
    m_aim.source = m_aim.current;
    m_aim.timer = 1;
    m_aim.hasFired = false;
}

void TurretMount::BeginRecentering() {
    m_aim.state = EState::Recentering;
    m_aim.source = m_aim.current;
    m_aim.target = m_initial.value_or(Angles());
    m_aim.timer = 1;
    ScaleRateToDistance();
}

bool TurretMount::Move(float dt) {
    m_aim.timer = std::max(m_aim.timer - dt * Rate(), 0.f);
    // Runs from 0 to 1 as the timer falls: with a quarter of the time left, about 0.84 of the way
    // is done.
    const float share = Math::SmoothStep(1, 0, m_aim.timer);
    m_aim.current = {.pitch = Math::Lerp(m_aim.source.pitch, m_aim.target.pitch, share),
                     .yaw = Math::Lerp(m_aim.source.yaw, m_aim.target.yaw, share)};
    return m_aim.timer <= 0;
}

float TurretMount::SecondsToArrival() const { return Rate() > 0 ? m_aim.timer / Rate() : 0; }

void TurretMount::Pose() const {
    if (XRotNode) XRotNode->SetLocalRotation(Math::AngleAxis(m_aim.current.pitch, Math::kRight));
    if (YRotNode) YRotNode->SetLocalRotation(Math::AngleAxis(m_aim.current.yaw, Math::kUp));
}
