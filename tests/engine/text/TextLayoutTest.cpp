/*
 * Lays out short texts and checks where lines break, how tags act, and where characters and lines
 * are placed. Lay sets the text and arranges it in a box, and Lines turns the result back into one
 * string per line. Many tests give each character the same width, so that a box width is simply a
 * number of characters. The last tests cover font fallback, the distance field of a glyph and
 * randomly damaged texts.
 */
#include "engine/text/TextLayout.h"

#include <gmock/gmock.h>

#include <random>

#include "engine/assets/Assets.h"
#include "engine/text/Font.h"
#include "engine/text/Utf8.h"
#include "tests/support/TestWorld.h"

using testing::ElementsAre;

class TextLayoutTest : public testing::Test {
protected:
    // Works on the one shared layout, so a later call changes what an earlier returned reference
    // shows.
    TextLayout& Lay(std::string_view text, Vec2 box, TextFormat format = {.size = 10, .align = TextAlign::TopLeft}) {
        layout.SetText(text, *Font::Default(), format);
        layout.Arrange({0, 0, box.x, box.y});
        return layout;
    }

    std::vector<std::string> Lines() const {
        std::vector<std::string> lines;
        for (const TextLayout::Line& line : layout.Lines()) {
            std::string& text = lines.emplace_back();
            // A line runs from first up to but not including end. The characters are code points,
            // so they are written back as UTF-8.
            for (int i = line.first; i < line.end; ++i) Utf8::Append(text, layout.Characters()[i].code);
        }
        return lines;
    }

    TestWorld world;
    TextLayout layout;
};

TEST_F(TextLayoutTest, EachScriptWrapsByItsOwnRules) {
    // Blanks at a line's end do not count, so "one two " stands where 7 fit. A hyphen inside a
    // word allows a break, a minus before a number does not. In "to arms, my old pal" the first 15
    // characters would fit but leave "pal" alone, so the break moves back to the comma.
    const struct {
        const char* text;
        int charactersThatFit;
        std::vector<std::string> lines;
    } cases[] = {
        {"one two three", 7, {"one two ", "three"}},
        {"anti-tank -5", 7, {"anti-", "tank -5"}},
        {"lose -500", 7, {"lose ", "-500"}},
        {"Schadensbonus", 8, {"Schadens", "bonus"}},
        {"au feu !", 7, {"au ", "feu !"}},
        {"il dit « oui »", 8, {"il dit ", "« oui »"}},
        {"Вот мой дом — тут", 11, {"Вот мой ", "дом — тут"}},
        {"um 10 %", 6, {"um ", "10 %"}},
        {"a 1\u00A0000", 5, {"a ", "1\u00A0000"}},
        {"让倒下的骑士", 4, {"让倒下的", "骑士"}},
        {"出撃する。次", 4, {"出撃す", "る。次"}},
        {"次は「鉱石」", 3, {"次は", "「鉱", "石」"}},
        {"短く撃って。その機銃は連中の神より古い。", 12, {"短く撃って。その機銃は", "連中の神より古い。"}},
        {"新ミッション", 2, {"新", "ミッ", "ショ", "ン"}},
        {"임무 완료했다", 5, {"임무 ", "완료했다"}},
        {"a<br>b\n", 9, {"a\n", "b\n", ""}},
        {"pay <sprite=1>50", 6, {"pay ", "\uFFFC50"}},
        // No caption ends in a lone word or syllable.
        {"to arms, my old pal", 15, {"to arms, ", "my old pal"}},
        {"to arms, my dear companions", 20, {"to arms, my ", "dear companions"}},
        {"It is gone. Come back soon.", 17, {"It is gone. ", "Come back soon."}},
        {"Go. The road is clear now.", 23, {"Go. The road ", "is clear now."}},
        {"让倒下的骑士站起来吧", 9, {"让倒下的骑", "士站起来吧"}},
    };
    for (const auto& c : cases) {
        // With cells 10 wide, a box of 7 * 10 holds exactly 7 characters.
        Lay(std::string("<mspace=10>") + c.text, {c.charactersThatFit * 10, 100});
        EXPECT_EQ(Lines(), c.lines) << c.text;
    }
}

