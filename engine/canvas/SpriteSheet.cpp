#include "engine/canvas/SpriteSheet.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>

#include "engine/assets/Assets.h"
#include "engine/assets/ReadAhead.h"
#include "engine/canvas/Outlines.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/XmlFile.h"
#include "engine/render/Texture.h"

namespace {

constexpr float kLargestSheetNumber = 8192;  // of any size, width or coordinate
constexpr size_t kMostPointsInASprite = 50'000;
constexpr int kMostRepeats = 360;

constexpr std::string_view kPlacingAttributes = " move turn scale about repeat step stepTurn mirror ";
constexpr std::string_view kPaintingAttributes = " fill stroke width glow innerGlow reach grow blur blend ";
constexpr std::pair<std::string_view, std::string_view> kFigureAttributes[] = {
    {"box", " rect inset round chamfer "},
    {"circle", " at radius "},
    {"arc", " at radius from to thickness "},
    {"star", " at radius corners inner "},
    {"polygon", " points "},
    {"line", " points "},
    {"path", " d "},
};
constexpr std::pair<std::string_view, SpriteDesign::Paint::Direction> kGradientDirections[] = {
    {"down", SpriteDesign::Paint::Direction::Down},   {"up", SpriteDesign::Paint::Direction::Up},
    {"right", SpriteDesign::Paint::Direction::Right}, {"left", SpriteDesign::Paint::Direction::Left},
    {"out", SpriteDesign::Paint::Direction::Out},
};

class SheetReader {
public:
    SheetReader(const XmlFile& file, SpriteSheet& sheet) : m_file(file), m_sheet(sheet) {}

    void Read() {
        m_file.SlipUnknownAttributes(m_file.Root(), {"density"});
        for (pugi::xml_node node : m_file.Root().children()) {
            const std::string_view element = node.name();
            if (element == "color") {
                m_file.SlipUnknownAttributes(node, {"name", "value"});
                m_colors[node.attribute("name").value()] = m_file.Attribute(node, "value", Color::White());
            } else if (element == "sprite") {
                ReadSprite(node);
            } else {
                m_file.Slip(node, fmt::format("a sheet holds <color> and <sprite>, not <{}>", element));
            }
        }
    }

private:
    using Shape = SpriteDesign::Shape;
    using Shapes = std::vector<Shape>;

    void ReadSprite(pugi::xml_node node) {
        m_file.SlipUnknownAttributes(node, {"name", "size", "border", "pivot", "density", "wrap"});
        SpriteDesign design{.name = node.attribute("name").value()};
        if (design.name.empty() || m_sheet.Find(design.name))
            return m_file.Slip(node, "a sprite needs a name of its own: " + design.name);
        design.size = glm::clamp(m_file.Attribute(node, "size", design.size), 1.f, kLargestSheetNumber);
        design.border = m_file.Attribute(node, "border", design.border);
        const auto [left, top, right, bottom] = design.border;
        if (std::min({left, top, right, bottom}) < 0 || left + right > design.size.x || top + bottom > design.size.y) {
            m_file.Slip(node, "the border does not fit the size");
            design.border = {};
        }
        design.pivot = m_file.Attribute(node, "pivot", design.pivot);
        design.density = Length(node, "density", Length(m_file.Root(), "density", design.density));
        design.wrap = m_file.Attribute(node, "wrap", design.wrap);

        m_size = design.size;
        m_pointCount = 0;
        design.shapes = ReadChildren(node);
        if (m_pointCount > kMostPointsInASprite) m_file.Slip(node, "too many shapes in sprite " + design.name);
        m_sheet.designs.push_back(std::move(design));
    }

    Shapes ReadChildren(pugi::xml_node parent) {
        Shapes shapes;
        for (pugi::xml_node node : parent.children()) {
            const Shapes read = ReadElement(node);
            AddPlaced(shapes, read, node);
        }
        return shapes;
    }

