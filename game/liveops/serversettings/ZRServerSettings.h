#pragma once

#include <string>

#include "engine/assets/Asset.h"
#include "engine/core/EnumNames.h"

// What a release knows of its server's settings before any server is asked: the asset "ServerSettings".
class ZRServerSettings final : public DataAsset {
public:
    enum class EServerConfig { Production_Preview, Production_Live, Test_Preview, Test_Live };
    friend ENUM_NAMES(EServerConfig, Production_Preview, Production_Live, Test_Preview, Test_Live);

    static void Describe(Fields<ZRServerSettings>& f);
    static ZRServerSettings& Instance();  // the defaults while there is no such asset

    static const std::string& S3LocalFileName() { return Instance().m_S3LocalFileName; }
    static const std::string& S3LocalFileNameDev() { return Instance().m_S3LocalFileNameDev; }
    static const std::string& LocalConfigOverride() { return Instance().m_LocalConfigOverride; }
    static bool ForceLoadCachedSettings() { return Instance().m_forceLoadCachedSettings; }
    static EServerConfig DebugUsePreview() { return Instance().m_DebugBuildUsesPreview; }
    static EServerConfig MasterUsePreview() { return Instance().m_MasterBuildUsesPreview; }

    const std::string& GetS3LocalFileName() const { return m_S3LocalFileName; }
    const std::string& GetS3LocalFileNameDev() const { return m_S3LocalFileNameDev; }
    const std::string& GetLocalConfigOverride() const { return m_LocalConfigOverride; }
    bool GetForceLoadCachedSettings() const { return m_forceLoadCachedSettings; }

    // Where the settings in use are written: one name for releases, one for development builds.
    std::string m_S3LocalFileName, m_S3LocalFileNameDev;
    std::string m_LocalConfigOverride;  // a whole settings file, for ZRServerSettingsParser
    EServerConfig m_DebugBuildUsesPreview = EServerConfig::Test_Preview;
    EServerConfig m_MasterBuildUsesPreview = EServerConfig::Test_Live;
    bool m_forceLoadCachedSettings = false;  // the text above counts as an old copy, and a newer one as pending
};
