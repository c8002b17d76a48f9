#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/EnumNames.h"

// The frame for moving saves from one kind of cloud storage (documents) to another (records). This platform has
// neither: both answer at once with an empty copy, nobody is enrolled, and no conflicting copy is ever held.
class ZRCloudFileMigration {
public:
    enum class MigrationPhase { NotEnrolled, Phase1, Phase2, Phase3, Count };
    friend ENUM_NAMES(MigrationPhase, NotEnrolled, Phase1, Phase2, Phase3, Count);

    using OnBytes = std::function<void(std::string bytes)>;

    static MigrationPhase CurrentEnrolledPhase() { return MigrationPhase::NotEnrolled; }
    static bool RequiresSignIn() { return false; }
    static bool CanLoad() { return true; }  // no save is ever under way

    static bool HasConflict(std::string_view fileName) { return GetConflictFile(fileName).has_value(); }
    static std::optional<std::string> GetConflictFile(std::string_view /*fileName*/) { return std::nullopt; }
    static void ResolveConflict(std::string_view /*fileName*/) {}

    static void LoadCloudFile(std::string_view fileName, const std::function<void(bool)>& onLoaded);
    static std::optional<std::string> GetLoadedCloudFile(std::string_view /*fileName*/) { return std::nullopt; }
    static void SaveCloudFile(std::string_view /*fileName*/, std::string_view /*bytes*/, const std::function<void()>&) {
    }

    // The first two fetch both copies and, in the frame when both are here, keep the document and the record.
    static void LoadPhase1(std::string_view fileName) { LoadBothCopies(fileName, MigrationPhase::Phase1); }
    static void LoadPhase2(std::string_view fileName) { LoadBothCopies(fileName, MigrationPhase::Phase2); }
    static void LoadPhase3(std::string_view fileName);
    static std::optional<std::string> GetKeptCopy(std::string_view fileName);

    static void LoadICloudDocument(std::string_view /*fileName*/, const OnBytes& onComplete) { onComplete({}); }
    static void LoadCloudKitRecord(std::string_view /*fileName*/, const OnBytes& onComplete) { onComplete({}); }
    static bool CompareFiles(std::string_view first, std::string_view second, std::string& reason);
    static std::string HashToString(std::string_view bytes);  // "0xAFF" of 0A FF

private:
    static void LoadBothCopies(std::string_view fileName, MigrationPhase phase);
};
