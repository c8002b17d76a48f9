/*
 * Packs glyph fields into rows on texture pages and remembers where each went. PlaceOf looks a
 * glyph up by its address, so the records must stay where they are, as those in FontFace do. A new
 * glyph goes at the pen on the last page, and MakeRoom moves that pen to a new row or page first.
 * Earlier rows and pages are never filled up later.
 */
#include "engine/text/GlyphAtlas.h"

#include <algorithm>

#include "engine/app/Engine.h"
#include "engine/render/Texture.h"

const GlyphAtlas::Place& GlyphAtlas::PlaceOf(const FontFace::Glyph& glyph) {
    const auto [entry, isNew] = m_places.try_emplace(&glyph);
    if (!isNew) return entry->second;

    MakeRoom(glyph.width, glyph.height);
    if (Engine::Instance().Options().display != EngineOptions::Display::None) Paint(glyph);
    // Read after MakeRoom, which may have moved the pen.
    const Vec2 min(m_x, m_y), max = min + Vec2(glyph.width, glyph.height);
    entry->second = {static_cast<int>(m_pages.size()) - 1,
                     Rect::FromMinMax(min / Vec2(kPageSide), max / Vec2(kPageSide))};
    m_x += glyph.width;
    m_rowHeight = std::max(m_rowHeight, glyph.height);
    return entry->second;
}

// Fields fade to nothing at their rims, so they need no gap between them.
void GlyphAtlas::MakeRoom(int width, int height) {
    // With the pen at 1000, a glyph 40 wide would end at 1040, past 1024, and starts a new row
    // below the tallest glyph of this one.
    if (m_x + width > kPageSide) {
        m_y += m_rowHeight;
        m_x = m_rowHeight = 0;
    }
    if (!m_pages.empty() && m_y + height <= kPageSide) return;
    m_pages.push_back(Texture::Create(kPageSide, kPageSide, PixelFormat::Gray));
    m_x = m_y = m_rowHeight = 0;
}

void GlyphAtlas::Paint(const FontFace::Glyph& glyph) {
    const std::vector<uint8_t> field = glyph.face->DistanceField(glyph);
    const std::span<uint8_t> pixels = m_pages.back()->EditBytes();
    for (int row = 0; row < glyph.height; ++row)
        std::copy_n(&field[row * glyph.width], glyph.width, &pixels[(m_y + row) * kPageSide + m_x]);
}
