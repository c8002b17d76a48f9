#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/input/PointerHandlers.h"
#include "engine/scene/Component.h"
#include "game/items/Forward.h"
#include "game/items/ItemEnums.h"

class TextLabel;
class WargearManager;

// A knight on a turntable, and a button for each thing about it that can be changed: a tap takes the next choice.
// It dresses a knight of its own, with the opponent's dresser. Dragging its object turns the table by hand.
class WargearViewer final : public Component, public IDragHandler {
public:
    static void Describe(Fields<WargearViewer>& f);

    void OnCreated() override;
    void OnFrame(float dt) override;
    void OnDrag(PointerEvent& event) override;

private:
    using Options = std::vector<std::string>;
    using Apply = std::function<void(const std::string& option)>;
    struct Choice {
        Options options;
        Apply apply;
        Ref<TextLabel> label;
        size_t current = 0;
    };

    void AddGearChoices();
    void AddPaintChoices();
    void AddShowChoices();
    void AddChoice(SceneObject& column, const std::string& name, Options options, Apply apply);
    void TakeNext(Choice& choice);
    void Wear(ItemSubType subType, const std::string& setId);
    void Paint();
    void Dress();
    static WargearManager& Dresser();

    Ref<SceneObject> m_turntable;
    Ref<SceneObject> m_button;  // a template, with the labels "Name" and "Value"
    Ref<SceneObject> m_gearColumn;
    Ref<SceneObject> m_paintColumn;
    float m_turnRate = 20;  // degrees a second

    std::vector<Choice> m_choices;
    std::shared_ptr<KnightState> m_knight;
    Ref<SceneObject> m_model;
    std::string m_modelPath;
    struct Look {
        std::string livery, primary, secondary, trim, pattern, layout, emblem, lenses;
    } m_look;
    int m_stance = 0;
    bool m_turning = true;
};
