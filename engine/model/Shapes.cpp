/*
 * Turns the attributes of a shape element into a Solid. ShapeKind::Find looks a builder up by name
 * in kShapeKinds. Most builders make rings of points and have Solid::Skin cover them, while the
 * panel is one sheet and the strip sets its faces itself. Shapes with an `axis` are built along y
 * and turned by AxisMatrix at the end. Chance enters the rock and the strip through ModelDice,
 * whose numbers follow from its state alone.
 */
#include "engine/model/Shapes.h"

#include <algorithm>
#include <cmath>

#include "engine/model/ModelElement.h"

namespace {

constexpr int kMostSides = 64;

// A cut across a shape that is built upwards, and the paint of what leads up to it.
struct Section {
    Outline outline;
    float height = 0;
    std::optional<Swatch> paint;
};

// From a shape that is built upwards to one along its `axis`. What was up on its outline stays up, or becomes ahead.
Mat4 AxisMatrix(const ModelElement& element) {
    const std::string_view axis = element.Word("axis");
    const Vec4 x(1, 0, 0, 0), y(0, 1, 0, 0), z(0, 0, 1, 0), w(0, 0, 0, 1);
    // The columns say where x, y and z go: for `x` the length runs along x and the outline's
    // second number points up.
    if (axis == "x") return {z, x, y, w};
    if (axis == "z") return {x, z, y, w};
    if (axis != "y" && !axis.empty()) element.SlipUnreadable("axis");
    return {};
}

Outline Scaled(Outline outline, Vec2 scale, Vec2 shift = {}) {
    for (Vec2& point : outline) point = point * scale + shift;
    return outline;
}

Outline ReadOutline(const ModelElement& element) {
    Outline outline;
    for (const auto& row : element.Rows("outline", 2, 2)) outline.emplace_back(row.At(0), row.At(1));
    if (element.Get("symmetric", false)) {
        // Goes back over a copy, as the outline grows meanwhile, and leaves out points on the
        // middle line, which would be doubled: (0,0) (1,0) (1,2) (0,2) gains (-1,2) and (-1,0).
        for (const Vec2& point : Outline(outline.rbegin(), outline.rend()))
            if (point.x != 0) outline.emplace_back(-point.x, point.y);
    }
    return outline;
}

// `cutCorners`: the outlines are CutRectangles, and every other side of theirs is a bevel.
Solid Stack(const ModelElement& element, const std::vector<Section>& sections, bool cutCorners = false) {
    std::vector<Solid::Ring> rings;
    for (const Section& section : sections) {
        Solid::Ring& ring = rings.emplace_back();
        for (const Vec2& point : section.outline) ring.emplace_back(point.x, section.height, point.y);
    }
    const auto edge = cutCorners ? element.Paint(element.Style().edge) : std::nullopt;
    // A corner below zero means a cap, which gets no paint of its own. Elsewhere a side takes the
    // paint of the section it leads up to, unless it is a bevelled edge.
    Solid solid = Solid::Skin(rings, Solid::Ends::Capped, [&](int ring, int corner) {
        if (corner < 0) return std::optional<Swatch>();
        return edge && corner % 2 == 0 ? edge : sections[ring].paint;
    });
    solid.Transform(AxisMatrix(element));
    return solid;
}

// An outline drawn out to a length, with bevelled ends, and with the far end tapered and shifted.
Solid Extrude(const ModelElement& element, const Outline& outline, const Outline& end, float length, float bevel,
              bool cutCorners = false) {
    const Vec2 taper = element.Get("taper", Vec2(1)), shift = element.Get("shift", Vec2());
    const auto section = [&](const Outline& cut, float height, std::optional<Swatch> paint = {}) {
        // 0 at the near end and 1 at the far one, so only the far end takes the full taper and
        // shift: with a taper of 0.5 the middle is scaled by 0.75.
        const float along = Math::InverseLerp(-length / 2, length / 2, height);
        return Section{Scaled(cut, Math::Lerp(Vec2(1), taper, along), shift * along), height, paint};
    };
    const float half = length / 2;
    if (bevel <= 0) return Stack(element, {section(outline, -half), section(outline, half)});

    const auto edge = element.Paint(element.Style().edge);
    const float inner = std::max(half - bevel, 0.f);
    return Stack(
        element,
        {section(end, -half), section(outline, -inner, edge), section(outline, inner), section(end, half, edge)},
        cutCorners);
}

Solid BuildBox(const ModelElement& element, ModelDice&) {
    // The size is given as the finished box lies, and the vector times the matrix undoes the axis.
    // With axis `x`, 4, 1, 2 becomes 2, 4, 1, so the length of 4 is built upwards.
    const Vec3 size = Vec3(glm::abs(Vec4(element.Get("size", Vec3(1)), 0) * AxisMatrix(element)));
    const float bevel = std::min(element.Style().bevel, std::min({size.x, size.y, size.z}) * 0.45f);
    const Vec2 plan(size.x, size.z);
    const float corner = element.Get("corner", bevel);
    constexpr float kCornerLostToBevel = 0.586f;  // 2 - sqrt(2): what an inset takes from a cut corner
    // With a corner of 0.3 and a bevel of 0.1 the end has a corner of 0.241. A corner no larger
    // than the bevel vanishes on the end, and its sides then count as edges for the paint.
    const Outline end = CutRectangle(plan - 2 * bevel, corner > bevel ? corner - bevel * kCornerLostToBevel : 0);
    return Extrude(element, CutRectangle(plan, corner), end, size.y, bevel, corner <= bevel);
}

Solid BuildPrism(const ModelElement& element, ModelDice&) {
    const Outline outline = ReadOutline(element);
    const float bevel = element.Style().bevel;
    return Extrude(element, outline, Inset(outline, bevel), element.Get("length", 1.f), bevel);
}

Solid BuildCylinder(const ModelElement& element, ModelDice&) {
    const Outline unit = RegularOutline(element.Count("sides", 8, 3, kMostSides));
    const float radius = element.Get("radius", 0.5f), length = element.Get("length", 1.f);
    const float bevel = std::min({element.Style().bevel, radius * 0.45f, length * 0.45f});
    return Extrude(element, Scaled(unit, Vec2(radius)), Scaled(unit, Vec2(radius - bevel)), length, bevel);
}

Solid BuildLoft(const ModelElement& element, ModelDice&) {
    Outline unit = ReadOutline(element);
    if (element.Has("sides")) unit = Scaled(RegularOutline(element.Count("sides", 8, 3, kMostSides)), Vec2(0.5f));
    if (unit.empty()) unit = CutRectangle(Vec2(1), element.Get("corner", 0.2f));

    std::vector<Section> sections;
    for (const auto& row : element.Rows("sections", 2, 5)) {
        const Vec2 size(row.At(1), row.At(2, row.At(1)));
        sections.push_back({Scaled(unit, size, {row.At(3), row.At(4)}), row.At(0), row.paint});
    }
    return Stack(element, sections);
}

Solid Revolve(std::vector<ModelElement::Row> profile, int sides, float arc, bool hollow) {
    if (profile.empty()) return {};
    // Closes the profile along the axis: (1,0) (1,2) gains (0,2) and (0,0), which gives a full
    // cylinder with a top and a bottom.
    if (!hollow) {
        profile.push_back({{0, profile.back().At(1)}, profile.back().paint});
        profile.push_back({{0, profile.front().At(1)}});
    }
    const bool whole = arc >= 360;
    // A full turn joins its last ring to the first; an arc of 4 sides needs 5 rings.
    std::vector<Solid::Ring> rings(sides + (whole ? 0 : 1));
    for (size_t i = 0; i < rings.size(); ++i) {
        // A full turn starts half a step on, so 4 sides put corners at -135, -45, 45 and 135
        // degrees and a flat side faces +z.
        const float steps = static_cast<float>(i) + (whole ? 0.5f : 0);
        const float angle = (steps / static_cast<float>(sides) - 0.5f) * std::min(arc, 360.f) * Math::kRadiansPerDegree;
        for (const auto& row : profile)
            rings[i].emplace_back(row.At(0) * std::sin(angle), row.At(1), row.At(0) * std::cos(angle));
    }
    return Solid::Skin(rings, whole ? Solid::Ends::Joined : Solid::Ends::Capped, [&](int, int corner) {
        return corner < 0 ? std::nullopt : profile[(corner + 1) % profile.size()].paint;
    });
}

Solid BuildLathe(const ModelElement& element, ModelDice&) {
    Solid solid = Revolve(element.Rows("profile", 2, 2), element.Count("sides", 8, 1, kMostSides),
                          element.Get("arc", 360.f), element.Get("hollow", false));
    solid.Transform(AxisMatrix(element));
    return solid;
}

Solid UnitBall(int sides) {
    const int bands = std::max(2, (sides + 1) / 2);
    std::vector<ModelElement::Row> profile;
    for (int i = 0; i <= bands; ++i) {
        const float angle = Math::kPi * static_cast<float>(i) / static_cast<float>(bands);
        // The poles are set to 0 outright, as the sine of a rounded pi is not quite 0. The profile
        // thus starts and ends on the axis and needs no closing, hence the `true` for `hollow`
        // below.
        profile.push_back({{i % bands == 0 ? 0 : std::sin(angle) / 2, -std::cos(angle) / 2}});
    }
    return Revolve(std::move(profile), sides, 360, true);
}

Solid BuildSphere(const ModelElement& element, ModelDice&) {
    Solid solid = UnitBall(element.Count("sides", 8, 3, kMostSides));
    solid.Transform(Math::Compose({}, {}, element.Get("size", Vec3(1))));
    return solid;
}

// A ball from which slices are struck off.
Solid BuildRock(const ModelElement& element, ModelDice& dice) {
    Solid solid = UnitBall(element.Count("sides", 8, 3, kMostSides));
    // Turned at random so that the poles do not show, and enlarged to a radius of 0.65, beyond the
    // cuts at 0.34 to 0.5.
    solid.Transform(Math::Compose({}, Math::FromEuler(dice.SignedVector() * 180.f), Vec3(1.3f)));
    for (int cut = element.Count("cuts", 14, 0, kMostSides); cut > 0; --cut) {
        const Vec3 normal = Math::Normalized(dice.SignedVector());
        const float depth = 0.42f + 0.08f * dice.Signed();
        // Points beyond the cutting plane are pushed back onto it and the others stay, so the
        // faces keep their points.
        for (Vec3& point : solid.points) point -= normal * std::max(glm::dot(point, normal) - depth, 0.f);
    }
    solid.Transform(Math::Compose({}, {}, element.Get("size", Vec3(1))));
    // The cuts can bend a face of four points, while a triangle stays flat.
    solid.SplitIntoTriangles();
    return solid;
}

// Cuts the corners off a path, which keeps its ends.
std::vector<ModelElement::Row> Rounded(const std::vector<ModelElement::Row>& path) {
    std::vector<ModelElement::Row> rounded{path.front()};
    for (size_t i = 1; i + 1 < path.size(); ++i) {
        // Puts two points in place of each inner one, 0.3 of the way to either neighbour: 3 points
        // become 4, then 6, then 10. A fourth number is blended along, or kept where the neighbour
        // has none.
        for (const size_t towards : {i - 1, i + 1}) {
            ModelElement::Row& row = rounded.emplace_back(path[i]);
            for (size_t n = 0; n < row.numbers.size(); ++n)
                row.numbers[n] = Math::Lerp(row.numbers[n], path[towards].At(n, row.numbers[n]), 0.3f);
        }
    }
    rounded.push_back(path.back());
    return rounded;
}

Solid BuildSweep(const ModelElement& element, ModelDice&) {
    auto path = element.Rows("path", 3, 4);
    if (path.size() < 2) return {};
    for (int pass = element.Count("round", 0, 0, 3); pass > 0; --pass) path = Rounded(path);
    Outline outline = ReadOutline(element);
    // With an outline this is a scale and starts at 1; without one it is the radius of a round
    // section.
    const float radius = element.Get("radius", outline.empty() ? 0.1f : 1.f);
    if (outline.empty()) outline = RegularOutline(element.Count("sides", 6, 3, kMostSides));

    const auto point = [&](size_t i) { return Vec3(path[i].At(0), path[i].At(1), path[i].At(2)); };
    const auto heading = [&](size_t to) { return Math::Normalized(point(to) - point(to - 1)); };
    std::vector<Solid::Ring> rings;
    Quat frame = Math::LookRotation(heading(1));
    for (size_t i = 0; i < path.size(); ++i) {
        const Vec3 along =
            Math::Normalized(heading(std::max<size_t>(i, 1)) + heading(std::min(i + 1, path.size() - 1)));
        // Turns the last frame on to the new heading instead of making a fresh one, so that the
        // outline does not roll about the path where it climbs or loops.
        frame = Math::FromToRotation(frame * Math::kForward, along) * frame;
        Solid::Ring& ring = rings.emplace_back();
        for (const Vec2& corner : outline) ring.push_back(point(i) + frame * Vec3(corner * path[i].At(3, radius), 0));
    }
    return Solid::Skin(rings, Solid::Ends::Capped, [&](int ring, int) { return path[ring].paint; });
}

// A single face: a window, a puddle, a painted line.
Solid BuildPanel(const ModelElement& element, ModelDice&) {
    Outline outline = ReadOutline(element);
    if (element.Has("sides")) outline = Scaled(RegularOutline(element.Count("sides", 8, 3, kMostSides)), Vec2(0.5f));
    if (outline.empty()) outline = {{-0.5f, -0.5f}, {0.5f, -0.5f}, {0.5f, 0.5f}, {-0.5f, 0.5f}};
    Solid::Ring ring;
    for (const Vec2& point : Scaled(outline, element.Get("size", Vec2(1)))) ring.emplace_back(point.x, 0, point.y);
    Solid solid = Solid::Sheet(std::move(ring), Math::kUp);
    solid.Transform(AxisMatrix(element));
    return solid;
}

// A cross-section drawn along the route: a street, a rail, a bank of earth.
Solid BuildStrip(const ModelElement& element, ModelDice& dice) {
    constexpr float kMostSlabs = 1000;
    const Route* route = element.NeededRoute();
    if (!route) return {};
    const auto profile = element.Rows("profile", 2, 2);
    const Vec2 stretch = element.Get("stretch", Vec2(0, route->Length()));
    const float fray = element.Get("fray", 0.f), slab = std::max(element.Get("slab", 8.f), 0.01f);
    // A stretch of 30 with slabs of 8 gives 3.75, rounded to 4 slabs of 7.5, so the strip ends
    // just where the stretch does.
    const int slabs = Math::RoundToInt(Math::Clamp((stretch.y - stretch.x) / slab, 1.f, kMostSlabs));
    const int across = static_cast<int>(profile.size());

    Solid solid;
    for (int row = 0; row <= slabs; ++row) {
        const Mat4 frame =
            route->FrameAt(Math::Lerp(stretch.x, stretch.y, static_cast<float>(row) / static_cast<float>(slabs)));
        const float stray = row % slabs == 0 ? 0 : fray;  // the ends stay true, so that strips meet
        for (int i = 0; i < across; ++i) {
            const Vec3 point(profile[i].At(0), profile[i].At(1), 0);
            solid.points.push_back(Math::TransformPoint(frame, point + dice.SignedVector() * Vec3(stray, 0, stray)));
            // The points form a grid: with 3 across, point 1 of row 1 has index 4 and closes the
            // face 0, 3, 4, 1. In row 0 `before` is negative and is not used.
            const int last = row * across + i, before = last - across;
            if (row > 0 && i > 0) solid.faces.push_back({{before - 1, last - 1, last, before}, profile[i].paint});
        }
    }
    return solid;
}

// CheckAttributes reports what is listed neither here nor among the common attributes, so a
// builder that reads a new one needs it added.
constexpr ShapeKind kShapeKinds[] = {
    {"box", "size corner taper shift axis", BuildBox},
    {"prism", "outline symmetric length taper shift axis", BuildPrism},
    {"cylinder", "radius length sides taper shift axis", BuildCylinder},
    {"loft", "sections outline symmetric sides corner axis", BuildLoft},
    {"lathe", "profile sides arc hollow axis", BuildLathe},
    {"sweep", "path radius sides outline symmetric round", BuildSweep},
    {"sphere", "size sides", BuildSphere},
    {"rock", "size sides cuts", BuildRock},
    {"panel", "size sides outline symmetric axis", BuildPanel},
    {"strip", "profile stretch slab fray", BuildStrip},
    {"ground", "size middle cells height wavelength clearing flat patches steep high", BuildGround},
};

}  // namespace

const ShapeKind* ShapeKind::Find(std::string_view name) {
    const auto kind = std::ranges::find(kShapeKinds, name, &ShapeKind::name);
    return kind == std::end(kShapeKinds) ? nullptr : kind;
}

// The state moves on by an odd step and so takes 2^32 draws to come round; the mixing makes
// neighbouring states give unlike numbers.
uint32_t ModelDice::Bits() {
    uint32_t bits = m_state += 0x9e3779b9;
    bits = (bits ^ bits >> 16) * 0x21f0aaad;
    bits = (bits ^ bits >> 15) * 0x735a2d97;
    return bits ^ bits >> 15;
}

// Keeps 24 bits, which a float holds exactly: 0 to 16777215 over 8388608, less 1, runs from -1 to
// just under 1.
float ModelDice::Signed() { return static_cast<float>(Bits() >> 8) / (1 << 23) - 1; }

// Braces fix the order of the draws as x, y, z; in parentheses it would be up to the compiler.
Vec3 ModelDice::SignedVector() { return Vec3{Signed(), Signed(), Signed()}; }
