#pragma once

#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"
#include "game/liveops/multiplayer/KnightProfileRequest.h"

class FriendsListPanel;
class Image;
class RawImage;
class TextLabel;
class UINavButton;
class ZRUIDialogDefinition;
class ZRUIToolTip;
struct BackEndFriend;

// One friend.
class FriendsListEntry final : public Component {
public:
    static void Describe(Fields<FriendsListEntry>& f);

    void Init(const BackEndFriend& who, int rank);
    void OnRowTapped();

private:
    Ref<TextLabel> m_playerName, m_knightName, m_level, m_gearRating;
    Ref<RawImage> m_image;  // their picture
    Ref<Image> m_background;
    Color m_bgCol0, m_bgCol1, m_bgColHighlight;  // of odd ranks, of even ones, and of the player's own row
    Color m_invertedTextCol, m_standardKnightNameCol, m_standardSocialNameCol;
    Ref<UINavButton> m_button;
    Ref<FriendsListPanel> m_friendsList;  // that it is in

    std::string m_playerID;
};

// The player's friends by their level, and the player among them. A tap shows a friend's knight.
class FriendsListPanel final : public Component {
public:
    static void Describe(Fields<FriendsListPanel>& f);

    void Refresh();
    void OnEntryTapped(const std::string& playerID) { m_profileRequest.Send(playerID); }
    void ProcessKnightProfileRequests();  // every frame

    void OnDisabled() override { m_profileRequest.Forget(); }

private:
    Ref<FriendsListEntry> m_listEntryTemplate;
    Ref<SceneObject> m_listEntryParent;
    Ref<ZRUIDialogDefinition> m_profileErrorDialogDef;
    Ref<SceneObject> m_youHaveNoFriends;
    Ref<ZRUIToolTip> m_tapFriendToolTip;  // may be none; opened once in a saved game

    std::vector<Ref<FriendsListEntry>> m_listEntries;
    KnightProfileRequest m_profileRequest;
};
