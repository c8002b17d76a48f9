#include "engine/canvas/Outlines.h"

#include <cctype>
#include <charconv>

namespace Outlines {
namespace {

constexpr float kMostSag = 0.03f;  // units that a straight piece may miss its curve by
constexpr int kMostPieces = 256;

Vec2 Heading(float degrees) {
    return {std::sin(degrees * Math::kRadiansPerDegree), -std::cos(degrees * Math::kRadiansPerDegree)};
}

int PiecesFor(float bulge) { return Math::Clamp(Math::CeilToInt(std::sqrt(bulge / (8 * kMostSag))), 2, kMostPieces); }

void AddCubic(Contour& contour, Vec2 b, Vec2 c, Vec2 d) {
    const Vec2 a = contour.back();
    const int pieces = PiecesFor(6 * std::max(glm::length(a - 2.f * b + c), glm::length(b - 2.f * c + d)));
    for (int i = 1; i <= pieces; ++i) {
        const float t = static_cast<float>(i) / pieces, s = 1 - t;
        contour.push_back(a * (s * s * s) + b * (3 * s * s * t) + c * (3 * s * t * t) + d * (t * t * t));
    }
}

class PathScanner {
public:
    explicit PathScanner(std::string_view text) : m_text(text) {}

    bool IsAtEnd() { return SkipBlanks(), m_text.empty(); }
    bool HasFailed() const { return m_failed; }

    std::optional<char> Command() {
        if (IsAtEnd() || !std::isalpha(static_cast<unsigned char>(m_text.front()))) return std::nullopt;
        const char command = m_text.front();
        m_text.remove_prefix(1);
        return command;
    }
    float Number() {
        SkipBlanks();
        float number = 0;
        const auto [end, error] = std::from_chars(m_text.data(), m_text.data() + m_text.size(), number);
        m_failed |= error != std::errc() || !std::isfinite(number);
        m_text.remove_prefix(end - m_text.data());
        return number;
    }
    Vec2 Point() {
        const float x = Number();
        return {x, Number()};
    }

private:
    void SkipBlanks() { m_text.remove_prefix(std::min(m_text.find_first_not_of(" ,\t\r\n"), m_text.size())); }

    std::string_view m_text;
    bool m_failed = false;
};

}  // namespace

Contour Box(const Rect& rect, Vec4 round, Vec4 chamfer) {
    const Vec2 min = rect.Min(), max = rect.Max();
    const Vec2 corners[] = {min, {max.x, min.y}, max, {min.x, max.y}};
    const Vec2 arriving[] = {{0, -1}, {1, 0}, {0, 1}, {-1, 0}};
    const float shortSide = std::min(rect.width, rect.height);
    Contour contour;
    for (int i = 0; i < 4; ++i) {
        const Vec2 in = arriving[i], out = arriving[(i + 1) % 4];
        if (const float cut = std::min(chamfer[i], shortSide); cut > 0) {
            contour.insert(contour.end(), {corners[i] - in * cut, corners[i] + out * cut});
        } else if (const float radius = std::min(round[i], shortSide / 2); radius > 0) {
            const Contour arc = Arc(corners[i] + (out - in) * radius, Vec2(radius), 90.f * (i - 1), 90.f * i);
            contour.insert(contour.end(), arc.begin(), arc.end());
        } else {
            contour.push_back(corners[i]);
        }
    }
    return contour;
}

Contour Arc(Vec2 center, Vec2 radius, float from, float to) {
    const float radians = (to - from) * Math::kRadiansPerDegree;
    const int pieces = PiecesFor(std::max(radius.x, radius.y) * radians * radians);
    Contour contour;
    for (int i = 0; i <= pieces; ++i) contour.push_back(center + radius * Heading(from + (to - from) * i / pieces));
    return contour;
}

Contour Ellipse(Vec2 center, Vec2 radius) {
    Contour contour = Arc(center, radius, 0, 360);
    contour.pop_back();
    return contour;
}

Contour Star(Vec2 center, Vec2 radius, int corners, float innerRadius) {
    corners = Math::Clamp(corners, 3, kMostPieces);
    Contour contour;
    for (int i = 0; i < corners; ++i) {
        contour.push_back(center + radius * Heading(360.f * i / corners));
        if (innerRadius > 0) contour.push_back(center + innerRadius * Heading(360 * (i + 0.5f) / corners));
    }
    return contour;
}

std::optional<Path> ParsePath(std::string_view text) {
    Path path;
    PathScanner scanner(text);
    Vec2 pen;
    char command = 'M';
    while (!scanner.IsAtEnd() && !scanner.HasFailed()) {
        command = scanner.Command().value_or(command);
        const bool relative = std::islower(static_cast<unsigned char>(command));
        const Vec2 origin = relative ? pen : Vec2();
        const int kind = std::toupper(static_cast<unsigned char>(command));
        if (kind == 'M') path.contours.emplace_back();
        if (path.contours.empty()) return std::nullopt;
        Contour& contour = path.contours.back();

        if (kind == 'M' || kind == 'L') {
            contour.push_back(origin + scanner.Point());
            command = relative ? 'l' : 'L';
        } else if (kind == 'H') {
            contour.emplace_back(origin.x + scanner.Number(), pen.y);
        } else if (kind == 'V') {
            contour.emplace_back(pen.x, origin.y + scanner.Number());
        } else if (kind == 'Q') {
            const Vec2 control = origin + scanner.Point(), end = origin + scanner.Point();
            AddCubic(contour, Math::Lerp(pen, control, 2 / 3.f), Math::Lerp(end, control, 2 / 3.f), end);
        } else if (kind == 'C') {
            const Vec2 first = origin + scanner.Point(), second = origin + scanner.Point();
            AddCubic(contour, first, second, origin + scanner.Point());
        } else if (kind == 'Z') {
            path.closed = true;
            command = 'M';
        } else {
            return std::nullopt;
        }
        pen = kind == 'Z' ? contour.front() : contour.back();
    }
    if (scanner.HasFailed() || path.contours.empty()) return std::nullopt;
    return path;
}

}  // namespace Outlines
