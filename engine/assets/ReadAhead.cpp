#include "engine/assets/ReadAhead.h"

#include <algorithm>
#include <atomic>
#include <pugixml.hpp>

#include "engine/assets/AssetLibrary.h"
#include "engine/assets/UsedFiles.h"
#include "engine/core/Background.h"
#include "engine/core/Files.h"
#include "engine/core/Strings.h"
#include "engine/render/Texture.h"
#include "engine/scene/Template.h"

namespace read_ahead {
namespace {

constexpr auto kTemplateSlice = std::chrono::milliseconds(10);
constexpr size_t kTemplatesInASlice = 24;  // about as long, and the same on every machine

constexpr std::string_view kSearchedExtensions[] = {".template", ".asset", ".material"};

struct Reader {
    ClassId kind;
    std::string extension;
    std::function<std::shared_ptr<Asset>(std::string_view)> read;
};

// Both are filled at start-up and stay for the life of the program, as loaders do.
std::vector<Reader> g_readers;
std::set<std::string> g_folders{""};

struct Wanted {
    const Reader* reader;
    std::string path;
    std::shared_ptr<Asset> asset;
};

// All that is wanted of one file, so that a sheet of sprites is read, kept and complained of once.
struct Job {
    std::vector<Wanted> wanted;
    std::vector<std::string> usedFiles;
};

struct Findings {
    std::vector<Job> jobs;
    std::vector<std::string> templates;  // each after those that it names
};

// Takes every word of a text for a path, and keeps those under which there is a file that is not loaded yet.
class Search {
public:
    Search(const AssetLibrary::Index& index, const std::vector<std::string>& loaded)
        : m_index(index), m_known(loaded.begin(), loaded.end()) {}

    Findings From(const std::vector<std::string>& paths) {
        for (const std::string& path : paths) {
            if (const AssetFile* scene = Discover(path, "", ".scene")) LookThrough(*scene);
            Follow(path, false);
        }
        return std::move(m_findings);
    }

private:
    const AssetFile* Discover(const std::string& path, std::string_view part, std::string_view extension) {
        const auto file = m_index.find(std::string(path).append(extension));
        if (file == m_index.end()) return nullptr;
        return m_known.insert(std::string(path).append(part).append(extension)).second ? &file->second : nullptr;
    }

    void Follow(std::string_view word, bool onlyTextures) {
        if (word.starts_with('@')) word.remove_prefix(1);
        const size_t partStart = std::min(word.find('#'), word.size());
        for (const std::string& folder : g_folders) {
            const std::string path = std::string(folder).append(word.substr(0, partStart));
            const auto first = m_index.lower_bound(path + '.');
            if (first == m_index.end() || !first->first.starts_with(path + '.')) continue;

            for (std::string_view extension : kSearchedExtensions) {
                const AssetFile* file = Discover(path, "", extension);
                if (file) LookThrough(*file);
                if (file && extension == ".template") m_findings.templates.push_back(path);
            }
            for (const Reader& reader : g_readers) {
                if (onlyTextures && reader.kind != kClassId<Texture>) continue;
                // The sprites of a sheet are painted one by one; all that is in another file is read at once.
                const std::string_view part = reader.extension == ".sprites" ? word.substr(partStart) : "";
                if (Discover(path, part, reader.extension))
                    JobFor(path).wanted.push_back({&reader, std::string(path).append(part)});
            }
        }
    }

    Job& JobFor(const std::string& path) {
        const auto [known, isNew] = m_jobNumbers.try_emplace(path, m_findings.jobs.size());
        return isNew ? m_findings.jobs.emplace_back() : m_findings.jobs[known->second];
    }

