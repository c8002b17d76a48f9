#pragma once

class TutorialHUD;

// Shows the controls before a fight to whoever has learnt them with a stylus and now plays without, or the other way
// round.
class ControlsReminder {
public:
    bool Process(TutorialHUD* overlay);  // in every frame until it says that the fight may begin

private:
    enum class Kind { None, Pencil, Touch };

    static Kind Needed();
    void Show(TutorialHUD* overlay, Kind kind);

    Kind m_shown = Kind::None;
    double m_shownSince = 0;  // real seconds since the start
};
