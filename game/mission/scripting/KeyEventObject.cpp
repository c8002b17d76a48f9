#include "game/mission/scripting/KeyEventObject.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/data/Fields.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Routine.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/combat/scenery/AttackableSceneryItem.h"
#include "game/mission/scripting/KeyEventListener.h"
#include "game/mission/scripting/KeyEventManager.h"
#include "game/mission/scripting/KeyEventSub.h"

void KeyEventObject::Describe(Fields<KeyEventObject>& f) {
    f.Base<Component>();
    FIELD(m_KeyEventResponder).Unwrapped();
    f.Shorthand("listener", &KeyEventObject::ReadListener);
    OPERATION(KillUnit);
    OPERATION(SwitchOff);
    OPERATION(PlayAnim);
    OPERATION(PlayAnimReversed);
    OPERATION(EnableAttackable);
    OPERATION(DisableAttackable);
    OPERATION(TriggerDestroy);
    OPERATION(StartDefaultBehaviour);
}

bool KeyEventObject::ReadListener(std::string_view text) {
    m_KeyEventResponder.SetListenerID(std::string(text));
    return true;
}

void KeyEventObject::OnFirstFrame() {
    KeyEventListener* listener = KeyEventManager::GetInstance().GetListenerToAwait(m_KeyEventResponder.GetListenerID());
    if (!listener) return;
    for (const auto& sub : m_KeyEventResponder.GetKeyEventSubs()) {
        const std::string& name = sub->GetFunctionName();
        const Argument text[] = {""};
        if (!Class().FindOperation(name, text) && !Class().FindOperation(name, {})) {
            Log::Slip(Object().AuthoredAt(), "scenery has no handler " + name);
            continue;
        }
        const KeyEventListener::OnNotify handler = [self = Ref(this), name](SceneObject*, const std::string& data) {
            const Argument arguments[] = {data};
            if (self) self->Call(name, arguments);
        };
        listener->Subscribe(*sub, handler, nullptr, m_sRefID);
    }
}

void KeyEventObject::KillUnit(const std::string& data) {
    const std::vector<std::string_view> fields = Strings::Split(data, ',');
    if (fields.size() < 2) return;
    int source = 0;
    float delay = 0;
    if (!ParseValue(fields[1], source) || EnumName(static_cast<AttackSource>(source)).empty() ||
        (fields.size() > 2 && !ParseValue(fields[2], delay)))
        return Log::Slip(Object().AuthoredAt(), "KillUnit cannot read \"" + data + "\"");
    StartRoutine(KillLater(std::string(fields[0]), source, delay));
}

Routine KeyEventObject::KillLater(std::string unitID, int source, float delay) {
    co_await Wait::Seconds(delay);
    AttackableObjectManager::KillAllAttackableObjectsWithID(unitID, static_cast<AttackSource>(source));
}

void KeyEventObject::SwitchOff() { Object().SetActive(false); }

void KeyEventObject::PlayAnim() {
    if (auto* clips = Object().Get<ClipPlayer>()) clips->Play();
}

void KeyEventObject::PlayAnimReversed() {
    if (auto* clips = Object().Get<ClipPlayer>())
        for (ClipState& state : clips->States()) state.speed = -1;
    PlayAnim();
}

void KeyEventObject::SetAttackable(bool enabled) {
    if (auto* unit = Object().Get<AttackableObject>()) unit->SetEnabled(enabled);
    if (auto* collider = Object().Get<Collider>()) collider->SetEnabled(enabled);
}

void KeyEventObject::TriggerDestroy() {
    auto* scenery = Object().Get<AttackableSceneryItem>();
    if (!scenery) return;
    scenery->SetEnabled(true);
    scenery->Trigger(nullptr);
}

void KeyEventAttackableObject::Describe(Fields<KeyEventAttackableObject>& f) { f.Base<KeyEventObject>(); }

void KeyEventAttackableObject::OnFirstFrame() {
    KeyEventListener* listener = KeyEventManager::GetInstance().GetListenerToAwait(m_KeyEventResponder.GetListenerID());
    const Ref<AttackableObject> unit = Object().Get<AttackableObject>();
    if (!listener || !unit) return;
    const KeyEventListener::OnCommandNotify handler = [unit](SceneObject* target, const WaypointCommand* command) {
        if (unit) unit->OnProcessCommand(target, command);
    };
    for (const auto& sub : m_KeyEventResponder.GetKeyEventSubs()) listener->Subscribe(*sub, handler, handler, m_sRefID);
}
