/*
 * Passes a camera's picture through the blur effect that Global keeps for the chosen layer.
 * EnableProcessing switches the component and the effect together, and OnRenderImage does the
 * work. After a one-shot the component switches itself off, and GetTexture gives null from then
 * on.
 */
#include "game/presentation/rendering/ScreenBlur2.h"

#include "engine/data/Fields.h"
#include "engine/render/RenderTexture.h"
#include "game/presentation/rendering/ZRRenderTextureEffect.h"
#include "game/shell/Global.h"

void ScreenBlur2::Describe(Fields<ScreenBlur2>& f) {
    f.Base<Component>();
    FIELD(m_layer);
    OPERATION(EnableProcessing);
}

void ScreenBlur2::OnCreated() { SetEnabled(m_doProcess); }  // on only if it was asked for while still hidden

void ScreenBlur2::EnableProcessing(bool process, bool oneshot) {
    SetEnabled(process);
    m_doProcess = process;
    m_oneShot = oneshot;
    Global::GetBlurEffect(m_layer).Enable(process);
}

std::shared_ptr<Texture> ScreenBlur2::GetTexture() const {
    return m_doProcess ? Global::GetBlurEffect(m_layer).GetOutputTexture() : nullptr;
}

void ScreenBlur2::OnRenderImage(RenderTexture& source, RenderTexture& destination) {
    if (m_doProcess) Global::GetBlurEffect(m_layer).Process(source, destination);
    if (!m_oneShot) return;
    // Cleared only after the picture has been processed, since the same flag lets the processing
    // happen.
    m_doProcess = false;
    SetEnabled(false);
}