    // What is wrong with a file is for its loader to report.
    void LookThrough(const AssetFile& file) {
        std::string text = file.addedText ? *file.addedText : Files::Read(file.diskPath).value_or("");
        pugi::xml_document document;
        if (!document.load_buffer_inplace(text.data(), text.size())) return;
        const bool onlyTextures = file.fileName.ends_with(".material");  // elsewhere a sheet's picture is a sprite
        const auto followWords = [&](std::string_view words) {
            for (std::string_view word : Strings::Words(words, " \t\r\n,;"))
                if (word[0] >= '@') Follow(word, onlyTextures);  // most of the others are numbers
        };
        document.find_node([&](pugi::xml_node node) {
            followWords(node.value());
            for (const pugi::xml_attribute attribute : node.attributes())
                if (const std::string_view name = attribute.name(); name != "name" && name != "path")
                    followWords(attribute.value());
            return false;
        });
    }

    const AssetLibrary::Index& m_index;
    std::set<std::string, std::less<>> m_known;
    std::map<std::string, size_t> m_jobNumbers;
    Findings m_findings;
};

void Run(Job& job, const std::shared_ptr<AssetLibrary::Index>& index) {
    AssetLibrary own{.index = index};
    AssetLibrary::s_ofThisThread = &own;
    for (Wanted& wanted : job.wanted) wanted.asset = wanted.reader->read(wanted.path);
    AssetLibrary::s_ofThisThread = nullptr;
    job.usedFiles = std::move(own.filesToNote);
}

}  // namespace
}  // namespace read_ahead

struct ReadAhead::Work {
    std::atomic<bool> abandoned = false;
    std::future<read_ahead::Findings> reading;
    read_ahead::Findings findings;
    size_t templatesLoaded = 0;
};

ReadAhead::ReadAhead(std::vector<std::string> paths) : m_work(std::make_unique<Work>()) {
    using namespace read_ahead;
    AssetLibrary& library = AssetLibrary::Current();
    auto read = [paths = std::move(paths), index = library.GetIndex(), loaded = library.LoadedFiles(),
                 &abandoned = m_work->abandoned] {
        Findings findings = Search(*index, loaded).From(paths);
        Background::SideBySide(findings.jobs.size(), [&](size_t i) {
            if (!abandoned) Run(findings.jobs[i], index);
        });
        return findings;
    };
    m_work->reading = std::async(std::launch::async, std::move(read));
}

ReadAhead::~ReadAhead() { m_work->abandoned = true; }

bool ReadAhead::Advance() {
    using namespace read_ahead;
    Work& work = *m_work;
    if (work.reading.valid()) {
        if (!Background::IsDue(work.reading)) return false;
        work.findings = work.reading.get();
        AssetLibrary& library = AssetLibrary::Current();
        for (Job& job : work.findings.jobs) {
            // A failure as well, so that it is reported once. What was loaded meanwhile stays the one that is used.
            for (auto& [reader, path, asset] : job.wanted)
                asset = library.loaded.try_emplace({reader->kind, path}, asset).first->second;
            for (const std::string& file : job.usedFiles) UsedFiles::Note(file);
        }
    }

    const std::vector<std::string>& templates = work.findings.templates;
    const auto end = std::chrono::steady_clock::now() + kTemplateSlice;
    for (size_t count = 0; work.templatesLoaded < templates.size(); ++count) {
        if (Background::IsWaitedFor() ? count == kTemplatesInASlice : std::chrono::steady_clock::now() > end)
            return false;
        Assets::Load<Template>(templates[work.templatesLoaded++]);
    }
    return true;
}

void ReadAhead::Finish() {
    if (m_work->reading.valid()) m_work->reading.wait();
    while (!Advance()) continue;
}

void ReadAhead::Allow(ClassId kind, std::string extension,
                      std::function<std::shared_ptr<Asset>(std::string_view)> read) {
    using namespace read_ahead;
    if (std::ranges::none_of(g_readers,
                             [&](auto& known) { return known.kind == kind && known.extension == extension; }))
        g_readers.push_back({kind, std::move(extension), std::move(read)});
}

void ReadAhead::AlsoLookIn(std::string folder) { read_ahead::g_folders.insert(std::move(folder)); }
