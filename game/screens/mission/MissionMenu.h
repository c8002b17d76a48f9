#pragma once

#include <string>
#include <string_view>

#include "game/ui/screens/UIScreen.h"

class TextLabel;

// A screen that lies over a stopped mission: the ways out of it, and a table of figures.
class MissionMenu : public UIScreen {
public:
    static void Describe(Fields<MissionMenu>& f);

    void ResumeButtonPressed();
    void RestartButtonPressed();  // if the knight is fit for it
    void LeaveButtonPressed();

    void Enter() override;

protected:
    virtual void Fill() {}
    void SetLine(const std::string& text) const;
    void AddFigure(std::string_view nameID, const std::string& value) const;
    void AddFigure(std::string_view nameID, int value) const;
    static void AddFigure(TextLabel* names, TextLabel* values, std::string_view nameID, const std::string& value);

private:
    Ref<TextLabel> m_line;
    Ref<TextLabel> m_figureNames;  // these two stand side by side
    Ref<TextLabel> m_figureValues;
};
