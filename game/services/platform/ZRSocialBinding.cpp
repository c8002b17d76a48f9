/*
 * Gives the object the name by which the device finds it, and keeps both sending events in one
 * SharingEvents per run, so that the static accessors and the device's callbacks meet on the same
 * signals.
 */
#include "game/services/platform/ZRSocialBinding.h"

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"

namespace {

struct SharingEvents {
    Signal<> succeeded;
    Signal<const std::string&> failed;
};

}  // namespace

void ZRSocialBinding::Describe(Fields<ZRSocialBinding>& f) { f.Base<Component>(); }

void ZRSocialBinding::OnCreated() { Object().SetName("ZRSocialBinding"); }

Signal<>& ZRSocialBinding::sendImageToSocialSucceededEvent() { return PerRun<SharingEvents>().succeeded; }

Signal<const std::string&>& ZRSocialBinding::sendImageToSocialFailedEvent() { return PerRun<SharingEvents>().failed; }
