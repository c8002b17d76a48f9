#pragma once

#include <string>
#include <string_view>

#include "engine/core/EnumNames.h"

// The text blocks in use, in the current language. What a translation lacks is taken from the English block.
class ZRText {
public:
    enum class Platform { Unknown, iOS, Android, Win10, Facebook, tvOS };
    friend ENUM_NAMES(Platform, Unknown, iOS, Android, Win10, Facebook, tvOS);

    static constexpr Platform s_currentPlatform = Platform::Android;
    static constexpr std::string_view kMissing = "[MISSING!]";

    // Loads the block at its first use. The result holds until the block is unloaded or the language changes.
    static const std::string& Get(std::string_view blockId, std::string_view stringId,
                                  bool useInputMethodVariants = false);

    static void LoadAndRegisterBlock(std::string_view blockId);
    static void RegisterBlock(std::string_view blockId);  // one that ZRXmlResources holds
    static void UnregisterBlock(std::string_view blockId);
    static void UnregisterBlockAndUnload(std::string_view blockId);
    static void ReloadAllBlocks();
    static bool IsBlockRegistered(std::string_view blockId);
};
