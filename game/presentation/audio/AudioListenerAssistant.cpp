#include "game/presentation/audio/AudioListenerAssistant.h"

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"

void AudioListenerAssistant::Describe(Fields<AudioListenerAssistant>& f) { f.Base<Component>(); }

void AudioListenerAssistant::Attach(SceneObject* t) {
    Object().SetParent(t);
    Object().SetLocalPosition({});
    Object().SetLocalRotation({});
}
