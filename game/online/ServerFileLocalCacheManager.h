#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

class XmlFile;

// Downloaded files that would stand in for packaged ones. None does.
class ServerFileLocalCacheManager {
public:
    static std::optional<std::string> OpenCachedFileForResource(std::string_view /*path*/) { return std::nullopt; }
    // Always the packaged one. None when it is missing or not well-formed.
    static std::unique_ptr<XmlFile> GetXMLDocumentFromLocalCacheIfExistsOrResourceIfNot(std::string_view path);
    static void Init() {}
    static void CheckForUpdates() {}
};
