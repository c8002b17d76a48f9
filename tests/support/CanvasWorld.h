#pragma once

#include <fmt/format.h>

#include "tests/support/SessionLines.h"
#include "tests/support/TestWorld.h"

// A TestWorld with some objects on a canvas whose units are pixels, and a player who follows session lines.
class CanvasWorld : public TestWorld {
public:
    explicit CanvasWorld(std::string_view objects, EngineOptions options = {}) : TestWorld(std::move(options)) {
        Load(fmt::format(R"(<object name="Canvas" rect="fill"><Canvas referenceHeight="0"/>{}</object>)", objects));
        Step();
    }

    void Do(std::string_view lines) { PlayLines(lines); }
};
