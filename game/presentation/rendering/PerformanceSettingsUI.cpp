/*
 * Steps the player's quality, resolution and frame cap, and shows the current values with a mark
 * on those that equal the automatic choice. A change is saved through PerformanceManager, applied
 * at once and written to the labels. A resolution change also blacks out the screen, and OnFrame
 * counts down a few frames before fading it in again. The labels are otherwise rewritten only when
 * the language or the recommended resolution changes.
 */
#include "game/presentation/rendering/PerformanceSettingsUI.h"

#include <optional>

#include "engine/core/LetterCase.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/shell/Global.h"
#include "game/ui/screens/ZRUIScreenButton.h"

namespace {

constexpr int kCoveredFrames = 4;
constexpr float kUncoverRate = 4;  // alpha per second

// The member's name in capitals completes the text's id: SuperHigh with "STR_QUALITY_" gives
// "STR_QUALITY_SUPERHIGH". Renaming an enum member therefore changes which text is looked up.
std::string LevelText(const std::string& idPrefix, std::string_view member, bool isAuto) {
    return GameText::Get(idPrefix + UpperCase(member)) + (isAuto ? PerformanceSettingsUI::GetAutoSuffix() : "");
}

// None beyond the ends.
template <class Level>
std::optional<Level> Stepped(Level level, int delta, Level highest) {
    // The sum is made in 64 bits so that no delta can overflow it. From High (2), +1 gives
    // SuperHigh (3), and another +1 gives none.
    const int64_t next = int64_t(level) + delta;
    return next >= 0 && next <= int(highest) ? std::optional(Level(next)) : std::nullopt;
}

}  // namespace

void PerformanceSettingsUI::Describe(Fields<PerformanceSettingsUI>& f) {
    f.Base<Component>();
    FIELD(Btn_reduceQualityLevel);
    FIELD(Btn_increaseQualityLevel);
    FIELD(Txt_QualityLevel);
    FIELD(Btn_reduceResolution);
    FIELD(Btn_increaseResolution);
    FIELD(Txt_Resolution);
    FIELD(Btn_reduceFPSCap);
    FIELD(Btn_increaseFPSCap);
    FIELD(Txt_FPSCap);
    FIELD(WarningText);
    OPERATION(UI_PlayerPressReduceQuality);
    OPERATION(UI_PlayerPressIncreaseQuality);
    OPERATION(UI_PlayerPressReduceResolution);
    OPERATION(UI_PlayerPressIncreaseResolution);
    OPERATION(UI_PlayerPressReduceFPSCap);
    OPERATION(UI_PlayerPressIncreaseFPSCap);
}

void PerformanceSettingsUI::OnCreated() {
    // A button that is not assigned is skipped, so a layout may leave some out.
    const auto bind = [this](ZRUIScreenButton* button, void (PerformanceSettingsUI::*press)()) {
        if (button) button->onClick.Listen(*this, [this, press] { (this->*press)(); });
    };
    bind(Btn_reduceQualityLevel, &PerformanceSettingsUI::UI_PlayerPressReduceQuality);
    bind(Btn_increaseQualityLevel, &PerformanceSettingsUI::UI_PlayerPressIncreaseQuality);
    bind(Btn_reduceResolution, &PerformanceSettingsUI::UI_PlayerPressReduceResolution);
    bind(Btn_increaseResolution, &PerformanceSettingsUI::UI_PlayerPressIncreaseResolution);
    bind(Btn_reduceFPSCap, &PerformanceSettingsUI::UI_PlayerPressReduceFPSCap);
    bind(Btn_increaseFPSCap, &PerformanceSettingsUI::UI_PlayerPressIncreaseFPSCap);
    SceneUtil::SetActive(WarningText, false);
}

void PerformanceSettingsUI::OnFrame(float) {
    const ZRLanguage language = ZRLanguages::GetCurrentLanguage();
    const EUserResolutionLevels recommended = PerformanceManager::AutoResolutionLevel();  // follows the window
    // Taken before the language test, because the short-circuit of || would otherwise skip storing
    // the new recommendation and cause a second rewrite a frame later.
    const bool isNew = std::exchange(m_recommended, recommended) != recommended;
    if (std::exchange(m_writtenIn, language) != language || isNew) UpdateText();
    // With a delay of 4, the fade starts in the fourth frame counted. At 0 nothing is pending.
    if (m_fadeInDelay > 0 && --m_fadeInDelay == 0) Uncover();
}

