#pragma once

#include <cstdint>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/math/Geometry.h"

struct FT_FaceRec_;

// One typeface in an installed font file. Such files do not change while the program runs, so a face and what has been
// measured in it are kept to the end and serve every run of the engine. Main thread only.
class FontFace {
public:
    static constexpr int kPixelsPerEm = 48;  // of the distance fields
    static constexpr int kSpread = 8;        // pixels on either side of an edge over which a field runs from 1 to 0

    struct Glyph {
        const FontFace* face = nullptr;
        uint32_t index = 0;
        float advance = 0;  // ems
        // The pixels of its distance field, from the pen on the baseline; without size for a blank.
        int left = 0, bottom = 0, width = 0, height = 0;
    };

    static FontFace* Open(const std::string& file, int index);  // none when it is no font with outlines
    FontFace(const FontFace&) = delete;
    ~FontFace();

    const Glyph* Find(char32_t character);
    const Glyph& MissingGlyph();  // the box that stands for what no face has

    // `width` by `height` bytes, the lowest row first: 128 on the edge, more inside.
    std::vector<uint8_t> DistanceField(const Glyph& glyph) const;

private:
    explicit FontFace(FT_FaceRec_* face) : m_face(face) {}
    const Glyph& Measure(uint32_t index);

    FT_FaceRec_* m_face;
    std::unordered_map<char32_t, const Glyph*> m_byCharacter;
    std::unordered_map<uint32_t, Glyph> m_byIndex;
};
