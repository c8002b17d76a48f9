#pragma once

#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/math/Math.h"
#include "engine/render/Light.h"

// What scenes and assets keep for the baking of light and for screenshots. Nothing reads it in play.

class LightmapTransferLightSettingsData final : public DataAsset {
public:
    static void Describe(Fields<LightmapTransferLightSettingsData>& f);

    Light::Kind lightRef = Light::Kind::Directional;
    bool useName = false;
    std::string lightName;
    bool compareColor = false;
    Color lightColor;
    bool ignoreThresholdUseAboveValue = false;
    float intensityThreshold = 0;
    float intensityMultAboveThres = 0;
    float intensityMultBelowThres = 0;
    float rangeMultrAboveThres = 1;
    float rangeMultBelowThres = 1;
    float bounceMultAboveThres = 0;
    float bounceMultBelowThres = 0;
};

class LightmapTransferLightSettings final : public DataAsset {
public:
    static void Describe(Fields<LightmapTransferLightSettings>& f);
};

class LightmapTransferEditor final : public DataAsset {
public:
    static void Describe(Fields<LightmapTransferEditor>& f);

    std::vector<std::string> scenes;
};

// Marks a scene whose lightmaps LightmapTransferApply brings in.
class LightmapTransferRuntime final : public Component {
public:
    static void Describe(Fields<LightmapTransferRuntime>& f);
};

class ZRLightProbeBox final : public Component {
public:
    static void Describe(Fields<ZRLightProbeBox>& f);

    bool m_raycast = true;
    float m_baseSpacing = 25;  // metres
    int m_maxSubdivs = 3;
    int m_vcount = 3;
    float m_subdivThreshold = 0.25f;
};

class ZRScreenShot final : public Component {
public:
    enum class ScreenshotMode { CaptureScreenshot, RenderToTexture };
    friend ENUM_NAMES(ScreenshotMode, CaptureScreenshot, RenderToTexture);

    static void Describe(Fields<ZRScreenShot>& f);

    ScreenshotMode m_mode = ScreenshotMode::CaptureScreenshot;
    int m_CaptureScreenshotSuperSize = 2;
    std::string m_RTTCamera = "Main Camera";
    int m_RTTWidth = 1920;
    int m_RTTHeight = 1080;
};

// Shows an author what screens of other shapes cut off. In play it removes itself and its occluder.
class ZRAspectOccluder final : public Component {
public:
    static void Describe(Fields<ZRAspectOccluder>& f);

    void OnCreated() override;

    bool m_enableInEditor = false;
    Ref<SceneObject> m_occluderObject;
    Ref<SceneObject> m_arrow_top, m_arrow_bottom, m_arrow_left, m_arrow_right;
    Vec2 m_tallestAspect{4, 3};
    Vec2 m_widestAspect{16, 9};
    float m_tallestAspect_f = 1;
    float m_widestAspect_f = 3;
    bool m_arrowsShowTooTall = true;
};
