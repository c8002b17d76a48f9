#include "engine/effects/ParticleEmitter.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/core/SharedRandom.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/math/Geometry.h"

namespace {

constexpr int kMostParticles = 10000;
constexpr float kShortestCycle = 0.01f;       // seconds
constexpr float kLongestParticleStep = 0.1f;  // seconds; longer ones are taken in pieces
constexpr float kLongestAdvance = 60;

float DrawFrom(Vec2 range) { return SharedRandom::Range(range.x, range.y); }

// Where in its shape a particle is born, and which way it flies.
Ray Birthplace(const ParticleEmitter& emitter) {
    using Shape = ParticleEmitter::Shape;
    Ray place;
    switch (emitter.shape) {
    case Shape::Cone: {
        const Vec2 across = SharedRandom::InsideCircle();
        const float tilt = glm::length(across) * emitter.coneAngle * Math::kRadiansPerDegree;
        place = {Vec3(across * emitter.radius, 0), Vec3(Math::Normalized(across) * std::sin(tilt), std::cos(tilt))};
        break;
    }
    case Shape::Sphere:
    case Shape::Hemisphere: {
        Vec3 inside = SharedRandom::InsideSphere();
        if (emitter.shape == Shape::Hemisphere) inside.z = std::abs(inside.z);
        place = {inside * emitter.radius, Math::Normalized(inside)};
        break;
    }
    case Shape::Circle: {
        const Vec3 outwards(Math::Normalized(SharedRandom::InsideCircle()), 0);
        place = {outwards * emitter.radius, outwards};
        break;
    }
    case Shape::Box:
        for (int axis = 0; axis < 3; ++axis) place.origin[axis] = emitter.boxSize[axis] * DrawFrom({-0.5f, 0.5f});
        break;
    }
    return {emitter.aim * place.origin, emitter.aim * place.direction};
}

// Hidden ones too.
void VisitEmittersBelow(const SceneObject& object, Below below, const auto& visit) {
    if (below == Below::Left) return;
    for (const SceneObject* child : object.Children()) {
        for (const Component* component : child->Components())
            if (auto* emitter = component->As<ParticleEmitter>()) visit(*emitter);
        VisitEmittersBelow(*child, below, visit);
    }
}

}  // namespace

void ParticleEmitter::Burst::Describe(Fields<Burst>& f) {
    FIELD(time);
    FIELD(count);
}

void ParticleEmitter::Describe(Fields<ParticleEmitter>& f) {
    f.Base<Component>();
    f.Field("space", &ParticleEmitter::m_space);
    FIELD(duration);
    FIELD(delay);
    FIELD(headStart);
    FIELD(loop);
    FIELD(playOnEnable);
    FIELD(unscaledTime);
    FIELD(maxParticles);
    FIELD(emitting);
    FIELD(rate);
    FIELD(ratePerMetre);
    FIELD(bursts);
    FIELD(shape);
    FIELD(aim);
    FIELD(radius);
    FIELD(coneAngle);
    FIELD(boxSize);
    FIELD(life);
    FIELD(speed);
    FIELD(size);
    FIELD(angle);
    FIELD(spin);
    FIELD(color);
    FIELD(tints);
    FIELD(force);
    FIELD(drag);
    FIELD(sizeOverLife);
    FIELD(colorOverLife);
    f.Operation("Play", &ParticleEmitter::PlayAll);
    f.Operation("Stop", &ParticleEmitter::StopAll);
    OPERATION(Emit);
}

void ParticleEmitter::Play(Below below) {
    if (!IsRunning()) {
        m_playWhenShown = true;
    } else if (!loop || m_state != State::Cycling) {
        m_state = State::Cycling;
        m_cycleTime = -std::max(delay, 0.f);
        m_owed = 0;
        m_lastPosition.reset();
    }
    VisitEmittersBelow(Object(), below, [&](ParticleEmitter& emitter) { emitter.Play(Below::Left); });
}

void ParticleEmitter::Stop(Below below) {
    m_state = State::Stopped;
    m_playWhenShown = false;
    VisitEmittersBelow(Object(), below, [&](ParticleEmitter& emitter) { emitter.Stop(Below::Left); });
}

void ParticleEmitter::Clear(Below below) {
    m_particles.clear();
    m_lastPosition.reset();
    VisitEmittersBelow(Object(), below, [&](ParticleEmitter& emitter) { emitter.Clear(Below::Left); });
}

void ParticleEmitter::Advance(float seconds, Below below) {
    m_advancedInFrame = Time::Frame();
    Simulate(std::min(seconds, kLongestAdvance));
    VisitEmittersBelow(Object(), below, [&](ParticleEmitter& emitter) { emitter.Advance(seconds, Below::Left); });
}

void ParticleEmitter::Emit(int count) {
    for (int i = std::min(count, Room()); i > 0; --i) Spawn(0, {});
}

bool ParticleEmitter::IsLive(Below below) const {
    bool live = IsPlaying() || !m_particles.empty();
    if (!live)
        VisitEmittersBelow(Object(), below, [&](ParticleEmitter& emitter) { live |= emitter.IsLive(Below::Left); });
    return live;
}

int ParticleEmitter::MostAlive() const {
    const int limit = Math::Clamp(maxParticles, 0, kMostParticles);
    if (ratePerMetre > 0) return limit;  // how fast it will be moved is not its to know

    const float longestLife = std::max(life.x, life.y), cycle = std::max(duration, kShortestCycle);
    float count =
        rate > 0 ? rate * ((loop ? longestLife : std::min(longestLife, cycle)) + kLongestParticleStep) + 1 : 0;
    for (const Burst& burst : bursts)
        count += std::max(burst.count.x, burst.count.y) * (loop ? std::floor(longestLife / cycle) + 1 : 1);
    constexpr int kOverlappingPlays = 4;  // of one that code plays again and again, such as a muzzle's
    if (!playOnEnable && !loop) count *= kOverlappingPlays;
    return count < limit ? std::max(Math::CeilToInt(count), 0) : limit;
}

