#pragma once

class Renderer;

// Runs the texture of a drawn blade along its edge.
class ScrollingBlade {
public:
    void Advance(Renderer& blade, float textureLengths);

private:
    float m_offset = 0;
};
