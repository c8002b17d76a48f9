#pragma once

#include <memory>
#include <vector>

#include "engine/scene/Component.h"

class GestureRecognizer;

// Hands each frame's touches to the gesture recognisers. It comes into being when first asked for, and stays.
class GestureKit final : public Component {
public:
    static void Describe(Fields<GestureKit>& f);
    static constexpr int kStepOrder = -50;  // after the PlatformControls, before whoever answers a gesture
    static GestureKit& Instance();

    // It does not keep a recogniser alive: one that its owner lets go of is removed.
    void AddGestureRecognizer(const std::shared_ptr<GestureRecognizer>& recognizer);
    void RemoveGestureRecognizer(GestureRecognizer& recognizer);
    void RemoveAllGestureRecognizers();

    void OnFrame(float dt) override;

    float runtimeDistanceModifier = 1;  // pixels for each unit of the distances that recognisers are made with

private:
    bool Has(const GestureRecognizer& recognizer) const;

    static inline Ref<GestureKit> s_instance;

    std::vector<std::weak_ptr<GestureRecognizer>> m_recognizers;
    std::vector<std::shared_ptr<GestureRecognizer>> m_inOrder;  // empty between frames; kept for its memory
};
