/*
 * Finds the portrait entry of a speaker by its ID or by the name of its sprite, in a list loaded
 * through the registry. Both searches run from the front and return a pointer into that list, or
 * null.
 */
#include "game/shell/widgets/UICharacterPortraits.h"

#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"
#include "game/foundation/data/Registry.h"

void UICharacterPortrait::Describe(Fields<UICharacterPortrait>& f) {
    FIELD(m_ID);
    FIELD(m_portrait);
    FIELD(m_nameStringID);
    FIELD(m_shortNameID);
}

void UICharacterPortraits::Describe(Fields<UICharacterPortraits>& f) {
    f.Base<DataAsset>();
    FIELD(m_Portraits);
}

const UICharacterPortraits& UICharacterPortraits::GetInstance() {
    return LoadRegistry<UICharacterPortraits>(kAssetPath);
}

const UICharacterPortrait* UICharacterPortraits::FindById(std::string_view id) const {
    for (const UICharacterPortrait& portrait : m_Portraits)
        if (portrait.m_ID == id) return &portrait;
    return nullptr;
}

const UICharacterPortrait* UICharacterPortraits::FindBySpriteName(std::string_view spriteName) const {
    // An entry may have no sprite, so the pointer is tested before its name is read.
    for (const UICharacterPortrait& portrait : m_Portraits)
        if (portrait.m_portrait && portrait.m_portrait->AssetName() == spriteName) return &portrait;
    return nullptr;
}
