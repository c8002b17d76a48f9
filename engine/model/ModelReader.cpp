/*
 * Builds a Model from the XML of a ModelText: a list of joints, each with at most one mesh.
 * ReadElement walks the tree: for each element it works out stations on a route, then copies at
 * each station, and ReadCopy makes a shape, a joint or a used model there before going on to the
 * children. Places are passed by value, so what an element changes reaches its children but not
 * its siblings. Shapes gather as pieces in the space of their joint until JoinPieces merges them
 * at the end. Mistakes in the text are reported and reading goes on, while m_spent cuts short a
 * model that grows too large.
 */
#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/assets/Assets.h"
#include "engine/model/Facets.h"
#include "engine/model/Model.h"
#include "engine/model/ModelElement.h"
#include "engine/model/Shapes.h"
#include "engine/render/Material.h"

namespace {

constexpr int kDeepestNesting = 40;
constexpr int kMostCopies = 2000;           // of one element
constexpr size_t kModelBudget = 1'500'000;  // vertices, and kCopyCost for each copy of an element
// Charged even where nothing is drawn, so that nested repeats of empty groups come to an end too:
// 1'500'000 / 16 allows 93'750 copies.
constexpr size_t kCopyCost = 16;

constexpr std::string_view kCommonAttributes =
    "in at turn scale mirror repeat step spin ring scatter tumble grow seed uv uvFrom route along every "
    "color edge material swap glow bevel smooth shade fade vary mottle rough";

bool Lists(std::string_view names, std::string_view name) {
    return std::ranges::count(Strings::Words(names), name) > 0;
}

// How a whole model that is used by another was scaled and mirrored. What it puts `in` its joints is so too.
struct ModelFit {
    Vec3 scale{1};
    bool otherSide = false;
};

// Where an element stands among the joints.
struct ModelPlace {
    int joint = 0;
    Mat4 toJoint;            // may scale and mirror, which a joint itself never does
    bool otherSide = false;  // within the copy that a mirror in x has made
    int number = 1;          // of the copy that a repeat has made
    int depth = 0;
    uint32_t seed = 0;
    ModelFit fit;
};

std::string NameOnSide(std::string_view written, bool otherSide) {
    std::string name(written);
    if (otherSide && (name.ends_with('L') || name.ends_with('R'))) name.back() = name.back() == 'L' ? 'R' : 'L';
    return name;
}

class ModelReader {
public:
    explicit ModelReader(Model& model) : m_model(model) {}

    void Read(const ModelText& text) {
        m_model.joints.push_back({.name = text.AssetName()});
        ReadElement(text, text.xml->Root(), {}, {});
        JoinPieces();
    }

private:
    struct Piece {
        int joint;
        std::string material;
        MeshData mesh;
        bool inAtlas = false;
    };

    void ReadElement(const ModelText& text, pugi::xml_node node, const ModelStyle& style, ModelPlace place) {
        const ModelElement element(text, node, style);
        // Counts elements inside each other, those reached through `use` as well, so a model that
        // uses itself stops at the 41st level.
        if (++place.depth > kDeepestNesting) {
            // Ends the loops of every element still open, and keeps Spend from reporting a large
            // model on top.
            m_spent = kModelBudget;
            return element.Slip("the model is nested too deeply: does it use itself?");
        }
        if (!CheckAttributes(element)) return;
        if (element.Has("in") && !MoveInto(element, place)) return;
        if (element.Has("seed")) place.seed = static_cast<uint32_t>(element.Get("seed", 0));

        for (const ModelPlace& station : Stations(element, place)) {
            for (const ModelPlace& copy : Copies(element, station)) {
                if (m_spent >= kModelBudget) return;
                const size_t firstPiece = m_pieces.size();
                ReadCopy(element, copy);
                if (element.Has("uv")) LayIntoAtlas(element, copy, firstPiece);
            }
        }
    }

    // The places on the route from which the element counts its own; without `along` or `every`, that of its parent.
    static std::vector<ModelPlace> Stations(const ModelElement& element, const ModelPlace& around) {
        if (!element.Has("along") && !element.Has("every")) return {around};
        const Route* route = element.NeededRoute();
        if (!route) return {};

        const float every = element.Get("every", 0.f);
        ModelDice dice(around.seed);
        std::vector<ModelPlace> stations;
        const std::vector<ModelElement::Row> wholeRoute{{{0, route->Length()}, std::nullopt}};
        // A row of one number is a single place, as `last` is then `first`. With `every` 10 the
        // row 5, 30 gives 5, 15 and 25. The limit of kMostCopies holds for all rows together.
        for (const ModelElement::Row& stretch : element.Has("along") ? element.Rows("along", 1, 2) : wholeRoute) {
            const float first = stretch.At(0), last = stretch.At(1, first);
            for (float distance = first; distance <= last && stations.size() < kMostCopies; distance += every) {
                ModelPlace& station = stations.emplace_back(around);
                station.toJoint = around.toJoint * route->FrameAt(distance);
                station.seed = dice.Bits();
                station.number = static_cast<int>(stations.size());
                if (every <= 0) break;
            }
        }
        return stations;
    }

