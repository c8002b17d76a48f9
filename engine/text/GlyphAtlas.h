#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/text/FontFace.h"

class Texture;

// The distance fields of the glyphs that one font has been asked to draw, packed in rows on as many pages as it takes.
class GlyphAtlas {
public:
    static constexpr int kPageSide = 1024;  // pixels

    struct Place {
        int page = 0;
        Rect uv;
    };

    // A glyph keeps its place for good. Without a display the place stays blank: nobody will look.
    const Place& PlaceOf(const FontFace::Glyph& glyph);
    const std::shared_ptr<Texture>& Page(int page) const { return m_pages[page]; }

private:
    void MakeRoom(int width, int height);
    void Paint(const FontFace::Glyph& glyph);

    std::unordered_map<const FontFace::Glyph*, Place> m_places;
    std::vector<std::shared_ptr<Texture>> m_pages;
    int m_x = 0, m_y = 0, m_rowHeight = 0;  // where the last page goes on
};
