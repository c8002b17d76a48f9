#pragma once

#include <string>
#include <vector>

#include "game/items/ItemEnums.h"
#include "game/items/knight/WargearData.h"
#include "game/screens/knight/customisation/UICustomisationListEntry.h"

class KnightState;
class UINavButtonNotifier;

// The small widgets of the paint shop.

// A part of the knight to paint alone; None is the whole of it.
class UICustomisationSlot final : public Component {
public:
    static void Describe(Fields<UICustomisationSlot>& f);

    void OnClicked() const;
    void SetSelected(bool sel);
    ItemSlot GetItemSlot() const { return m_slot; }
    const std::string& GetSlotName() const { return m_slotName; }

private:
    ItemSlot m_slot = ItemSlot::None;
    std::string m_slotName;  // a text id
    Ref<SceneObject> m_highlight;

    bool m_selected = false;
};

// The colours that the knight wears in one place of its scheme.
class UICustomisationPaintButtonThumbnail final : public Component {
public:
    static void Describe(Fields<UICustomisationPaintButtonThumbnail>& f);

    void Refresh(const KnightState& knightState);
    int GetColorCount() const { return m_colorCount; }

private:
    WargearColorUsage m_colorUsage = WargearColorUsage::Primary;
    std::vector<Ref<Image>> m_colorSwatches;
    Ref<SceneObject> m_none;  // when it wears none

    int m_colorCount = 0;  // also of those for which there is no swatch
};

// The emblem, pattern or layout that it wears.
class UICustomisationImageButtonThumbnail final : public Component {
public:
    static void Describe(Fields<UICustomisationImageButtonThumbnail>& f);

    void Refresh(const WargearTextureListEntry* texture);

private:
    Ref<RawImage> m_thumb;
    Ref<SceneObject> m_none;
    ThumbnailSource m_thumbSource = ThumbnailSource::Emblems;
};

// Names a colour, in that colour.
class KnightColorSelection final : public Component {
public:
    static void Describe(Fields<KnightColorSelection>& f);

    void ShowColor(const WargearColor& color);

private:
    Ref<TextLabel> ColorName;
    Ref<RawImage> Gradient;
};

// Says on other screens how much the paint shop has that is new.
class Customise_NewItemsUnlocked final : public Component {
public:
    static void Describe(Fields<Customise_NewItemsUnlocked>& f);

    void Refresh();

private:
    Ref<UINavButtonNotifier> m_customisingNotification;
};