TEST_F(TextLayoutTest, TagsNestAndWhatIsNoTagIsShown) {
    // One closing colour tag more than was opened is swallowed, while unknown tags and a size that
    // is no number are shown as text.
    const auto characters =
        Lay("<#ff0000>a<#00ff0080><size=200%><b>b</b></size></color>c</color></color>d<x><size=big>", {999, 99})
            .Characters();
    EXPECT_THAT(Lines(), ElementsAre("abcd<x><size=big>"));
    // The last two digits are the alpha, 80 in hexadecimal being 128, and 200% of the size 10 is
    // 20.
    EXPECT_EQ(characters[1].style.color, (Color32{0, 255, 0, 128}));
    EXPECT_EQ(characters[1].style.size, 20);
    EXPECT_NE(characters[1].glyph->face, characters[0].glyph->face) << "bold is a face of its own";
    EXPECT_EQ(characters[2].style.color, (Color32{255, 0, 0, 255}));
    EXPECT_EQ(characters[2].style.size, 10);
    EXPECT_FALSE(characters[3].style.color);
    // The large b sets the height: 20 * 1.2 = 24.
    EXPECT_FLOAT_EQ(layout.Extent().height, 24) << "a line is as high as its largest letter needs";
}

TEST_F(TextLayoutTest, OutsideTextShowsAsItWasTyped) {
    for (const std::string name : {"<size=900>Big", "</color><sprite=1>", "<lt>", "a<", "<<br>>"}) {
        // The letters added after the name would complete a line break with the "<" that ends
        // "a<", so the escape has to hold against what follows it too. The red around it must also
        // outlast a closing tag in the name.
        Lay("<#ff0000>" + Markup::Escape(name) + "br></color>", {999, 99});
        EXPECT_THAT(Lines(), ElementsAre(name + "br>"));
        Lay(name, {999, 99}, {.tags = false});
        EXPECT_THAT(Lines(), ElementsAre(name));
    }
}

TEST_F(TextLayoutTest, AClockInCellsKeepsItsWidthAndACheckBoxTakesOnePlace) {
    // The comma is read as a decimal point: half of size 10 is 5, and three characters make 15.
    EXPECT_FLOAT_EQ(Lay("<mspace=0,5em>1:8</mspace>", {99, 99}).UnwrappedWidth(), 15);
    const auto box = Lay("<sprite=3><sprite=2>x", {99, 99}).Characters();
    // Both signs share one place, so a mark can lie over its box, and the next letter moves on
    // only once.
    EXPECT_EQ(box[0].pen, box[1].pen);
    EXPECT_GT(box[2].pen.x, box[1].pen.x);
}

TEST_F(TextLayoutTest, AlignmentLeavesTrailingBlanksOut) {
    const Rect extent = Lay("<mspace=10>ab  ", {100, 50}, {.size = 10, .align = TextAlign::BottomRight}).Extent();
    // Only "ab" counts, 20 wide, so it ends at the right edge of 100. A y of 0 is the bottom of
    // the box.
    EXPECT_EQ(extent, (Rect{80, 0, 20, 12}));
    EXPECT_EQ(Lay("<mspace=10>ab", {100, 50}, {.size = 10, .align = TextAlign::Center}).Extent().Center(),
              Vec2(50, 25));
}

TEST_F(TextLayoutTest, AnIndentHoldsDownToItsHeight) {
    Lay("<mspace=10>aa bb cc dd", {50, 99}, {.size = 10, .align = TextAlign::TopLeft, .indent = {30, 20}});
    // The indent leaves 20 of the 50, room for two characters. The second line starts at 12, above
    // the indent's height of 20, and is still set in. The third starts at 24 and has the full
    // width.
    EXPECT_THAT(Lines(), ElementsAre("aa ", "bb ", "cc dd"));
    EXPECT_EQ(layout.Lines()[1].left, 30);
    EXPECT_EQ(layout.Lines()[2].left, 0);
}

