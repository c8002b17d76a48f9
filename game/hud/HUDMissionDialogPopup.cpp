/*
 * Takes one message through sliding in, waiting and sliding out. Show fills the popup and starts
 * it, OnFrame moves the state on when a clip ends or the timer runs out, and Enter does the work
 * that each new state needs once. The timer counts only while waiting, which is also when the text
 * is revealed. m_holdsVolumesDown records that this popup has lowered the other sound and still
 * has to give it back.
 */
#include "game/hud/HUDMissionDialogPopup.h"

#include <fmt/format.h>

#include "engine/animation/ClipPlayer.h"
#include "engine/audio/SoundSource.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/mission/host/Game.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/audio/ZRMusic.h"
#include "game/shell/widgets/UICharacterPortraits.h"

namespace hud_dialog_popup {
namespace {

constexpr float k_audioFadeRate = 3;      // volume per second
constexpr float k_musicFadeDownRate = 2;  // volume per second
constexpr float k_musicFadeUpRate = 1;    // volume per second
constexpr float k_audioListenerDecreaseVol = 0.3f;
constexpr float k_musicDecreaseVolFactor = 0.2f;
constexpr float kOneFrame = 0.01f;  // seconds

}  // namespace
}  // namespace hud_dialog_popup

void HUDMissionDialogPopup::Describe(Fields<HUDMissionDialogPopup>& f) {
    f.Base<Component>();
    FIELD(m_image).Required();
    FIELD(m_text).Required();
    FIELD(m_characterName);
    FIELD(m_anim).Required();
    FIELD(m_inClip);
    FIELD(m_outClip);
    FIELD(m_colorableImages).Required();
    FIELD(m_hostileColor);
    FIELD(m_friendlyColor);
    FIELD(m_useLongCharacterName);
    FIELD(m_revealRate);
}

void HUDMissionDialogPopup::OnCreated() {
    // A copy of its own keeps the noise values that OnFrame writes away from other users of the
    // material.
    if (m_image->GetMaterial()) m_image->SetMaterial(m_image->GetMaterial()->Copy());
}

void HUDMissionDialogPopup::Show(const Message& message) {
    m_useRealTime = message.useRealTime;
    m_bVOWaitForAnimOut = message.voWaitsForAnimOut;
    // A message without a set duration is not the last, so the volumes stay down when it leaves,
    // unless Clear marks it as final.
    m_bFinalDialog = message.duration != k_durationCheck;
    m_timer = message.duration;
    ChooseVoiceOver(message);

    m_text->SetText(GameText::ReplaceTokens(GameText::Get(message.textID, true)));
    m_text->SetVisibleCharacters(0);
    m_text->SetEnabled(true);
    // Counted only after the tokens are replaced and the text is set, since the reveal works in
    // shares of this number.
    m_totalChars = m_text->CharacterCount();
    m_revealTimer = 0;
    m_image->SetSprite(message.portrait);
    ShowSpeaker(message.portrait.get());

    // A popup that is sliding in or waiting stays in place, and the new message takes over with
    // its own voice.
    if (m_state == EState::AnimOut || m_state == EState::Idle)
        Enter(EState::AnimIn);
    else
        PlayAudio();
}

void HUDMissionDialogPopup::ChooseVoiceOver(const Message& message) {
    const Game* game = Game::GetInstance();
    if (game && game->GetAudioBankVO()) {
        const GameDataLevel* level = GameData::GetInstance().GetSelectedLevel();
        // A level ID of A1 and a text ID of HELLO give VO_A1_HELLO.
        if (level && !level->GetID().empty()) m_audioID = fmt::format("VO_{}_{}", level->GetID(), message.textID);
        m_audioIsVO = true;
        return;
    }
    // Without the voice bank the message has to name one itself. Outside a game it needs a text ID
    // as well.
    m_audioIsVO = !message.audioBank.empty() && (game || !message.textID.empty());
    if (m_audioIsVO) m_audioID = fmt::format("{}_{}", message.audioBank, message.textID);
}

