#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

namespace synth {

// A value that moves: "800>200:0.1>50". Each step takes the seconds after its colon; the others share what is left.
class Sweep {
public:
    struct Point {
        float value;
        float seconds = 0;
    };

    explicit Sweep(float constant) : m_points{Point{constant, 0}} {}
    explicit Sweep(std::vector<Point> points) : m_points(std::move(points)) {}

    Sweep Over(float seconds) const;  // with every step's time filled in
    float At(float time) const;       // by equal ratios where both ends are above 0, as the ear hears pitch

private:
    std::vector<Point> m_points;
};

// One line of a description: a keyword, bare words, and name=value settings. Whatever is wrong with it is thrown as a
// runtime_error that begins with its place.
class Line {
public:
    Line(std::string place, const std::string& text);

    bool IsBlank() const { return m_keyword.empty(); }
    const std::string& Keyword() const { return m_keyword; }
    const std::vector<std::string>& Words() const { return m_words; }
    const std::string& Name() const;  // the first word

    bool Has(const std::string& setting) const { return Find(setting) != nullptr; }
    float Number(const std::string& setting, float fallback, float low = -1e5f, float high = 1e5f) const;
    std::vector<float> Numbers(const std::string& setting, std::vector<float> fallback) const;  // "1,2.76"
    Sweep SweepOf(const std::string& setting, float fallback) const;
    float ToNumber(const std::string& text) const;  // "0.5", "1/3", or a note such as "F#2" in hertz

    [[noreturn]] void Fail(const std::string& message) const;
    void FailOnUnreadSettings() const;

private:
    const std::string* Find(const std::string& setting) const;

    std::string m_place;
    std::string m_keyword;
    std::vector<std::string> m_words;
    std::map<std::string, std::string> m_settings;
    mutable std::set<std::string> m_read;
};

// A line at the margin with the indented lines under it.
struct Block {
    Line head;
    std::vector<Line> body;
};

// The blocks of a file, with those of the files that it uses.
class Description {
public:
    static Description Read(const std::string& path);
    static Description Parse(const std::string& path, const std::string& text);

    std::vector<const Block*> All(const std::string& keyword) const;
    const Block& Named(const std::string& name, const Line& user) const;

private:
    void Add(const std::string& path, const std::string& text);

    std::vector<Block> m_blocks;
    std::set<std::string> m_used;
};

std::vector<std::string> Split(const std::string& text, char separator);

}  // namespace synth