    // False only for an unknown kind, which drops the element with all its children. An unknown
    // attribute is reported and otherwise passed over.
    static bool CheckAttributes(const ModelElement& element) {
        const std::string_view kind = element.Node().name();
        const ShapeKind* shape = ShapeKind::Find(kind);
        if (!shape && !Lists("model group joint part use", kind)) {
            element.Slip(fmt::format("no such shape: {}", kind));
            return false;
        }
        const std::string_view own = shape ? shape->attributes : kind == "use" ? "model part" : "name";
        for (const pugi::xml_attribute attribute : element.Node().attributes())
            if (!Lists(own, attribute.name()) && !Lists(kCommonAttributes, attribute.name()))
                element.Slip(fmt::format("a {} has no {}", kind, attribute.name()));
        return true;
    }

    // For what hangs on only one of two mirrored joints, or on a joint of a model that was used. Each copy of such a
    // model makes joints of the same names, and means its own: the latest.
    bool MoveInto(const ModelElement& element, ModelPlace& place) const {
        const std::string name = NameOnSide(element.Word("in"), place.fit.otherSide);
        const auto joint = std::ranges::find(m_model.joints.rbegin(), m_model.joints.rend(), name, &Model::Joint::name);
        if (joint == m_model.joints.rend()) {
            element.Slip(fmt::format("no such joint so far: {}", element.Word("in")));
            return false;
        }
        // Forgets the placing of the elements around and starts at the joint's origin, with the
        // copy number back at 1. Only the fit's scale carries over, because joints do not scale:
        // in a model used at twice its size, a shape moved into a joint must still come out twice
        // as large.
        place = {.joint = static_cast<int>(&*joint - m_model.joints.data()),
                 .toJoint = Math::Compose({}, {}, place.fit.scale),
                 .otherSide = place.fit.otherSide,
                 .depth = place.depth,
                 .seed = place.seed,
                 .fit = place.fit};
        return true;
    }

    // Placed first, then repeated, then mirrored: each in the space of the element around it.
    static std::vector<ModelPlace> Copies(const ModelElement& element, const ModelPlace& around) {
        const int count = element.Count(element.Has("ring") ? "ring" : "repeat", 1, 1, kMostCopies);
        const Vec3 at = element.Get("at", Vec3()), scale = element.Get("scale", Vec3(1));
        const Quat turn = element.Get("turn", Quat());
        const Vec3 step = element.Get("step", Vec3()), scatter = element.Get("scatter", Vec3());
        const Vec3 tumble = element.Get("tumble", Vec3());
        const Vec2 grow = element.Get("grow", Vec2(1));
        Vec3 spin = element.Get("spin", element.Has("ring") ? Math::kUp : Vec3());
        // Shares out the full circle: `ring` 6 gives 60 degrees a copy about the origin of the
        // element around. A given `spin` then counts only as an axis.
        if (element.Has("ring")) spin = Math::Normalized(spin) * (360.f / static_cast<float>(count));

        ModelDice dice(around.seed);
        std::vector<ModelPlace> copies;
        for (int i = 0; i < count; ++i) {
            const auto times = static_cast<float>(i);
            // The dice are thrown for each copy even where scatter, tumble or grow is left out, so
            // adding one does not change the others or the seeds. Scatter is a full width: 4
            // strays by up to 2 either way, while a tumble of 10 turns by up to 10 degrees either
            // way.
            const Vec3 strayed = at + dice.SignedVector() * scatter / 2.f;
            const Quat tumbled = Math::FromEuler(dice.SignedVector() * tumble) * turn;
            const float grown = Math::Lerp(grow.x, grow.y, dice.Signed() / 2 + 0.5f);
            ModelPlace& copy = copies.emplace_back(around);
            // The step is applied outside the copy's own place: with `at` 1 and `step` 2 along x,
            // copies stand at 1, 3 and 5. `spin` turns about the outer origin and so swings `at`
            // around as well.
            copy.toJoint = Math::Compose(step * times, Math::FromEuler(spin * times), Vec3(1)) *
                           Math::Compose(strayed, tumbled, scale * grown);
            copy.seed = dice.Bits();
            // A lone copy keeps the number from outside, so a joint inside a repeated group can be
            // numbered by the group.
            if (count > 1) copy.number = i + 1;
        }
        for (int axis = 0; axis < 3; ++axis) {
            if (element.Word("mirror").find("xyz"[axis]) == std::string_view::npos) continue;
            Mat4 flip;
            flip[axis][axis] = -1;
            // Walks a copy of the list, as push_back may move the list itself. Each axis doubles
            // what is there, so `xz` makes four of one; a twin keeps the seed and number of its
            // original.
            for (ModelPlace copy : std::vector(copies)) {
                copy.toJoint = flip * copy.toJoint;
                // Toggled, not set: a mirror within a mirrored copy brings back the original side.
                copy.otherSide ^= axis == 0;
                copies.push_back(copy);
            }
        }
        if (element.Word("mirror").find_first_not_of("xyz ") != std::string_view::npos)
            element.SlipUnreadable("mirror");
        // Comes last, so that the mirror planes above are those of the element around and not of
        // its joint.
        for (ModelPlace& copy : copies) copy.toJoint = around.toJoint * copy.toJoint;
        return copies;
    }

