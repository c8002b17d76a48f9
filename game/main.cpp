#include "engine/app/Application.h"
#include "game/GameClasses.h"

int main(int argc, char** argv) {
    RegisterGameClasses();
    return Application{.name = "knight", .title = "Iron Knight", .firstScene = "Preloader"}.Run(argc, argv);
}
