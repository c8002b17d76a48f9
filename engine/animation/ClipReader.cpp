#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "engine/animation/AnimationClip.h"
#include "engine/animation/ClipKeys.h"
#include "engine/data/ClassRegistry.h"
#include "engine/data/FieldReader.h"
#include "engine/math/Geometry.h"

namespace {

struct JointProperty {
    std::string_view name;
    TrackTarget::Kind kind;
    bool relative = false;
};

constexpr JointProperty kJointProperties[] = {
    {"position", TrackTarget::Kind::Position}, {"offset", TrackTarget::Kind::Position, true},
    {"rotation", TrackTarget::Kind::Rotation}, {"turn", TrackTarget::Kind::Rotation, true},
    {"scale", TrackTarget::Kind::Scale},       {"reach", TrackTarget::Kind::Reach},
    {"active", TrackTarget::Kind::Active},
};

int FloatsIn(ClassId type) {
    if (type == kClassId<float>) return 1;
    if (type == kClassId<Vec2>) return 2;
    if (type == kClassId<Vec3>) return 3;
    return type == kClassId<Vec4> || type == kClassId<Color> || type == kClassId<Rect> ? 4 : 0;
}

// Follows "shape.radius" or "color.a" through the target's component.
bool AimAtField(TrackTarget& target, std::span<const std::string_view> names) {
    const ClassInfo* record = target.component;
    for (; record && !names.empty(); names = names.subspan(1)) {
        const FieldInfo* field = record->FindField(names[0]);
        if (!field) return false;
        target.offset += field->offset;
        target.fieldType = field->type;
        record = field->type->kind == FieldType::Kind::Record ? &field->type->record() : nullptr;
    }
    if (record) return false;

    const FieldType& type = *target.fieldType;
    const int floats = FloatsIn(type.id);
    if (!names.empty()) {
        const size_t lane = std::string_view(type.id == kClassId<Color> ? "rgba" : "xyzw").find(names[0]);
        if (names.size() > 1 || names[0].size() != 1 || lane >= static_cast<size_t>(floats)) return false;
        target.offset += static_cast<ptrdiff_t>(lane * sizeof(float));
    }
    target.lanes = names.empty() ? std::max(floats, 1) : 1;
    using enum TrackTarget::Kind;
    target.kind = floats > 0 ? Numbers : type.id == kClassId<int> ? Integer : Text;
    return type.kind == FieldType::Kind::Value || type.kind == FieldType::Kind::Asset;
}

std::optional<ClipTrack> TrackFor(std::string_view path, std::string_view property) {
    ClipTrack track{.target = {.path = std::string(path)}};
    TrackTarget& target = track.target;
    const auto known = std::ranges::find(kJointProperties, property, &JointProperty::name);
    if (known != std::end(kJointProperties)) {
        target.kind = known->kind;
        target.lanes = known->kind == TrackTarget::Kind::Active ? 1 : 3;
        track.relative = known->relative;
        return track;
    }

    const auto names = Strings::Split(property, '.');
    target.component = names.size() > 1 ? ClassRegistry::Find(names[0]) : nullptr;
    if (!target.component || !target.component->IsA(kClassId<Component>)) return std::nullopt;
    if (names.size() == 2 && names[1] == "enabled") {
        target.kind = TrackTarget::Kind::Enabled;
        target.lanes = 1;
        return track;
    }
    return AimAtField(target, std::span(names).subspan(1)) ? std::optional(track) : std::nullopt;
}

// Tries the text on a component made for the purpose, so that a wrong sprite is reported now and not in mid-play.
bool FitsField(const TrackTarget& target, std::string_view text) {
    if (!target.component->create) return true;
    void* whole = target.component->create();
    const std::unique_ptr<Component> owner(static_cast<Component*>(target.component->Cast(whole, kClassId<Component>)));
    void* field = static_cast<char*>(whole) + target.offset;
    const FieldType& type = *target.fieldType;
    return type.kind == FieldType::Kind::Asset ? type.loadAsset(text, field) : type.parse(text, field);
}

bool ReadKeyValue(ClipKey& key, ClipTrack& track) {
    using enum TrackTarget::Kind;
    const TrackTarget& target = track.target;
    if (target.kind == Text) {
        key.ease = Ease::Step;
        key.value.x = static_cast<float>(track.texts.size());
        track.texts.emplace_back(key.text);
        return FitsField(target, key.text);
    }
    if (target.kind == Active || target.kind == Enabled) {
        bool on = false;
        const bool readable = ParseValue(key.text, on);
        key.ease = Ease::Step;
        key.value.x = on;
        return readable;
    }
    if (Color color; target.lanes == 4 && target.fieldType->id == kClassId<Color>) {
        const bool readable = ParseValue(key.text, color);
        key.value = {color.r, color.g, color.b, color.a};
        return readable;
    }
    const int count = ParseFloats(key.text, std::span(&key.value.x, target.lanes));
    if (count == 1 && target.kind != Rotation) key.value = Vec4(key.value.x);
    return count == 1 || count == target.lanes;
}

// "ArmL" for "ArmR" and the other way round, in each piece of the path.
std::string TwinPath(std::string path) {
    for (size_t i = 0; i < path.size(); ++i)
        if ((path[i] == 'L' || path[i] == 'R') && (i + 1 == path.size() || path[i + 1] == '/'))
            path[i] = path[i] == 'L' ? 'R' : 'L';
    return path;
}

class ClipReader {
public:
    ClipReader(const XmlFile& file, AnimationClip& clip) : m_file(file), m_clip(clip) {}

