#include <gmock/gmock.h>

#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/core/Time.h"
#include "engine/text/Font.h"
#include "game/foundation/text/GameText.h"
#include "game/foundation/text/LocalisationSettings.h"
#include "game/foundation/text/ZRStyledText.h"
#include "game/foundation/text/ZRTextCycler.h"
#include "game/foundation/text/ZRTextModifierGroup.h"
#include "game/foundation/text/ZRTextStringID.h"
#include "game/foundation/text/ZRTextStyleManager.h"
#include "tests/support/TestWorld.h"

TEST(StyledText, ANewLanguageChangesWordsAndFontsAndLetsTheOldFontGo) {
    TestWorld world;
    GameText::Initialise();
    // The group moves under the screen manager, and Load wants a root that stays.
    world.Load(R"(<object name="Stage"/><object name="Screens"><ZRUIScreenGroup/>
        <object name="Shown"><ZRStyledText m_textStyle="styles/Heading"/>
            <ZRTextStringID m_textBlock="TextBlock_Main" m_stringID="STR_BACK"/></object>
        <object name="Hidden"><ZRStyledText m_textStyle="styles/Heading"/>
            <ZRTextStringID m_textBlock="TextBlock_Main" m_stringID="STR_BACK"/></object>
        <object name="Off"><ZRStyledText text="own"/><ZRTextStringID enabled="false"/></object>
    </object>)");
    ZRStyledText& shown = world.Get<ZRStyledText>("Shown");
    ZRStyledText& hidden = world.Get<ZRStyledText>("Hidden");
    hidden.Object().SetActive(false);
    const std::weak_ptr<Font> latin = shown.GetFont();

    GameText::SetLanguage(ZRLanguage::ja_JP);
    EXPECT_EQ(shown.Text(), "戻る");
    EXPECT_EQ(hidden.GetFont()->AssetName(), "SansHeavy_Japanese");
    EXPECT_TRUE(latin.expired());
    EXPECT_EQ(world.Get<ZRStyledText>("Off").Text(), "own");
    EXPECT_EQ(hidden.Text(), "Back");
    hidden.Object().SetActive(true);
    EXPECT_EQ(hidden.Text(), "戻る");
}

TEST(StyledText, ASceneSwitchesOnlyItsOwnStylesAndRestylesOnlyWhenAsked) {
    TestWorld world;
    GameText::Initialise();
    world.Load(R"(<object name="Styles"><ZRTextStyleManager m_AllStyles="styles/Heading"/></object>
        <object name="Screens"><ZRUIScreenGroup/>
          <object name="Title"><ZRStyledText m_textStyle="styles/Heading"/></object>
          <object name="Body"><ZRStyledText m_textStyle="styles/Body"/></object>
        </object>)");
    const auto fontOf = [&](const char* label) { return world.Get<ZRStyledText>(label).GetFont()->AssetName(); };
    const std::string title = fontOf("Title"), body = fontOf("Body");
    ASSERT_TRUE(ZRTextStyleManager::s_instance);

    ZRTextStyleManager::s_instance->SelectFontSet(EZRFontSet::Korean, false);
    EXPECT_EQ(fontOf("Title"), title);
    ZRTextStyleManager::s_instance->SelectFontSet(EZRFontSet::Japanese, true);
    EXPECT_EQ(fontOf("Title"), "SansHeavy_Japanese");
    EXPECT_EQ(fontOf("Body"), body);
}

class NarrowStyleTest : public testing::Test {
protected:
    NarrowStyleTest() {
        world.AddFile("fonts/LatinOnly.font",
                      R"(<font><face file="truetype/roboto/unhinted/RobotoCondensed-Bold.ttf"/></font>)");
        world.AddFile("text/Narrow.asset", R"(<ZRTextStyle>
            <m_styleDefs><item m_fontName="LatinOnly" m_size="50"/><item m_fontSet="Japanese" m_fontName="Lost"/></m_styleDefs>
            <m_styleColors><item m_name="Red" m_col="#ff0000"/></m_styleColors></ZRTextStyle>)");
        world.Load(
            R"(<object name="Label"><ZRStyledText m_textStyle="Narrow" m_fallbackFont="Sans" text="騎士" size="20"
                                                         m_useStyleSize="false" m_styleColorIdx="0"/></object>)");
        label = &world.Get<ZRStyledText>("Label");
    }

    TestWorld world;
    ZRStyledText* label;
};

TEST_F(NarrowStyleTest, TheFallbackFontHoldsExactlyWhileTheTextNeedsIt) {
    EXPECT_EQ(label->GetFont()->AssetName(), "Sans");
    for (const bool force : {false, true}) {
        for (const auto& [text, font] : {std::pair{"Knight", "LatinOnly"}, {"騎士", "Sans"}, {"기사", "Sans"}}) {
            label->SetText(text);
            label->ApplyStyle(force);
            EXPECT_EQ(label->GetFont()->AssetName(), font) << text;
        }
    }
    EXPECT_THAT(world.TakeWarnings(), testing::Contains("Text has unsupported chars! Using fallback font!"));
}

