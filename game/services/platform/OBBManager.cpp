#include "game/services/platform/OBBManager.h"

#include "engine/app/Engine.h"
#include "engine/data/Fields.h"
#include "game/foundation/runtime/DeviceBridges.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/services/platform/PlatformServices.h"

void OBBManager::Describe(Fields<OBBManager>& f) {
    f.Base<Component>();
    FIELD(m_LoadingOBBScreen);
}

void OBBManager::OnFirstFrame() { DeviceUtils::EnableImmersiveMode(); }

void OBBManager::OnApplicationResumed() {
    DeviceUtils::EnableImmersiveMode();
    if (m_hasAttemptedDownload) Begin();
}

void OBBManager::Begin() {
    s_Log.Write("Begin OBBManager");
    if (!ZRDownloadOBB::ExpansionStorageAvailable()) return Engine::Instance().Quit();
    s_Log.Write("Expansion ok");
    if (!ZRDownloadOBB::ShouldTriggerDownload()) {
        s_Log.Write("setting hadOBB to tru");
        m_hasOBB = true;
        return;
    }
    s_Log.Write("Trigger Download");
    m_hasAttemptedDownload = true;
    SceneUtil::SetActive(m_LoadingOBBScreen, true);
    StartRoutine(DownloadOBB());
}

Routine OBBManager::DownloadOBB() {
    co_await Wait::Seconds(1);
    ZRDownloadOBB::DownloadOBB();
    co_await Wait::NextFrame();
}

// The settings are part of this game's own files, so they can always be loaded.
void OBBManager::OnFrame(float) { m_hasOBB |= m_hasAttemptedDownload; }
