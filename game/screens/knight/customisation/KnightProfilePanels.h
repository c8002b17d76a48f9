#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "game/items/Forward.h"
#include "game/items/ItemEnums.h"

class Image;
class KnightProfile;
class KnightProfileStats;
class KnightState;
class RawImage;
class TextLabel;
class Texture;
class UINavButton;
class ZRUIToolTip;
struct PlayerStats;

// The head of a knight's profile: whose it is, its level and its gear score.
class KnightProfileBasicInfo final : public Component {
public:
    static constexpr float k_detailsOffsetForProfilePic = 62;  // canvas units

    static void Describe(Fields<KnightProfileBasicInfo>& f);

    void Show(const KnightProfile& profile);
    void ShowPlayer(std::string_view knightName, std::string_view socialName);  // the player's own knight

private:
    void ShowNames(std::string_view knight, std::string_view account, std::string_view social);
    void ShowStanding(int level, const KnightState& knight);
    void ShowPicture(std::shared_ptr<Texture> picture);  // none makes no room for one

    Ref<TextLabel> m_knightName, m_accountName, m_socialName;  // any of them may be none, as may the picture
    Ref<TextLabel> m_levelText, m_gearScoreText;
    Ref<RawImage> m_profilePic;
};

// One slot of the loadout on a profile.
class KnightProfileItemSlotButton final : public Component {
public:
    static void Describe(Fields<KnightProfileItemSlotButton>& f);

    void Refresh(ItemPtr equippedItem, ItemSlot selectedSlot);  // without an item the slot is empty
    void OnPressed();
    ItemSlot GetSlotType() const { return m_slot; }

private:
    void ShowItem(const InventoryItem& item);
    void ShowEmpty();

    ItemSlot m_slot = ItemSlot::None;
    Ref<Image> m_icon, m_frame;
    Ref<Image> PVPFlames;  // may be none
    Ref<TextLabel> m_gearScore;
    Ref<UINavButton> m_button;

    ItemPtr m_equippedItem;
};

// A heading or a line of the KnightProfileStatsPanel.
class KnightProfileStatsRow final : public Component {
public:
    static void Describe(Fields<KnightProfileStatsRow>& f);

    void Init(std::string_view text1, std::string_view text2 = {});

private:
    Ref<TextLabel> m_text1;
    Ref<TextLabel> m_text2;  // the value; headings have none
    Ref<Image> m_background;
};

// What a knight can do and has done, in a list that scrolls.
class KnightProfileStatsPanel final : public Component {
public:
    static void Describe(Fields<KnightProfileStatsPanel>& f);

    // For what is null, the player's own.
    void PopulateStatsPanel(const PlayerStats* playerStats, const KnightProfileStats* stats);

private:
    void Clear();
    void AddHeader(std::string_view textID);
    void AddRow(std::string_view textID, std::string_view value);
    KnightProfileStatsRow& AddCopyOf(const KnightProfileStatsRow& original);

    Ref<SceneObject> m_statsContent;
    Ref<KnightProfileStatsRow> m_statsHeaderTemplate, m_statsRowTemplate;
    Ref<ZRUIToolTip> m_statsInfoTooltip;  // may be none; opened once in a saved game

    std::vector<Ref<KnightProfileStatsRow>> m_statsRows;
    float m_currentStatY = 0;  // canvas units, downwards from 0
};
