#pragma once

#include "engine/scene/Component.h"

class RawImage;

// A picture over the whole screen that fades in behind a dialog, and hides itself when it has faded out. It runs in
// real time.
class ZRUIDialogBoxBackground : public Component {
public:
    static void Describe(Fields<ZRUIDialogBoxBackground>& f);

    void FadeIn();
    void FadeOut() { m_fFadeRate = -FadeSpeed; }
    void Reset();      // gone at once, with its effect and its limit
    void ZeroAlpha();  // unseen at once; a fade goes on when it is shown again
    bool IsVisible() const { return m_fFadeAmount > 0; }
    bool IsFading() const { return m_fFadeRate != 0; }
    void SetMaxAlpha(float maxAlpha) { m_fMaxAlpha = maxAlpha; }

    void OnFrame(float dt) override;

    float FadeSpeed = 1;  // alpha per second

protected:
    virtual void EnableEffect(bool /*enable*/) {}

    float m_fFadeAmount = 0;
    float m_fFadeRate = 0;  // alpha per second, signed
    float m_fMaxAlpha = 1;
    Ref<RawImage> m_image;

private:
    void ShowAmount();
};
