#pragma once

#include "engine/scene/Component.h"
#include "game/items/Forward.h"
#include "game/items/crafting/WargearAdvisor.h"

// The host of the game between missions: it brings up the saved game and the screens, and opens on "Home".
class FrontEnd final : public Component {
public:
    static void Describe(Fields<FrontEnd>& f);
    static FrontEnd* GetInstance() { return s_instance; }  // none in a mission

    // Shows the model of the knight's family, and has the player's dresser dress it.
    void ActivateKnight(std::shared_ptr<KnightState> knightState);

    void ExitFE();  // for the selected mission
    bool IsExitRequested() const { return m_exitRequested; }
    WargearAdvisor& GetWargearAdvisor() { return m_wargearAdvisor; }

    void OnCreated() override;
    void OnFrame(float dt) override;
    void OnDestroyed() override;

    Ref<Camera> m_FE3DCamera;
    Ref<SceneObject> m_KnightRoot;  // a model for each family
    Ref<SceneObject> m_VezidIverodRoot;
    Ref<SceneObject> m_OstrevanKnightRoot;
    Ref<SceneObject> m_VardrethKnightRoot;

private:
    Routine Open();

    static inline Ref<FrontEnd> s_instance;
    bool m_exitRequested = false;
    bool m_opened = false;
    WargearAdvisor m_wargearAdvisor;
};
