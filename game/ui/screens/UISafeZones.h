#pragma once

#include <array>
#include <vector>

#include "engine/scene/Component.h"

class Canvas;
class UIRect;

// Holds the margins that the UI would keep clear along a television's edges. They are never in force on our devices.
class UISafeZonesManager final : public Component {
public:
    static void Describe(Fields<UISafeZonesManager>& f);

    static bool SafeZonesActive() { return s_instance && s_instance->m_safeZonesActive; }
    static std::array<float, 4> GetSafeZonesArray_LRTB();  // zeros without a manager
    static void GetSafeZones(float& left, float& right, float& top, float& bottom);
    static float GetUIVerticalLines();

    void OnCreated() override;

private:
    static constexpr float kContentLines = 1080;
    static inline Ref<UISafeZonesManager> s_instance;

    // Canvas units.
    float m_safeZone_left = 100;
    float m_safeZone_right = 100;
    float m_safeZone_top = 100;
    float m_safeZone_bottom = 100;
    bool m_autoCompensate = false;  // the UI grows higher by its margins
    float m_uiVerticalLines = kContentLines;
    Ref<SceneObject> m_onscreenGuidesObject;  // for authors; removed at the start
    bool m_safeZonesActive = false;
};

// On the root of a screen group: gives its content the whole canvas, since no margins are in force.
class ZRUISafeZone final : public Component {
public:
    static void Describe(Fields<ZRUISafeZone>& f);

    void OnCreated() override;

private:
    Ref<UIRect> m_safeZoneRoot;
    std::vector<Ref<UIRect>> m_fullyCompensated, m_compensatedXOnly, m_compensatedYOnly;  // reach over the margins
    Ref<Canvas> m_canvas;
};