    Shapes ReadElement(pugi::xml_node node) {
        const std::string_view element = node.name();
        if (element == "group") return CheckAttributes(node, {}), ReadChildren(node);
        if (element == "use") return CheckAttributes(node, " sprite fill grow "), ReadUse(node);
        for (const auto& [figure, attributes] : kFigureAttributes) {
            if (figure != element) continue;
            CheckAttributes(node, fmt::format("{}{}", attributes, kPaintingAttributes));
            return {ReadShape(node)};
        }
        m_file.Slip(node, fmt::format("no such shape: {}", element));
        return {};
    }

    Shapes ReadUse(pugi::xml_node node) const {
        const std::string_view name = node.attribute("sprite").value();
        const size_t mark = name.find('#');
        const auto other = mark == name.npos ? nullptr : Assets::Load<SpriteSheet>(name.substr(0, mark));
        const SpriteDesign* used = other ? other->Find(name.substr(mark + 1)) : m_sheet.Find(name);
        if (!used) return m_file.Slip(node, fmt::format("no such sprite above: {}", name)), Shapes();

        Shapes shapes = used->shapes;
        const std::optional<SpriteDesign::Paint> paint = ReadPaint(node.attribute("fill"));
        const float grow = Length(node, "grow", 0);
        for (Shape& shape : shapes) {
            if (paint && shape.fill) shape.fill = paint;
            if (paint && shape.stroke) shape.stroke = paint;
            if (shape.closed) shape.grow += grow;
            if (!shape.closed) shape.width += 2 * grow;
        }
        return shapes;
    }

    void CheckAttributes(pugi::xml_node node, std::string_view own) const {
        for (pugi::xml_attribute attribute : node.attributes()) {
            const std::string word = fmt::format(" {} ", attribute.name());
            if (own.find(word) == own.npos && kPlacingAttributes.find(word) == own.npos)
                m_file.Slip(attribute, fmt::format("no such attribute: {}", attribute.name()));
        }
    }

    Shape ReadShape(pugi::xml_node node) const {
        Outlines::Path path = ReadFigure(node);
        Shape shape{std::move(path.contours), path.closed};
        shape.fill = ReadPaint(node.attribute("fill"));
        shape.stroke = ReadPaint(node.attribute("stroke"));
        shape.glow = ReadPaint(node.attribute("glow"));
        shape.innerGlow = ReadPaint(node.attribute("innerGlow"));
        shape.closed |= shape.fill.has_value();
        if (!shape.fill && !shape.stroke && !shape.innerGlow && !(shape.glow && shape.closed))
            (shape.closed ? shape.fill : shape.stroke) = SpriteDesign::Paint{};
        shape.width = Length(node, "width", shape.width);
        shape.reach = Length(node, "reach", shape.reach);
        shape.blur = Length(node, "blur", 0);
        shape.grow = Math::Clamp(m_file.Attribute(node, "grow", 0.f), -kLargestSheetNumber, kLargestSheetNumber);
        shape.blend = m_file.Attribute(node, "blend", shape.blend);
        return shape;
    }

    Outlines::Path ReadFigure(pugi::xml_node node) const {
        const std::string_view figure = node.name();
        const Vec2 at = m_file.Attribute(node, "at", m_size / 2.f);
        const Vec2 radius = m_file.Attribute(node, "radius", m_size / 2.f);
        if (figure == "box") {
            const Rect rect = m_file.Attribute(node, "rect", Rect::FromMinMax({}, m_size));
            const Margins inset = m_file.Attribute(node, "inset", Margins());
            const Rect inner = Rect::FromMinMax(rect.Min() + Vec2(inset.left, inset.top),
                                                rect.Max() - Vec2(inset.right, inset.bottom));
            return {{Outlines::Box(inner, m_file.Attribute(node, "round", Vec4()),
                                   m_file.Attribute(node, "chamfer", Vec4()))},
                    true};
        }
        if (figure == "circle") return {{Outlines::Ellipse(at, radius)}, true};
        if (figure == "star")
            return {{Outlines::Star(at, radius, m_file.Attribute(node, "corners", 5), Length(node, "inner", 0))}, true};
        if (figure == "arc") {
            const float from = m_file.Attribute(node, "from", 0.f), to = m_file.Attribute(node, "to", 90.f);
            Outlines::Contour contour = Outlines::Arc(at, radius, from, to);
            const float thickness = Length(node, "thickness", 0);
            if (thickness == 0) return {{contour}, false};
            for (Vec2 point : Outlines::Arc(at, glm::max(radius - thickness, 0.f), to, from)) contour.push_back(point);
            return {{contour}, true};
        }

        std::optional<Outlines::Path> path =
            Outlines::ParsePath(node.attribute(figure == "path" ? "d" : "points").value());
        if (!path) return m_file.Slip(node, fmt::format("cannot read the points of this {}", figure)), Outlines::Path();
        path->closed |= figure == "polygon";
        return *path;
    }

