#pragma once

#include <cstdint>
#include <string_view>

#include "engine/model/Solid.h"

class ModelElement;

// Chance that comes out the same on every machine, so that a model always looks as it did to its author.
class ModelDice {
public:
    explicit ModelDice(uint32_t seed) : m_state(seed) {}

    uint32_t Bits();
    float Signed();  // -1 to 1
    Vec3 SignedVector();

private:
    uint32_t m_state;
};

// One kind of shape that a model may name.
struct ShapeKind {
    static const ShapeKind* Find(std::string_view name);

    std::string_view name;
    std::string_view attributes;  // its own, parted by blanks
    Solid (*build)(const ModelElement& element, ModelDice& dice);
};

Solid BuildGround(const ModelElement& element, ModelDice& dice);
