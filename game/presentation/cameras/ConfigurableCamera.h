#pragma once

#include <algorithm>
#include <memory>

#include "game/presentation/cameras/CameraBase.h"

// A camera whose framing comes from a CameraDef, and eases from one to the next.
template <class Def>
class ConfigurableCamera : public CameraBase {
public:
    using Config = decltype(Def::Config);

    // None means DefaultConfig. Together with a switch to this camera it applies at once, as the cameras' blend eases.
    void SwitchConfig(std::shared_ptr<Def> cfg, float fBlendTime) {
        ActiveConfig = cfg ? std::move(cfg) : DefaultConfig;
        m_cfgPrev.CopyFrom(m_cfg);
        m_fConfigLerp = fBlendTime > 0 ? 0 : 1;
        m_fConfigLerpSpeed = fBlendTime > 0 ? 1 / fBlendTime : 1;
    }

    std::shared_ptr<Def> DefaultConfig;
    std::shared_ptr<Def> ActiveConfig;  // of the last switch; none frames with the defaults of Config

protected:
    const Config& BlendConfig(float fTimeStep) {
        m_fConfigLerp = IsJustActivated() ? 1 : std::min(1.f, m_fConfigLerp + m_fConfigLerpSpeed * fTimeStep);
        m_cfg.Lerp(m_cfgPrev, ActiveConfig ? ActiveConfig->Config : Config(), Math::SmoothStep(0, 1, m_fConfigLerp));
        return m_cfg;
    }

private:
    Config m_cfg;
    Config m_cfgPrev;
    float m_fConfigLerp = 1;
    float m_fConfigLerpSpeed = 1;  // share of the change, per second
};
