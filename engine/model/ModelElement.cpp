#include "engine/model/ModelElement.h"

#include <fmt/format.h>

ModelElement::ModelElement(const ModelText& text, pugi::xml_node node, ModelStyle inherited)
    : m_text(text), m_node(node), m_style(std::move(inherited)) {
    if (Has("color")) m_style.color = Word("color");
    if (Has("edge")) m_style.edge = Word("edge");
    if (Has("material")) m_style.material = Word("material");
    if (Has("glow")) m_style.glow = Get("glow", 0.f);
    m_style.bevel = Get("bevel", m_style.bevel);
    m_style.smooth = Get("smooth", m_style.smooth);
    m_style.shade *= Get("shade", 1.f);
    m_style.fade = Get("fade", m_style.fade);
    m_style.vary = Get("vary", m_style.vary);
    m_style.mottle = Get("mottle", m_style.mottle);
    m_style.rough = Get("rough", m_style.rough);
    for (const std::string_view swap : Strings::Words(Word("swap"))) {
        const auto sides = Strings::Split(swap, '=');
        if (sides.size() != 2) SlipUnreadable("swap");
        m_style.swaps.emplace(sides.front(), sides.back());  // whoever uses a model has the last word on its colours
    }
    if (!Has("route")) return;
    std::vector<Vec3> through;
    for (const Row& row : Rows("route", 2, 3)) through.emplace_back(row.At(0), row.At(2), row.At(1));
    m_style.route = through.size() >= 2 ? std::make_shared<Route>(through) : nullptr;
}

const Route* ModelElement::NeededRoute() const {
    if (!m_style.route) Slip("there is no route of two points or more to follow");
    return m_style.route.get();
}

int ModelElement::Count(const char* name, int fallback, int least, int most) const {
    const int count = Get(name, fallback);
    if (count < least || count > most) Slip(fmt::format("{} must be from {} to {}", name, least, most));
    return Math::Clamp(count, least, most);
}

std::vector<ModelElement::Row> ModelElement::Rows(const char* name, size_t leastNumbers, size_t mostNumbers) const {
    constexpr size_t kMostRows = 128;
    std::vector<Row> rows;
    for (const std::string_view text : Strings::Split(Word(name), ';')) {
        const auto words = Strings::Words(text, " \t\r\n:,");
        if (words.empty()) continue;
        Row& row = rows.emplace_back();
        for (const std::string_view word : words) {
            if (float number = 0; ParseValue(word, number)) {
                row.numbers.push_back(number);
            } else {
                row.paint = Paint(word);
            }
        }
        if (row.numbers.size() < leastNumbers || row.numbers.size() > mostNumbers || rows.size() > kMostRows) {
            SlipUnreadable(name);
            return {};
        }
    }
    return rows;
}

std::string_view ModelElement::Swapped(std::string_view name) const {
    const auto swap = m_style.swaps.find(name);
    return swap == m_style.swaps.end() ? name : swap->second;
}

std::optional<Swatch> ModelElement::Paint(std::string_view color) const {
    if (color.empty()) return std::nullopt;
    const auto factors = Strings::Split(color, '*');
    const std::string_view name = Swapped(factors[0]);

    std::optional<Swatch> swatch = Palette::Find(name);
    if (Color own; name.starts_with('#') && ParseValue(name, own)) swatch = Swatch{own};
    float brightness = 1;
    if (!swatch || (factors.size() > 1 && !ParseValue(factors[1], brightness))) {
        Slip(fmt::format("no such colour: {}", swatch ? color : name));
        return std::nullopt;
    }
    swatch->color = (swatch->color * brightness).WithAlpha(swatch->color.a);
    return swatch;
}

void ModelElement::Slip(std::string_view message) const {
    if (m_text.reported.insert(fmt::format("{} {}", m_node.offset_debug(), message)).second)
        m_text.xml->Slip(m_node, message);
}

void ModelElement::SlipUnreadable(const char* name) const {
    Slip(fmt::format("cannot read {}=\"{}\"", name, Word(name)));
}
