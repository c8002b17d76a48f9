#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/core/Signal.h"
#include "engine/data/Argument.h"

class Component;

// One call that a file has bound to an event:
//
//     <m_onBuy><call on="/Actions" do="GoToScreen" text="Shop"/></m_onBuy>
//
// `on` is a path, the object itself when left out, and may name the component ("/Actions:UIActions"). The constant is
// one of bool, int, float, text, enum and object. Without a constant the operation gets the event's own value if it
// takes one of that kind, and otherwise nothing. Objects answer to "SetActive", components to "SetEnabled".
struct BoundCall {
    static constexpr std::string_view kSetActive = "SetActive";

    Ref<Component> target;
    Ref<SceneObject> object;  // in its place, for kSetActive
    std::string operation;
    std::optional<Argument> constant;
};

class BoundCalls {
public:
    const std::vector<BoundCall>& Calls() const { return m_calls; }
    void SetCalls(std::vector<BoundCall> calls) { m_calls = std::move(calls); }

protected:
    void RunCalls(std::span<const Argument> ownValue) const;

private:
    std::vector<BoundCall> m_calls;
};

// A Signal that is also an authored field. The file's calls run first, then the listeners that code has added.
// A copy of the object takes the calls, never the listeners.
template <class... Value>
class Event : public BoundCalls, public Signal<Value...> {
public:
    static_assert(sizeof...(Value) <= 1, "an event carries one value at most");

    void Emit(Value... value) const {
        RunCalls(std::initializer_list<Argument>{ToArgument(value)...});
        Signal<Value...>::Emit(value...);
    }

    // A value of the kind that this event carries, if any, by which its calls are checked when they are read.
    static std::optional<Argument> Sample() {
        std::optional<Argument> sample;
        ((sample = SampleOf<std::remove_cvref_t<Value>>()), ...);
        return sample;
    }

private:
    template <class T>
    static Argument ToArgument(const T& value) {
        if constexpr (std::is_constructible_v<Argument, const T&>) {
            return value;
        } else {
            return Argument::Of(value);
        }
    }
    template <class T>
    static Argument SampleOf() {
        if constexpr (std::is_constructible_v<Argument, const T&>) {
            return T{};
        } else {
            return Argument::Record{kClassId<T>, nullptr};
        }
    }
};
