#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/math/Curve.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

// Whether a call also reaches the emitters on the objects below.
enum class Below { Included, Left };

struct Particle {
    Vec3 position;  // in the emitter's space, as is the velocity
    Vec3 velocity;
    Color color;  // at birth, as is the size
    float size = 1;
    float angle = 0;
    float spin = 0;
    float age = 0;
    float life = 1;
};

// Gives birth to particles and moves them. A ParticleRenderer beside it draws them in the scene, a CanvasParticles in a
// canvas. Hiding its object stops and clears it. Each Vec2 among the fields is a range from which a particle draws.
// The object's scale stretches the shape and the speeds; its scale along y also multiplies sizes and the force.
class ParticleEmitter : public Component {
public:
    enum class Space { Local, World };
    friend ENUM_NAMES(Space, Local, World);
    // Cone and Box throw along the object's forward; Circle throws outwards, across it.
    enum class Shape { Cone, Sphere, Hemisphere, Circle, Box };
    friend ENUM_NAMES(Shape, Cone, Sphere, Hemisphere, Circle, Box);

    struct Burst {
        static void Describe(Fields<Burst>& f);
        float time = 0;  // seconds into the cycle
        Vec2 count{10};
    };

    static void Describe(Fields<ParticleEmitter>& f);
    static constexpr int kStepOrder = 1000;  // after whatever moves it

    // Begins a cycle and keeps the particles that there are; a running loop goes on undisturbed. On a hidden object it
    // begins when that is shown.
    void Play(Below below = Below::Included);
    void Stop(Below below = Below::Included);  // the particles live on
    void Clear(Below below = Below::Included);
    void Restart() { Stop(), Clear(), Play(); }
    // Steps it by hand, whatever the time scale. In a frame in which this is called it takes no step of its own.
    void Advance(float seconds, Below below = Below::Included);
    void Emit(int count);  // at once, playing or not

    // From Play until Stop, or until its cycle is over and the last particle has died.
    bool IsPlaying() const { return m_state != State::Stopped; }
    // It plays or has particles. (IsAlive is about the component itself.)
    bool IsLive(Below below = Below::Included) const;
    int ParticleCount() const { return static_cast<int>(m_particles.size()); }
    int MostAlive() const;  // at once, by its authored values
    std::span<const Particle> Particles() const { return m_particles; }
    float SizeOf(const Particle& p) const { return p.size * sizeOverLife.Evaluate(p.age / p.life); }
    Color ColorOf(const Particle& p) const { return p.color * colorOverLife.Evaluate(p.age / p.life); }

    void SetSpace(Space space);  // the particles stay where they are seen
    Mat4 SpaceToWorld() const;
    float SpaceScale() const;  // from a particle's size to metres

    float duration = 1;   // seconds of one cycle
    float delay = 0;      // seconds before the first
    float headStart = 0;  // seconds for which it seems to have played when it is shown: smoke that has long been rising
    bool loop = false;
    bool playOnEnable = true;
    bool unscaledTime = false;
    int maxParticles = 300;

    bool emitting = true;    // off: the cycle runs, but nothing is born
    float rate = 0;          // particles per second
    float ratePerMetre = 0;  // of the way that the object travels
    std::vector<Burst> bursts;

    Shape shape = Shape::Cone;
    Quat aim;  // turns the shape against the object: "-90 0 0" throws upwards
    float radius = 0;
    float coneAngle = 25;  // degrees from the axis
    Vec3 boxSize{1};

    Vec2 life{1};   // seconds
    Vec2 speed{5};  // metres per second
    Vec2 size{1};   // metres across
    Vec2 angle;     // degrees
    Vec2 spin;      // degrees per second
    Color color = Color::White();
    ColorGradient tints;  // each particle draws one, and is `color` times that

    Vec3 force;      // metres per second squared, in the world: gravity, wind
    float drag = 0;  // share of the speed that is lost per second
    Curve sizeOverLife = Curve::Constant(1);
    ColorGradient colorOverLife;

    void OnLoaded() override { m_particles.reserve(MostAlive()); }
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateFrame(float dt) override;

private:
    enum class State { Stopped, Cycling, DyingOut };

    void PlayAll() { Play(); }
    void StopAll() { Stop(); }
    int Room() const;
    void Simulate(float dt);
    void MoveParticles(float dt);
    void RunCycle(float dt, Vec3 travel);
    void EmitEvenly(float earned, float dt, Vec3 travel);
    void FireBursts(float from, float to);
    void Spawn(float age, Vec3 worldOffset);

    Space m_space = Space::Local;

    State m_state = State::Stopped;
    bool m_playWhenShown = false;
    float m_cycleTime = 0;  // negative during the delay
    float m_owed = 0;       // the fraction of a particle that the rates have earned
    std::optional<Vec3> m_lastPosition;
    int64_t m_advancedInFrame = -1;
    std::vector<Particle> m_particles;
};
