#include "engine/core/SharedRandom.h"

#include <random>

#include "engine/core/PerRun.h"

namespace {
// The standard fixes this generator's sequence but not that of its distributions, so we scale the bits ourselves.
struct SharedGenerator {
    std::mt19937_64 bits{std::random_device()()};
};
}  // namespace

void SharedRandom::Seed(uint64_t seed) { PerRun<SharedGenerator>().bits.seed(seed); }

uint32_t SharedRandom::Bits() { return static_cast<uint32_t>(PerRun<SharedGenerator>().bits() >> 32); }

float SharedRandom::Value() { return static_cast<float>(Bits() >> 8) * 0x1p-24f; }

float SharedRandom::Range(float low, float high) { return low + (high - low) * Value(); }

int SharedRandom::Range(int low, int pastHigh) {
    if (pastHigh <= low) return low;
    const uint64_t count = int64_t{pastHigh} - low;
    return static_cast<int>(low + static_cast<int64_t>(Bits() * count >> 32));
}

Vec2 SharedRandom::InsideCircle() {
    const float angle = Range(0.f, 2 * Math::kPi);
    return Vec2(std::cos(angle), std::sin(angle)) * std::sqrt(Value());
}

Vec3 SharedRandom::InsideSphere() {
    const Vec3 direction = OnSphere();
    return direction * std::cbrt(Value());
}

Vec3 SharedRandom::OnSphere() {
    const float height = Range(-1.f, 1.f);
    const float angle = Range(0.f, 2 * Math::kPi);
    const float radius = std::sqrt(1 - height * height);
    return {radius * std::cos(angle), height, radius * std::sin(angle)};
}

Quat SharedRandom::Rotation() {
    const Quat aim = Math::FromToRotation(Math::kForward, OnSphere());
    return aim * Math::AngleAxis(Range(0.f, 360.f), Math::kForward);
}