void ParticleEmitter::SetSpace(Space space) {
    if (space == m_space) return;
    const float scaleBefore = SpaceScale();
    m_space = space;
    const Mat4 change = space == Space::World ? Object().LocalToWorld() : Object().WorldToLocal();
    for (Particle& particle : m_particles) {
        particle.position = Math::TransformPoint(change, particle.position);
        particle.velocity = Math::TransformVector(change, particle.velocity);
        if (SpaceScale() > 0) particle.size *= scaleBefore / SpaceScale();
    }
}

Mat4 ParticleEmitter::SpaceToWorld() const { return m_space == Space::Local ? Object().LocalToWorld() : Mat4(); }

float ParticleEmitter::SpaceScale() const { return m_space == Space::Local ? std::abs(Object().WorldScale().y) : 1; }

void ParticleEmitter::OnEnabled() {
    if (std::exchange(m_playWhenShown, false) || playOnEnable) Play(Below::Left);
    Simulate(std::min(headStart, kLongestAdvance));
}

void ParticleEmitter::OnDisabled() {
    Stop(Below::Left);
    Clear(Below::Left);
}

void ParticleEmitter::OnLateFrame(float dt) {
    if (m_advancedInFrame != Time::Frame()) Simulate(unscaledTime ? Time::UnscaledDelta() : dt);
}

int ParticleEmitter::Room() const {
    return IsRunning() ? Math::Clamp(maxParticles, 0, kMostParticles) - ParticleCount() : 0;
}

void ParticleEmitter::Simulate(float dt) {
    if (!(dt > 0) || !IsLive(Below::Left)) return;
    const Vec3 position = Object().Position();
    Vec3 travel = position - std::exchange(m_lastPosition, position).value_or(position);
    const int pieces = Math::CeilToInt(dt / kLongestParticleStep);
    for (int piece = 0; piece < pieces; ++piece) {
        MoveParticles(dt / pieces);
        if (m_state == State::Cycling) RunCycle(dt / pieces, std::exchange(travel, {}));
    }
    if (m_state == State::DyingOut && m_particles.empty()) m_state = State::Stopped;
}

void ParticleEmitter::MoveParticles(float dt) {
    const Vec3 pull =
        m_space == Space::Local ? Object().DirectionToLocal(force) : force * std::abs(Object().WorldScale().y);
    const float kept = std::exp(-std::max(drag, 0.f) * dt);
    for (Particle& particle : m_particles) {
        particle.age += dt;
        particle.velocity = particle.velocity * kept + pull * dt;
        particle.position += particle.velocity * dt;
        particle.angle += particle.spin * dt;
    }
    std::erase_if(m_particles, [](const Particle& particle) { return particle.age >= particle.life; });
}

void ParticleEmitter::RunCycle(float dt, Vec3 travel) {
    const float cycle = std::max(duration, kShortestCycle);
    const float from = m_cycleTime;
    m_cycleTime += dt;
    const float emittingFor = (loop ? m_cycleTime : std::min(m_cycleTime, cycle)) - std::max(from, 0.f);
    if (emitting && emittingFor > 0) EmitEvenly(rate * emittingFor + ratePerMetre * glm::length(travel), dt, travel);

    FireBursts(from, std::min(m_cycleTime, cycle));
    while (loop && m_cycleTime >= cycle) {
        m_cycleTime = std::min(m_cycleTime - cycle, dt);
        FireBursts(0, std::min(m_cycleTime, cycle));
    }
    if (m_cycleTime >= cycle) m_state = State::DyingOut;
}

// Spread over the step and the way, so that a fast emitter leaves an even trail instead of a clump for each frame.
void ParticleEmitter::EmitEvenly(float earned, float dt, Vec3 travel) {
    if (!(earned > 0)) return;
    m_owed += std::min<float>(earned, kMostParticles);
    const int due = Math::FloorToInt(m_owed);
    m_owed -= due;
    const int count = std::min(due, Room());
    for (int i = count - 1; i >= 0; --i) {
        const float shareAgo = static_cast<float>(i) / count;
        Spawn(shareAgo * dt, -travel * shareAgo);
    }
}

void ParticleEmitter::FireBursts(float from, float to) {
    for (const Burst& burst : bursts)
        if (emitting && burst.time >= from && burst.time < to) Emit(Math::RoundToInt(DrawFrom(burst.count)));
}

void ParticleEmitter::Spawn(float age, Vec3 worldOffset) {
    const Ray birthplace = Birthplace(*this);
    Particle particle{.position = birthplace.origin,
                      .velocity = birthplace.direction * DrawFrom(speed),
                      .color = color * tints.Evaluate(SharedRandom::Value()),
                      .size = DrawFrom(size),
                      .angle = DrawFrom(angle),
                      .spin = DrawFrom(spin),
                      .age = age,
                      .life = DrawFrom(life)};
    if (!(particle.life > age)) return;
    particle.position += particle.velocity * age;
    if (m_space == Space::World) {
        particle.position = Object().PointToWorld(particle.position) + worldOffset;
        particle.velocity = Math::TransformVector(Object().LocalToWorld(), particle.velocity);
        particle.size *= std::abs(Object().WorldScale().y);
    }
    m_particles.push_back(particle);
}
