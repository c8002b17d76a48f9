#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"
#include "game/foundation/diagnostics/ZRModuleLog.h"

// Waits for the part of the game that some stores deliver apart from it, and has it downloaded when it is missing.
class OBBManager final : public Component {
public:
    static void Describe(Fields<OBBManager>& f);

    void Begin();
    bool IsDone() const { return m_hasOBB; }

    void OnFirstFrame() override;
    void OnFrame(float dt) override;
    void OnApplicationResumed() override;

private:
    static Routine DownloadOBB();

    static inline const ZRModuleLog s_Log{"OBBManager"};

    Ref<SceneObject> m_LoadingOBBScreen;  // while it downloads

    bool m_hasAttemptedDownload = false;
    bool m_hasOBB = false;
};