    void ReadCopy(const ModelElement& element, ModelPlace place) {
        const std::string_view kind = element.Node().name();
        // One run of dice serves the shape, its roughness and paint, and then the children's
        // seeds, so a shape that draws more numbers alters the seeds below it.
        ModelDice dice(place.seed);
        Spend(element, kCopyCost);
        if (const ShapeKind* shape = ShapeKind::Find(kind)) AddShape(element, shape->build(element, dice), place, dice);
        if (kind == "joint") place = AddJoint(element, place);
        // Before the children, which may move `in` to a joint that the used model has just made.
        if (kind == "use") Use(element, place);
        for (const pugi::xml_node child : element.Node().children()) {
            // Drawn ahead of the test, so a `part` takes a seed too, though it is only built where
            // a `use` names it.
            place.seed = dice.Bits();
            if (child.name() != std::string_view("part") && m_spent < kModelBudget)
                ReadElement(element.Text(), child, element.Style(), place);
        }
    }

    void Spend(const ModelElement& element, size_t cost) {
        // True only for the sum that crosses the budget, so the message comes once.
        if (m_spent < kModelBudget && m_spent + cost >= kModelBudget) element.Slip("the model is too large");
        m_spent += cost;
    }

    void Use(const ModelElement& element, ModelPlace place) {
        const auto other = element.Has("model") ? Assets::Load<ModelText>(element.Word("model")) : nullptr;
        if (element.Has("model") && !other)
            return element.Slip(fmt::format("no such model: {}", element.Word("model")));
        const ModelText& text = other ? *other : element.Text();

        pugi::xml_node used = text.xml->Root();
        if (element.Has("part") || !other)
            used = used.find_child_by_attribute("part", "name", element.Node().attribute("part").value());
        if (!used) return element.Slip(fmt::format("no such part: {}", element.Word("part")));
        if (used == text.xml->Root()) {
            // The cube root of the volume evens out an uneven scale: 1, 2, 4 has volume 8 and
            // gives 2. A mirroring in one axis makes the volume negative, whichever axis it was,
            // and is kept as a negative x.
            const float volume = glm::determinant(place.toJoint), size = std::cbrt(std::abs(volume));
            place.fit = {{std::copysign(size, volume), size, size}, place.otherSide};
        }
        ReadElement(text, used, element.Style(), place);
    }

    ModelPlace AddJoint(const ModelElement& element, ModelPlace place) {
        std::string name = NameOnSide(element.Word("name"), place.otherSide);
        if (name.empty()) element.Slip("the joint has no name");
        // After the swap of sides, so `Leg#L` in the mirrored third copy becomes `Leg3R`. Only the
        // first # is replaced.
        if (const size_t mark = name.find('#'); mark != name.npos) name.replace(mark, 1, std::to_string(place.number));

        // Taking only ahead and up leaves any mirroring to the shapes, as one in x: twin joints then turn alike.
        const Vec3 position(place.toJoint[3]);
        const Quat rotation = Math::LookRotation(Vec3(place.toJoint[2]), Vec3(place.toJoint[1]));
        const Mat4 toParent = Math::Compose(position, rotation, Vec3(1));
        m_model.joints.push_back(
            {name, place.joint, position, rotation, m_model.joints[place.joint].toModel * toParent});
        place.joint = static_cast<int>(m_model.joints.size()) - 1;
        // Leaves the scale and mirroring that the joint could not take: a place moved by 3 and
        // scaled by 2 gives a joint at 3 and a remainder that only scales by 2.
        place.toJoint = glm::inverse(toParent) * place.toJoint;
        return place;
    }

