/*
 * Draws the single choices of the paint shop's lists: paints, textures and liveries. A derived
 * Init takes its own kind of pointer out of the variant and notes the unlock id, then calls the
 * base Init, which finds the list above and ends in the virtual Refresh. Refresh looks the unlock
 * record up again by that id, so the lock, the frame and the marker follow the record's present
 * state. A click goes back to the list as an index, and the list answers through SetSelected.
 */
#include "game/screens/knight/customisation/UICustomisationListEntry.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/RawImage.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/screens/knight/customisation/UICustomisationScrollList.h"

namespace customisation_entry {

constexpr Color kOutOfReach = {0.5f, 0.5f, 0.5f, 1};

// Gives null both when the variant holds another kind of item and when it holds a null of this
// kind, so callers need only one test.
template <class T>
const T* As(const CustomisationItem& item) {
    const T* const* found = std::get_if<const T*>(&item);
    return found ? *found : nullptr;
}

std::string UnlockIdOf(const auto* item) { return item ? item->m_unlockId : ""; }
std::string NameOf(const auto* item) { return item ? GameText::Get(item->m_name) : ""; }

}  // namespace customisation_entry

std::shared_ptr<Texture> LoadThumbnail(ThumbnailSource source, const WargearTextureListEntry* entry) {
    switch (source) {
    case ThumbnailSource::Emblems: return WargearDatabase::LoadEmblemThumbnail(entry);
    case ThumbnailSource::Patterns: return WargearDatabase::LoadPatternThumbnail(entry);
    }
    // Reached only with a value that is neither of the two enumerators.
    return nullptr;
}

void UICustomisationListEntry::Describe(Fields<UICustomisationListEntry>& f) {
    f.Base<Component>();
    FIELD(m_frame).Required();
    FIELD(m_lock).Required();
    FIELD(m_defSprite);
    FIELD(m_selSprite);
    FIELD(m_newUnlock);
    OPERATION(OnClicked);
}

// The sound is chosen before the list is told, because the list changes m_selected during the
// call. An entry already selected makes no sound but still reports the tap, which is how a second
// tap can deselect it.
void UICustomisationListEntry::OnClicked() {
    if (!m_selected) ZRAudio::PlayUIButtonSound(m_locked ? EUIButtonAudio::Nav : EUIButtonAudio::Select);
    if (m_parentList) m_parentList->OnItemSelected(m_listIdx);
}

// The item is not used here; derived classes have read it by now. Refresh comes last because it
// draws from m_selected and the unlock id.
void UICustomisationListEntry::Init(const CustomisationItem&, int index, bool selected) {
    m_parentList = Object().GetAbove<UICustomisationListBase>();
    m_listIdx = index;
    m_selected = selected;
    Refresh();
}

void UICustomisationListEntry::SetSelected(bool sel) {
    // exchange returns the former value, so an entry is redrawn only on a real change. When the
    // selection moves in a list of 20, just the old and the new entry refresh.
    if (std::exchange(m_selected, sel) != sel) Refresh();
}

UnlockDef& UICustomisationListEntry::GetUnlockDef() const {
    return GameData::GetInstance().GetUnlockDefs().GetUnlockDef(m_unlockId);
}

void UICustomisationListEntry::ShowFrame() const {
    m_frame->SetSprite(m_selected ? m_selSprite : m_defSprite);
    SceneUtil::SetActive(m_newUnlock, GetUnlockDef().GetUnseen());
}

// Pictures

void UICustomisationSwatch::Describe(Fields<UICustomisationSwatch>& f) {
    f.Base<UICustomisationListEntry>();
    FIELD(m_lockDarkeningQuad);
    FIELD(m_lockSpriteNormal);
    FIELD(m_lockSpriteSoftCurr);
    FIELD(m_lockSpriteHardCurr);
}

// Sets m_locked, which OnClicked uses to pick its sound. Both kinds of lock show the lock picture,
// but only a progress lock darkens the swatch and greys the frame, and a selected swatch keeps its
// frame white even then.
void UICustomisationSwatch::ShowLock() {
    ShowFrame();
    UnlockDef& def = GetUnlockDef();
    const UnlockState state = def.GetUnlockState();
    m_locked = state != UnlockState::Unlocked;
    const bool outOfReach = state == UnlockState::ProgressLocked;
    m_lock->Object().SetActive(m_locked);
    SceneUtil::SetActive(m_lockDarkeningQuad, outOfReach);
    m_frame->SetColor(outOfReach && !m_selected ? customisation_entry::kOutOfReach : Color::White());
    switch (state) {
    case UnlockState::Unlocked: break;
    case UnlockState::CurrencyLocked:
        // A price in hard currency decides the picture, even if there is a soft price as well.
        m_lock->SetSprite(def.m_hardCurrency > 0 ? m_lockSpriteHardCurr : m_lockSpriteSoftCurr);
        break;
    case UnlockState::ProgressLocked: m_lock->SetSprite(m_lockSpriteNormal); break;
    }
}

std::optional<std::string> UICustomisationSwatch::GetUnlockString() const {
    UnlockDef& def = GetUnlockDef();
    // An empty result makes the list show the name alone, without a second line.
    if (def.IsUnlocked()) return {};
    return def.GetLockedText();
}

