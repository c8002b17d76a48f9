#pragma once

#include "game/player/crosshairs/BaseCrosshair.h"

class ReplicateImage;

// The gun's, with a gauge of the rounds that are left.
class BrennetCrosshair final : public BaseCrosshair {
public:
    static void Describe(Fields<BrennetCrosshair>& f);
    void OnFrame(float dt) override;

private:
    Ref<Image> m_AmmoIndicator;  // a filled image
};

// That of the cannons that fire bursts, with a pip for each charge.
class GatlingCrosshair : public BaseCrosshair {
public:
    static void Describe(Fields<GatlingCrosshair>& f);
    void OnFrame(float dt) override;

private:
    Ref<ReplicateImage> m_AmmoBar;
};

// That of the cannons that fire shells. While they are empty, two marks close in until the next charge is there.
class CannonCrosshair final : public GatlingCrosshair {
public:
    static void Describe(Fields<CannonCrosshair>& f);
    void OnFrame(float dt) override;

private:
    Ref<Image> m_ReloadIndicatorL;
    Ref<Image> m_ReloadIndicatorR;
};