    // "amber", "#ffffff/0.5", "down steel coal", "out amber amber/0@0.7"
    std::optional<SpriteDesign::Paint> ReadPaint(pugi::xml_attribute attribute) const {
        if (!attribute) return std::nullopt;
        SpriteDesign::Paint paint;
        std::vector<std::string_view> words = Strings::Words(attribute.value());
        for (const auto& [name, direction] : kGradientDirections) {
            if (words.size() < 3 || words.front() != name) continue;
            paint.direction = direction;
            words.erase(words.begin());
        }
        bool readable = words.size() == 1 || paint.direction != SpriteDesign::Paint::Direction::None;
        for (size_t i = 0; i < words.size(); ++i) {
            ColorGradient::Stop stop{i / std::max(words.size() - 1.f, 1.f)};
            readable &= ReadStop(words[i], stop);
            paint.colors.stops.push_back(stop);
        }
        if (!readable) m_file.SlipUnreadable(attribute);
        std::ranges::stable_sort(paint.colors.stops, {}, &ColorGradient::Stop::at);
        return paint;
    }

    bool ReadStop(std::string_view word, ColorGradient::Stop& stop) const {
        const auto takeNumberAfter = [&](char sign, float& number) {
            const size_t at = word.rfind(sign);
            const bool readable = at == word.npos || ParseValue(word.substr(at + 1), number);
            word = word.substr(0, at);
            number = Math::Clamp01(number);
            return readable;
        };
        float alpha = 1;
        if (!takeNumberAfter('@', stop.at) || !takeNumberAfter('/', alpha)) return false;
        if (const auto named = m_colors.find(word); named != m_colors.end()) {
            stop.color = named->second;
        } else if (!ParseValue(word, stop.color)) {
            return false;
        }
        stop.color.a *= alpha;
        return true;
    }

    void AddPlaced(Shapes& to, const Shapes& shapes, pugi::xml_node node) {
        const Vec2 about = m_file.Attribute(node, "about", m_size / 2.f),
                   scale = m_file.Attribute(node, "scale", Vec2(1));
        const Vec2 move = m_file.Attribute(node, "move", Vec2()), step = m_file.Attribute(node, "step", Vec2());
        const float turn = m_file.Attribute(node, "turn", 0.f);
        const int repeats = Math::Clamp(m_file.Attribute(node, "repeat", 1), 1, kMostRepeats);
        const float stepTurn = m_file.Attribute(node, "stepTurn", step == Vec2() ? 360.f / repeats : 0);
        const float lengthScale = std::min(std::sqrt(std::abs(scale.x * scale.y)), kLargestSheetNumber);

        for (Vec2 flip : ReadFlips(node)) {
            for (int i = 0; i < repeats; ++i) {
                const float angle = (turn + stepTurn * i) * Math::kRadiansPerDegree;
                const Vec2 xAxis(std::cos(angle), std::sin(angle)), yAxis(-xAxis.y, xAxis.x);
                const auto place = [&](Vec2 point) {
                    const Vec2 scaled = (point - about) * scale;
                    const Vec2 moved =
                        about + xAxis * scaled.x + yAxis * scaled.y + move + step * static_cast<float>(i);
                    return m_size / 2.f + (moved - m_size / 2.f) * flip;
                };
                for (const Shape& shape : shapes)
                    if (!AddCopy(to, shape, place, lengthScale)) return;
            }
        }
    }

