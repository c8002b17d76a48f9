/*
 * Opens typefaces through FreeType, measures their glyphs and fills their outlines for distance
 * fields. Open keeps one FontFace for each file and index, and Find and MissingGlyph both end in
 * Measure, which keeps one record per glyph. DistanceField loads the outline again when the pixels
 * are wanted. Each face has a single glyph slot that every load overwrites, so the slot is read
 * right after LoadOutline.
 */
#include "engine/text/FontFace.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <map>
#include <memory>

#include "engine/text/DistanceField.h"

namespace {

constexpr int kOversampling = 2;  // outlines are filled this much finer than the field, which keeps curves smooth
constexpr int kUnitsPerFieldPixel = 64 * kOversampling;  // FreeType counts in 64ths of its own pixels
constexpr int kLargestGlyph = 4 * FontFace::kPixelsPerEm;

struct OpenFaces {
    OpenFaces() { FT_Init_FreeType(&library); }
    ~OpenFaces() {
        // The faces must go first: FT_Done_FreeType frees those still open, and the FontFace
        // destructors would then close them a second time.
        faces.clear();
        FT_Done_FreeType(library);
    }

    FT_Library library = nullptr;
    std::map<std::pair<std::string, int>, std::unique_ptr<FontFace>> faces;
};

// Hinting is off because the field is drawn at many sizes, and embedded bitmaps are refused
// because only outlines can be filled. On success the outline stays in face->glyph until the next
// load.
bool LoadOutline(FT_Face face, uint32_t index) {
    return FT_Load_Glyph(face, index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) == 0 &&
           face->glyph->format == FT_GLYPH_FORMAT_OUTLINE;
}

float InFieldPixels(FT_Pos units) { return static_cast<float>(units) / kUnitsPerFieldPixel; }

}  // namespace

FontFace* FontFace::Open(const std::string& file, int index) {
    static OpenFaces open;
    // The entry starts as null and stays so on failure, so a bad file is tried only once.
    const auto [entry, isNew] = open.faces.try_emplace({file, index});
    FT_Face face = nullptr;
    // FreeType takes a negative index as a question about the file, not as a face to use.
    if (!isNew || index < 0 || FT_New_Face(open.library, file.c_str(), index, &face) != 0) return entry->second.get();

    entry->second.reset(new FontFace(face));
    // The FontFace already owns the handle here, so the reset also closes it.
    if (!FT_IS_SCALABLE(face) || FT_Set_Pixel_Sizes(face, 0, kPixelsPerEm * kOversampling) != 0) entry->second.reset();
    return entry->second.get();
}

FontFace::~FontFace() { FT_Done_Face(m_face); }

const FontFace::Glyph* FontFace::Find(char32_t character) {
    const auto [entry, isNew] = m_byCharacter.try_emplace(character);
    if (!isNew) return entry->second;
    // A character without a glyph keeps its null entry and is not looked up again. The pointer
    // stays good because an unordered_map does not move its elements when it grows.
    if (const FT_UInt index = FT_Get_Char_Index(m_face, character)) entry->second = &Measure(index);
    return entry->second;
}

const FontFace::Glyph& FontFace::MissingGlyph() { return Measure(0); }

const FontFace::Glyph& FontFace::Measure(uint32_t index) {
    const auto [entry, isNew] = m_byIndex.try_emplace(index, Glyph{this, index});
    Glyph& glyph = entry->second;
    // A glyph without a loadable outline keeps zero advance and size.
    if (!isNew || !LoadOutline(m_face, index)) return glyph;

    // The advance comes in 65536ths of a pixel at 96 pixels per em: 3145728 is 48 pixels, or 0.5
    // em.
    glyph.advance = static_cast<float>(m_face->glyph->linearHoriAdvance) / (65536 * kPixelsPerEm * kOversampling);
    FT_BBox box;
    FT_Outline_Get_CBox(&m_face->glyph->outline, &box);
    const float extent = InFieldPixels(std::max(box.xMax - box.xMin, box.yMax - box.yMin));
    // Blanks and oversized glyphs keep their advance but get no size, and so are never painted.
    if (extent <= 0 || extent > kLargestGlyph) return glyph;

    // The box is rounded outwards and widened by the spread, so the field can run out within it.
    // An xMin of 130 units is 1.02 pixels and gives left 1 - 8 = -7; an xMax of 1500 is 11.72 and
    // ends at 12 + 8 = 20, so the width is 27.
    glyph.left = Math::FloorToInt(InFieldPixels(box.xMin)) - kSpread;
    glyph.bottom = Math::FloorToInt(InFieldPixels(box.yMin)) - kSpread;
    glyph.width = Math::CeilToInt(InFieldPixels(box.xMax)) + kSpread - glyph.left;
    glyph.height = Math::CeilToInt(InFieldPixels(box.yMax)) + kSpread - glyph.bottom;
    return glyph;
}

// FreeType's own distance fields take many milliseconds for one Han character; a plain fill and our transform do not.
std::vector<uint8_t> FontFace::DistanceField(const Glyph& glyph) const {
    const int width = glyph.width * kOversampling, height = glyph.height * kOversampling;
    std::vector<uint8_t> coverage(width * height);
    if (!coverage.empty() && LoadOutline(m_face, glyph.index)) {
        FT_Outline& outline = m_face->glyph->outline;
        // Moves the lower left corner of the glyph's box to the bitmap's origin. This alters the
        // slot's outline, which the next load replaces.
        FT_Outline_Translate(&outline, -glyph.left * kUnitsPerFieldPixel, -glyph.bottom * kUnitsPerFieldPixel);
        const FT_Bitmap target{.rows = static_cast<unsigned>(height),
                               .width = static_cast<unsigned>(width),
                               .pitch = -width,  // the lowest row first
                               .buffer = coverage.data(),
                               .num_grays = 256,
                               .pixel_mode = FT_PIXEL_MODE_GRAY};
        FT_Outline_Get_Bitmap(m_face->glyph->library, &outline, &target);
    }
    return MakeDistanceField(coverage, {glyph.width, glyph.height, kOversampling, kSpread});
}
