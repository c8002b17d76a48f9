#pragma once

#include <string>

#include "engine/text/TextLabel.h"

// A developers' page need not have every label.
inline void WriteLabel(TextLabel* label, std::string text) {
    if (label) label->SetText(std::move(text));
}
