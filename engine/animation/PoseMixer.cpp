/*
 * Mixes animation clips into one pose for the objects below a root. Bind turns each track of a
 * clip into the index of a channel, and tracks that move the same thing share one. Mix adds
 * weighted samples to the channels, EndLayer folds these sums into the pose, and Write applies the
 * pose and clears it for the next frame. ReadParameters belongs between the last EndLayer and
 * Write. Bindings hold indices into the channel list, so channels are removed only in Rebind,
 * which drops all bindings too.
 */
#include "engine/animation/PoseMixer.h"

#include <algorithm>
#include <cstring>
#include <utility>

#include "engine/animation/Limb.h"
#include "engine/animation/RestPose.h"
#include "engine/animation/StateGraph.h"
#include "engine/data/ClassInfo.h"
#include "engine/scene/SceneObject.h"

namespace {

using Kind = TrackTarget::Kind;

Vec4 AsLanes(Quat rotation) { return {rotation.x, rotation.y, rotation.z, rotation.w}; }
Quat AsRotation(Vec4 lanes) { return glm::normalize(Quat(lanes.w, lanes.x, lanes.y, lanes.z)); }

bool IsOfTransform(Kind kind) { return kind == Kind::Position || kind == Kind::Rotation || kind == Kind::Scale; }

void* FieldOf(Component& component, const TrackTarget& target) {
    return static_cast<char*>(component.As(target.component->id)) + target.offset;
}

std::string TextOf(const void* field, const FieldType& type) {
    if (type.kind != FieldType::Kind::Asset) return type.format(field);
    const Asset* asset = type.asset(field);
    return asset ? asset->AssetPath() : std::string();
}

// Says whether the field changed: most do not in most frames, and telling the component can cost it a new layout.
bool WriteField(void* field, const TrackTarget& target, Vec4 value, const std::string& text) {
    if (target.kind == Kind::Text) {
        const FieldType& type = *target.fieldType;
        if (TextOf(field, type) == text) return false;
        return type.kind == FieldType::Kind::Asset ? type.loadAsset(text, field) : type.parse(text, field);
    }
    if (target.kind == Kind::Integer) {
        const int number = Math::RoundToInt(value.x);
        return std::exchange(*static_cast<int*>(field), number) != number;
    }
    // Compares only the lanes in use, bit by bit, so going from 0 to -0 counts as a change.
    const size_t size = sizeof(float) * target.lanes;
    if (std::memcmp(field, &value, size) == 0) return false;
    std::memcpy(field, &value, size);
    return true;
}

}  // namespace

SceneObject* FindAnimated(SceneObject& root, std::string_view path) {
    if (path.empty()) return &root;
    SceneObject* child = root.FindChild(path);
    return child ? child : root.FindDescendant(path);
}

// Binding the clips ahead lets their rests be read before the first of them moves anything.
void PoseMixer::Include(const std::shared_ptr<const StateGraph>& graph) {
    if (m_graph == graph) return;
    m_graph = graph;
    for (const auto& layer : graph->layers)
        for (const auto& state : layer.states)
            for (const auto& motion : state.motions)
                if (motion.clip) Bind(motion.clip);
}

// Makes the next Mix look up its objects afresh. Channels that still have an object keep their
// rest and displaced flag, so what a clip moved can still go back. Bindings are dropped because
// erasing shifts the channel indices, and poses are reset because their texts may point into
// released clips.
void PoseMixer::Rebind() {
    m_graph = nullptr;
    m_bindings.clear();
    std::erase_if(m_channels, [](const Channel& channel) { return !channel.object; });
    for (Channel& channel : m_channels) channel.pose = {channel.rest};
}

const PoseMixer::Binding& PoseMixer::Bind(const std::shared_ptr<const AnimationClip>& clip) {
    const auto known = std::ranges::find(m_bindings, clip, &Binding::clip);
    if (known != m_bindings.end()) return *known;

    Binding binding{clip};
    for (const ClipTrack& track : clip->tracks) {
        SceneObject* object = track.target.kind == Kind::Parameter ? &m_root : FindAnimated(m_root, track.target.path);
        binding.channels.push_back(FindOrAddChannel(object, track.target));
        if (track.target.kind != Kind::Reach) continue;
        // Claims the turns of the end, the middle and the upper joint, stopping short of the root.
        for (int joint = 0; joint < 3 && object && object != &m_root; ++joint, object = object->Parent())
            binding.limbJoints.push_back(FindOrAddChannel(object, {.kind = Kind::Rotation}));
    }
    return m_bindings.emplace_back(std::move(binding));
}

