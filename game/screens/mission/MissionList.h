#pragma once

#include <vector>

#include "engine/scene/Component.h"

class GameDataChallenge;
class TextLabel;
class UINavButton;

// One mission in the MissionList. A tap starts it. A patrol that was won counts down until there is another.
class MissionListRow final : public Component {
public:
    static void Describe(Fields<MissionListRow>& f);

    void Show(int levelIndex, int challengeIndex);
    void Start() const;

    void OnFrame(float dt) override;

private:
    Ref<UINavButton> m_button;  // glows while the story waits there
    Ref<TextLabel> m_title;
    Ref<TextLabel> m_goal;
    Ref<SceneObject> m_stars;  // a child for each

    int m_levelIndex = -1;
    int m_challengeIndex = -1;
    bool m_isRecharging = false;
};

// Lists the open challenges that have a scene, the furthest first, and then the patrols.
class MissionList final : public Component {
public:
    static void Describe(Fields<MissionList>& f);

    void OnEnabled() override;

private:
    void AddRowsOf(int levelIndex);

    Ref<MissionListRow> m_row;  // hidden; its copies stand beside it

    std::vector<Ref<SceneObject>> m_rows;
};
