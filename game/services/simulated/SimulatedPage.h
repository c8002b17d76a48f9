#pragma once

#include <functional>
#include <string>

#include "engine/scene/Component.h"
#include "game/services/simulated/SimulatedPageRow.h"

class TextLabel;
class UINavButton;

// What a simulated service shows in place of a page of its own. It says that it is simulated, lies over everything,
// needs no camera, and takes all input, the back key too.
class SimulatedPage final : public Component {
public:
    struct Choice {
        std::string caption;  // without one there is no such button
        std::function<void()> onChosen;
    };
    struct Contents {
        std::string title;
        std::string message;
        std::string notice;  // one plain line; empty for "This is simulated: nothing leaves your machine."
        Choice main;         // the amber button
        Choice other;
        Choice back;  // keys and pads begin on it, and the back key presses it. Every page has one
    };

    static constexpr int kStepOrder = -200;  // before whatever else asks for the back key

    static void Describe(Fields<SimulatedPage>& f);
    // The texts are ready to be read. Any choice closes the page, and is then called.
    static SimulatedPage& Open(Contents contents);

    SceneObject& Body() const { return *m_body; }  // a column, for whatever else it shows under the message
    // A line of the list under the message, which scrolls.
    SimulatedPageRow& AddRow(const SimulatedPageRow::Contents& contents);
    void ChooseMain() { Choose(m_contents.main); }
    void ChooseOther() { Choose(m_contents.other); }
    void ChooseBack() { Choose(m_contents.back); }

    void OnFrame(float dt) override;

private:
    void SetUp(Contents contents);
    void Choose(const Choice& choice);

    Ref<TextLabel> m_title, m_message, m_notice;
    Ref<SceneObject> m_body;
    Ref<SceneObject> m_list;  // hidden until it has a row
    Ref<SceneObject> m_rows;
    Ref<UINavButton> m_mainButton, m_otherButton, m_backButton;

    Contents m_contents;
    Ref<SimulatedPage> m_above;  // opened later, and answers the back key before this one
};