size_t PoseMixer::FindOrAddChannel(SceneObject* object, const TrackTarget& target) {
    Channel channel{.target = target, .object = object};
    // Without its path a target is known by its object, so two paths to one object share a
    // channel. A parameter keeps its path, which is its name.
    if (target.kind != Kind::Parameter) channel.target.path.clear();
    for (size_t i = 0; i < m_channels.size(); ++i)
        if (m_channels[i].object == object && m_channels[i].target == channel.target) return i;

    if (object && target.component) {
        const auto& components = object->Components();
        const auto match = std::ranges::find_if(components, [&](Component* c) { return c->As(target.component->id); });
        if (match != components.end()) channel.component = *match;
    }
    if (object && (channel.component || !target.component)) ReadRest(channel);
    channel.pose = {channel.rest};
    m_channels.push_back(std::move(channel));
    return m_channels.size() - 1;
}

// Joints take their rest from RestPose; other fields take the value they have when the channel is
// made, so that must happen before a clip changes them.
void PoseMixer::ReadRest(Channel& channel) {
    const TrackTarget& target = channel.target;
    SceneObject& object = *channel.object;
    switch (target.kind) {
    case Kind::Position: channel.rest = {RestPose::Of(object).position, 0}; break;
    case Kind::Rotation: channel.rest = AsLanes(RestPose::Of(object).rotation); break;
    case Kind::Scale: channel.rest = {RestPose::Of(object).scale, 0}; break;
    case Kind::Active: channel.rest.x = object.IsActive(); break;
    case Kind::Enabled: channel.rest.x = channel.component->IsEnabled(); break;
    case Kind::Integer:
        channel.rest.x = static_cast<float>(*static_cast<int*>(FieldOf(*channel.component, target)));
        break;
    case Kind::Numbers:
        std::copy_n(static_cast<float*>(FieldOf(*channel.component, target)), target.lanes, &channel.rest.x);
        break;
    case Kind::Text: channel.restText = TextOf(FieldOf(*channel.component, target), *target.fieldType); break;
    case Kind::Reach:
    case Kind::Parameter: break;
    }
}

void PoseMixer::Mix(const std::shared_ptr<const AnimationClip>& clip, float timeInClip, float weight) {
    // Written this way round, the test also turns away a NaN weight, which would spoil the sums.
    if (!(weight > 0)) return;
    const Binding& binding = Bind(clip);
    for (size_t i = 0; i < clip->tracks.size(); ++i) {
        const ClipTrack& track = clip->tracks[i];
        Channel& channel = m_channels[binding.channels[i]];
        const float time = track.delay == 0 ? timeInClip : clip->TimeInClip(timeInClip - track.delay, clip->wrap);
        Vec4 value = track.Evaluate(time);

        if (track.target.kind == Kind::Rotation) {
            const Quat turn = Math::FromEuler(Vec3(value));
            value = AsLanes(track.relative ? AsRotation(channel.rest) * turn : turn);
            // A quaternion and its negative are the same turn but would cancel in the sum, so each
            // sample takes the sign nearer to the sum so far, or to the rest if it is the first.
            if (glm::dot(value, channel.layer.weight > 0 ? channel.layer.sum : channel.rest) < 0) value = -value;
        } else if (track.relative) {
            value += channel.rest;
        } else if (track.target.kind == Kind::Text && weight > channel.layer.heaviest) {
            const int last = static_cast<int>(track.texts.size()) - 1;
            // Texts cannot be blended: the heaviest clip of the layer wins, and the first one
            // mixed wins a tie.
            channel.pose.text = &track.texts[Math::Clamp(Math::RoundToInt(value.x), 0, last)];
            channel.layer.heaviest = weight;
        }
        channel.layer.sum += value * weight;
        channel.layer.weight += weight;
    }
    // Under Unnamed::Leave a joint of weight 0 would not be written and would keep the last
    // frame's reach, from which this one would then go on.
    for (const size_t joint : binding.limbJoints) m_channels[joint].pose.weight = 1;
}