void HUDMissionDialogPopup::ShowSpeaker(const Sprite* portrait) {
    // Hostile is the default, so a message without a portrait gets that tint too.
    const bool friendly = portrait && portrait->AssetName().find("Friendly") != std::string::npos;
    const Color tint = friendly ? m_friendlyColor : m_hostileColor;
    for (Image* image : m_colorableImages) image->SetColor(tint);
    m_image->SetEnabled(portrait != nullptr);
    if (!m_characterName) return;

    const UICharacterPortrait* speaker =
        portrait ? UICharacterPortraits::GetInstance().FindBySpriteName(portrait->AssetName()) : nullptr;
    m_characterName->Object().Parent()->SetActive(speaker != nullptr);
    // The name starts unseen, and UpdateWaiting raises its alpha along with the text.
    m_characterName->SetColor(tint.WithAlpha(0));
    if (!speaker) return m_characterName->SetText("");
    const std::string& nameID = m_useLongCharacterName ? speaker->m_nameStringID : speaker->m_shortNameID;
    m_characterName->SetText(GameText::Get(nameID));
}

void HUDMissionDialogPopup::Clear(bool isFinal) {
    // It must be above 0, because UpdateWaiting takes a timer of 0 as one that never ends. A popup
    // still sliding in finishes that first, since the timer does not run until it waits.
    m_timer = hud_dialog_popup::kOneFrame;
    m_bFinalDialog = isFinal;
}

void HUDMissionDialogPopup::Reset() {
    if (m_holdsVolumesDown) RestoreVolumes();
    m_state = EState::Idle;
    m_timer = m_revealTimer = 0;
    m_bVOPlaying = m_bVOFading = false;
    m_image->SetSprite(nullptr);
    m_text->SetText("");
    Object().SetActive(false);
}

void HUDMissionDialogPopup::Enter(EState state) {
    m_state = state;
    switch (state) {
    case EState::AnimIn:
        Object().SetActive(true);
        m_anim->Restart(m_inClip);
        // Sampling at once puts the popup at the start of the clip, so it does not show for a
        // frame in the pose where it last slid out.
        m_anim->Sample();
        // LowerVolumes sets this flag, so clearing it here lets the volumes be lowered once in
        // each slide in.
        m_bMusicDecreasingOrMin = false;
        m_characterNameAlpha = 0;
        break;
    case EState::Waiting: PlayAudio(); break;
    case EState::AnimOut:
        m_anim->Play(m_outClip);
        FadeVOAudio();
        break;
    case EState::Idle:
        if (m_bFinalDialog && m_holdsVolumesDown) RestoreVolumes();  // a duel holds the music down too
        Object().SetActive(false);
        break;
    }
}

void HUDMissionDialogPopup::OnFrame(float dt) {
    switch (m_state) {
    case EState::AnimIn:
        if (m_audioIsVO && !m_bMusicDecreasingOrMin) LowerVolumes();
        if (!m_anim->IsPlaying()) Enter(EState::Waiting);
        break;
    case EState::Waiting: UpdateWaiting(m_useRealTime ? RealTime::deltaTime() : dt); break;
    case EState::AnimOut:
        // Idle switches off the object that carries the sound source, so it has to wait for the
        // voice to fade as well as for the clip.
        if (!m_anim->IsPlaying() && !m_bVOFading) Enter(EState::Idle);
        break;
    case EState::Idle: break;
    }
    UpdateVOFade();
    if (Material* noise = m_image->GetMaterial().get())
        noise->SetVector("_NoiseOfsAndScale", {2, 3, SharedRandom::Value(), SharedRandom::Value()});
}

