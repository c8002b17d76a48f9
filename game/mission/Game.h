#pragma once

#include "engine/core/Ref.h"

class Player;
class ZRTutorial;

// The host of the running mission. Nothing starts one yet.
class Game : public Referable {
public:
    static Game* GetInstance() { return s_Instance; }  // none outside a mission

    ZRTutorial* GetActivetutorial() const { return m_activeTutorial; }
    void SetActiveTutorial(Ref<ZRTutorial> tutorial) { m_activeTutorial = tutorial; }

    static inline Ref<Game> s_Instance;
    Ref<Player> m_Player;  // none before it is spawned
    Ref<ZRTutorial> m_activeTutorial;
};
