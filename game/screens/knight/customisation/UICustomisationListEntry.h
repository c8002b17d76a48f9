#pragma once

#include <memory>
#include <optional>
#include <string>
#include <variant>

#include "engine/core/EnumNames.h"
#include "engine/scene/Component.h"

class Image;
class RawImage;
class Sprite;
class TextLabel;
class Texture;
class UICustomisationListBase;
class UnlockDef;
struct WargearColor;
struct WargearLiveryData;
struct WargearTextureListEntry;

// What the paint shop offers. A null is none.
using CustomisationItem = std::variant<const WargearColor*, const WargearLiveryData*, const WargearTextureListEntry*>;

enum class ThumbnailSource { Emblems, Patterns };
ENUM_NAMES(ThumbnailSource, Emblems, Patterns);

std::shared_ptr<Texture> LoadThumbnail(ThumbnailSource source, const WargearTextureListEntry* entry);

// A choice in a list of the paint shop: whether it can be had, and whether the player has seen that yet.
class UICustomisationListEntry : public Component {
public:
    static void Describe(Fields<UICustomisationListEntry>& f);

    void OnClicked();

    virtual void Init(const CustomisationItem& source, int index, bool selected);
    virtual CustomisationItem GetData() const { return {}; }
    virtual void SetSelected(bool sel);
    virtual void Refresh() {}
    virtual std::string GetName() const { return "No GetName()"; }
    virtual std::optional<std::string> GetUnlockString() const {
        return "No GetUnlockString()";
    }  // none once it is had

protected:
    UnlockDef& GetUnlockDef() const;
    void ShowFrame() const;  // with the marker of what is new

    Ref<Image> m_frame;
    Ref<Image> m_lock;
    std::shared_ptr<Sprite> m_defSprite, m_selSprite;  // of the frame
    Ref<SceneObject> m_newUnlock;

    Ref<UICustomisationListBase> m_parentList;
    int m_listIdx = -1;
    bool m_selected = false;
    bool m_locked = false;
    std::string m_unlockId;
};

// One that is all picture. Its lock says what it takes.
class UICustomisationSwatch : public UICustomisationListEntry {
public:
    static void Describe(Fields<UICustomisationSwatch>& f);

    std::optional<std::string> GetUnlockString() const override;

protected:
    void ShowLock();

private:
    Ref<SceneObject> m_lockDarkeningQuad;
    std::shared_ptr<Sprite> m_lockSpriteNormal, m_lockSpriteSoftCurr, m_lockSpriteHardCurr;
};

class UIPaintColor final : public UICustomisationSwatch {
public:
    static void Describe(Fields<UIPaintColor>& f);

    void Init(const CustomisationItem& source, int index, bool selected) override;
    CustomisationItem GetData() const override { return m_data; }
    void Refresh() override;
    std::string GetName() const override;

private:
    Ref<Image> m_paint;
    Ref<SceneObject> m_none;  // in place of the paint, for the colour "none"

    const WargearColor* m_data = nullptr;
};

// An emblem, a pattern or a pattern's layout.
class UICustomisationTexture final : public UICustomisationSwatch {
public:
    static void Describe(Fields<UICustomisationTexture>& f);

    void Init(const CustomisationItem& source, int index, bool selected) override;
    CustomisationItem GetData() const override { return m_data; }
    void Refresh() override { ShowLock(); }
    std::string GetName() const override;

private:
    Ref<RawImage> m_thumb;
    ThumbnailSource m_thumbSource = ThumbnailSource::Emblems;

    const WargearTextureListEntry* m_data = nullptr;
};

// A premium livery, or the player's own scheme under the knight's name.
class UICustomisationLivery final : public UICustomisationListEntry {
public:
    static void Describe(Fields<UICustomisationLivery>& f);

    void Init(const CustomisationItem& source, int index, bool selected) override;
    CustomisationItem GetData() const override { return m_data; }
    void Refresh() override;
    std::string GetName() const override;

private:
    void ShowWatermarks() const;

    Ref<RawImage> m_thumb;
    Ref<TextLabel> m_nameLabel, m_lockedText, m_playerNameLabel;
    Ref<SceneObject> m_GroupStandard, m_GroupCustomisable;
    Ref<SceneObject> m_vezidIverodWatermark, m_ostrevanKnightWatermark;  // of the families of knights

    const WargearLiveryData* m_data = nullptr;
    bool m_isCustomizableLivery = false;
};
