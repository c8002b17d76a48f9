#pragma once

class Camera;

// The main camera of the running mission's camera manager; none outside a mission.
Camera* MissionCamera();
