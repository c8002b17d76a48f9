#include "game/ui/screens/UISafeZones.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"

void UISafeZonesManager::Describe(Fields<UISafeZonesManager>& f) {
    f.Base<Component>();
    FIELD(m_safeZone_left);
    FIELD(m_safeZone_right);
    FIELD(m_safeZone_top);
    FIELD(m_safeZone_bottom);
    FIELD(m_autoCompensate);
    FIELD(m_uiVerticalLines);
    FIELD(m_onscreenGuidesObject);
    FIELD(m_safeZonesActive);
}

void UISafeZonesManager::OnCreated() {
    s_instance = this;
    m_safeZonesActive = false;
    if (m_onscreenGuidesObject) m_onscreenGuidesObject->Destroy();
}

std::array<float, 4> UISafeZonesManager::GetSafeZonesArray_LRTB() {
    if (!s_instance) return {};
    return {s_instance->m_safeZone_left, s_instance->m_safeZone_right, s_instance->m_safeZone_top,
            s_instance->m_safeZone_bottom};
}

void UISafeZonesManager::GetSafeZones(float& left, float& right, float& top, float& bottom) {
    const std::array<float, 4> margins = GetSafeZonesArray_LRTB();
    left = margins[0];
    right = margins[1];
    top = margins[2];
    bottom = margins[3];
}

float UISafeZonesManager::GetUIVerticalLines() {
    if (!s_instance) return kContentLines;
    if (!s_instance->m_autoCompensate) return s_instance->m_uiVerticalLines;
    return s_instance->m_safeZone_top + kContentLines + s_instance->m_safeZone_bottom;
}

void ZRUISafeZone::Describe(Fields<ZRUISafeZone>& f) {
    f.Base<Component>();
    FIELD(m_safeZoneRoot);
    FIELD(m_fullyCompensated);
    FIELD(m_compensatedXOnly);
    FIELD(m_compensatedYOnly);
    FIELD(m_canvas);
}

void ZRUISafeZone::OnCreated() {
    SetEnabled(false);
    if (!m_safeZoneRoot) return;
    m_safeZoneRoot->SetAnchors(Vec2(0), Vec2(1));
    m_safeZoneRoot->SetOffsets(Vec2(0), Vec2(0));
}
