#pragma once

#include <string>

#include "engine/assets/Asset.h"

// How a release reaches its game server: the asset "NakamaSettings", or else the defaults. The keys are filled in at
// start-up from the player's own settings, and never logged.
class NakamaSettings final : public DataAsset {
public:
    static void Describe(Fields<NakamaSettings>& f);
    static NakamaSettings& Instance();

    static const std::string& SdkVersion() { return Instance().sdkVersion; }
    static void SetSdkVersion(std::string version) { Instance().sdkVersion = std::move(version); }
    static const std::string& ApiKey() { return Instance().apiKey; }
    static void SetApiKey(std::string key) { Instance().apiKey = std::move(key); }
    static std::string Credential() { return Instance().credential.empty() ? "device" : Instance().credential; }
    static void SetCredential(std::string credential) { Instance().credential = std::move(credential); }
    static const std::string& ApiSecret() { return Instance().apiSecret; }
    static void SetApiSecret(std::string secret) { Instance().apiSecret = std::move(secret); }
    static bool PreviewBuild() { return Instance().previewBuild; }  // reads the settings of development builds
    static void SetPreviewBuild(bool preview) { Instance().previewBuild = preview; }
    static bool DebugBuild() { return Instance().debugBuild; }
    static void SetDebugBuild(bool debug) { Instance().debugBuild = debug; }

private:
    std::string sdkVersion;
    std::string apiKey;
    std::string credential = "device";
    std::string apiSecret;
    bool previewBuild = true;
    bool debugBuild = false;
};