    void Read(pugi::xml_node root) {
        m_file.SlipUnknownAttributes(root, {"name", "length", "wrap", "ease"});
        m_clip.wrap = m_file.Attribute(root, "wrap", WrapMode::Once);
        ReadElements(root);

        std::ranges::stable_sort(m_clip.events, {}, &ClipEvent::time);
        m_clip.length = std::max(m_file.Attribute(root, "length", m_lastTime), 0.f);
        for (Draft& draft : m_drafts) Finish(draft);
        for (const auto& [keys, track] : {std::pair(&m_travel, &m_clip.rootTravel), {&m_yaw, &m_clip.rootYaw}})
            for (int lane = 0; lane < 3 && !keys->empty(); ++lane) track->lanes.push_back(CurveThrough(*keys, lane, 0));
    }

private:
    struct Draft {
        ClipTrack track;
        std::vector<ClipKey> keys;
        std::optional<float> twinDelay;
    };

    void ReadElements(pugi::xml_node clip) {
        const Ease outerEase = std::exchange(m_ease, m_file.Attribute(clip, "ease", Ease::Smooth));
        m_open.push_back(clip);
        for (const pugi::xml_node element : clip.children()) ReadElement(element);
        m_open.pop_back();
        m_ease = outerEase;
    }

    void ReadUse(pugi::xml_node element) {
        m_file.SlipUnknownAttributes(element, {"clip", "at"});
        const char* name = element.attribute("clip").value();
        const pugi::xml_node used = m_file.Root().find_child_by_attribute("clip", "name", name);
        if (!used) return m_file.Slip(element, fmt::format("no such clip in this file: {}", name));
        if (std::ranges::count(m_open, used) > 0) return m_file.Slip(element, fmt::format("{} uses itself", name));

        const float later = std::max(m_file.Attribute(element, "at", 0.f), 0.f);
        const float outerStart = std::exchange(m_start, m_start + later);
        ReadElements(used);
        m_start = outerStart;
    }

    void ReadElement(pugi::xml_node element) {
        const std::string_view kind = element.name();
        if (kind == "track") return ReadTracks(element);
        if (kind == "pose") return ReadPose(element);
        if (kind == "root") return ReadRoot(element);
        if (kind == "parameter") return ReadParameters(element);
        if (kind == "event") return ReadEvent(element);
        if (kind == "use") return ReadUse(element);
        m_file.Slip(element, fmt::format("no such element: {}", kind));
    }

    void ReadTracks(pugi::xml_node element) {
        const Ease ease = m_file.Attribute(element, "ease", m_ease);
        for (const pugi::xml_attribute keys : element.attributes()) {
            const std::string_view name = keys.name();
            if (name == "on" || name == "ease" || name == "delay" || name == "mirror") continue;
            Draft* draft = DraftFor(keys, element.attribute("on").value(), name);
            if (!draft) continue;
            AddKeys(keys, SplitKeys(keys.value(), ease), draft->track, draft->keys);
            draft->track.delay = m_file.Attribute(element, "delay", 0.f);
            if (element.attribute("mirror")) draft->twinDelay = m_file.Attribute(element, "mirror", 0.f);
        }
    }

    void ReadPose(pugi::xml_node element) {
        const float time = std::max(m_file.Attribute(element, "at", 0.f), 0.f);
        const Ease ease = m_file.Attribute(element, "ease", m_ease);
        for (const pugi::xml_attribute value : element.attributes()) {
            const std::string_view name = value.name();
            if (name == "at" || name == "ease") continue;
            const size_t dot = name.find('.');
            if (Draft* draft = DraftFor(value, name.substr(0, dot), dot == name.npos ? "turn" : name.substr(dot + 1)))
                AddKeys(value, std::vector<ClipKey>{{time, ease, value.value()}}, draft->track, draft->keys);
        }
    }