    template <class Place>
    bool AddCopy(Shapes& to, Shape shape, Place place, float lengthScale) {
        const auto bounded = [](float value) {
            return value > -kLargestSheetNumber ? std::min(value, kLargestSheetNumber) : -kLargestSheetNumber;
        };
        ++m_pointCount;
        for (SpriteDesign::Contour& contour : shape.contours) {
            m_pointCount += contour.size();
            for (Vec2& point : contour) {
                const Vec2 placed = place(point);
                point = {bounded(placed.x), bounded(placed.y)};
            }
        }
        for (float* length : {&shape.width, &shape.reach, &shape.grow, &shape.blur})
            *length = bounded(*length * lengthScale);
        if (m_pointCount > kMostPointsInASprite) return false;
        to.push_back(std::move(shape));
        return true;
    }

    std::vector<Vec2> ReadFlips(pugi::xml_node node) const {
        const std::string_view mirror = node.attribute("mirror").value();
        if (mirror == "x") return {{1, 1}, {-1, 1}};
        if (mirror == "y") return {{1, 1}, {1, -1}};
        if (mirror == "xy") return {{1, 1}, {-1, 1}, {1, -1}, {-1, -1}};
        if (!mirror.empty()) m_file.SlipUnreadable(node.attribute("mirror"));
        return {{1, 1}};
    }

    float Length(pugi::xml_node node, const char* name, float fallback) const {
        return Math::Clamp(m_file.Attribute(node, name, fallback), 0.f, kLargestSheetNumber);
    }

    const XmlFile& m_file;
    SpriteSheet& m_sheet;
    std::map<std::string, Color, std::less<>> m_colors{{"white", Color::White()}, {"black", Color::Black()}};
    Vec2 m_size;  // of the sprite that is being read
    size_t m_pointCount = 0;
};

std::shared_ptr<Asset> LoadSheet(const AssetFile& file) {
    const std::unique_ptr<XmlFile> xml = file.ReadXml();
    if (!xml) return nullptr;
    auto sheet = std::make_shared<SpriteSheet>();
    SheetReader(*xml, *sheet).Read();
    return sheet;
}

// It keeps its sheet alive.
std::shared_ptr<const SpriteDesign> LoadDesign(const AssetFile& file) {
    const std::shared_ptr<SpriteSheet> sheet = Assets::Load<SpriteSheet>(file.path);
    const SpriteDesign* design = sheet ? sheet->Find(file.part) : nullptr;
    if (!design) return nullptr;
    return {sheet, design};
}

std::shared_ptr<Asset> LoadSheetSprite(const AssetFile& file) {
    const std::shared_ptr<const SpriteDesign> design = LoadDesign(file);
    if (!design) return nullptr;
    auto sprite = std::make_shared<Sprite>([design] { return design->Render(design->density); }, design->size,
                                           Rect{0, 0, 1, 1}, design->border, design->pivot);
    sprite->SetAssetName(design->name);
    return sprite;
}

// Whoever asks for a texture counts in pixels, so its size is the one that the sheet gives.
std::shared_ptr<Asset> LoadSheetTexture(const AssetFile& file) {
    const std::shared_ptr<const SpriteDesign> design = LoadDesign(file);
    return design ? design->Render(1) : nullptr;
}

}  // namespace

void SpriteSheet::AddLoaders() {
    Assets::AddLoader<SpriteSheet>(".sprites", LoadSheet);
    Assets::AddLoader<Sprite>(".sprites", LoadSheetSprite);
    Assets::AddLoader<Texture>(".sprites", LoadSheetTexture);
    ReadAhead::Allow<Sprite>(".sprites", [](const Sprite& sprite) { sprite.GetTexture(); });
    ReadAhead::Allow<Texture>(".sprites");
}

const SpriteDesign* SpriteSheet::Find(std::string_view name) const {
    for (const SpriteDesign& design : designs)
        if (name.empty() || design.name == name) return &design;
    return nullptr;
}