void PoseMixer::EndLayer(Blend blend) {
    for (Channel& channel : m_channels) {
        const Channel::Layer layer = std::exchange(channel.layer, {});
        if (layer.weight <= 0) continue;
        // Samples 2 at weight 0.5 and 8 at 0.25 sum to 3; over 0.75 that is 4, which a share of
        // 0.75 lays over a 0 below to give 3.
        const Vec4 mixed = layer.sum / layer.weight;
        const float share = std::min(layer.weight, 1.f);
        Vec4& value = channel.pose.value;

        if (channel.target.kind == Kind::Rotation) {
            const Quat below = AsRotation(value);
            // Add takes the turn that leads from the rest to the mix and applies it on top of the
            // pose below; a mix equal to the rest changes nothing.
            const Quat full = blend == Blend::Add ? below * glm::conjugate(AsRotation(channel.rest)) * AsRotation(mixed)
                                                  : AsRotation(mixed);
            value = AsLanes(share < 1 ? Math::Lerp(below, full, share) : full);
        } else if (blend == Blend::Add) {
            value += (mixed - channel.rest) * share;
        } else {
            // A limb that is only partly led goes part of the way by its joints' turns, not to a nearer place.
            const bool whole = share >= 1 || (channel.target.kind == Kind::Reach && channel.pose.weight == 0);
            value = whole ? mixed : Math::Lerp(value, mixed, share);
        }
        // The largest share of the layers so far, so it stays at most 1; WriteReach uses it as the
        // limb's weight.
        channel.pose.weight = std::max(channel.pose.weight, share);
    }
}

// A displaced parameter that no clip leads any more is handed out once more with its rest, until
// Write clears the flag.
void PoseMixer::ReadParameters(const std::function<void(std::string_view, float)>& take) const {
    for (const Channel& channel : m_channels)
        if (channel.target.kind == Kind::Parameter && (channel.pose.weight > 0 || channel.displaced))
            take(channel.target.path, channel.pose.value.x);
}

// Transforms go first, then limbs reach from the finished pose, and last come switches and fields.
void PoseMixer::Write(Unnamed unnamed) {
    for (const Channel& channel : m_channels) {
        const bool due = channel.pose.weight > 0 || unnamed == Unnamed::Rest;
        if (due && channel.object && IsOfTransform(channel.target.kind)) WriteChannel(channel, channel.pose.value, {});
    }
    for (const Channel& channel : m_channels)
        if (channel.target.kind == Kind::Reach && channel.object && channel.pose.weight > 0) WriteReach(channel);

    // These run other components' steps, which may come back here: by index, and the write is the last use of a
    // channel.
    for (size_t i = 0; i < m_channels.size() && m_root.IsAlive(); ++i) {
        Channel& channel = m_channels[i];
        // Each channel is cleared, transforms too, before its own write, so a call that comes back
        // here finds it ready for the next frame.
        const Channel::Pose pose = std::exchange(channel.pose, {channel.rest});
        const bool wasDisplaced = std::exchange(channel.displaced, pose.weight > 0);
        const bool due = pose.weight > 0 || (wasDisplaced && unnamed == Unnamed::Rest);
        if (!due || !channel.object || IsOfTransform(channel.target.kind)) continue;
        WriteChannel(channel, pose.value, pose.text ? *pose.text : channel.restText);
    }
}

void PoseMixer::WriteChannel(const Channel& channel, Vec4 value, const std::string& text) {
    SceneObject& object = *channel.object;
    Component* component = channel.component;
    // A blend of on and off switches at the half: 0.5 is on, 0.4 is off.
    const bool on = value.x >= 0.5f;
    switch (channel.target.kind) {
    case Kind::Position: return object.SetLocalPosition(Vec3(value));
    case Kind::Rotation: return object.SetLocalRotation(AsRotation(value));
    case Kind::Scale: return object.SetLocalScale(Vec3(value));
    case Kind::Active: return object.SetActive(on);
    case Kind::Enabled:
        if (component) component->SetEnabled(on);
        return;
    case Kind::Numbers:
    case Kind::Integer:
    case Kind::Text:
        if (component && WriteField(FieldOf(*component, channel.target), channel.target, value, text))
            component->OnFieldsWritten();
        return;
    case Kind::Reach:
    case Kind::Parameter: return;
    }
}

void PoseMixer::WriteReach(const Channel& channel) {
    SceneObject& end = *channel.object;
    // The walk below ends only at the root, so the end must lie under it.
    if (&end == &m_root || !end.IsWithin(m_root)) return;

    Vec3 restPlace = RestPose::Of(end).position;
    Quat level = end.LocalRotation();  // a foot keeps its turn against the figure, however the leg is bent
    // Carries the end's rest place up into the root's space: (0, -1, 0) in an unturned, unscaled
    // joint at (0, 2, 0) becomes (0, 1, 0). The channel's value is an offset from there.
    for (SceneObject* joint = end.Parent(); joint != &m_root; joint = joint->Parent()) {
        const RestPose& rest = RestPose::Of(*joint);
        restPlace = rest.position + rest.rotation * (rest.scale * restPlace);
        level = rest.rotation * level;
    }
    ReachFor(end, m_root.PointToWorld(restPlace + Vec3(channel.pose.value)), channel.pose.weight);
    end.SetRotation(Math::Lerp(end.Rotation(), m_root.Rotation() * level, channel.pose.weight));
}