void UIPaintColor::Describe(Fields<UIPaintColor>& f) {
    f.Base<UICustomisationSwatch>();
    FIELD(m_paint).Required();
    FIELD(m_none);
}

void UIPaintColor::Init(const CustomisationItem& source, int index, bool selected) {
    m_data = customisation_entry::As<WargearColor>(source);
    // The id has to be set before the base Init, whose call to Refresh already looks up the unlock
    // record with it.
    m_unlockId = customisation_entry::UnlockIdOf(m_data);
    UICustomisationSwatch::Init(source, index, selected);
}

void UIPaintColor::Refresh() {
    // A null item and the colour kNone are drawn alike: the paint is hidden and m_none takes its
    // place. The test also guards the read of m_uiColor.
    const bool paints = m_data && m_data->m_id != WargearColor::kNone;
    m_paint->Object().SetActive(paints);
    SceneUtil::SetActive(m_none, !paints);
    if (paints) m_paint->SetColor(m_data->m_uiColor);
    ShowLock();
}

std::string UIPaintColor::GetName() const { return customisation_entry::NameOf(m_data); }

void UICustomisationTexture::Describe(Fields<UICustomisationTexture>& f) {
    f.Base<UICustomisationSwatch>();
    FIELD(m_thumb).Required();
    FIELD(m_thumbSource);
}

void UICustomisationTexture::Init(const CustomisationItem& source, int index, bool selected) {
    m_data = customisation_entry::As<WargearTextureListEntry>(source);
    m_unlockId = customisation_entry::UnlockIdOf(m_data);
    UICustomisationSwatch::Init(source, index, selected);
    // The picture is loaded here and not in Refresh, so a change of selection does not load it
    // again.
    m_thumb->SetTexture(LoadThumbnail(m_thumbSource, m_data));
}

std::string UICustomisationTexture::GetName() const { return customisation_entry::NameOf(m_data); }

// Liveries

void UICustomisationLivery::Describe(Fields<UICustomisationLivery>& f) {
    f.Base<UICustomisationListEntry>();
    FIELD(m_thumb).Required();
    FIELD(m_nameLabel).Required();
    FIELD(m_lockedText).Required();
    FIELD(m_playerNameLabel).Required();
    FIELD(m_GroupStandard);
    FIELD(m_GroupCustomisable);
    FIELD(m_vezidIverodWatermark);
    FIELD(m_ostrevanKnightWatermark);
}

void UICustomisationLivery::Init(const CustomisationItem& source, int index, bool selected) {
    m_data = customisation_entry::As<WargearLiveryData>(source);
    m_unlockId = customisation_entry::UnlockIdOf(m_data);
    // A null item counts as a standard livery. The flag is set before ShowWatermarks, which reads
    // it.
    m_isCustomizableLivery = m_data && m_data->m_type == WargearLiveryType::Customizable;
    SceneUtil::SetActive(m_GroupStandard, !m_isCustomizableLivery);
    SceneUtil::SetActive(m_GroupCustomisable, m_isCustomizableLivery);
    // Only the labels of the group that is visible are filled.
    if (m_isCustomizableLivery) {
        m_playerNameLabel->SetPlainText(GameData::GetInstance().GetPlayerData().GetKnightName());
    } else {
        m_thumb->SetTexture(WargearDatabase::LoadLiveryThumbnail(m_data));
        m_nameLabel->SetText(GetName());
    }
    ShowWatermarks();
    UICustomisationListEntry::Init(source, index, selected);
}

void UICustomisationLivery::ShowWatermarks() const {
    using MeshType = KnightModel::MeshType;
    // For the customisable livery or a null item the mesh type is None, which matches no family
    // and hides both watermarks.
    const MeshType mesh = m_data && !m_isCustomizableLivery ? m_data->m_knightModelMeshType : MeshType::None;
    SceneUtil::SetActive(m_vezidIverodWatermark, mesh == MeshType::VezidIverod || mesh == MeshType::VardrethKnight);
    SceneUtil::SetActive(m_ostrevanKnightWatermark, mesh == MeshType::OstrevanKnight);
}

// Unlike a swatch, a livery out of reach greys its name and not its frame, and does so even while
// selected.
void UICustomisationLivery::Refresh() {
    ShowFrame();
    UnlockDef& def = GetUnlockDef();
    const UnlockState state = def.GetUnlockState();
    m_locked = state != UnlockState::Unlocked;
    m_lock->Object().SetActive(m_locked);
    // The text also serves liveries that are unlocked but cost something to apply: an apply cost
    // of 50 shows that cost, while a cost of 0 hides the label.
    m_lockedText->Object().SetActive(m_locked || def.m_applyCost > 0);
    m_lockedText->SetText(m_locked ? def.GetLockedText() : def.GetApplyCostLockedText());
    m_nameLabel->SetColor(state == UnlockState::ProgressLocked ? customisation_entry::kOutOfReach : Color::White());
}

std::string UICustomisationLivery::GetName() const { return customisation_entry::NameOf(m_data); }
