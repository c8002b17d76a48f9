#include "game/online/facade/BackEndFriend.h"

#include "engine/assets/Assets.h"
#include "engine/render/Texture.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/online/facade/BackEnd.h"

std::shared_ptr<Texture> BackEndFriend::GetAvatar() const { return texAvatar ? texAvatar : GetDefaultAvatar(); }

std::shared_ptr<Texture> BackEndFriend::GetDefaultAvatar() { return Assets::Load<Texture>("default_profile_pic"); }

std::string BackEndFriend::GetSocialName() const {
    const BackEnd* backEnd = BackEnd::GetInstance();
    if (bIsLocalPlayer && backEnd) return backEnd->GetPlayerSocialName(true);
    if (!strFacebookID.empty() && !strFacebookName.empty()) return strFacebookName;
    if (!strGameCenterID.empty() && !strGameCenterName.empty()) return strGameCenterName;
    return strDisplayName;
}

std::string BackEndFriend::GetOurNameDisplayedToThisFriend() const {
    const BackEnd* backEnd = BackEnd::GetInstance();
    if (backEnd && !strFacebookID.empty() && !backEnd->GetFacebookName().empty()) return backEnd->GetFacebookName();
    if (backEnd && !strGameCenterID.empty() && !backEnd->GetGameCenterName().empty())
        return backEnd->GetGameCenterName();
    return GameData::GetInstance().GetPlayerData().GetKnightName();
}
