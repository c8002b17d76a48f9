/*
 * Checks the way from text resources to words on the screen. A block of strings is registered from
 * XML for the current language, ZRText picks the wording, Culture fills placeholders by the rules
 * of that language, and GameText and GrammarHelper build amounts, spans and inflected words on
 * top. Language and culture are shared state, so tests set them before they ask for text, and a
 * fresh TestWorld begins each test. The last test sends damaged blocks down the whole path to a
 * laid-out label.
 */
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "tests/support/Damage.h"

#include <gmock/gmock.h>

#include <random>

#include "engine/platform/Device.h"
#include "engine/platform/Preferences.h"
#include "engine/text/Markup.h"
#include "game/foundation/data/ZRXmlResources.h"
#include "game/foundation/text/GrammarHelper.h"
#include "game/foundation/text/ZRText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/ui/input/PlatformControls.h"
#include "tests/support/TestWorld.h"

namespace {

// The lists go into the file as they are, without escaping, so a caller can pass broken XML on
// purpose. The block name and language make up the file name under which the block is found.
void AddTextBlock(TestWorld& world, const std::string& block, const std::string& language, const std::string& lists) {
    world.AddFile("text/" + block + "_" + language + ".xml", "<ZRXmlResourceContainer><ZRTextBlock ResourceName='" +
                                                                 block + "' Type='ZRTextBlock'>" + lists +
                                                                 "</ZRTextBlock></ZRXmlResourceContainer>");
}

}  // namespace

// Each case gets a world of its own, since the language would otherwise carry over. A stored
// choice beats the device, and the short "de" is enough for de_DE. An unknown stored value leads
// to English and not to the device's French. A device language may also map to a relative: es_ES
// to es_MX, and zh_SG to zh_CN.
TEST(Languages, TheGameStartsInTheStoredLanguageOrTheDevicesOrInEnglish) {
    using enum ZRLanguage;
    const std::tuple<const char*, const char*, ZRLanguage, const char*> cases[] = {
        {"pl_PL", "", en_GB, "Back"},   {"xx_XX", "", en_GB, "Back"}, {"es_ES", "", es_MX, "Atrás"},
        {"zh_TW", "", zh_TW, "返回"},   {"zh_SG", "", zh_CN, "返回"}, {"fr_FR", "de", de_DE, "Zurück"},
        {"fr_FR", "xx", en_GB, "Back"},
    };
    for (const auto& [locale, stored, language, back] : cases) {
        TestWorld world;
        Device::Facts().SetLocale(locale);
        Preferences::SetString("SA_Current_Language", stored);
        // Text can be asked for before Initialise and is English then, whatever the device is set
        // to.
        EXPECT_EQ(GameText::Get("STR_BACK"), "Back");
        GameText::Initialise();
        EXPECT_EQ(ZRLanguages::GetCurrentLanguageID(), EnumName(language)) << "on a device set to " << locale;
        EXPECT_EQ(GameText::Get("STR_BACK"), back);
    }
}

TEST(Languages, OnlyACycledChoiceOutlastsTheRun) {
    TestWorld world;
    GameText::Initialise();
    GameText::SetLanguage(ZRLanguage::fr_FR);
    // As many steps as there are languages lead back to French, and cycling stores the choice. The
    // Turkish set afterwards is not stored, so the next run starts in French.
    for (size_t i = 0; i < std::size(GameText::s_supportedLanguages); ++i) ZRLanguages::CycleSupportedLanguage();
    GameText::SetLanguage(ZRLanguage::tr_TR);
    EXPECT_EQ(ZRLanguages::GetCurrentCulture(), "Italian (Italy)");
    // Turkish upper case keeps two letters apart: "i" becomes "İ" and "ı" becomes "I". The tag
    // must stay as it is, or it would no longer be recognised.
    EXPECT_EQ(Culture::ToUpper("Devriye <sprite=8>ışık"), "DEVRİYE <sprite=8>IŞIK");

    world.Restart();
    GameText::Initialise();
    // The language goes directly before the last dot, with no separator of its own. Taking it off
    // again needs a known language code, which en_US is not.
    EXPECT_EQ(ZRLanguages::GetFilenameWithLanguage("a.b.txt"), "a.bfr_FR.txt");
    EXPECT_EQ(ZRLanguages::GetStringWithoutLanguageExtension("Main_pl_PL.xml"), "Main");
    EXPECT_FALSE(ZRLanguages::GetStringWithoutLanguageExtension("Main_en_US.xml"));
}

