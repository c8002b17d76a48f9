#pragma once

#include <string_view>

// A seed made of a text, the same on every machine and in every version: rewards that players have seen hang on it.
int TextHash(std::string_view text);
