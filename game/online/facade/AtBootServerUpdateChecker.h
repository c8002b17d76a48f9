#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/scene/Component.h"
#include "game/liveops/serversettings/ZRServerSettingsParser.h"

// The step of the boot in which newer data files would be downloaded. It reads the release's settings and says at once
// that there are none; the later states are for a server that has some.
class AtBootServerUpdateChecker final : public Component {
public:
    enum class EState { Initial, FetchServerSettings, ServerSettingsFetched, FetchingFileUpdates, Done, Failed };
    friend ENUM_NAMES(EState, Initial, FetchServerSettings, ServerSettingsFetched, FetchingFileUpdates, Done, Failed);
    enum class EFileFetchState { Idle, Fetching };
    struct RequiredFileUpdate {
        std::string m_strServerFileId;
        std::string m_strServerPath;
    };

    static void Describe(Fields<AtBootServerUpdateChecker>& f);
    static AtBootServerUpdateChecker& Create(SceneObject& parent);

    bool AsyncFetchServerSettings();  // whether anything is on its way, for which the boot then waits
    bool HasFetchedServerSettings() const;
    bool LocalFilesRequireUpdating() const { return !m_lstRequiredFileUpdates.empty(); }
    bool AsyncBeginUpdatingRequiredLocalFilesFromServer();
    bool IsStillUpdatingRequiredLocalFilesFromServer() const { return CurrentStateIs(EState::FetchingFileUpdates); }
    bool HasSuccessfullyUpdatedRequiredLocalFilesFromServer() const { return CurrentStateIs(EState::Done); }

    void SetState(EState state) { m_eStateLast = std::exchange(m_eState, state); }
    bool CurrentStateIs(EState state) const { return m_eState == state; }

private:
    EState m_eState = EState::Initial;
    EState m_eStateLast = EState::Initial;
    EFileFetchState m_eFileFetchState = EFileFetchState::Idle;
    std::optional<ZRServerSettingsParser> m_cCachedSettings;
    std::vector<RequiredFileUpdate> m_lstRequiredFileUpdates;
};