// The list for the running platform wins over the base list even though it stands first in the
// file, and its name is matched without regard to case. Within it the later of two equal ids
// counts. Only the first base list is used, so C, which stands in the second, is not found.
TEST(TextBlocks, TheFirstBaseListIsOverriddenByThisPlatformsAlone) {
    TestWorld world;
    AddTextBlock(world, "B", "en_GB", R"(
        <TextList Platform="android"><Str ID="A" Loc="early"/><Str ID="A" Loc="ours"/><Str ID="N" Loc="new"/></TextList>
        <TextList Platform="iOS"><Str ID="B" Loc="theirs"/></TextList>
        <TextList Platform="ALL"><Str ID="A" Loc="base"/><Str ID="B" Loc="base"/></TextList>
        <TextList><Str ID="C" Loc="second base"/></TextList>)");
    const std::pair<const char*, const char*> cases[] = {
        {"A", "ours"}, {"N", "new"}, {"B", "base"}, {"C", "[MISSING!]"}, {"", ""}};
    for (const auto& [id, text] : cases) EXPECT_EQ(ZRText::Get("B", id), text);
    ZRText::UnregisterBlock("B");
    EXPECT_EQ(ZRText::Get("B", "A"), "ours") << "registered again from the resource that stayed";
    EXPECT_EQ(ZRText::Get("NoSuchBlock", "A"), "[MISSING!]");
}

// Unlike in a platform list, an id that stands twice in the base list ends the reading there: the
// first wording stays and Z is never reached. Two lookups still give one error, as the block is
// read once.
TEST(TextBlocks, ADoubledIdIsReportedAndEndsTheBlock) {
    TestWorld world;
    AddTextBlock(world, "B", "en_GB",
                 R"(<TextList><Str ID="A" Loc="1"/><Str ID="A" Loc="2"/><Str ID="Z" Loc="3"/></TextList>)");
    EXPECT_EQ(ZRText::Get("B", "A"), "1");
    EXPECT_EQ(ZRText::Get("B", "Z"), "[MISSING!]");
    EXPECT_THAT(world.TakeErrors(), testing::ElementsAre(testing::HasSubstr("A stands twice")));
}

TEST(TextBlocks, TheWordingFollowsTheInputMethodWhenAsked) {
    TestWorld world;
    AddTextBlock(world, "B", "en_GB", R"(<TextList><Str ID="A" Loc="press"/><Str ID="A#INPUT:MOUSE" Loc="click"/>
                                                   <Str ID="T#INPUT:TOUCH" Loc="tap"/></TextList>)");
    auto& controls = SceneObject::Create("Controls").Add<ZR::WindowsControlsManager>();
    controls.WindowsInputPressed(ZR::WindowsControlsManager::PointerKind::Mouse);
    // With the last argument true, the wording for the current input method comes before the plain
    // one. T has a touch wording only: it serves when no method is asked for, but not for a mouse.
    // A pen has no wording here and falls back to the plain one.
    EXPECT_EQ(ZRText::Get("B", "A", true), "click");
    EXPECT_EQ(ZRText::Get("B", "A", false), "press");
    EXPECT_EQ(ZRText::Get("B", "T", false), "tap");
    EXPECT_EQ(ZRText::Get("B", "T", true), "[MISSING!]");
    controls.WindowsInputPressed(ZR::WindowsControlsManager::PointerKind::Pen);
    EXPECT_EQ(ZRText::Get("B", "A", true), "press");
}

// English fills in for single ids that French lacks and for a language without any file. The same
// id is asked for after each change of language, so text kept from the language before would show
// up.
TEST(TextBlocks, WhatATranslationLacksShowsInEnglish) {
    TestWorld world;
    AddTextBlock(world, "B", "en_GB", R"(<TextList><Str ID="A" Loc="fire"/><Str ID="B" Loc="shield"/></TextList>)");
    AddTextBlock(world, "B", "fr_FR", R"(<TextList><Str ID="A" Loc="feu"/></TextList>)");
    GameText::Initialise();
    EXPECT_EQ(ZRText::Get("B", "A"), "fire");
    GameText::SetLanguage(ZRLanguage::fr_FR);
    EXPECT_EQ(ZRText::Get("B", "A"), "feu");
    EXPECT_EQ(ZRText::Get("B", "B"), "shield");
    GameText::SetLanguage(ZRLanguage::de_DE);
    EXPECT_EQ(ZRText::Get("B", "A"), "fire");
}

