#include "engine/app/Engine.h"
#include "engine/scene/Scenes.h"
#include "game/GameClasses.h"

int main() {
    RegisterGameClasses();
    Engine engine;
    Scenes::Load("Sample");
    engine.Run();
}
