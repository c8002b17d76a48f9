#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Files {

// None when the file is missing or cannot be read.
std::optional<std::string> Read(const std::string& path);

enum class Readers { Owner, Everyone };

// Replaces the file whole or not at all, flushed to the disk; makes missing folders. Logs the reason when it fails.
bool Replace(const std::string& path, std::string_view bytes, Readers readers = Readers::Owner);

// Brings the folder's list of names to the disk, so that a rename in it outlasts a pulled plug.
void FlushFolder(const std::string& folder);

}  // namespace Files

// An empty folder of its own that is removed, with all that is in it, when this goes.
class TemporaryFolder {
public:
    TemporaryFolder();
    ~TemporaryFolder();
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    const std::string& Path() const { return m_path; }

private:
    std::string m_path;
};

// Keeps other programs that ask for the same folder out, until this goes or its process ends, however that ends.
class FolderLock {
public:
    explicit FolderLock(const std::string& folder);  // makes it if it is missing
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

    // False also for a folder that cannot be opened or locked at all: that is no sign of a second program.
    bool IsHeldByAnother() const { return m_heldByAnother; }

private:
    int m_descriptor = -1;
    bool m_heldByAnother = false;
};
