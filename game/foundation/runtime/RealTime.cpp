#include "game/foundation/runtime/RealTime.h"

#include "engine/core/Time.h"
#include "engine/data/Fields.h"

void RealTime::Describe(Fields<RealTime>& f) { f.Base<Component>(); }

RealTime& RealTime::Instance() {
    if (s_Instance) return *s_Instance;
    SceneObject& object = SceneObject::Create("RealTime");
    object.KeepAcrossScenes();
    s_Instance = &object.Add<RealTime>();
    s_Instance->m_fRealTime = Time::RealSinceStart();
    return *s_Instance;
}

void RealTime::OnFrame(float) {
    m_fRealTime = Time::RealSinceStart();
    m_fRealDeltaTime = Time::UnscaledDelta();
}
