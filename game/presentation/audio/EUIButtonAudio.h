#pragma once

#include "engine/core/EnumNames.h"

// What a button sounds like when it is tapped.
enum class EUIButtonAudio { Nav, Select, Continue, Back, Denied, SoftCurrencySpent, HardCurrencySpent, None };
ENUM_NAMES(EUIButtonAudio, Nav, Select, Continue, Back, Denied, SoftCurrencySpent, HardCurrencySpent, None)
