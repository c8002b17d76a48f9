#pragma once

#include "engine/core/Ref.h"
#include "game/mission/LevelManager.h"

class CameraManager;
class Player;
class ZRTutorial;

enum class EExitUIType { None, Resume, Restart, Revive, ExitToFE };

// The host of the running mission: the way to its walker, cameras and tutorial.
class Game : public Referable {
public:
    static Game* GetInstance() { return s_Instance; }  // none outside a mission

    ZRTutorial* GetActivetutorial() const { return m_activeTutorial; }
    void SetActiveTutorial(Ref<ZRTutorial> tutorial) { m_activeTutorial = tutorial; }
    LevelManager& GetLevelManager() { return m_LevelMgr; }
    void ExitUI(EExitUIType type) { m_exitUIType = type; }
    static Player* GetWalker() { return s_Instance ? s_Instance->m_Player.Get() : nullptr; }

    static inline Ref<Game> s_Instance;
    Ref<Player> m_Player;              // none before it is spawned
    int m_globalOutOfAmmoCounter = 0;  // how often a weapon ran dry in this mission
    Ref<CameraManager> m_CamMgr;
    LevelManager m_LevelMgr;
    Ref<ZRTutorial> m_activeTutorial;
    EExitUIType m_exitUIType = EExitUIType::None;  // what follows once the menu has closed
};
