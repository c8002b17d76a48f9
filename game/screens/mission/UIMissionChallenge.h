#pragma once

#include <array>
#include <vector>

#include "engine/math/Math.h"
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

class GameDataLevel;
class Image;
class MissionIcons;
class TextLabel;
class UIMapLineRenderer;
class UIMissionDetails;
class UINavButton;
class ZRUITweener;

// The button of one of a mission's challenges, with the medals won there. While it is picked, a line leads from it to
// the mission's model on the map.
class UIMissionChallenge final : public Component {
public:
    static constexpr std::string_view kMedalGlowAudioID = "FrontEnd_Medal_Glow";
    static constexpr float kStartPitch = 0.9f;
    static constexpr float kPitchStep = 0.05f;  // a medal

    static void Describe(Fields<UIMissionChallenge>& f);

    void Init();
    void SetUp(GameDataLevel& level, int challengeIndex);
    void Refresh(bool selected);
    void Select();
    void SetupStars(int bestStars, int newlyUnlockedStars);

    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateFrame(float dt) override;

private:
    Routine DelayedMedalSetActive(SceneObject* glow, float delay, int medal);
    void UpdateLine(float dt);
    std::vector<Vec2> PointsToModel() const;  // none while there is no model

    Ref<TextLabel> m_challengeName;
    Ref<Image> m_challengeIcon;
    std::array<Ref<Image>, 3> m_medalIcons;  // each with a glow for its first child, whose own first child is an image
    Ref<SceneObject> m_patrolIcon;
    Ref<UIMissionDetails> m_parentMissionDetails;  // the briefing gives its buttons these two
    Ref<MissionIcons> m_missionIcons;
    Ref<UINavButton> m_button;
    Ref<SceneObject> m_newIndicator;
    Ref<ZRUITweener> m_selectedTweener;
    Ref<UIMapLineRenderer> m_mapLineRenderer;
    Ref<SceneObject> m_mapLineEnd;
    float m_dotSpinSpeed = 25;  // degrees per second

    int m_challengeIndex = -1;
    float m_fLineVisibility = 0;  // 0 to 1
    bool m_isSelected = false;
    int m_bestStars = 0;
    int m_amountOfNewStars = 0;  // to be struck when the button is next shown
};

// The place of one challenge in the briefing.
class UIMissionChallengeHolder final : public Component {
public:
    static void Describe(Fields<UIMissionChallengeHolder>& f);

    void Init();
    void SetUp(bool visible, int challengeIndex, GameDataLevel& level, bool selected);
    void Refresh(bool selected);

private:
    Ref<UIMissionChallenge> m_challenge;
};
