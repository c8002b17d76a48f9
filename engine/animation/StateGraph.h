#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/AnimationClip.h"

// The states of an Animator and the ways between them, from a ".graph" file (docs/animation.md).
class StateGraph final : public Asset {
public:
    using AssetKind = StateGraph;
    static std::shared_ptr<StateGraph> Read(const AssetFile& file);

    struct Parameter {
        std::string name;
        float initial = 0;  // a flag is 0 or 1
        bool isTrigger = false;
    };

    struct Condition {
        enum class Test { Above, Below, Equal, NotEqual };
        size_t parameter = 0;
        Test test = Test::NotEqual;
        float value = 0;

        bool HoldsFor(float actual) const;
    };

    struct Transition {
        size_t to = 0;
        std::vector<Condition> conditions;
        std::optional<float> after;  // the normalised time that the state must have reached
        float fade = 0;              // seconds
        bool again = false;          // one from any state may also restart its own target
    };

    struct Motion {
        std::shared_ptr<const AnimationClip> clip;  // may be missing
        float at = 0;                               // the value of `blendBy` at which it plays alone
    };

    struct State {
        std::string name;
        std::vector<Motion> motions;  // at least one, by rising `at`
        std::optional<size_t> blendBy, speedBy;
        float speed = 1;
        std::vector<Transition> transitions;
    };

    struct Layer {
        std::vector<State> states;  // at least one; the first is the entry
        std::vector<Transition> fromAnyState;
        bool additive = false;

        std::optional<size_t> FindState(std::string_view name) const;
    };

    std::optional<size_t> FindParameter(std::string_view name) const;

    std::vector<Parameter> parameters;
    std::vector<Layer> layers;
};
