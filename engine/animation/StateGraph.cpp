/*
 * Reads a state graph from XML: parameters, layers, the states of each layer with their motions,
 * and the transitions between them. GraphReader works in an order that lets names be turned into
 * indices at once: parameters first, then all states of a layer, then its transitions. Mistakes in
 * the file are passed to Slip and reading goes on. HoldsFor tests a condition of the finished
 * graph against a parameter's value.
 */
#include "engine/animation/StateGraph.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/data/XmlFile.h"

namespace {

constexpr float kUsualFade = 0.2f;  // seconds

// Of several entries with one name the first is found.
template <class Named>
std::optional<size_t> IndexOfName(const std::vector<Named>& list, std::string_view name) {
    const auto found = std::ranges::find(list, name, &Named::name);
    return found == list.end() ? std::nullopt : std::optional<size_t>(found - list.begin());
}

class GraphReader {
public:
    GraphReader(const XmlFile& file, StateGraph& graph) : m_file(file), m_graph(graph) {}

    void Read() {
        const pugi::xml_node root = m_file.Root();
        m_file.SlipUnknownAttributes(root, {"floats", "bools", "triggers"});
        for (const pugi::xml_attribute list : root.attributes()) ReadParameters(list);
        // The root is itself a layer, read first, so its states come before those of the layer
        // elements.
        ReadLayer(root);
        for (const pugi::xml_node layer : root.children("layer")) {
            m_file.SlipUnknownAttributes(layer, {"name", "additive"});
            ReadLayer(layer);
        }
    }

private:
    using Test = StateGraph::Condition::Test;

    void ReadParameters(pugi::xml_attribute list) {
        for (const std::string_view word : Strings::Words(list.value())) {
            const auto sides = Strings::Split(word, '=');
            // The word speed=1.5 gives a parameter that starts at 1.5, a bare speed one that
            // starts at 0. Only those in the triggers list get the last flag.
            StateGraph::Parameter parameter{std::string(sides[0]), 0, list.name() == std::string_view("triggers")};
            if (sides.size() > 1 && !ParseValue(sides[1], parameter.initial)) m_file.SlipUnreadable(list);
            m_graph.parameters.push_back(std::move(parameter));
        }
    }

    void ReadLayer(pugi::xml_node element) {
        StateGraph::Layer layer{.additive = m_file.Attribute(element, "additive", false)};
        for (const pugi::xml_node child : element.children()) {
            const std::string_view kind = child.name();
            if (kind == "state") {
                layer.states.push_back(ReadState(child));
            } else if (kind != "go" && (kind != "layer" || element != m_file.Root())) {
                m_file.Slip(child, fmt::format("no such element: {}", kind));
            }
        }
        // A layer without states is reported and left out of the graph.
        if (layer.states.empty()) return m_file.Slip(element, "there is no state");

        // Transitions need a second pass, since one may lead to a state further down. Each state
        // element added exactly one state, so the index keeps elements and states in step.
        size_t index = 0;
        for (const pugi::xml_node state : element.children("state"))
            layer.states[index++].transitions = ReadTransitions(state, layer);
        // These are the go elements directly in the layer, outside its states.
        layer.fromAnyState = ReadTransitions(element, layer);
        m_graph.layers.push_back(std::move(layer));
    }

    StateGraph::State ReadState(pugi::xml_node element) {
        m_file.SlipUnknownAttributes(element, {"name", "clip", "speed", "speedBy", "blendBy"});
        StateGraph::State state{.name = element.attribute("name").value(),
                                .speed = m_file.Attribute(element, "speed", 1.f)};
        if (const auto name = element.attribute("speedBy")) state.speedBy = FindParameter(name, name.value());
        if (const auto name = element.attribute("blendBy")) state.blendBy = FindParameter(name, name.value());
        for (const pugi::xml_node child : element.children()) {
            const std::string_view kind = child.name();
            if (kind == "blend") {
                m_file.SlipUnknownAttributes(child, {"at", "clip"});
                state.motions.push_back(ReadMotion(child));
            } else if (kind != "go") {
                m_file.Slip(child, fmt::format("no such element: {}", kind));
            }
        }
        // Without blend elements the state's own clip becomes its single motion, so a state has at
        // least one motion, though its clip may be null.
        if (state.motions.empty()) state.motions.push_back(ReadMotion(element));
        // Motions with the same place keep the file's order.
        std::ranges::stable_sort(state.motions, {}, &StateGraph::Motion::at);
        return state;
    }

