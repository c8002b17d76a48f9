#pragma once

// For this frame: the knight's paths in green, those of the spawners in red, and the listeners' boxes.
void DrawMissionPaths();
