/*
 * Declares the entry that ties an ID to a sprite and two name strings, and the asset that holds
 * these entries and is searched by ID or sprite name.
 */
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"

// The forward declaration is enough, because a shared_ptr member may name an incomplete type.
class Sprite;

struct UICharacterPortrait {
    static void Describe(Fields<UICharacterPortrait>& f);

    std::string m_ID;
    std::shared_ptr<Sprite> m_portrait;
    std::string m_nameStringID = "STR_NO_NAME";
    std::string m_shortNameID = "STR_NO_SHORT_NAME";
};

// The faces and names of those who speak, from the asset "UICharacterPortraits". None for a stranger.
class UICharacterPortraits final : public DataAsset {
public:
    static void Describe(Fields<UICharacterPortraits>& f);
    static constexpr std::string_view kAssetPath = "UICharacterPortraits";
    static const UICharacterPortraits& GetInstance();

    const UICharacterPortrait* FindById(std::string_view id) const;
    const UICharacterPortrait* FindBySpriteName(std::string_view spriteName) const;

private:
    std::vector<UICharacterPortrait> m_Portraits;
};
