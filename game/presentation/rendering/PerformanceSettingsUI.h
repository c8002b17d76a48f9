#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "game/foundation/text/ZRLanguages.h"
#include "game/presentation/rendering/PerformanceManager.h"

class TextLabel;
class ZRUIScreenButton;

// The panel of the settings in which the player steps the visual quality, the resolution and the frame-rate cap.
class PerformanceSettingsUI final : public Component {
public:
    static void Describe(Fields<PerformanceSettingsUI>& f);

    void UI_PlayerPressReduceQuality() { IncrementQuality(-1); }
    void UI_PlayerPressIncreaseQuality() { IncrementQuality(1); }
    void UI_PlayerPressReduceResolution() { IncrementResolution(-1); }
    void UI_PlayerPressIncreaseResolution() { IncrementResolution(1); }
    void UI_PlayerPressReduceFPSCap() { IncrementFPSCap(); }
    void UI_PlayerPressIncreaseFPSCap() { IncrementFPSCap(); }
    void UpdateText();

    static std::string GetVisualQualityString(EUserVisualQualityLevels level, bool isAuto);
    static std::string GetResolutionString(EUserResolutionLevels level, bool isAuto);
    static std::string GetFPSCapString();
    static std::string GetAutoSuffix();

    void OnCreated() override;
    void OnEnabled() override { UpdateText(); }
    void OnDisabled() override;
    void OnFrame(float dt) override;

    Ref<ZRUIScreenButton> Btn_reduceQualityLevel, Btn_increaseQualityLevel;
    Ref<ZRUIScreenButton> Btn_reduceResolution, Btn_increaseResolution;
    Ref<ZRUIScreenButton> Btn_reduceFPSCap, Btn_increaseFPSCap;
    Ref<TextLabel> Txt_QualityLevel, Txt_Resolution, Txt_FPSCap;
    Ref<SceneObject> WarningText;  // shown while more is chosen than the device was judged able to do

private:
    void IncrementQuality(int delta);
    void IncrementResolution(int delta);
    void IncrementFPSCap();
    void Apply();
    static void Uncover();

    ZRLanguage m_writtenIn = ZRLanguage::None;
    EUserResolutionLevels m_recommended = EUserResolutionLevels::Full;  // as last written
    int m_fadeInDelay = 0;                                              // frames for which the screen stays covered
};