    void AddShape(const ModelElement& element, Solid solid, const ModelPlace& place, ModelDice& dice) {
        if (solid.faces.empty()) return element.Slip("the shape has too few points");
        if (element.Style().rough > 0) Roughen(solid, element.Style().rough, dice);
        solid.Transform(place.toJoint);

        std::string material(element.Swapped(element.Style().material));
        if (!Assets::Exists<Material>(material)) element.Slip(fmt::format("no such material: {}", material));
        // A vector times a matrix applies the transpose, which is the inverse here as joints only
        // turn and move: this is the model's up as the joint sees it.
        const Vec3 up(Vec4(Math::kUp, 0) * m_model.joints[place.joint].toModel);
        MeshData mesh = PaintFacets(solid, element, up, dice);
        Spend(element, std::max(mesh.vertices.size(), solid.points.size()));
        if (!mesh.indices.empty()) m_pieces.push_back({place.joint, std::move(material), std::move(mesh)});
    }

    // Stretches the element's rectangle of a texture over all that is in it, as seen from each side or from one.
    void LayIntoAtlas(const ModelElement& element, const ModelPlace& place, size_t firstPiece) {
        const Mat4 toModel = m_model.joints[place.joint].toModel * place.toJoint;
        // A mirrored copy and its twin have the same points in the element's space, so without a
        // change of sign the picture would be reversed on one of them.
        const bool mirrored = glm::determinant(toModel) < 0;
        const auto forEachVertex = [&](const auto& visit) {
            for (Piece& piece : std::span(m_pieces).subspan(firstPiece)) {
                // Inner elements are done before outer ones, so their own `uv` wins.
                if (piece.inAtlas) continue;
                const Mat4 toElement = glm::inverse(toModel) * m_model.joints[piece.joint].toModel;
                for (Vertex& vertex : piece.mesh.vertices)
                    visit(vertex, Math::TransformPoint(toElement, vertex.position),
                          Math::TransformVector(toElement, vertex.normal));
            }
        };

        std::optional<Bounds> bounds;
        // Two passes, since a share of the bounds is only known once all points are in. With no
        // piece left to lay out, neither pass visits anything and `bounds` is not touched.
        forEachVertex(
            [&](Vertex&, Vec3 point, Vec3) { (bounds ? *bounds : bounds.emplace(Bounds{point})).Encapsulate(point); });
        const Rect rect = element.Get("uv", Rect{0, 0, 1, 1});
        const Vec3 from = element.Get("uvFrom", Vec3());
        forEachVertex([&](Vertex& vertex, Vec3 point, Vec3 normal) {
            const Vec3 within = (point - bounds->center) / glm::max(bounds->Size(), Vec3(1e-4f));
            const Vec2 seen = ProjectFromSide(within, from == Vec3() ? normal : from);
            vertex.uv =
                rect.Center() + seen * Vec2(mirrored ? -1 : 1, 1) * rect.Size();  // an emblem reads on both sides
        });
        for (Piece& piece : std::span(m_pieces).subspan(firstPiece)) piece.inAtlas = true;
    }

    void JoinPieces() {
        std::vector<std::vector<const Piece*>> piecesOfJoints(m_model.joints.size());
        for (const Piece& piece : m_pieces) {
            piecesOfJoints[piece.joint].push_back(&piece);
            for (auto* materials : {&m_model.materials, &m_model.joints[piece.joint].materials})
                if (std::ranges::count(*materials, piece.material) == 0) materials->push_back(piece.material);
        }
        for (size_t index = 0; index < m_model.joints.size(); ++index) {
            Model::Joint& joint = m_model.joints[index];
            size_t vertexCount = 0;
            for (const Piece* piece : piecesOfJoints[index]) vertexCount += piece->mesh.vertices.size();
            MeshData mesh;
            mesh.vertices.reserve(vertexCount);
            // Submeshes are closed in the order of joint.materials, so the n-th submesh belongs to
            // the n-th material.
            for (const auto& material : joint.materials) {
                for (const Piece* piece : piecesOfJoints[index])
                    if (piece->material == material) mesh.Append(piece->mesh, Mat4());
                mesh.EndSubMesh();
            }
            if (!joint.materials.empty()) joint.mesh = std::make_shared<Mesh>(std::move(mesh));
        }
    }

    Model& m_model;
    std::vector<Piece> m_pieces;
    size_t m_spent = 0;
};

}  // namespace

// Null only if the text cannot be loaded; a text with mistakes still gives a model of what could
// be read.
std::shared_ptr<Model> Model::Read(const AssetFile& file) {
    const auto text = Assets::Load<ModelText>(file.path);
    if (!text) return nullptr;
    auto model = std::make_shared<Model>();
    ModelReader(*model).Read(*text);
    return model;
}