// Whoever leaves at once, on a slow machine, must not stay in the dark.
void PerformanceSettingsUI::OnDisabled() {
    // Clearing the count first means a pending fade is started once and not again by OnFrame.
    if (std::exchange(m_fadeInDelay, 0) > 0) Uncover();
}

void PerformanceSettingsUI::Uncover() {
    Global::StartScreenFade(ScreenFades::Direction::In, ScreenFades::Style::Default, kUncoverRate, false);
}

// A step past either end changes nothing, so it neither saves nor applies.
void PerformanceSettingsUI::IncrementQuality(int delta) {
    const auto level = Stepped(PerformanceManager::UserQualityLevel(), delta, EUserVisualQualityLevels::SuperHigh);
    if (!level) return;
    PerformanceManager::SetUserQualityLevel(*level);
    Apply();
}

void PerformanceSettingsUI::IncrementResolution(int delta) {
    const auto level = Stepped(PerformanceManager::UserResolutionLevel(), delta, EUserResolutionLevels::Full);
    if (!level) return;
    PerformanceManager::SetUserResolutionLevel(*level);
    Apply();
    // The cover comes only after a real change, since a step past the end has already returned.
    // Another press while covered starts the count afresh.
    Global::ForceToFadedOut(ScreenFades::Style::Default);
    m_fadeInDelay = kCoveredFrames;
}

// There are only two states, so a step in either direction is the same toggle.
void PerformanceSettingsUI::IncrementFPSCap() {
    PerformanceManager::SetUserLimitTo30FPS(!PerformanceManager::UserLimitTo30FPS());
    Apply();
}

// Applying rebuilds everything from the player's choices, which also ends temporary overrides of
// level or output resolution. The labels need an explicit update because OnFrame does not watch
// these choices.
void PerformanceSettingsUI::Apply() {
    PerformanceManager::ApplyPerformanceSettings();
    UpdateText();
}

void PerformanceSettingsUI::UpdateText() {
    const auto quality = PerformanceManager::UserQualityLevel(), autoQuality = PerformanceManager::AutoQualityLevel();
    const auto resolution = PerformanceManager::UserResolutionLevel();
    const auto autoResolution = PerformanceManager::AutoResolutionLevel();
    if (Txt_QualityLevel) Txt_QualityLevel->SetText(GetVisualQualityString(quality, quality == autoQuality));
    if (Txt_Resolution) Txt_Resolution->SetText(GetResolutionString(resolution, resolution == autoResolution));
    if (Txt_FPSCap) Txt_FPSCap->SetText(GetFPSCapString());
    // Warns when quality or resolution is above the recommendation, such as Full where Reduced is
    // automatic. This relies on both enums running from lowest to highest; the frame cap plays no
    // part.
    SceneUtil::SetActive(WarningText, autoQuality < quality || autoResolution < resolution);
}

std::string PerformanceSettingsUI::GetVisualQualityString(EUserVisualQualityLevels level, bool isAuto) {
    return LevelText("STR_QUALITY_", EnumName(level), isAuto);
}

std::string PerformanceSettingsUI::GetResolutionString(EUserResolutionLevels level, bool isAuto) {
    return LevelText("STR_RESOLUTION_", EnumName(level), isAuto);
}

// Unlike the other two, this text never carries the automatic suffix.
std::string PerformanceSettingsUI::GetFPSCapString() {
    return GameText::Get("STR_FRAMERATECAP_1") + " " +
           GameText::Get(PerformanceManager::UserLimitTo30FPS() ? "STR_FRAMERATECAP_30" : "STR_FRAMERATECAP_NOLIMIT");
}

// The colour tag is left open, which suits LevelText because it puts the suffix last.
std::string PerformanceSettingsUI::GetAutoSuffix() {
    return "<#77ddff> " + GameText::Get("STR_PERFORMANCE_AUTO_SUFFIX");
}
