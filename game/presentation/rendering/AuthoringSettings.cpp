#include "game/presentation/rendering/AuthoringSettings.h"

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"

void LightmapTransferLightSettingsData::Describe(Fields<LightmapTransferLightSettingsData>& f) {
    f.Base<DataAsset>();
    FIELD(lightRef);
    FIELD(useName);
    FIELD(lightName);
    FIELD(compareColor);
    FIELD(lightColor);
    FIELD(ignoreThresholdUseAboveValue);
    FIELD(intensityThreshold);
    FIELD(intensityMultAboveThres);
    FIELD(intensityMultBelowThres);
    FIELD(rangeMultrAboveThres);
    FIELD(rangeMultBelowThres);
    FIELD(bounceMultAboveThres);
    FIELD(bounceMultBelowThres);
}

void LightmapTransferLightSettings::Describe(Fields<LightmapTransferLightSettings>& f) { f.Base<DataAsset>(); }

void LightmapTransferEditor::Describe(Fields<LightmapTransferEditor>& f) {
    f.Base<DataAsset>();
    FIELD(scenes);
}

void LightmapTransferRuntime::Describe(Fields<LightmapTransferRuntime>& f) { f.Base<Component>(); }

void ZRLightProbeBox::Describe(Fields<ZRLightProbeBox>& f) {
    f.Base<Component>();
    FIELD(m_raycast);
    FIELD(m_baseSpacing);
    FIELD(m_maxSubdivs);
    FIELD(m_vcount);
    FIELD(m_subdivThreshold);
}

void ZRScreenShot::Describe(Fields<ZRScreenShot>& f) {
    f.Base<Component>();
    FIELD(m_mode);
    FIELD(m_CaptureScreenshotSuperSize);
    FIELD(m_RTTCamera);
    FIELD(m_RTTWidth);
    FIELD(m_RTTHeight);
}

void ZRAspectOccluder::Describe(Fields<ZRAspectOccluder>& f) {
    f.Base<Component>();
    FIELD(m_enableInEditor);
    FIELD(m_occluderObject);
    FIELD(m_arrow_top);
    FIELD(m_arrow_bottom);
    FIELD(m_arrow_left);
    FIELD(m_arrow_right);
    FIELD(m_tallestAspect);
    FIELD(m_widestAspect);
    FIELD(m_tallestAspect_f);
    FIELD(m_widestAspect_f);
    FIELD(m_arrowsShowTooTall);
}

void ZRAspectOccluder::OnCreated() {
    if (m_occluderObject) m_occluderObject->Destroy();
    SetEnabled(false);
    Object().Destroy();
}
