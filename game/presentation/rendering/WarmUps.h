#pragma once

// What the driver is to have drawn once before each part of the game is shown: the files in assets/warm-ups/.
// Each does one frame's share, and is true when nothing is left.
namespace WarmUps {

bool ForScreens();
bool ForFrontEnd();
bool ForMission();

}  // namespace WarmUps
