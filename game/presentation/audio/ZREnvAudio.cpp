/*
 * A trigger sphere starts the sound when the main camera comes in and stops its loop when the
 * camera leaves. The trigger and playImmediately both go through Begin, which plays at once or
 * leaves awaitsPlayer set, so that OnFrame tries again. A loop is held in audioSrc until it is
 * stopped; a sound that does not loop is played again by OnFrame after random gaps.
 */
#include "game/presentation/audio/ZREnvAudio.h"

#include <utility>

#include "engine/audio/SoundSource.h"
#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/presentation/audio/AudioBankSetup.h"
#include "game/presentation/audio/ZRAudio.h"

namespace {
bool IsMainCamera(const Collider& collider) { return collider.Object().Tag() == "MainCamera"; }
}  // namespace

void ZREnvAudio::Describe(Fields<ZREnvAudio>& f) {
    f.Base<Component>();
    FIELD(envAudioID);
    FIELD(looping);
    FIELD(volume);
    FIELD(distance);
    FIELD(repeat);
    FIELD(minRepeatGap);
    FIELD(maxRepeatGap);
    FIELD(playImmediately);
}

void ZREnvAudio::OnCreated() {
    SphereCollider& trigger = Object().GetOrAdd<SphereCollider>();
    trigger.SetTrigger(true);
    // The radius is scaled along with the object, so the distance is divided by the scale: 40
    // metres at scale 2 give a radius of 20. At scale 0 the radius stays as it was.
    if (const float scale = std::abs(Object().LocalScale().x); scale > 0) trigger.SetRadius(distance / scale);
    Object().SetLayer(LayerHelper::GetIgnoreRaycastLayer());
    if (repeat && !looping) DrawGap();
}

void ZREnvAudio::OnFirstFrame() {
    if (playImmediately) Begin();
}

void ZREnvAudio::OnTriggerEntered(Collider& other) {
    if (IsMainCamera(other)) Begin();
}

void ZREnvAudio::OnTriggerLeft(Collider& other) {
    if (!IsMainCamera(other)) return;
    // Clearing audioSrc lets the next entry start a new loop, as Begin returns early while it is
    // set.
    ZRAudio::StopLoopingSound(std::exchange(audioSrc, nullptr));
    repeatActive = awaitsPlayer = false;
}

void ZREnvAudio::Begin() {
    awaitsPlayer = !ZRAudio::GetInstance();  // which a scene that is opened by itself gets later
    if (awaitsPlayer || audioSrc) return;    // a second loop could never be stopped
    AudioBankSetup::InitializeOn(Object());
    SoundSource* src = PlayOnce();
    if (!src) return;
    // The first repeat waits for what is left of the last gap drawn, since no gap is drawn here.
    repeatActive = repeat && !looping;
    if (!looping) return;
    src->maxDistance = distance;
    audioSrc = src;
}

void ZREnvAudio::OnFrame(float dt) {
    if (awaitsPlayer) Begin();
    if (!repeatActive) return;
    repeatTimer -= dt;
    if (repeatTimer > 0) return;
    PlayOnce();
    DrawGap();
}

SoundSource* ZREnvAudio::PlayOnce() { return ZRAudio::Play(envAudioID, Vec3(), volume, looping, &Object()); }

void ZREnvAudio::DrawGap() { repeatTimer = SharedRandom::Range(minRepeatGap, maxRepeatGap); }
