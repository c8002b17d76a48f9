#pragma once

#include <string>

// A random id that nobody else has: 32 hexadecimal digits in lower case, in groups of 8, 4, 4, 4 and 12.
std::string NewGuid();