TEST(Culture, PlaceholdersAreFilledAsTheLanguageWritesThem) {
    TestWorld world;
    const DateTime moment(2026, 6, 1, 15, 4, 5);
    // Padding with D counts digits only, so -5 in D2 is "-05", while X shows the 32-bit two's
    // complement. A placeholder that cannot be filled stays as written: an index without an
    // argument, an unknown format, D2 on a fraction, or a brace that is not closed.
    const std::tuple<const char*, const char*, TextArgument, const char*> cases[] = {
        {"en-GB", "{0:n0} {0:n1} {0}", 1234567, "1,234,567 1,234,567.0 1234567"},
        {"de-DE", "{0:n2} {0:0.0} {0:0} {0}", 1234.5f, "1.234,50 1234,5 1235 1234,5"},
        {"fr-FR", "{0:n0}", -1234, "-1\u202F234"},
        {"en-GB", "{0:0.0} {0:p1}", 0.35f, "0.4 35.0%"},
        {"en-GB", "{0:0.00}", -0.001, "0.00"},
        {"en-GB", "{0:n0}", 1e21, "1,000,000,000,000,000,000,000"},
        {"en-GB", "{0:cEUR} {0:c12}", 4.99, "€4.99 {0:c12}"},
        {"de-DE", "{0:cEUR}", 1234.5, "1.234,50\u00A0€"},
        {"en-GB", "{0:D2} {0:D6} {0:X} {0:X2}", 10, "10 000010 A 0A"},
        {"en-GB", "{0:D2} {0:X}", -5, "-05 FFFFFFFB"},
        {"en-GB", "{0:d}", moment, "01/06/2026"},
        {"de-DE", "{0:g}", moment, "01.06.2026, 15:04"},
        {"ja-JP", "{0:d}", moment, "2026/06/01"},
        {"en-GB", "{1} {x} {0:q} {0:D2} {} {0", 1.5, "{1} {x} {0:q} {0:D2} {} {0"},
        {"en-GB", "{{0}} {{{0}}} {0:n0}", "{0}", "{0} {{0}} {0}"},
    };
    // In the last case doubled braces become single ones and the argument is itself "{0}". Thus
    // "{{{0}}}" gives "{{0}}", because text that was put in is not searched for placeholders
    // again.
    for (const auto& [culture, format, value, text] : cases) {
        Culture::Set(culture);
        EXPECT_EQ(Culture::Format(format, value), text);
    }
    // Upper case can lengthen a text, as "ß" becomes "SS", so it cannot be done letter by letter
    // in place.
    EXPECT_EQ(Culture::ToUpper("größe <sprite=8>жук</color>"), "GRÖSSE <sprite=8>ЖУК</color>");
}

TEST(Culture, DamagedFormatsKeepTheirWords) {
    TestWorld world;
    // Braces are repeated to make them likely replacements, since they do the most harm to a
    // format.
    const std::string_view alphabet = "{{{}}}::0012.npDXdg";
    std::mt19937 chance(3);
    for (int round = 0; round < 4000; ++round) {
        std::string format = "{0:n0}{1:0.0}{2:g}";
        for (int i = 0; i < 3; ++i) format[chance() % format.size()] = alphabet[chance() % alphabet.size()];
        // The arguments are extremes: INT64_MIN has no positive counterpart in 64 bits, and 1e300
        // needs 301 digits. The words after the format must survive even when a brace before them
        // is left open.
        ASSERT_THAT(Culture::Format(format + " ore", INT64_MIN, 1e300, DateTime::MaxValue()),
                    testing::EndsWith(" ore"));
    }
}