    StateGraph::Motion ReadMotion(pugi::xml_node element) {
        const pugi::xml_attribute path = element.attribute("clip");
        auto clip = path ? Assets::Load<AnimationClip>(path.value()) : nullptr;
        if (path && !clip) m_file.Slip(path, fmt::format("no such clip: {}", path.value()));
        return {std::move(clip), m_file.Attribute(element, "at", 0.f)};
    }

    std::vector<StateGraph::Transition> ReadTransitions(pugi::xml_node owner, const StateGraph::Layer& layer) {
        std::vector<StateGraph::Transition> transitions;
        for (const pugi::xml_node element : owner.children("go"))
            if (auto transition = ReadTransition(element, layer)) transitions.push_back(std::move(*transition));
        return transitions;
    }

    std::optional<StateGraph::Transition> ReadTransition(pugi::xml_node element, const StateGraph::Layer& layer) {
        m_file.SlipUnknownAttributes(element, {"to", "when", "after", "fade", "again"});
        const auto to = layer.FindState(element.attribute("to").value());
        if (!to) {
            m_file.Slip(element, fmt::format("no such state: {}", element.attribute("to").value()));
            return std::nullopt;
        }
        StateGraph::Transition transition{.to = *to,
                                          .fade = m_file.Attribute(element, "fade", kUsualFade),
                                          .again = m_file.Attribute(element, "again", false)};
        const pugi::xml_attribute when = element.attribute("when");
        for (const std::string_view text : Strings::Words(when.value(), ",")) {
            const auto condition = ReadCondition(when, text);
            // One bad condition drops the whole transition; without that condition it could be
            // taken too readily.
            if (!condition) return std::nullopt;
            transition.conditions.push_back(*condition);
        }
        // A transition with no conditions gets an after of 1 unless the file gives another; one
        // with conditions has it set only if the file names it.
        if (element.attribute("after") || transition.conditions.empty())
            transition.after = m_file.Attribute(element, "after", 1.f);
        return transition;
    }

    // The short forms are spelt out first: hurt becomes hurt isnt 0, and not hurt becomes hurt is
    // 0. Other texts need three words, such as speed above 0.5.
    std::optional<StateGraph::Condition> ReadCondition(pugi::xml_attribute place, std::string_view text) {
        static constexpr std::pair<std::string_view, Test> kTests[] = {
            {"above", Test::Above}, {"below", Test::Below}, {"is", Test::Equal}, {"isnt", Test::NotEqual}};

        auto words = Strings::Words(text);
        if (words.size() == 1) words = {words[0], "isnt", "0"};
        if (words.size() == 2 && words[0] == "not") words = {words[1], "is", "0"};
        float value = 0;
        for (const auto& [word, test] : kTests) {
            if (words.size() != 3 || words[1] != word || !ParseValue(words[2], value)) continue;
            const auto parameter = FindParameter(place, words[0]);
            // An unknown parameter was already reported by FindParameter, so it ends here rather
            // than being called unreadable as well.
            return parameter ? std::optional(StateGraph::Condition{*parameter, test, value}) : std::nullopt;
        }
        m_file.SlipUnreadable(place);
        return std::nullopt;
    }

    std::optional<size_t> FindParameter(pugi::xml_attribute place, std::string_view name) {
        const auto index = m_graph.FindParameter(name);
        if (!index) m_file.Slip(place, fmt::format("no such parameter: {}", name));
        return index;
    }

    const XmlFile& m_file;
    StateGraph& m_graph;
};

}  // namespace

// Null only if there is no XML to read from; a graph with mistakes is still returned with what
// could be read.
std::shared_ptr<StateGraph> StateGraph::Read(const AssetFile& file) {
    const auto xml = file.ReadXml();
    if (!xml) return nullptr;
    auto graph = std::make_shared<StateGraph>();
    GraphReader(*xml, *graph).Read();
    return graph;
}

// Above and below are strict, so 0.5 is not above 0.5. Equality is exact, which suits whole values
// such as 0 and 1.
bool StateGraph::Condition::HoldsFor(float actual) const {
    switch (test) {
    case Test::Above: return actual > value;
    case Test::Below: return actual < value;
    case Test::Equal: return actual == value;
    case Test::NotEqual: break;
    }
    return actual != value;
}

std::optional<size_t> StateGraph::Layer::FindState(std::string_view name) const { return IndexOfName(states, name); }

std::optional<size_t> StateGraph::FindParameter(std::string_view name) const { return IndexOfName(parameters, name); }
