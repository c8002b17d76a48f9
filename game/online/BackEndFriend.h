#pragma once

#include <memory>
#include <string>

class Texture;

// Somebody whom the player knows on the game server.
struct BackEndFriend {
    const std::string& GetSocialName() const { return name; }  // as they typed it

    std::string name;
    bool isLocalPlayer = false;  // the list begins with the player
    int level = 0;
    std::shared_ptr<Texture> avatar;  // may be none
};
