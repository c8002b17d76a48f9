#include "engine/render/Shader.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>

#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/core/Strings.h"

namespace {

constexpr size_t kMostKeywords = 64;  // a variant is known by one bit for each
constexpr size_t kDeepestInclude = 16;

// Takes the first word off `text`.
std::string_view TakeWord(std::string_view& text) {
    text = Strings::Trim(text);
    const std::string_view word = text.substr(0, text.find_first_of(" \t("));
    text = Strings::Trim(text.substr(word.size()));
    return word;
}

std::vector<std::string_view> IdentifiersIn(std::string_view text) {
    std::vector<std::string_view> words = Strings::Words(text, " \t\r,;()[]!&|<>=+-*/");
    std::erase_if(words, [](std::string_view word) { return std::isdigit(static_cast<unsigned char>(word.front())); });
    return words;
}

void AddOnce(std::vector<ShaderName>& names, ShaderName name) {
    if (std::ranges::find(names, name) == names.end()) names.push_back(name);
}

// Sorts the lines of a shader's file, and of what that includes, into passes and stages.
class ShaderReader {
public:
    explicit ShaderReader(Shader& shader) : m_shader(shader) {}

    bool Read(const AssetFile& file) {
        if (!ReadFile(file)) return false;
        const SourcePlace top{InternFileName(file.fileName), 1};
        EndPass();
        if (!m_complete) return Log::Slip(top, "a pass needs a #pragma vertex and a #pragma fragment"), false;

        for (ShaderName name : m_notKeywords) std::erase(m_shader.keywords, name);
        if (m_shader.keywords.size() > kMostKeywords) return Log::Slip(top, "too many keywords"), false;
        return true;
    }

private:
    struct Section {
        std::string text;
        std::vector<std::string> included;
    };

    bool ReadFile(const AssetFile& file) {
        const std::optional<std::string> text = file.ReadBytes();
        if (!text) return false;
        const size_t number = m_shader.files.size();
        m_shader.files.push_back(file.fileName);
        m_open.push_back(file.fileName);

        SourcePlace place{InternFileName(file.fileName), 0};
        bool placeIsKnown = false;
        for (std::string_view line : Strings::Split(*text, '\n')) {
            ++place.line;
            std::string_view rest = line.substr(0, line.find("//"));
            const std::string_view word = TakeWord(rest);
            if (word == "#pragma" || word == "#include") {
                word == "#pragma" ? ReadPragma(rest, place) : ReadInclude(rest, place);
                placeIsKnown = false;
                continue;
            }
            NoteNames(word, rest);
            if (!placeIsKnown)
                m_section->text += fmt::format("#line {}\n", number * Shader::kLinesPerFile + place.line);
            m_section->text.append(line).push_back('\n');
            placeIsKnown = word != "#endif" && word != "#else";  // a #line in a branch not taken is not seen
        }
        m_open.pop_back();
        return true;
    }

    void NoteNames(std::string_view word, std::string_view rest) {
        if (word == "#if" || word == "#ifdef" || word == "#ifndef" || word == "#elif") {
            for (std::string_view name : IdentifiersIn(rest)) AddOnce(m_shader.keywords, name);
        } else if (word == "#define" || word == "#undef") {
            AddOnce(m_notKeywords, TakeWord(rest));
        } else if (word == "uniform") {
            const bool isSampler = TakeWord(rest) == "sampler2D";
            for (std::string_view name : IdentifiersIn(rest)) {
                AddOnce(m_shader.uniforms, name);
                if (isSampler) AddOnce(m_shader.samplers, name);
                if (name.ends_with("_ST") && !m_shader.defaults.FindEntry(name))
                    m_shader.defaults.SetVector(name, {1, 1, 0, 0});
            }
        }
    }

    void ReadInclude(std::string_view quoted, SourcePlace place) {
        const std::vector<std::string_view> names = Strings::Words(quoted, "\"");
        std::optional<AssetFile> file;
        if (names.size() == 1) file = Assets::FindFile(names[0], ".glsl");
        if (names.size() == 1 && !file) file = Assets::FindFile(names[0], ".shader");
        if (!file) return Log::Slip(place, fmt::format("no such include: {}", quoted));

        for (const auto* names : {&m_open, &m_common.included, &m_passCommon.included, &m_section->included})
            if (std::ranges::count(*names, file->fileName)) return;
        if (m_open.size() > kDeepestInclude) return Log::Slip(place, "includes are nested too deeply");

        Section* const section = m_section;
        section->included.push_back(file->fileName);
        ReadFile(*file);
        m_section = section;
    }

    void ReadPragma(std::string_view rest, SourcePlace place) {
        const std::string_view whole = rest;
        const std::string_view word = TakeWord(rest);
        if (word == "vertex" || word == "fragment") {
            m_section = word == "vertex" ? &m_vertex : &m_fragment;
            *m_section = {};
        } else if (word == "pass") {
            if (!m_fragment.text.empty()) EndPass();
            m_passCommon = {};
            m_section = &m_passCommon;
        } else if (!ReadSetting(word, rest)) {
            Log::Slip(place, fmt::format("cannot read: #pragma {}", whole));
        }
    }

    bool ReadSetting(std::string_view word, std::string_view rest) {
        if (word == "default") {
            const std::string_view name = TakeWord(rest);
            return m_shader.defaults.Parse(name, rest);
        }
        if (word == "rigidUnless") {
            m_shader.rigidUnless.emplace();
            for (std::string_view name : IdentifiersIn(rest)) AddOnce(*m_shader.rigidUnless, name);
            return true;
        }
        if (word != "queue") return m_state.Parse(word, rest);
        const std::optional<int> queue = RenderQueue::Parse(rest);
        m_shader.queue = queue.value_or(m_shader.queue);
        return queue.has_value();
    }

    void EndPass() {
        m_complete &= !m_vertex.text.empty() && !m_fragment.text.empty();
        const std::string shared = m_common.text + m_passCommon.text;
        m_shader.passes.push_back({m_state, shared + m_vertex.text, shared + m_fragment.text});
    }

    Shader& m_shader;
    Section m_common, m_passCommon, m_vertex, m_fragment;
    Section* m_section = &m_common;
    RenderState m_state;
    std::vector<std::string> m_open;
    std::vector<ShaderName> m_notKeywords = {"defined", "SHADER_DETAIL", "VERTEX", "FRAGMENT", "GL_ES"};
    bool m_complete = true;
};

}  // namespace

std::shared_ptr<Shader> Shader::Find(std::string_view name) { return Assets::Load<Shader>(name); }

std::shared_ptr<Shader> Shader::Read(const AssetFile& file) {
    auto shader = std::make_shared<Shader>();
    return ShaderReader(*shader).Read(file) ? shader : nullptr;
}

bool Shader::HasUniform(ShaderName name) const { return std::ranges::find(uniforms, name) != uniforms.end(); }
