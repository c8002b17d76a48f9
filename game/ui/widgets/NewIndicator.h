#pragma once

#include <array>
#include "engine/scene/Component.h"

// The badge of something new: two spiked wheels that turn against each other, in real time.
class NewIndicator final : public Component {
public:
    static void Describe(Fields<NewIndicator>& f);
    void OnFrame(float dt) override;

private:
    std::array<Ref<SceneObject>, 2> m_spikySpinner;
    float m_spikySpinSpeed = 0;  // degrees per second, of the first; the second is twice as fast
};
