#pragma once

#include <cstdint>
#include <span>
#include <vector>

struct DistanceFieldShape {
    int width = 0, height = 0;  // pixels of the field
    int oversampling = 1;       // pixels of the coverage along each of them
    int spread = 1;             // pixels of the field from the edge to where it reads 0 or 255
};

// From how much of each pixel a shape covers to how far each is from the shape's edge: 128 on it, more inside.
std::vector<uint8_t> MakeDistanceField(std::span<const uint8_t> coverage, DistanceFieldShape shape);
