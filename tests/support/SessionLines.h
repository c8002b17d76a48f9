#pragma once

#include <gtest/gtest.h>

#include "engine/session/Session.h"

// Plays session lines on the running world; one that does not hold fails the test.
inline void PlayLines(std::string_view lines) { EXPECT_EQ(Session().Run(lines), ""); }
