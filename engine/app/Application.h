#pragma once

#include <string>

// The game as a program: from its command line to its exit code. Classes and assets are added before it runs.
struct Application {
    std::string name;   // of the program, and of its data folder
    std::string title;  // of the window
    std::string firstScene;
    std::string crashFile;        // in the data folder: the trace of a crash, which the next start looks for
    std::string developerOption;  // of StartOptions; without it a player's terminal gets only warnings and errors

    int Run(int argc, char** argv) const;
};
