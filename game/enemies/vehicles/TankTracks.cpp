/*
 * Works out each frame how far either side of the tank has moved and turns that into scrolling
 * tracks and turning wheels. OnFrame has Run measure both sides, then rolls the shared axles by
 * the travel of one of them. What has to last between frames is in the two Side records: the last
 * contact point and the scroll.
 */
#include "game/enemies/vehicles/TankTracks.h"

#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "game/shell/Global.h"

void TankTrackWheel::Describe(Fields<TankTrackWheel>& f) {
    FIELD(m_transform);
    FIELD(m_radius);
}

void TankTracks::Describe(Fields<TankTracks>& f) {
    f.Base<ZRPoolable>();
    FIELD(m_leftTrack);
    FIELD(m_rightTrack);
    FIELD(m_halfWidth);
    FIELD(m_metresPerVWrap);
    FIELD(m_wheels);
}

void TankTracks::OnFrame(float) {
    const float left = Run(m_left, m_leftTrack, -m_halfWidth), right = Run(m_right, m_rightTrack, m_halfWidth);

    // Both sides share their axles, which turn as the side that is seen should.
    const Camera* camera = Global::GetMainCamera();
    // A positive product puts the camera on the tank's right. Without a camera the left side
    // counts.
    const bool seesRight = camera && glm::dot(camera->Object().Position() - Object().Position(), Object().Right()) > 0;
    const float travel = seesRight ? right : left;
    if (travel == 0) return;
    for (const TankTrackWheel& wheel : m_wheels) {
        if (!wheel.m_transform || wheel.m_radius <= 0) continue;
        // Arc over radius gives radians: 0.5 m on a wheel of 0.5 m is 1 radian, about 57.3
        // degrees.
        wheel.m_transform->Turn(Math::AngleAxis(travel / wheel.m_radius * Math::kDegreesPerRadian, Math::kRight));
    }
}

// Only movement along the tank's forward direction counts, so a sideways slide gives 0. When the
// tank turns on the spot, the sides get travel of opposite signs.
float TankTracks::Run(Side& side, Renderer* track, float offset) const {
    const Vec3 contact = Object().Position() + Object().Right() * offset;
    if (side.contact == contact) return 0;
    // In the first frame there is no earlier contact, so the point is compared with itself and the
    // travel is 0.
    const float travel = glm::dot(contact - side.contact.value_or(contact), Object().Forward());
    side.contact = contact;
    // Only the fraction is kept: at 8 m a wrap, a scroll of 0.75 and 4 m more give 1.25, kept as
    // 0.25. fmod keeps the sign, so backing up can make it negative.
    if (m_metresPerVWrap > 0) side.scroll = std::fmod(side.scroll + travel / m_metresPerVWrap, 1.f);

    // On the renderer, because its unit swaps the materials when it is hurt.
    static const ShaderName kPlacement("_MainTex_ST");
    if (track) track->values.SetVector(kPlacement, Vec4(1, 1, 0, side.scroll));
    return travel;
}
