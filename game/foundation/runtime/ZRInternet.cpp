#include "game/foundation/runtime/ZRInternet.h"

#include "engine/data/Fields.h"
#include "engine/platform/Device.h"

void ZRInternet::Describe(Fields<ZRInternet>& f) { f.Base<Component>(); }

bool ZRInternet::IsConnected() {
    if (!instance) SceneObject::Create("ZRInternet").Add<ZRInternet>();
    return instance->isConnected_flag;
}

bool ZRInternet::IsConnected_() { return Device::IsNetworkReachable(); }

void ZRInternet::OnCreated() {
    instance = this;
    Object().KeepAcrossScenes();
    Poll();  // at once, or a first question in a frame without game time would be answered "offline"
}

void ZRInternet::OnFrame(float dt) {
    timer += dt;
    if (timer > conTestPeriod) Poll();
}

void ZRInternet::Poll() {
    timer = 0;
    isConnected_flag = IsConnected_();
}
