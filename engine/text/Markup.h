#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Recycled.h"
#include "engine/math/Color.h"

// The tags that a text may hold. Anything else between < and > is shown as it stands.
//
//     <#ffd820> <#ffd82080> <color=#ffd820> ... </color>    they nest
//     <size=32> <size=80%> <size=+4> ... </size>            they nest; the last two count from the label's own size
//     <b> ... </b>   <i> ... </i>   <u> ... </u>
//     <mspace=20> <mspace=0.6em> ... </mspace>              each character in a cell of that width, for running clocks
//     <sprite=8>                                            a picture of the font's sheet, tinted by a colour tag
//     <br>   <lt>                                           a line break; a "<"
namespace Markup {

struct Style {
    float size = 0;                // of an em, in canvas units
    float cellWidth = 0;           // likewise; 0 lets each character take its own
    std::optional<Color32> color;  // none: the label's
    bool bold = false;
    bool italic = false;
    bool underlined = false;
};

struct Character {
    static constexpr char32_t kSprite = 0xFFFC;

    char32_t code = 0;
    int sprite = -1;
    Style style;
};

RecycledVector<Character> Parse(std::string_view text, const Style& base);
RecycledVector<Character> Literal(std::string_view text, const Style& base);  // tags are not read

// For what players and servers wrote: the result shows exactly that inside a tagged text. Put it in last.
std::string Escape(std::string_view text);
// What a reader sees of a tagged text, without its sprites.
std::string Strip(std::string_view text);

}  // namespace Markup
