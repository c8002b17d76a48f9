/*
 * Follows the running game to its camera manager, giving null if either is absent.
 */
#include "game/presentation/rendering/MissionCamera.h"

#include "game/mission/host/Game.h"
#include "game/presentation/cameras/CameraManager.h"

Camera* MissionCamera() {
    const Game* game = Game::GetInstance();
    return game && game->m_CamMgr ? game->m_CamMgr->GetMainCamera() : nullptr;
}
