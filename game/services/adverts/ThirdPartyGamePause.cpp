/*
 * Stops the game by switching off cameras, setting the time scale to 0 and silencing sound, and
 * undoes this on resume. Pause stores the cameras and the scale that resume needs, and m_isFrozen
 * keeps the two from running out of turn. Each signal goes out last, when its change is complete.
 */
#include "game/services/adverts/ThirdPartyGamePause.h"

#include <utility>

#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/mission/host/Game.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/audio/ZRMusic.h"

void ThirdPartyGamePause::Describe(Fields<ThirdPartyGamePause>& f) { f.Base<Component>(); }

void ThirdPartyGamePause::OnCreated() {
    if (!s_instance) s_instance = this;
}

void ThirdPartyGamePause::PauseGameContext() {
    // A second pause must not get past here, or it would store 0 as the scale to return to.
    if (std::exchange(m_isFrozen, true)) return;
    m_cameras.clear();
    for (Camera* camera : Camera::All()) {
        camera->SetEnabled(false);
        m_cameras.emplace_back(camera);
    }
    m_timeScaleBefore = Time::Scale();
    Time::SetScale(0);
    ZRAudio::SetMasterVolume(0);
    ZRAudio::MuteSoundEffects(true);
    ZRMusic::SetMasterVolume(0);
    OnPauseGameContext.Emit();
}

void ThirdPartyGamePause::ResumeGameContext() {
    if (!std::exchange(m_isFrozen, false)) return;
    // A camera may have been destroyed in the meantime, which leaves its Ref empty.
    for (Camera* camera : std::exchange(m_cameras, {}))
        if (camera) camera->SetEnabled(true);
    Time::SetScale(TimeScaleAfter(m_timeScaleBefore));
    const GameDataSettings& settings = GameData::GetInstance().GetSettings();
    // Volumes come from the settings and not from a stored value, so a change made while frozen
    // takes effect.
    ZRAudio::SetMasterVolume(settings.SfxVolume);
    ZRAudio::MuteSoundEffects(false);
    ZRMusic::SetMasterVolume(settings.MusicVolume);
    OnResumeGameContext.Emit();
}

// Behind the failure screen, say, time stood still before the advert too. And whoever has set a scale since, meant it.
float ThirdPartyGamePause::TimeScaleAfter(float scaleBefore) {
    const Game* mission = Game::GetInstance();
    if (mission && (mission->GetState() == Game::EState::PreMission || mission->GetState() == Game::EState::Paused))
        return 0;
    // With 1 before the pause, a scale that is still 0 becomes 1, while 0.5 set in between stays
    // 0.5.
    return Time::Scale() == 0 ? scaleBefore : Time::Scale();
}
