#pragma once

#include "engine/core/EnumNames.h"

// How well a tap in a duel was timed.
enum class EMeleeOutcomeType { ExtremelyEarly, Early, SlightlyEarly, Hit, Critical, Late };
ENUM_NAMES(EMeleeOutcomeType, ExtremelyEarly, Early, SlightlyEarly, Hit, Critical, Late)
