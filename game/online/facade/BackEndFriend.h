#pragma once

#include <memory>
#include <string>

class Texture;

// Somebody whom the player knows on the game server, or the player. All names are as they were typed.
struct BackEndFriend {
    std::shared_ptr<Texture> GetAvatar() const;          // or the default one
    static std::shared_ptr<Texture> GetDefaultAvatar();  // may be none
    std::string GetSocialName() const;                   // the one to show
    std::string GetOurNameDisplayedToThisFriend() const;

    bool bIsLocalPlayer = false;
    std::string strUID = "NULL";  // the server's
    std::string strDisplayName = "UNKNOWN";
    std::string strFacebookID, strGameCenterID;
    std::string strFacebookName, strGameCenterName;
    int iLevel = 0;
    int iGearRating = 0;
    std::shared_ptr<Texture> texAvatar;  // may be none
    int iDefaultAvatar = 0;
    bool bHasDefaultAvatar = true;        // no picture of theirs has come yet
    std::string strScoreBeatChallengeId;  // where the player has just beaten them
};
