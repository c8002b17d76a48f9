#include <gtest/gtest.h>

#include <glm/ext/matrix_clip_space.hpp>

#include "engine/data/Values.h"
#include "engine/math/Curve.h"
#include "engine/math/Geometry.h"

TEST(Math, EulerAnglesTurnAboutZThenXThenYAndReadBack) {
    const struct {
        Vec3 angles, vector, turned, readBack;
    } cases[] = {
        {{0, 90, 0}, Math::kForward, Math::kRight, {0, 90, 0}},
        {{-30, 0, 0}, Math::kForward, {0, 0.5f, 0.8660254f}, {330, 0, 0}},
        {{0, 90, 90}, Math::kRight, Math::kUp, {0, 90, 90}},
        {{90, 90, 0}, Math::kUp, Math::kRight, {90, 90, 0}},
        {{0, -1e-5f, 0}, Math::kUp, Math::kUp, {0, 0, 0}},
    };
    for (const auto& c : cases) {
        const Quat rotation = Math::FromEuler(c.angles);
        EXPECT_LT(glm::distance(rotation * c.vector, c.turned), 1e-5f) << FormatValue(c.angles);
        EXPECT_LT(glm::distance(Math::ToEuler(rotation), c.readBack), 0.01f) << FormatValue(c.angles);
    }
}

TEST(Math, DirectionsWithoutAnAnswerStillGiveARotation) {
    for (const Vec3& forward : {Math::kUp, -Math::kForward, Vec3(3, -4, 5)})
        for (const Quat& rotation : {Math::LookRotation(forward), Math::FromToRotation(Math::kForward, forward)})
            EXPECT_LT(glm::distance(rotation * Math::kForward, glm::normalize(forward)), 1e-5f);
    EXPECT_EQ(Math::LookRotation({}), Quat());
    EXPECT_EQ(Math::DeltaAngle(350, 10), 20);
}

TEST(Math, RoundingGoesToEvenAndSaturates) {
    const std::pair<float, int> cases[] = {{0.5f, 0},          {1.5f, 2},           {-2.5f, -2},
                                           {1e20f, INT32_MAX}, {-1e20f, INT32_MIN}, {NAN, 0}};
    for (const auto& [value, rounded] : cases) EXPECT_EQ(Math::RoundToInt(value), rounded) << value;
}

TEST(Math, SmoothingArrivesWithoutOvershootAndKeepsItsSpeedLimit) {
    float value = 0;
    float velocity = 0;
    EXPECT_EQ(Math::SmoothDamp(value, 10, velocity, 0.2f, 0), 0);
    for (int frame = 0; frame < 300; ++frame) {
        const float next = Math::SmoothDamp(value, 10, velocity, 0.2f, 0.02f, 5);
        ASSERT_TRUE(next >= value && next <= 10 && next - value <= 5 * 0.02f + 1e-4f) << frame;
        value = next;
    }
    EXPECT_NEAR(value, 10, 1e-3f);
}

TEST(Math, CurvesFollowTheirTextAndHoldTheirEnds) {
    const struct {
        const char* text;
        float time, value;
    } cases[] = {
        {"", 0.5f, 0},      {"0 0, 1 2, 3 0", 2.5f, 0.5f},        {"0 1, 1 2", -5, 1},
        {"1 2, 0 1", 5, 2}, {"smooth 0 0, 1 1", 0.25f, 0.15625f}, {"0 0 0 2, 1 1 0 0", 0.5f, 0.75f},
    };
    for (const auto& c : cases) {
        Curve curve;
        ASSERT_TRUE(ParseValue(c.text, curve)) << c.text;
        EXPECT_FLOAT_EQ(curve.Evaluate(c.time), c.value) << c.text;
    }
}

TEST(Math, RaysAndFrustumsMeetBoxes) {
    const Bounds box{{0, 0, 10}, Vec3(1)};
    EXPECT_EQ(box.Raycast({{}, Math::kForward}), 9.f);
    EXPECT_FALSE(box.Raycast({{}, -Math::kForward}));
    EXPECT_FALSE(box.Raycast({{2, 0, 0}, Math::kForward}));
    EXPECT_EQ(Plane::Through({0, 2, 0}, Math::kUp).Raycast({{0, 5, 0}, -Math::kUp}), 3.f);

    const Frustum view = Frustum::FromMatrix(glm::perspective(Math::kPi / 2, 1.f, 1.f, 100.f));
    EXPECT_TRUE(view.Intersects({{11.5f, 0, 10}, Vec3(1)}));
    EXPECT_FALSE(view.Intersects({{12.5f, 0, 10}, Vec3(1)}));
    EXPECT_FALSE(view.Contains({0, 0, -10}));
}
