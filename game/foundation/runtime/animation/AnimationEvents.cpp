/*
 * Components whose operations are called by name from animation clips. One shows effects, triggers
 * scenery, plays sounds or starts a launcher's targeting, picking the target from its own lists by
 * the event's number. The others switch between two sets of objects, pass the end of a clip on to
 * a callback, and redraw animated images on an event or in each frame.
 */
#include "game/foundation/runtime/animation/AnimationEvents.h"

#include <fmt/format.h>

#include <utility>

#include "engine/data/Fields.h"
#include "game/combat/scenery/AttackableSceneryItem.h"
#include "game/enemies/NPCMissileLauncher.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/runtime/animation/AnimUtil.h"
#include "game/presentation/audio/ZRAudio.h"

void ZRAnimationEventTrigger::Describe(Fields<ZRAnimationEventTrigger>& f) {
    f.Base<Component>();
    FIELD(m_VFX);
    FIELD(m_destructibles);
    FIELD(m_SFX);
    OPERATION(ActivateVFX);
    OPERATION(TriggerDestructable);
    OPERATION(DestroyMe);
    OPERATION(AnimEventAudio);
    OPERATION(WeaponFire);
}

// Looked up once, at creation. A launcher added below later is not noticed, and without one
// WeaponFire does nothing.
void ZRAnimationEventTrigger::OnCreated() { m_Carapace = Object().GetBelow<NPCMissileLauncher>(); }

bool ZRAnimationEventTrigger::HasEntry(const char* list, size_t size, int index) const {
    // With a size of 3, entries 0 to 2 pass. Anything else is logged with the place where the
    // object was authored, and the event is dropped.
    if (index >= 0 && static_cast<size_t>(index) < size) return true;
    Log::Slip(Object().AuthoredAt(), fmt::format("a clip asks for entry {} of {}, which has {}", index, list, size));
    return false;
}

void ZRAnimationEventTrigger::ActivateVFX(int vfx) {
    if (HasEntry("m_VFX", m_VFX.size(), vfx)) SceneUtil::SetActive(m_VFX[vfx], true);
}

void ZRAnimationEventTrigger::TriggerDestructable(int i) {
    // HasEntry must come first, since it guards the index. An entry left empty is passed over
    // without a log line.
    if (!HasEntry("m_destructibles", m_destructibles.size(), i) || !m_destructibles[i]) return;
    if (auto* prop = m_destructibles[i]->Get<AttackableSceneryItem>()) prop->Trigger(nullptr);
}

void ZRAnimationEventTrigger::DestroyMe() { Object().Destroy(); }

void ZRAnimationEventTrigger::AnimEventAudio(int i) {
    if (HasEntry("m_SFX", m_SFX.size(), i))
        ZRAudio::Play(m_SFX[i].ID, Vec3(), m_SFX[i].Volume, false, m_SFX[i].transform);
}

void ZRAnimationEventTrigger::WeaponFire(const std::string& str) {
    // The string selects the weapon, and the match is exact, including case. Other names are
    // ignored.
    if (str == "Carapace" && m_Carapace) m_Carapace->BeginTargetLocking();
}

void ZRAnimationEventToggle::Describe(Fields<ZRAnimationEventToggle>& f) {
    f.Base<Component>();
    FIELD(m_toggleOn);
    FIELD(m_toggleOff);
    OPERATION(Toggle);
    OPERATION(InverseToggle);
}

void ZRAnimationEventToggle::Toggle() {
    SceneUtil::SetActive(m_toggleOn, true);
    // Off comes last: an object set in both fields ends hidden here, and ends shown after
    // InverseToggle.
    SceneUtil::SetActive(m_toggleOff, false);
}

void ZRAnimationEventToggle::InverseToggle() {
    SceneUtil::SetActive(m_toggleOn, false);
    SceneUtil::SetActive(m_toggleOff, true);
}

void ZRAnimationFinishedEvent::Describe(Fields<ZRAnimationFinishedEvent>& f) {
    f.Base<Component>();
    OPERATION(OnAnimFinishedEvent);
}

void ZRAnimationFinishedEvent::SetFinishedCallback(std::function<void(int)> callback, bool clearCallbackAfterUse) {
    // There is room for one callback. A new one replaces the old, which is then never told.
    m_onAnimFinishedCallback = std::move(callback);
    m_clearCallbackAfterUse = clearCallbackAfterUse;
}

void ZRAnimationFinishedEvent::OnAnimFinishedEvent(int intParam) {
    // Taken out first: the callback may set the next one.
    const auto callback =
        m_clearCallbackAfterUse ? std::exchange(m_onAnimFinishedCallback, nullptr) : m_onAnimFinishedCallback;
    // Runs the local copy, so the callback can replace the member without destroying the function
    // being executed. The test is needed because calling an empty std::function throws.
    if (callback) callback(intParam);
}

void ZRAnimEvent_UpdateSprites::Describe(Fields<ZRAnimEvent_UpdateSprites>& f) {
    f.Base<Component>();
    FIELD(m_animatedImages);
    FIELD(m_runEveryFrame);
    OPERATION(AnimEvent_UpdateSprites);
}

void ZRAnimEvent_UpdateSprites::AnimEvent_UpdateSprites() { AnimUtil::Redraw(m_animatedImages); }

void ZRAnimEvent_UpdateSprites::OnFrame(float) {
    // The same redraw serves clips that send the event and those that change images continuously.
    // Without the flag only the event triggers it.
    if (m_runEveryFrame) AnimEvent_UpdateSprites();
}
