#include "engine/core/Files.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/stat.h>
#include <unistd.h>

#include <sys/file.h>
#include <cerrno>
#include <cstring>
#include <filesystem>

#include "engine/core/Log.h"

namespace {

class OpenFile {
public:
    OpenFile(const std::string& path, int flags, mode_t rights = 0)
        : m_descriptor(open(path.c_str(), flags | O_CLOEXEC, rights)) {}
    ~OpenFile() {
        if (m_descriptor >= 0) close(m_descriptor);
    }
    OpenFile(const OpenFile&) = delete;
    OpenFile& operator=(const OpenFile&) = delete;

    bool IsOpen() const { return m_descriptor >= 0; }
    bool Flush() const { return fsync(m_descriptor) == 0; }

    bool ReadAll(std::string& bytes) const {
        struct stat status {};
        if (fstat(m_descriptor, &status) == 0) bytes.reserve(status.st_size);
        char block[16384];
        for (;;) {
            const ssize_t count = read(m_descriptor, block, sizeof block);
            if (count == 0) return true;
            if (count < 0 && errno != EINTR) return false;
            if (count > 0) bytes.append(block, count);
        }
    }

    bool WriteAll(std::string_view bytes) const {
        while (!bytes.empty()) {
            const ssize_t count = write(m_descriptor, bytes.data(), bytes.size());
            if (count < 0 && errno != EINTR) return false;
            if (count > 0) bytes.remove_prefix(count);
        }
        return true;
    }

private:
    int m_descriptor;
};

}  // namespace

std::optional<std::string> Files::Read(const std::string& path) {
    const OpenFile file(path, O_RDONLY);
    std::string bytes;
    if (!file.IsOpen() || !file.ReadAll(bytes)) return std::nullopt;
    return bytes;
}

bool Files::Replace(const std::string& path, std::string_view bytes, Readers readers) {
    std::error_code ignored;  // opening the file gives the better reason
    const std::filesystem::path folder = std::filesystem::absolute(path, ignored).parent_path();
    std::filesystem::create_directories(folder, ignored);

    const std::string temporary = path + ".new";
    const OpenFile file(temporary, O_WRONLY | O_CREAT | O_TRUNC, readers == Readers::Everyone ? 0644 : 0600);
    if (file.IsOpen() && file.WriteAll(bytes) && file.Flush() && rename(temporary.c_str(), path.c_str()) == 0) {
        FlushFolder(folder);
        return true;
    }
    Log::Error(fmt::format("cannot write {}: {}", path, std::strerror(errno)));
    unlink(temporary.c_str());
    return false;
}

void Files::FlushFolder(const std::string& folder) { OpenFile(folder, O_RDONLY | O_DIRECTORY).Flush(); }

TemporaryFolder::TemporaryFolder() {
    std::error_code missing;  // TMPDIR may name a folder that is gone
    const std::filesystem::path place = std::filesystem::temp_directory_path(missing);
    m_path = ((missing ? "/tmp" : place) / "knight-XXXXXX").string();
    if (!mkdtemp(m_path.data())) Log::Error(fmt::format("cannot make {}: {}", m_path, std::strerror(errno)));
}

TemporaryFolder::~TemporaryFolder() {
    std::error_code ignored;
    std::filesystem::remove_all(m_path, ignored);
}

FolderLock::FolderLock(const std::string& folder) {
    std::error_code ignored;
    std::filesystem::create_directories(folder, ignored);
    m_descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    m_heldByAnother = m_descriptor >= 0 && flock(m_descriptor, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
}

FolderLock::~FolderLock() {
    if (m_descriptor >= 0) close(m_descriptor);
}
