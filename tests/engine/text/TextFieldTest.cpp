/*
 * Plays touches, keys, typed text and input-method compositions into a text field and checks its
 * text, its label and what it reports when editing ends. The fixture loads one field holding "Iron
 * Duke" and collects each finished text in ended. Its helpers feed the input and then step the
 * world, since the field takes the input up as frames pass.
 */
#include "engine/text/TextField.h"

#include <gmock/gmock.h>

#include "engine/input/Input.h"
#include "engine/platform/Window.h"
#include "engine/text/TextLabel.h"
#include "tests/support/TestWorld.h"

class TextFieldTest : public testing::Test {
protected:
    TextFieldTest() {
        world.Load(R"(<object name="Canvas"><Canvas referenceHeight="0"/>
            <object name="Field" rect="bottom-left 0 0 200 50"><Image/>
                <TextField label="Text" placeholder="Hint" characterLimit="30" text="Iron Duke"/>
                <object name="Text" rect="fill"><TextLabel size="30"/></object>
                <object name="Hint" rect="fill"><TextLabel text="Name"/></object>
            </object></object>)");
        field = &world.Get<TextField>("Field");
        field->onEndEdit.Listen(*field, [this](const std::string& text) { ended.push_back(text); });
        world.Step();
    }

    // Each point lasts one frame, and the finger lifts after the last, so one point is a tap and
    // several are a drag.
    void Touch(std::initializer_list<Vec2> path) {
        for (const Vec2& point : path) {
            InputFeed::SetFinger(0, point);
            world.Step();
        }
        InputFeed::LiftFinger(0);
        world.Step();
    }
    void Press(Key key, Key modifier = Key::None) {
        if (modifier != Key::None) InputFeed::Set(modifier, true);
        InputFeed::Tap(key);
        // The modifier stays down through both frames and is let go only afterwards, so the key is
        // handled while it is held.
        world.Step(2);
        if (modifier != Key::None) InputFeed::Set(modifier, false);
        world.Step();
    }
    void Type(std::string text) {
        InputFeed::Type(std::move(text));
        world.Step();
    }
    // Turns a character index into a screen point through the label's current arrangement, so it
    // has to be asked again after the text has changed.
    Vec2 BeforeCharacter(int index) const {
        return field->Label()->GetRect().LocalToScreen({field->Label()->Arranged().CaretX(index), 0});
    }

    std::vector<std::string> ended;  // outlives the world, whose end ends an edit
    TestWorld world;
    TextField* field;
};

TEST_F(TextFieldTest, ATapPlacesTheCaretAndADragSelects) {
    Touch({BeforeCharacter(4)});
    Type("clad");
    EXPECT_EQ(field->Text(), "Ironclad Duke");
    world.Play(1);
    // Drags from 9 to 13, the end of "Ironclad Duke", so "Duke" is selected and replaced. The
    // typed tag has to show as plain characters.
    Touch({BeforeCharacter(9), BeforeCharacter(12), BeforeCharacter(13)});
    Type("<b>");
    EXPECT_EQ(field->Label()->ShownText(), "Ironclad <b>");

    Touch({{600, 400}});
    EXPECT_THAT(ended, testing::ElementsAre("Ironclad <b>"));
    EXPECT_FALSE(Input::IsEnteringText());
}

TEST_F(TextFieldTest, KeysEditWholeCharactersAndEscapeTakesItBack) {
    // Selected is not yet editing: Return begins it, with the whole text selected, so the first
    // typing replaces "Iron Duke".
    field->Select();
    Press(Key::Return);
    ASSERT_TRUE(field->IsEditing());
    Type("Жук 騎士");
    Press(Key::Backspace);
    Press(Key::Home);
    Press(Key::Right, Key::LeftShift);
    Press(Key::X, Key::LeftControl);
    Press(Key::End);
    Press(Key::V, Key::LeftControl);
    // Backspace took one whole letter of three bytes, and the cut first letter, two bytes long,
    // was put back at the end.
    EXPECT_EQ(field->Text(), "ук 騎Ж");
    Press(Key::Escape);
    EXPECT_THAT(ended, testing::ElementsAre("Iron Duke"));
}

TEST_F(TextFieldTest, ReturnEndsTheEditingAndDoesNotBeginItAgain) {
    field->BeginEditing();
    Press(Key::Delete);
    EXPECT_TRUE(field->Placeholder()->IsEnabled());
    // Return also begins editing on a selected field, so the press that ends it must not start it
    // again.
    Press(Key::Return);
    EXPECT_FALSE(field->IsEditing());
    EXPECT_THAT(ended, testing::ElementsAre(""));
}

TEST_F(TextFieldTest, ALongPasteIsCutToOneLineAndScrollsToTheCaret) {
    Window::Instance().SetClipboard("first line\r\nsecond line\x01 and the rest of it");
    field->BeginEditing();
    Press(Key::V, Key::LeftControl);
    // The line break becomes one blank, the control character is dropped, and the cut falls at the
    // limit of 30 characters.
    EXPECT_EQ(field->Text(), "first line second line and the");
    EXPECT_THAT(field->Label()->Text(), testing::EndsWith("and the"));
    EXPECT_LE(field->Label()->TextBounds().width, 200);
}

TEST_F(TextFieldTest, ACompositionIsShownButIsNoTextUntilItIsChosen) {
    field->BeginEditing();
    InputFeed::Compose("きし");
    // While a composition is open the key belongs to it, so the text underneath stays whole.
    Press(Key::Backspace);
    EXPECT_EQ(field->Label()->Text(), "きし");
    EXPECT_EQ(field->Text(), "Iron Duke");

    // Return, the emptied composition and the chosen text arrive in one frame. That Return
    // confirms the choice and must not end the editing.
    InputFeed::Tap(Key::Return);
    InputFeed::Compose("");
    Type("騎士");
    world.Step();
    EXPECT_EQ(field->Text(), "騎士");
    EXPECT_TRUE(field->IsEditing());
}
