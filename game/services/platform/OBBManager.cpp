/*
 * Gets the expansion data in place and sets m_hasOBB once it is there. Begin quits the game
 * without expansion storage, finishes at once when no download is needed, and otherwise starts
 * one; OnFrame then tries to load the settings every frame until they appear.
 */
#include "game/services/platform/OBBManager.h"

#include "engine/app/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/data/Fields.h"
#include "game/foundation/data/ZRSettings.h"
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
    // Only after a download was attempted: the resume then checks again, and starts another if one
    // is still called for.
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
    // Begin has already switched the loading screen on, so it is active for a second before the
    // download is asked for.
    co_await Wait::Seconds(1);
    ZRDownloadOBB::DownloadOBB();
    co_await Wait::NextFrame();
}

// The settings are among what is downloaded, so the rest is there once they are.
void OBBManager::OnFrame(float) {
    if (m_hasOBB || !m_hasAttemptedDownload) return;
    m_hasOBB = Assets::Load<ZRSettings>(ZRSettings::k_strZRSettingsAssetName) != nullptr;
    if (!m_hasOBB) s_Log.Write("ZR SETTINGS UNAVAILABLE");
}
