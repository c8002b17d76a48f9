#pragma once

#include "engine/math/Color.h"
#include "engine/math/Math.h"

class Font;
class TextLayout;
class UIMesh;

// What sets a text off from its background. Widths are in canvas units, and act up to about a seventh of the text's
// size.
struct TextEffects {
    float outline = 0;
    Color outlineColor = Color::Black();
    Vec2 shadowOffset;  // with neither this nor softness there is no shadow; with softness alone it is a glow
    float shadowSoftness = 0;
    Color shadowColor = {0, 0, 0, 0.6f};
};

struct TextLook {
    Color color;  // where no tag sets one; its alpha counts for all
    TextEffects effects;
    int visibleCharacters = 0;
    float pixelsPerUnit = 1;
};

// Adds the triangles of an arranged text: shadow, outline, letters, sprites.
void AddGlyphQuads(UIMesh& mesh, const TextLayout& layout, Font& font, const TextLook& look);
