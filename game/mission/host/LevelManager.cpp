#include "game/mission/host/LevelManager.h"

#include "game/player/Player.h"

LevelManager::LevelManager(Player& player) : m_Player(&player) {}
void LevelManager::Process(float) {}
void LevelManager::CheckpointReached() {}
void LevelManager::OnProcessCommand(SceneObject*, const WaypointCommand*) {}
void LevelManager::EndLevel(float) { m_bLevelEnding = true; }
void LevelManager::ObjectiveFailed(const std::string&) { m_bLevelEnding = true; }
void LevelManager::LevelSucceeded() { m_bLevelEnding = true; }
