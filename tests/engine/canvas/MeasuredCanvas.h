/*
 * Gives canvas tests a world of known size, a short way to a named object's rectangle on screen,
 * and a comparison that forgives rounding.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/canvas/UIRect.h"
#include "engine/data/Values.h"
#include "tests/support/TestWorld.h"

// Some objects on an overlay named "Canvas", 1000 by 500, whose units are pixels.
class MeasuredCanvas : public TestWorld {
public:
    explicit MeasuredCanvas(const std::string& objects, EngineOptions::Display display = EngineOptions::Display::None)
        : TestWorld({.display = display, .width = 1000, .height = 500}) {
        // The objects become children of the canvas, so the text may hold several side by side.
        Load(R"(<object name="Canvas" rect="fill"><Canvas referenceHeight="0"/>)" + objects + "</object>");
    }

    Rect RectOf(std::string_view name) const { return Get<UIRect>(name).ScreenRect(); }
};

inline testing::AssertionResult IsNear(const Rect& actual, const Rect& expected) {
    // Comparing both corners checks place and size together, each corner to within a twentieth of
    // a pixel.
    if (glm::distance(actual.Min(), expected.Min()) < 0.05f && glm::distance(actual.Max(), expected.Max()) < 0.05f)
        return testing::AssertionSuccess();
    return testing::AssertionFailure() << FormatValue(actual) << " is not " << FormatValue(expected);
}
