#include "game/mission/host/Game.h"

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "game/gamedata/hub/GameData.h"
#include "game/mission/host/LevelManager.h"
#include "game/player/Player.h"
#include "game/presentation/cameras/CameraManager.h"

namespace GameSource {

// What one load of a mission's scene hands to the next.
struct Flow {
    bool s_isLevelLoading = false;
};

}  // namespace GameSource

void Game::Describe(Fields<Game>& f) {
    f.Base<Component>();
    FIELD(m_LevelIdForTesting);
    FIELD(m_ChallengeIdForTesting);
    FIELD(m_CamMgr);
    FIELD(m_iInitDelay);
}

Game::Game() = default;
Game::~Game() = default;

bool Game::IsLevelLoading() { return PerRun<GameSource::Flow>().s_isLevelLoading; }
void Game::SetLevelLoading(bool loading) { PerRun<GameSource::Flow>().s_isLevelLoading = loading; }
bool Game::IsInMultiplayer() { return GameData::GetInstance().IsMultiplayerActive(); }
bool Game::IsInMeleeMode() const { return m_Player && m_Player->IsInMeleeMode(); }
float Game::GetMultiplayerEasyModeDamageScale() const { return c_mpTutorialEasyModeDmgScale; }
void Game::OnWeaponOutOfAmmo(SelectedWeaponType) { ++m_globalOutOfAmmoCounter; }
void Game::PauseButtonPressed() {}
void Game::ExitUI(EExitUIType type) { m_eExitUIType = type; }
void Game::OnCreated() { s_Instance = this; }
void Game::OnFrame(float) {}
void Game::OnApplicationPaused() {}
void Game::OnDestroyed() {}