TEST_F(TextLayoutTest, ATextShrinksRatherThanSplitAWordButNotBelowItsMinimum) {
    const TextFormat format{.size = 40, .minSize = 10};
    EXPECT_EQ(Lay("Hit", {200, 200}, format).Scale(), 1);
    Lay("Tapferkeitsmedaillen", {200, 200}, format);
    EXPECT_EQ(layout.Lines().size(), 1u);
    // The word is shrunk just far enough to fill the box on one line, not further than needed.
    EXPECT_THAT(layout.Extent().width, testing::AllOf(testing::Gt(195), testing::Le(200.01)));
    // The box is far too small, so the scale stops at minSize / size, 10 / 40.
    EXPECT_EQ(Lay("Tapferkeitsmedaillen", {20, 5}, format).Scale(), 0.25f);
}

TEST_F(TextLayoutTest, AFontFallsBackThroughItsFaces) {
    const auto font = Font::Default();
    // The line break and the narrow blank count as present, though neither has anything to draw.
    EXPECT_TRUE(font->HasCharacters("İğş Жук 騎士 ナイト 기사\n1\u202F000"));
    EXPECT_FALSE(font->HasCharacters("فارس"));
    EXPECT_GT(font->GlyphOf(U'ف', false).width, 0) << "a box shows that something is missing";

    world.AddFile("fonts/Lost.font", R"(<font><face file="no/such.ttf" package="fonts-lost"/></font>)");
    EXPECT_FALSE(Assets::Load<Font>("Lost"));
    EXPECT_THAT(world.TakeErrors(), testing::Contains(testing::EndsWith("install fonts-lost")));
}

TEST_F(TextLayoutTest, ADistanceFieldIsHighInTheStrokeAndFadesOutAtItsRim) {
    const FontFace::Glyph& glyph = Font::Default()->GlyphOf('L', true);
    const std::vector<uint8_t> field = glyph.face->DistanceField(glyph);
    // Steps past the margin of the field and a little further, into the stroke of the letter.
    const int inset = FontFace::kSpread + 3, right = glyph.width - 1 - inset, top = glyph.height - 1 - inset;
    EXPECT_GT(field[inset * glyph.width + right], 140) << "the foot is at the bottom";
    // An L has a foot and nothing at the upper right, so a field stored upside down would fail
    // here.
    EXPECT_LT(field[top * glyph.width + right], 20);
    EXPECT_LT(field[inset * glyph.width], 12);
}

TEST_F(TextLayoutTest, DamagedTextsAreLaidOutWhole) {
    const std::string good =
        "<#ffd820><size=32>鉱石 <sprite=8></size>é</color> <mspace=1e3em><size=-99>x y\n<u>Жук</u>";
    // A fixed seed gives the same texts on each run, so a failure can be repeated.
    std::mt19937 chance(7);
    for (int round = 0; round < 2000; ++round) {
        std::string text = good.substr(chance() % 20, chance() % good.size());
        // Overwrites up to three bytes, which can break a tag or split a character of several
        // bytes.
        for (int i = 0; i < 3 && !text.empty(); ++i) text[chance() % text.size()] = static_cast<char>(chance());
        // The width runs from -10 to 79, so boxes without any room occur too. The cast comes
        // before the subtraction, which would wrap around in an unsigned type.
        Lay(text, {static_cast<int>(chance() % 90) - 10, 30}, {.size = 20, .minSize = 5, .indent = {40, 20}});
        // There is always at least one line, even for an empty text, and the last line ends with
        // the last character, so nothing is dropped.
        ASSERT_EQ(layout.Lines().back().end, std::ssize(layout.Characters()));
    }
}
