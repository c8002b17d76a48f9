#include "game/online/facade/AtBootServerUpdateChecker.h"

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/online/facade/ServerSettingsInterface.h"

void AtBootServerUpdateChecker::Describe(Fields<AtBootServerUpdateChecker>& f) { f.Base<Component>(); }

AtBootServerUpdateChecker& AtBootServerUpdateChecker::Create(SceneObject& parent) {
    return SceneObject::Create("[AtBootServerUpdateChecker]", &parent).Add<AtBootServerUpdateChecker>();
}

bool AtBootServerUpdateChecker::AsyncFetchServerSettings() {
    if (!CurrentStateIs(EState::Initial)) return false;
    SetState(EState::FetchServerSettings);
    if (ServerSettingsInterface* settings = ServerSettingsInterface::GetInstance())
        m_cCachedSettings = settings->LoadConfigOverride();
    return false;
}

bool AtBootServerUpdateChecker::HasFetchedServerSettings() const {
    return CurrentStateIs(EState::ServerSettingsFetched) || CurrentStateIs(EState::FetchingFileUpdates) ||
           CurrentStateIs(EState::Done);
}

bool AtBootServerUpdateChecker::AsyncBeginUpdatingRequiredLocalFilesFromServer() {
    if (!LocalFilesRequireUpdating()) return false;
    SetState(EState::FetchingFileUpdates);
    return true;
}