    void ReadRoot(pugi::xml_node element) {
        m_file.SlipUnknownAttributes(element, {"travel", "yaw"});
        m_clip.rootYaw.target.lanes = 1;
        if (const auto keys = element.attribute("travel"))
            AddKeys(keys, SplitKeys(keys.value(), Ease::Linear), m_clip.rootTravel, m_travel);
        if (const auto keys = element.attribute("yaw"))
            AddKeys(keys, SplitKeys(keys.value(), Ease::Linear), m_clip.rootYaw, m_yaw);
    }

    void ReadParameters(pugi::xml_node element) {
        for (const pugi::xml_attribute keys : element.attributes()) {
            Draft& draft = m_drafts.emplace_back();
            draft.track.target = {.kind = TrackTarget::Kind::Parameter, .path = keys.name(), .lanes = 1};
            AddKeys(keys, SplitKeys(keys.value(), m_ease), draft.track, draft.keys);
        }
    }

    void ReadEvent(pugi::xml_node element) {
        m_file.SlipUnknownAttributes(element, {"at", "on", "do", "bool", "int", "float", "text", "enum"});
        ClipEvent event{m_start + std::max(m_file.Attribute(element, "at", 0.f), 0.f), element.attribute("on").value(),
                        element.attribute("do").value()};
        if (event.operation.empty()) return m_file.Slip(element, "the event does not say what to do");
        if (auto constant = FieldReader(m_file).ReadConstant(element)) event.arguments.push_back(std::move(*constant));
        m_lastTime = std::max(m_lastTime, event.time);
        m_clip.events.push_back(std::move(event));
    }

    Draft* DraftFor(pugi::xml_attribute place, std::string_view path, std::string_view property) {
        auto track = TrackFor(path, property);
        if (!track) {
            m_file.Slip(place, fmt::format("a clip cannot move this: {}", property));
            return nullptr;
        }
        for (Draft& draft : m_drafts)
            if (draft.track.target == track->target && draft.track.relative == track->relative) return &draft;
        return &m_drafts.emplace_back(Draft{std::move(*track)});
    }

    void AddKeys(pugi::xml_attribute place, std::optional<std::vector<ClipKey>> added, ClipTrack& track,
                 std::vector<ClipKey>& keys) {
        if (!added || !std::ranges::all_of(*added, [&](ClipKey& key) { return ReadKeyValue(key, track); }))
            return m_file.SlipUnreadable(place);
        for (ClipKey& key : *added) {
            key.time += m_start;
            keys.insert(std::ranges::upper_bound(keys, key.time, {}, &ClipKey::time), key);
            m_lastTime = std::max(m_lastTime, key.time);
        }
    }

    void Finish(Draft& draft) {
        if (draft.keys.empty()) return;
        AddTrack(draft.track, draft.keys);
        if (!draft.twinDelay) return;

        using enum TrackTarget::Kind;
        TrackTarget& target = draft.track.target;
        const Vec4 flip = target.kind == Rotation                           ? Vec4(1, -1, -1, 1)
                          : target.kind == Position || target.kind == Reach ? Vec4(-1, 1, 1, 1)
                                                                            : Vec4(1);
        for (ClipKey& key : draft.keys) key.value *= flip;
        target.path = TwinPath(target.path);
        draft.track.delay += *draft.twinDelay;
        AddTrack(draft.track, draft.keys);
    }

    void AddTrack(ClipTrack track, const std::vector<ClipKey>& keys) {
        const float loopLength = m_clip.wrap == WrapMode::Loop ? m_clip.length : 0;
        for (int lane = 0; lane < track.target.lanes; ++lane)
            track.lanes.push_back(CurveThrough(keys, lane, loopLength));
        m_clip.tracks.push_back(std::move(track));
    }

    const XmlFile& m_file;
    AnimationClip& m_clip;
    Ease m_ease = Ease::Smooth;
    std::vector<pugi::xml_node> m_open;  // the clip, and those that it is just using
    float m_start = 0;                   // seconds; where the innermost of them begins
    float m_lastTime = 0;
    std::vector<Draft> m_drafts;
    std::vector<ClipKey> m_travel, m_yaw;
};

}  // namespace

std::shared_ptr<AnimationClip> AnimationClip::Read(const AssetFile& file) {
    const auto xml = file.ReadXml();
    if (!xml) return nullptr;
    const auto read = [&](pugi::xml_node element) {
        auto clip = std::make_shared<AnimationClip>();
        ClipReader(*xml, *clip).Read(element);
        return clip;
    };
    const pugi::xml_node root = xml->Root();
    if (!file.part.empty()) {
        const pugi::xml_node named = root.find_child_by_attribute("clip", "name", file.part.c_str());
        return named ? read(named) : nullptr;
    }
    if (std::string_view(root.name()) != "clips") return read(root);

    // Asked for as a whole, a file of many is read through for its slips, and stands for its last.
    std::shared_ptr<AnimationClip> last;
    for (const pugi::xml_node element : root.children()) last = read(element);
    return last;
}
