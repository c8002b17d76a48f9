#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"

class XmlFile;

struct ServerFileLocalCacheDescriptor {
    std::string P_strServerFileId;    // as the server's settings name it
    std::string P_strLocalCachePath;  // the copy's file name
};

// Knows which of the game's data files a server could replace. None has a newer copy yet, so all are read as packaged.
class ServerFileLocalCacheManager final : public Component {
public:
    static constexpr std::string_view k_strRootId = "ServerFile.";
    static constexpr std::string_view k_strVersionId = ".Version";
    static constexpr std::string_view k_strPathId = ".Path";

    static void Describe(Fields<ServerFileLocalCacheManager>& f);
    static void Create();
    static ServerFileLocalCacheManager* P_cInstance() { return s_instance; }
    void OnCreated() override;

    // The server's settings of a file.
    static std::string FileIdGetServerSettingsId_Version(std::string_view serverFileId);
    static std::string FileIdGetServerSettingsId_Path(std::string_view serverFileId);

    static std::optional<std::string> OpenCachedFileForResource(std::string_view /*path*/) { return std::nullopt; }
    std::vector<std::string> GetServerFileIdsOfFilesPotentiallyInLocalCache() const;
    void SaveFileToLocalCache(std::string_view serverFileId, std::string_view data) const;
    // Always the packaged one. None when it is missing or not well-formed.
    static std::unique_ptr<XmlFile> GetXMLDocumentFromLocalCacheIfExistsOrResourceIfNot(std::string_view path);

private:
    static inline Ref<ServerFileLocalCacheManager> s_instance;

    std::map<std::string, ServerFileLocalCacheDescriptor> m_dicResourcePathToLocalCacheMapper;
};
