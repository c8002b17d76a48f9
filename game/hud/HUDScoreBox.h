#pragma once

#include <vector>

#include "engine/scene/Component.h"

class Image;
class ScoreData;
class TextLabel;
class ZRTweener;

// The score, its multiplier and the mission's time, and below them one bonus after the other.
class HUDScoreBox final : public Component {
public:
    static void Describe(Fields<HUDScoreBox>& f);

    void OnEnabled() override;
    void OnFrame(float dt) override;

private:
    // What the labels say, so that they are only written when it changes.
    struct Shown {
        int score = -1;
        int multiplierLevel = -1;
        int second = -1;
        bool hasPopup = false;
        int popupCount = 0;
        int popupLevel = 0;
    };

    void UpdatePopup(ScoreData& score);

    Ref<TextLabel> m_scoreText, m_timeText;
    Ref<Image> m_multiplierBar;
    std::vector<Ref<SceneObject>> m_multiplierLevels;
    Ref<SceneObject> m_scoreEventRoot;
    Ref<TextLabel> m_scoreEventText, m_scoreEventScore;
    Ref<ZRTweener> m_scoreEventTweenIn, m_scoreEventTweenOut;

    Shown m_shown;
};
