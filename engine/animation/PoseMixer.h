#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/animation/AnimationClip.h"
#include "engine/core/Ref.h"

class Component;
class SceneObject;
class StateGraph;

// What a clip means by a path: `root` itself for an empty one, else that child, else the first of that name below.
SceneObject* FindAnimated(SceneObject& root, std::string_view path);

// Blends clips into one pose, layer by layer, and writes it to the objects below a root. Tracks whose object or
// component is missing are passed over, so that one clip serves figures with different gear.
class PoseMixer {
public:
    enum class Blend { Replace, Add };
    enum class Unnamed { Leave, Rest };  // what becomes of things that known clips move, but none of the mixed ones

    explicit PoseMixer(SceneObject& root) : m_root(root) {}

    void Include(const std::shared_ptr<const StateGraph>& graph);  // makes all its clips known
    void Rebind();

    void Mix(const std::shared_ptr<const AnimationClip>& clip, float timeInClip, float weight);
    // Lays what was mixed over the layers before it, which show through where the weights add up to less than 1.
    void EndLayer(Blend blend = Blend::Replace);
    void ReadParameters(const std::function<void(std::string_view name, float value)>& take) const;
    void Write(Unnamed unnamed);

private:
    struct Channel {
        TrackTarget target;
        Ref<SceneObject> object;
        Ref<Component> component;
        Vec4 rest;
        std::string restText;

        struct Layer {
            Vec4 sum;
            float weight = 0, heaviest = 0;
        } layer;
        struct Pose {
            Vec4 value;
            const std::string* text = nullptr;
            float weight = 0;
        } pose;
        bool displaced = false;  // the last write was not its rest
    };
    struct Binding {
        std::shared_ptr<const AnimationClip> clip;
        std::vector<size_t> channels;    // one for each track
        std::vector<size_t> limbJoints;  // written too, so that a limb reaches from the same pose in every frame
    };

    const Binding& Bind(const std::shared_ptr<const AnimationClip>& clip);
    size_t FindOrAddChannel(SceneObject* object, const TrackTarget& target);
    static void ReadRest(Channel& channel);
    static void WriteChannel(const Channel& channel, Vec4 value, const std::string& text);
    void WriteReach(const Channel& channel);

    SceneObject& m_root;
    std::shared_ptr<const StateGraph> m_graph;
    std::vector<Binding> m_bindings;
    std::vector<Channel> m_channels;
};