TEST_F(NarrowStyleTest, ADefinitionIsAppliedOnceUnlessASettingChanges) {
    EXPECT_EQ(label->GetColor(), (Color{1, 0, 0}));
    EXPECT_EQ(label->FontSize(), 20);
    label->SetColor(Color::Black());
    label->ApplyStyle();
    label->SetStyleColorIndex(0);
    EXPECT_EQ(label->GetColor(), Color::Black());
    label->SetStyleColorIndex(5);
    EXPECT_EQ(label->GetColor(), Color::White());
    label->SetUseStyleScale(true);
    EXPECT_EQ(label->FontSize(), 50);
}

TEST_F(NarrowStyleTest, AMissingDefinitionIsTheFirstAndAMissingFontLeavesTheLabelsOwn) {
    label->SetText("Knight");
    label->TextStyle()->SelectFontSet(EZRFontSet::Korean);
    EXPECT_EQ(label->TextStyle()->GetActiveFont()->AssetName(), "LatinOnly");
    label->TextStyle()->SelectFontSet(EZRFontSet::Japanese);
    label->ApplyStyle();
    EXPECT_EQ(label->GetFont()->AssetName(), "LatinOnly");
    EXPECT_THAT(world.TakeErrors(), testing::ElementsAre("Unable to load font resource: Lost"));
}

TEST(StyledText, ACyclerFadesThroughItsTextsWhilePaused) {
    TestWorld world;
    world.Load(R"(<object name="Tip"><ZRStyledText/><ZRTextCycler m_strings="a b"/></object>)");
    Time::SetScale(0);
    const ZRStyledText& label = world.Get<ZRStyledText>("Tip");
    const std::tuple<int, const char*, float> afterFrames[] = {{0, "a", 0},     {6, "a", 0.4f},  {60, "a", 1},
                                                               {78, "a", 0.4f}, {12, "b", 0.4f}, {150, "a", 0.4f}};
    for (const auto& [frames, text, alpha] : afterFrames) {
        world.Step(frames);
        EXPECT_EQ(label.Text(), text);
        EXPECT_NEAR(label.GetColor().a, alpha, 0.08);
    }

    ZRTextCycler& cycler = world.Get<ZRTextCycler>("Tip");
    cycler.ClearStrings();
    EXPECT_EQ(label.Text(), "");
    cycler.AddString("only");
    world.Step();
    EXPECT_EQ(label.GetColor().a, 1);
}

TEST(StyledText, PicturesAndFontsAreChosenByLanguage) {
    TestWorld world;
    GameText::Initialise();
    GameText::SetLanguage(ZRLanguage::ko_KR);
    world.Load(R"(<object name="Logo"><Image/>
        <ZRLanguageImageSelector><localisedImages><item lang="ja_JP" image="TextSprites#0"/><item lang="ko_KR" image="TextSprites#1"/>
        </localisedImages></ZRLanguageImageSelector>
        <ZRTextModifierGroup><m_fontList><item m_font="Sans"/><item m_font="Sans_Korean" m_language="ko_KR" m_sizeMultiplier="2"/>
        </m_fontList></ZRTextModifierGroup></object>)");
    world.Step();
    EXPECT_EQ(world.Get<Image>("Logo").GetSprite(), Assets::Load<Sprite>("TextSprites#1"));
    float size = 0;
    EXPECT_EQ(world.Get<ZRTextModifierGroup>("Logo").GetCurrentLanguageFont(size)->AssetName(), "Sans_Korean");
    EXPECT_EQ(size, 2);
    GameText::SetLanguage(ZRLanguage::fr_FR);
    ZRTextModifierGroup::RefreshAll();
    EXPECT_EQ(world.Get<ZRTextModifierGroup>("Logo").GetCurrentLanguageFont(size)->AssetName(), "Sans");
}

TEST(StyledText, AnAtlasReferenceNamesACharsetAndAFont) {
    TestWorld world;
    const auto read = [](std::string_view reference) {
        const ZR::AtlasCreationSetting setting(reference);
        return std::tuple(setting.Charset, setting.Shared, setting.ZRFont);
    };
    EXPECT_THAT(read("Japanese (shared)"), testing::FieldsAre(EZRFontSet::Japanese, true, ""));
    EXPECT_THAT(read("Cyrillic (Sans)"), testing::FieldsAre(EZRFontSet::Cyrillic, false, "Sans"));
    EXPECT_THAT(read("Korean"), testing::FieldsAre(EZRFontSet::Latin, false, ""));
    EXPECT_THAT(world.TakeErrors(), testing::ElementsAre("invalid atlas reference: Korean"));
}
