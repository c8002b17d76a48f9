#pragma once

#include <memory>

#include "engine/core/EnumNames.h"
#include "engine/scene/Component.h"

class Texture;

// On a camera: on request makes a blurred copy of its picture, once or in every frame, for a backdrop to show.
class ScreenBlur2 final : public Component {
public:
    enum class EBlurLayer { UI, Game };
    friend ENUM_NAMES(EBlurLayer, UI, Game);

    static void Describe(Fields<ScreenBlur2>& f);

    void EnableProcessing(bool process, bool oneshot);
    // None once a one-shot is done: take it right after EnableProcessing, and keep it.
    std::shared_ptr<Texture> GetTexture() const;

    void OnCreated() override;
    void OnRenderImage(RenderTexture& source, RenderTexture& destination) override;

    EBlurLayer m_layer = EBlurLayer::UI;  // which of Global's two blur effects it drives

private:
    bool m_doProcess = false;
    bool m_oneShot = false;
};
