#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/input/PointerHandlers.h"
#include "engine/scene/Component.h"
#include "game/items/Forward.h"
#include "game/items/ItemEnums.h"

class TextLabel;
class WargearManager;

// A knight on a turntable, and a button for each thing about it that can be changed: a tap takes the next choice.
// It dresses a knight of its own, for which it borrows the opponent's dresser, and leaves the saved game alone.
// Dragging its object turns the table by hand.
class WargearViewer final : public Component, public IDragHandler {
public:
    static void Describe(Fields<WargearViewer>& f);

    void OnCreated() override;
    void OnFrame(float dt) override;
    void OnDestroyed() override;
    void OnDrag(PointerEvent& event) override;

private:
    struct Option {
        std::string id;
        std::string label = id;
    };
    using Options = std::vector<Option>;
    using Apply = std::function<void(const std::string& id)>;
    struct Choice {
        Options options;
        Apply apply;
        Ref<TextLabel> label;
        size_t current = 0;
    };

    template <class Entry>
    static Options OptionsOf(const std::vector<Entry>& entries, std::string_view first = {});
    void AddGearChoices();
    void AddPaintChoices();
    void AddShowChoices();
    void AddChoice(SceneObject& column, const std::string& name, Options options, Apply apply);
    void TakeNext(Choice& choice);
    void Wear(ItemSubType subType, const std::string& setId);
    void Paint();
    void Dress();

    Ref<SceneObject> m_turntable;
    Ref<SceneObject> m_button;  // a template, with the labels "Name" and "Value"
    Ref<SceneObject> m_gearColumn;
    Ref<SceneObject> m_paintColumn;
    float m_turnRate = 20;  // degrees per second

    std::vector<Choice> m_choices;
    Ref<WargearManager> m_dresser;
    std::shared_ptr<KnightState> m_opponent;  // whom the dresser had before
    std::shared_ptr<KnightState> m_knight;
    Ref<SceneObject> m_model;
    std::string m_modelPath;
    struct Look {
        std::string livery, primary, secondary, trim, pattern, layout, emblem, lenses;
    } m_look;
    int m_stance = 0;
    float m_damage = 0;  // 0 whole, 1 wrecked
    bool m_turning = true;
};
