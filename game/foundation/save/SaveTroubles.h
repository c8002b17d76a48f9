#pragma once

#include <optional>
#include <string>
#include <vector>

// Something that went wrong with a saved file, and that the player has to hear of.
struct SaveTrouble {
    enum class Kind {
        Unreadable,  // the file is there, but the system does not hand it over; nothing is saved over it
        NotSaved,
        KeptAside,  // nothing could be understood, so a new game begins
    };

    bool operator==(const SaveTrouble&) const = default;

    Kind kind;
    std::vector<std::string> paths;
};

// The troubles that wait to be told. Most arise before there is a screen to tell them on.
class SaveTroubles {
public:
    static void Report(SaveTrouble trouble);  // one that is waiting already is not told twice
    static std::optional<SaveTrouble> TakeNext();
};
