#pragma once

#include <optional>
#include <string>
#include <string_view>

// Downloaded files that would stand in for packaged ones. None does.
class ServerFileLocalCacheManager {
public:
    static std::optional<std::string> OpenCachedFileForResource(std::string_view /*path*/) { return std::nullopt; }
};
