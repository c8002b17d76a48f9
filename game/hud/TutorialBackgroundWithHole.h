#pragma once

#include "engine/core/EnumNames.h"
#include "engine/math/Math.h"
#include "game/ui/dialogs/ZRUIDialogBoxBackground.h"

enum class ETutorialBackgroundHoleScale { Small, Big, Giant };
ENUM_NAMES(ETutorialBackgroundHoleScale, Small, Big, Giant);

// The backdrop of a lesson: a blurred still of the mission, with a clear hole over what is being explained. Its raw
// image has the material "Vignette".
class TutorialBackgroundWithHole final : public ZRUIDialogBoxBackground {
public:
    static void Describe(Fields<TutorialBackgroundWithHole>& f);
    static TutorialBackgroundWithHole* GetInstance() { return s_Instance; }

    void SetHolePos(Vec2 normalisedPos, ETutorialBackgroundHoleScale eHoleScale);  // 0 to 1 from the lower left

    void OnLoaded() override { s_Instance = this; }

private:
    void EnableEffect(bool enable) override;

    static inline Ref<TutorialBackgroundWithHole> s_Instance;

    float m_BackgroundSmallHoleScale = 0.15f;  // shares of the screen's width
    float m_BackgroundBigHoleScale = 0.325f;
    float m_BackgroundGiantHoleScale = 0.52f;
};