// A currency with an amount of zero is left out, and two zeros give a dash. The plus sign goes to
// hard currency but not to medals. A colour channel is cut, not rounded: 0.5 * 255 = 127.5 gives
// 7F. Hours take in whole days where no days are shown, so 1 day and 2 hours are 26. Zero has no
// Roman numeral and gives an empty text.
TEST(GameText, AmountsAndSpansArePutIntoWords) {
    TestWorld world;
    const std::string gold = "<sprite=1><#FFD820>5</color>", ore = "<sprite=0><#00B0FF>7,000</color>";
    const std::pair<std::string, std::string> cases[] = {
        {GameText::GetDualCurrencyString(0, 0), "-"},
        {GameText::GetDualCurrencyString(5, 0), gold},
        {GameText::GetDualCurrencyString(0, 7000), ore},
        {GameText::GetDualCurrencyString(5, 7000), gold + "  " + ore},
        {GameText::GetPlusCurrencyString(ECurrencyType::Hard, 5), "<sprite=1><#FFD820>+5</color>"},
        {GameText::GetPlusCurrencyString(ECurrencyType::ValourMedal, 5), "<sprite=9><#5FD46D>5</color>"},
        {GameText::GetCurrencyStringWithoutIcon(ECurrencyType::Count, 5), "!INVALID!"},
        {GameText::GetRichTextColorTag({1, 0.5f, 0}), "<#FF7F00>"},
        {GameText::GetHoursMinsSecs(TimeSpan(1, 2, 3, 4)), "26:03:04"},
        {GameText::GetDaysHoursMinsSecs(TimeSpan(0, 2, 3, 4)), "02:03:04"},
        {GameText::GetDaysHoursMinsSecs(TimeSpan(2, 2, 3, 4)), "2 days 02:03:04"},
        {GameText::FormatWithRomanNumerals("Mk {0}", 1994), "Mk MCMXCIV"},
        {GameText::RomanNumerals(3999) + GameText::RomanNumerals(0), "MMMCMXCIX"},
        {GameText::Format("NO_SUCH_ID", 5), "[MISSING!]"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);
}

// Both ways of counting must agree, although their ids end differently: D1, D234 and D against _1,
// _234 and _5PLUS. Zero takes the form for two to four, and 21 takes the one for five and more, so
// the last digit plays no part.
TEST(GameText, CountsPickTheirForm) {
    TestWorld world;
    AddTextBlock(world, "TextBlock_Main", "en_GB", R"(<TextList>
        <Str ID="STR_DATETIME_D1" Loc="one"/><Str ID="STR_DATETIME_D234" Loc="few"/><Str ID="STR_DATETIME_D" Loc="many"/>
        <Str ID="N_1" Loc="one"/><Str ID="N_234" Loc="few"/><Str ID="N_5PLUS" Loc="many"/></TextList>)");
    for (const auto& [count, form] : {std::pair{0, "few"}, {1, "one"}, {4, "few"}, {5, "many"}, {21, "many"}}) {
        EXPECT_EQ(GameText::GetDays(count), form);
        EXPECT_EQ(GrammarHelper::GetCountedNoun("N", count), form);
    }
}

// The four thresholds part five bands, and a value equal to one belongs to the upper band: 4.9 is
// very low and 5 is low. Rarity runs the other way, so 40, in the highest band of chance, is the
// lowest rarity.
TEST(GameText, AChanceOnAThresholdIsInTheBandAbove) {
    TestWorld world;
    const auto values = std::make_shared<CoreValues>();
    values->SupplyRunChances = {5, 10, 20, 40};
    ZRXmlResources::Instance().Add("CoreValues", values);
    EXPECT_EQ(GameText::GetChanceString(4.9f), GameText::Get("STR_CHANCE_VERY_LOW"));
    EXPECT_EQ(GameText::GetChanceString(5), GameText::Get("STR_CHANCE_LOW"));
    EXPECT_EQ(GameText::GetRarityString(40), GameText::Get("STR_RARITY_VERY_LOW"));
}

TEST(GameText, TheKnightsNameIsNeitherMarkupNorAToken) {
    TestWorld world;
    GameData::GetInstance().GetPlayerData().SetKnightName("<size=99>$p$");
    // The name holds both a tag and the token itself. Strip must take away the <b> around it but
    // leave "<size=99>", and the "$p$" inside the name must not be replaced in its turn.
    EXPECT_EQ(Markup::Strip(GameText::ReplaceTokens("<b>$p$</b>, $p$!")), "<size=99>$p$, <size=99>$p$!");
}

TEST(Grammar, AdjectivesAgree) {
    using enum ZRLanguage;
    using enum EGrammaticalGender;
    const struct {
        ZRLanguage language;
        const char* adjective;
        bool plural;
        EGrammaticalGender gender;
        const char* expected;
        // Asks for the form that follows a number. In the Russian cases it turns the plural
        // "редкие" into "редких".
        bool counted = false;
    } cases[] = {
        {fr_FR, "cruel au combat", true, Feminine, "cruelles au combat"},
        {fr_FR, "rare", true, Feminine, "rares"},
        {it_IT, "antico", true, Masculine, "antici"},
        {it_IT, "antico", true, Feminine, "antiche"},
        {it_IT, "vario", true, Masculine, "vari"},
        {it_IT, "comune", true, Feminine, "comuni"},
        {it_IT, "", true, Masculine, "i"},
        {de_DE, "selten", false, Neuter, "seltenes"},
        {es_MX, "raro", true, Feminine, "raras"},
        {es_MX, "feroz", true, Masculine, "feroces"},
        {es_MX, "superior", true, Feminine, "superiores"},
        {pt_BR, "raro", true, Feminine, "raras"},
        {ru_RU, "редкий", true, Masculine, "редких", true},
        {ru_RU, "редкий", true, Masculine, "редкие"},
        {ru_RU, "боевой", true, Masculine, "боевые"},
        {ru_RU, "редкий", false, Feminine, "редкая"},
        {ru_RU, "сияющий", false, Neuter, "сияющее"},
        {tr_TR, "nadir", true, Feminine, "nadir"},
    };
    TestWorld world;
    GameText::Initialise();
    // The cases cover endings that are not simply added. French changes the first word only and
    // leaves "au combat". Italian puts in an "h" before "e" to keep the hard "c", and does not
    // double the "i" of "vario". Spanish turns "z" into "c". The empty adjective must not be read
    // past its start and yields the bare ending.
    for (const auto& c : cases) {
        ZRLanguages::SetSupportedLanguage(c.language);
        EXPECT_EQ(GrammarHelper::GetAdjective(c.adjective, c.plural, c.gender, c.counted), c.expected);
    }
}

TEST(Grammar, ATagIsSplitFromItsText) {
    std::string tag;
    EXPECT_EQ(GrammarHelper::StripGrammarTag("$g:FMA2$Rare", tag), "Rare");
    EXPECT_EQ(tag, "FMA2");
    // The tag still comes from the call before. It names both F and M, and the masculine wins.
    EXPECT_EQ(GrammarHelper::GetNounGender(tag), EGrammaticalGender::Masculine);
    // A text without a tag comes back whole, and the old "FMA2" must be cleared, or the gender of
    // one noun would pass to the next.
    EXPECT_EQ(GrammarHelper::StripGrammarTag("5$", tag), "5$");
    EXPECT_EQ(tag, "");
    EXPECT_EQ(GrammarHelper::GetGrammarTag("$g:M"), "") << "never closed";
}

TEST(TextBlocks, WhateverIsLeftOfADamagedBlockCanBeFilledAndLaidOut) {
    const std::string lists = R"(<TextList>
        <Str ID="PRICE" Loc="&lt;#00B0FF&gt;&lt;sprite=1&gt;{0:n0}&lt;/color&gt; 騎士 {1:0.00} {{$p$}}"/>
        <Str ID="NAME" Loc="$g:FP$Тяжёлый &lt;size=150%&gt;{0:D2}&lt;/size&gt;"/>
    </TextList><TextList Platform="Android"><Str ID="PRICE#INPUT:TOUCH" Loc="{1:p1}"/></TextList>)";
    TestWorld world;
    GameText::Initialise();
    GameText::SetLanguage(ZRLanguage::ru_RU);
    auto& label = *world.Load("<object rect='center 300 100'><TextLabel minSize='8'/></object>").Get<TextLabel>();
    std::mt19937 chance(1);
    int shown = 0;
    for (int round = 0; round < 1000; ++round) {
        // Each round needs a new name, because a block that is already registered would not be
        // read from the damaged file.
        const std::string block = "Damaged" + std::to_string(round);
        AddTextBlock(world, block, "ru_RU", Damaged(lists, chance));
        for (const char* id : {"PRICE", "NAME"}) {
            const std::string& text = ZRText::Get(block, id);
            if (text == ZRText::kMissing) continue;
            std::string tag;
            // Takes the same steps as real text: fill, split off the tag, inflect, lay out.
            // Russian makes the inflection work on letters of several bytes that may have been
            // cut.
            const std::string word = GrammarHelper::StripGrammarTag(Culture::Format(text, 1234, 0.5f), tag);
            label.SetText(GrammarHelper::GetAdjective(word, false, GrammarHelper::GetNounGender(tag), false));
            shown += label.LineCount() > 0;
        }
        // Damaged blocks may report errors, which are expected here and are cleared in each round.
        world.TakeErrors();
    }
    // Guards against a test that passes because nothing survived the damage: of at most 2000
    // texts, more than 100 must have reached the label.
    EXPECT_GT(shown, 100);
}
