#include "engine/canvas/RectPlace.h"

#include <vector>

#include "engine/canvas/Margins.h"
#include "engine/data/Values.h"

namespace {

// A word and the numbers that follow it.
struct Clause {
    std::string_view word;
    std::vector<float> numbers;
};

constexpr std::pair<std::string_view, Vec2> kAnchorPoints[] = {
    {"top-left", {0, 1}},    {"top", {0.5f, 1}},       {"top-right", {1, 1}},
    {"left", {0, 0.5f}},     {"center", {0.5f, 0.5f}}, {"right", {1, 0.5f}},
    {"bottom-left", {0, 0}}, {"bottom", {0.5f, 0}},    {"bottom-right", {1, 0}},
};

std::vector<Clause> SplitClauses(std::string_view text) {
    std::vector<Clause> clauses;
    for (std::string_view word : Strings::Words(text)) {
        float number = 0;
        if (!clauses.empty() && ParseValue(word, number)) {
            clauses.back().numbers.push_back(number);
        } else {
            clauses.push_back({word});
        }
    }
    return clauses;
}

// Stretches between the anchors, and is `thickness` thick where they coincide.
RectPlace Band(Vec2 anchorMin, Vec2 anchorMax, Vec2 thickness = {}) {
    return {anchorMin, anchorMax, (anchorMin + anchorMax) / 2.f, {}, thickness};
}

bool ApplyInset(RectPlace& place, const std::vector<float>& numbers) {
    const std::optional<Margins> margins = Margins::FromNumbers(numbers);
    if (!margins) return false;
    const Vec2 low(margins->left, margins->bottom), high(margins->right, margins->top);
    for (int axis : {0, 1}) {
        place.position[axis] += low[axis] * (1 - place.pivot[axis]) - high[axis] * place.pivot[axis];
        if (place.anchorMin[axis] != place.anchorMax[axis]) place.size[axis] -= low[axis] + high[axis];
    }
    return true;
}

std::optional<RectPlace> ParseFirstClause(const Clause& clause) {
    const auto& [word, n] = clause;
    if (word == "fill") {
        RectPlace place = Band({0, 0}, {1, 1});
        if (n.empty() || ApplyInset(place, n)) return place;
    }
    if (word == "span" && n.size() == 4) return RectPlace{{n[0], n[1]}, {n[2], n[3]}, Vec2(0.5f)};
    if (word == "row" && n.size() == 1) return Band({0, 0.5f}, {1, 0.5f}, {0, n[0]});
    if (word == "column" && n.size() == 1) return Band({0.5f, 0}, {0.5f, 1}, {n[0], 0});

    for (const auto& [name, at] : kAnchorPoints) {
        if (name != word) continue;
        if (n.size() == 4) return RectPlace{at, at, at, {n[0], n[1]}, {n[2], n[3]}};
        if (n.size() == 2) return RectPlace{at, at, at, {}, {n[0], n[1]}};
        if (n.size() == 1 && (word == "top" || word == "bottom")) return Band({0, at.y}, {1, at.y}, {0, n[0]});
        if (n.size() == 1 && (word == "left" || word == "right")) return Band({at.x, 0}, {at.x, 1}, {n[0], 0});
    }
    return std::nullopt;
}

bool ApplyClause(RectPlace& place, const Clause& clause) {
    if (clause.word == "inset") return ApplyInset(place, clause.numbers);
    if (clause.numbers.size() != 2) return false;
    const Vec2 pair(clause.numbers[0], clause.numbers[1]);
    if (clause.word == "pivot") {
        place.position += (pair - place.pivot) * place.size;
        place.pivot = pair;
    } else if (clause.word == "size") {
        place.size = pair;
    } else if (clause.word == "move") {
        place.position += pair;
    } else {
        return false;
    }
    return true;
}

}  // namespace

std::optional<RectPlace> RectPlace::Parse(std::string_view text) {
    const std::vector<Clause> clauses = SplitClauses(text);
    if (clauses.empty()) return std::nullopt;
    std::optional<RectPlace> place = ParseFirstClause(clauses.front());
    for (size_t i = 1; place && i < clauses.size(); ++i)
        if (!ApplyClause(*place, clauses[i])) return std::nullopt;
    return place;
}
