#pragma once

#include "engine/core/PerRun.h"
#include "game/shell/frontend/UIFrontEndScreen.h"

class Crafting_ItemsToCollectNotification;
class Customise_NewItemsUnlocked;
class FriendsListPanel;
class KnightProfileBasicInfo;
class KnightProfileStatsPanel;
class ZRUIScreenButton;

// The player's own knight with all that can be done with it, and the list of friends.
class UIScreen_ViewKnight final : public UIFrontEndScreen {
public:
    static constexpr float k_refreshFriendsListPeriod = 1;  // seconds

    static void Describe(Fields<UIScreen_ViewKnight>& f);

    void ShowYourKnightPressed() { ChangeView(false); }
    void ShowYourFriendsPressed() { ChangeView(true); }
    void RefreshYourFriendsView();
    static void GoToCrafting();
    static void RenameKnight();
    static void InviteFriends();
    static void ArPhotoModeAccessedAnalyticsEvent();

    void Enter() override;
    void Process(float fTimeStep) override;

private:
    struct State {
        bool s_bViewingFriends = false;  // also after it has been left
    };
    static bool& ViewingFriends() { return PerRun<State>().s_bViewingFriends; }

    void ChangeView(bool friends);
    void ShowView();
    void ShowKnight();
    void RefreshButtons();

    Ref<SceneObject> m_yourKnightRoot, m_yourFriendsRoot;
    Ref<KnightProfileBasicInfo> m_basicInfoSocial;  // for a player who is known by another name to friends
    Ref<KnightProfileBasicInfo> m_basicInfo;
    Ref<KnightProfileStatsPanel> m_statsPanel;
    Ref<FriendsListPanel> m_friendsListPanel;
    Ref<ZRUIScreenButton> m_knightButton, m_friendsButton;
    Ref<ZRUIScreenButton> m_inviteButton, m_socialLoginButton;
    Ref<ZRUIScreenButton> m_wargearButton, m_craftingButton;
    Ref<ZRUIScreenButton> m_shareSnapshotButton;
    Ref<Crafting_ItemsToCollectNotification> m_craftingNotification;
    Ref<Customise_NewItemsUnlocked> m_customisationNotification;

    float m_friendsListTimer = k_refreshFriendsListPeriod;
};
