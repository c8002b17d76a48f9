#include "game/presentation/rendering/MissionCamera.h"

#include "engine/render/Camera.h"
#include "game/mission/Game.h"

Camera* MissionCamera() { return Game::GetInstance() ? Camera::Main() : nullptr; }
