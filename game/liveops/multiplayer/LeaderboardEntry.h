#pragma once

#include <string>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

class Image;
class LeaderboardPanel;
class RawImage;
class TextLabel;
class UINavButton;
struct LeaderboardUser;

// One row of a leaderboard.
class LeaderboardEntry final : public Component {
public:
    static void Describe(Fields<LeaderboardEntry>& f);

    void Init(const LeaderboardUser& user, bool allowViewKnightProfile);
    void OnRowTapped();

private:
    void ShowStanding(const LeaderboardUser& user);
    void Colour(const LeaderboardUser& user);

    Ref<TextLabel> m_rank, m_playerName, m_level, m_gearRating, m_score;
    Ref<SceneObject> m_levelFrame;
    Ref<RawImage> m_image;  // their picture
    Ref<Image> m_background;
    Ref<Image> m_highlight;
    Color m_bgCol0, m_bgCol1, m_whiteCol;  // of rows with an odd rank, with an even one, and of the player's own
    Color m_invertedTextCol, m_standardTexCol, m_standardNameCol, m_yellowTexCol;
    Ref<UINavButton> m_button;
    Ref<LeaderboardPanel> m_leaderboard;  // that it is in

    std::string m_playerID;
};