void HUDMissionDialogPopup::UpdateWaiting(float dt) {
    // The rate is a share of the whole text per second, so long and short texts take equally long:
    // two seconds at 0.5.
    m_revealTimer = Math::Clamp01(m_revealTimer + dt * m_revealRate);
    m_text->SetVisibleCharacters(static_cast<int>(m_totalChars * m_revealTimer));
    // The name is fully visible once half the text is. Keeping the larger value stops it from
    // fading in again when a new message restarts the reveal.
    m_characterNameAlpha = std::max(m_characterNameAlpha, Math::Clamp01(2 * m_revealTimer));
    if (m_characterName) m_characterName->SetAlpha(m_characterNameAlpha);
    // A message without a running timer stays until Clear sets one.
    if (m_timer <= 0) return;

    m_timer = std::max(m_timer - dt, 0.f);
    // A voice that has come to its end gives the volumes back while the text still stands. With
    // m_bVOWaitForAnimOut set, that is left to Idle.
    if (!m_bVOWaitForAnimOut && m_bVOPlaying && !m_bVOFading && !m_audioSrc->IsPlaying()) {
        RestoreVolumes();
        m_bVOPlaying = false;
    }
    // The comparison with 0 is exact because the line that counts down stops at precisely that
    // value.
    if (m_timer == 0) Enter(EState::AnimOut);
}

void HUDMissionDialogPopup::PlayAudio() {
    // Messages without a voice, or with voices turned down to 0, get a short interface sound
    // instead.
    if (!m_audioIsVO || GameData::GetInstance().GetSettings().VOVolume <= 0) return ZRAudio::Play2D("UI_Terminal");
    m_audioSrc = &Object().GetOrAdd<SoundSource>();
    ZRAudio::PlayOnAudioSource(m_audioSrc, m_audioID);
    m_bVOPlaying = true;
    m_bVOFading = false;
}

void HUDMissionDialogPopup::FadeVOAudio() {
    if (m_audioSrc && m_audioSrc->IsPlaying()) m_bVOFading = true;
}

void HUDMissionDialogPopup::UpdateVOFade() {
    if (!m_bVOFading) return;
    float& volume = m_audioSrc->volume;
    // It runs on real time whatever clock the message uses. From a volume of 1 the voice is silent
    // after a third of a second.
    volume = std::max(volume - hud_dialog_popup::k_audioFadeRate * RealTime::deltaTime(), 0.f);
    m_bVOFading = volume > 0;
}

void HUDMissionDialogPopup::LowerVolumes() {
    using namespace hud_dialog_popup;
    m_bMusicDecreasingOrMin = m_holdsVolumesDown = true;
    if (ZRAudio* audio = ZRAudio::GetInstance()) audio->DecreaseListenerVolume(k_audioListenerDecreaseVol);
    // The target is a share of the stored volume, to which RestoreVolumes later returns: a stored
    // 0.8 is lowered to 0.16.
    if (ZRMusic* music = ZRMusic::GetInstance(); music && music->IsMusicPlaying())
        music->DecreaseVolume(music->GetStoredVolume() * k_musicDecreaseVolFactor, k_musicFadeDownRate);
}

void HUDMissionDialogPopup::RestoreVolumes() {
    m_holdsVolumesDown = false;
    if (ZRAudio* audio = ZRAudio::GetInstance()) audio->IncreaseListenerVolume(1);
    if (ZRMusic* music = ZRMusic::GetInstance(); music && music->IsMusicPlaying())
        music->IncreaseVolume(music->GetStoredVolume(), hud_dialog_popup::k_musicFadeUpRate);
}

void HUDMissionDialogPopupAdjuster::Describe(Fields<HUDMissionDialogPopupAdjuster>& f) {
    f.Base<Component>();
    FIELD(m_line1).Required();
    FIELD(m_line2).Required();
    FIELD(m_dialogueBox).Required();
    OPERATION(SetDialogueOn);
}

// The box is switched on or off, while the two lines only change their width.
void HUDMissionDialogPopupAdjuster::SetDialogueOn(bool on) {
    constexpr float kOpenWidth = 600, kClosedWidth = 100;  // canvas units
    m_dialogueBox->SetActive(on);
    for (UIRect* line : {m_line1, m_line2}) line->SetSize(Axis::Horizontal, on ? kOpenWidth : kClosedWidth);
}
