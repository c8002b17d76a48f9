#pragma once

#include "engine/math/Color.h"
#include "game/foundation/runtime/ZRPoolable.h"

class TextLabel;

// A short message that pops up at one place of the screen and fades.
class HUDFloatingText final : public ZRPoolable {
public:
    static constexpr float c_fDuration = 2;  // seconds

    static void Describe(Fields<HUDFloatingText>& f);

    void Init(std::string_view text, Color color);

    void OnReturnToPool() override { m_fTimer = c_fDuration; }
    void OnFrame(float dt) override;

private:
    Ref<TextLabel> Label;
    float m_fTimer = c_fDuration;
};
