#include <malloc.h>

#include "engine/app/Application.h"
#include "game/GameClasses.h"

int main(int argc, char** argv) {
    // A software renderer frees and takes megabytes in every frame. Handing them back to the kernel each time would
    // make a frame three times as long.
    mallopt(M_TRIM_THRESHOLD, 256 << 20);
    mallopt(M_MMAP_THRESHOLD, 64 << 20);

    RegisterGameClasses();
    return Application{.name = "knight", .title = "Iron Knight", .firstScene = "FrontEnd"}.Run(argc, argv);
}
