#pragma once

// What the build knows and the sources cannot.
struct BuildInfo {
    static const char* const kVersion;
    static const char* const kSourceFolder;
    static const char* const kBuildFolder;
    static const char* const kInstalledAssets;  // as seen from an installed program's folder
};
