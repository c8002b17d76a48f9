#include "tools/synth/Description.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <fstream>
#include <sstream>
#include <stdexcept>

namespace synth {
namespace {

std::string TextOfFile(const std::string& path) {
    std::ifstream file(path);
    if (!file) throw std::runtime_error(path + ": cannot be read");
    return {std::istreambuf_iterator<char>(file), {}};
}

// 0 for what is no note.
float HertzOfNote(const std::string& note) {
    const size_t step = std::string("C D EF G A B").find(note[0]);
    const std::string sign = note.size() == 3 ? note.substr(1, 1) : "";
    if (step == std::string::npos || note.size() != 2 + sign.size() || !std::isdigit(note.back())) return 0;
    if (sign != "" && sign != "#" && sign != "b") return 0;

    constexpr int kConcertA = 4 * 12 + 9;
    const int semitone = (note.back() - '0') * 12 + static_cast<int>(step) + (sign == "#") - (sign == "b");
    return 440 * std::exp2(static_cast<float>(semitone - kConcertA) / 12);
}

}  // namespace

std::vector<std::string> Split(const std::string& text, char separator) {
    std::vector<std::string> pieces(1);
    for (char c : text) {
        if (c == separator) {
            pieces.emplace_back();
        } else {
            pieces.back() += c;
        }
    }
    return pieces;
}

Sweep Sweep::Over(float seconds) const {
    float untimed = 0;
    for (size_t i = 1; i < m_points.size(); ++i) {
        seconds -= m_points[i].seconds;
        untimed += m_points[i].seconds == 0;
    }
    Sweep timed = *this;
    for (size_t i = 1; i < m_points.size(); ++i)
        if (m_points[i].seconds == 0) timed.m_points[i].seconds = std::max(seconds, 0.f) / untimed;
    return timed;
}

float Sweep::At(float time) const {
    for (size_t i = 1; i < m_points.size(); ++i) {
        const float from = m_points[i - 1].value, to = m_points[i].value, seconds = m_points[i].seconds;
        if (time < seconds)
            return from > 0 && to > 0 ? from * std::pow(to / from, time / seconds)
                                      : std::lerp(from, to, time / seconds);
        time -= seconds;
    }
    return m_points.back().value;
}

Line::Line(std::string place, const std::string& text) : m_place(std::move(place)) {
    std::istringstream words(text);
    for (std::string word; words >> word && word[0] != '#';) {
        const size_t equals = word.find('=');
        if (m_keyword.empty()) {
            m_keyword = word;
        } else if (equals == std::string::npos) {
            m_words.push_back(word);
        } else if (!m_settings.emplace(word.substr(0, equals), word.substr(equals + 1)).second) {
            Fail("set twice: " + word);
        }
    }
}

const std::string& Line::Name() const {
    if (m_words.empty()) Fail(m_keyword + " needs a name");
    return m_words.front();
}

const std::string* Line::Find(const std::string& setting) const {
    m_read.insert(setting);
    const auto found = m_settings.find(setting);
    return found == m_settings.end() ? nullptr : &found->second;
}

float Line::ToNumber(const std::string& text) const {
    float number = HertzOfNote(text);
    if (number > 0) return number;

    const char* end = text.data() + text.size();
    auto result = std::from_chars(text.data() + text.starts_with('+'), end, number);
    if (result.ec == std::errc() && *result.ptr == '/') {
        float divisor = 1;
        result = std::from_chars(result.ptr + 1, end, divisor);
        number /= divisor;
    }
    if (result.ec != std::errc() || result.ptr != end || !std::isfinite(number))
        Fail("not a number or a note: " + text);
    return number;
}

float Line::Number(const std::string& setting, float fallback, float low, float high) const {
    const std::string* text = Find(setting);
    if (!text) return fallback;
    const float number = ToNumber(*text);
    if (number < low || number > high) Fail("out of range: " + setting + "=" + *text);
    return number;
}

std::vector<float> Line::Numbers(const std::string& setting, std::vector<float> fallback) const {
    const std::string* text = Find(setting);
    if (!text) return fallback;
    std::vector<float> numbers;
    for (const std::string& piece : Split(*text, ',')) numbers.push_back(ToNumber(piece));
    return numbers;
}

Sweep Line::SweepOf(const std::string& setting, float fallback) const {
    const std::string* text = Find(setting);
    if (!text) return Sweep(fallback);
    std::vector<Sweep::Point> points;
    for (const std::string& piece : Split(*text, '>')) {
        const std::vector<std::string> halves = Split(piece, ':');
        points.push_back({ToNumber(halves[0]), halves.size() > 1 ? ToNumber(halves[1]) : 0});
    }
    return Sweep(std::move(points));
}

void Line::Fail(const std::string& message) const { throw std::runtime_error(m_place + ": error: " + message); }

void Line::FailOnUnreadSettings() const {
    for (const auto& [setting, value] : m_settings)
        if (!m_read.contains(setting)) Fail("no such setting here: " + setting);
}

Description Description::Read(const std::string& path) { return Parse(path, TextOfFile(path)); }

Description Description::Parse(const std::string& path, const std::string& text) {
    Description description;
    description.Add(path, text);
    return description;
}

void Description::Add(const std::string& path, const std::string& text) {
    static const std::set<std::string> kHeads = {"sound", "instrument", "music", "phrase", "track"};
    int number = 0;
    for (const std::string& row : Split(text, '\n')) {
        const Line line(path + ":" + std::to_string(++number), row);
        if (line.IsBlank()) continue;
        if (std::isspace(row[0]) && !m_blocks.empty()) {
            m_blocks.back().body.push_back(line);
        } else if (line.Keyword() == "use") {
            const std::string used = path.substr(0, path.rfind('/') + 1) + line.Name() + ".instruments";
            if (m_used.insert(used).second) Add(used, TextOfFile(used));
        } else if (kHeads.contains(line.Keyword())) {
            m_blocks.push_back({line});
        } else {
            line.Fail("nothing begins with: " + line.Keyword());
        }
    }
}

std::vector<const Block*> Description::All(const std::string& keyword) const {
    std::vector<const Block*> found;
    for (const Block& block : m_blocks)
        if (block.head.Keyword() == keyword) found.push_back(&block);
    return found;
}

const Block& Description::Named(const std::string& name, const Line& user) const {
    const auto isIt = [&](const Block& block) {
        return block.head.Keyword() != "track" && block.head.Keyword() != "music" && block.head.Name() == name;
    };
    const auto count = std::ranges::count_if(m_blocks, isIt);
    if (count != 1) user.Fail((count == 0 ? "nothing is called " : "several things are called ") + name);
    return *std::ranges::find_if(m_blocks, isIt);
}

}  // namespace synth
