/*
 * Keeps the parts of the social network's state that do not depend on how it is reached: avatars,
 * permissions and the record of logins. GetInstance makes the one object when first asked, and
 * CreateInstance alone decides its class. RecordLogin changes the login flags and requests a save;
 * Save and Load carry two of them between runs.
 */
#include "game/services/platform/ZRFacebookInterface.h"

#include "engine/core/PerRun.h"
#include "engine/render/Texture.h"
#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/gamedata/hub/GameData.h"
#include "game/services/platform/ZRMultiPlatformFacebook.h"

namespace facebook_interface {

constexpr std::string_view kWasLoggedInKey = "Facebook.WasLoggedIn";
constexpr std::string_view kHasEverLoggedInKey = "Facebook.HasEverLoggedIn";

struct Holder {
    std::unique_ptr<ZRFacebookInterface> m_instance;
};

}  // namespace facebook_interface

ZRFacebookInterface& ZRFacebookInterface::GetInstance() {
    auto& instance = PerRun<facebook_interface::Holder>().m_instance;
    if (!instance) instance = CreateInstance();
    return *instance;
}

std::unique_ptr<ZRFacebookInterface> ZRFacebookInterface::CreateInstance() {
    return std::make_unique<ZRMultiPlatformFacebook>();
}

void ZRFacebookInterface::AssignAvatar(const std::string& friendID, std::shared_ptr<Texture> picture) {
    // A second picture for the same friend replaces the first.
    m_avatars[friendID] = std::move(picture);
}

std::shared_ptr<Texture> ZRFacebookInterface::GetFriendAvatarTexture(std::string_view friendID) const {
    const auto found = m_avatars.find(friendID);
    return found == m_avatars.end() ? nullptr : found->second;
}

bool ZRFacebookInterface::HasPermission(std::string_view name) const {
    const auto found = m_permissionsDict.find(name);
    // A permission that is not listed counts as not granted, just like one with another value.
    return found != m_permissionsDict.end() && found->second == "granted";
}

void ZRFacebookInterface::RecordLogin(bool loggedIn) {
    m_isLoggedIn = m_wasLoggedIn = loggedIn;
    // Once true it stays true: a login followed by RecordLogin(false) clears the other two flags
    // but not this one.
    m_hasEverLoggedIn |= loggedIn;
    GameData::GetInstance().RequestSaveGame();
}

// Leaves m_isLoggedIn alone, for a saved login says nothing about whether the player is logged in
// now.
void ZRFacebookInterface::Load(const ZRKeyValueStore& store) {
    m_wasLoggedIn = store.GetBool(facebook_interface::kWasLoggedInKey);
    m_hasEverLoggedIn = store.GetBool(facebook_interface::kHasEverLoggedInKey);
}

void ZRFacebookInterface::Save(ZRKeyValueStore& store) {
    store.SetBool(facebook_interface::kWasLoggedInKey, m_wasLoggedIn);
    store.SetBool(facebook_interface::kHasEverLoggedInKey, m_hasEverLoggedIn);
}
