/*
 * Draws one crucible of the forge and handles presses on it. Refresh sets the lasting look from
 * the game data, either locked or showing the contents of the selected pipeline's slot, while
 * Animate lays a pose over it for the lids, metal, valve and score. Both look up the selected
 * pipeline anew, so the slot holds no copy of its ingredient. A press offers to unlock a locked
 * slot or gives the ingredient back, after which the whole screen is refreshed.
 */
#include "game/screens/knight/forge/CraftingSlot.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/hud/tutorials/WargearTutorialsChecker.h"
#include "game/items/InventoryItem.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/screens/knight/forge/ForgeAccess.h"
#include "game/screens/knight/forge/ItemIcons.h"
#include "game/screens/knight/forge/UIScreen_Crafting.h"
#include "game/shell/widgets/UIIcons.h"
#include "game/ui/screens/ZRUIScreenButton.h"

namespace crafting_slot {

// Canvas units, but for the angle.
constexpr float kLidLift = 64;
constexpr float kOpenAngle = 90;  // degrees
constexpr float kWingSlide = 3;
constexpr float kLockSlide = 10;
constexpr float kValveSlide = 14;

// A locked slot shows its VIP sign below this level: at level 1 it is shown, at level 2 it is not.
constexpr int kLowestVIPLevelWithSlots = 2;

float LocalX(const SceneObject& object) { return object.LocalPosition().x; }

void SetLocalX(SceneObject& object, float x) {
    Vec3 position = object.LocalPosition();
    position.x = x;
    object.SetLocalPosition(position);
}

}  // namespace crafting_slot

void CraftingSlot::Describe(Fields<CraftingSlot>& f) {
    f.Base<Component>();
    FIELD(m_slotIndex);
    FIELD(m_lockIcon).Required();
    FIELD(m_lid).Required();
    FIELD(m_leftLid).Required();
    FIELD(m_rightLid).Required();
    FIELD(m_lidLock).Required();
    FIELD(m_valve).Required();
    FIELD(m_arrowIcon).Required();
    FIELD(m_inProgressIcon).Required();
    FIELD(m_removeButton).Required();
    FIELD(m_vipIndicator);
    FIELD(m_iconBG).Required();
    FIELD(m_icon).Required();
    FIELD(m_PVPFlame).Required();
    FIELD(m_gearScore).Required();
    FIELD(m_fillingUpSprite);
    FIELD(m_animatedSprite).Required();
    OPERATION(OnPressed);
    OPERATION(OnRemoveItemPressed);
}

// The layout's own x positions are noted once, because AnimateLids places the parts relative to
// them. Measuring from the current position instead would add the slide up from call to call.
void CraftingSlot::OnCreated() {
    m_leftLidXStart = crafting_slot::LocalX(*m_leftLid);
    m_rightLidXStart = crafting_slot::LocalX(*m_rightLid);
    m_lidLockXStart = crafting_slot::LocalX(*m_lidLock);
}

void CraftingSlot::Refresh(bool pipelineInProgress, bool forceLocked) {
    m_locked = forceLocked || GameDataCraftingPipeline::IsSlotLocked(m_slotIndex);
    // A forced lock also makes the button dead. A slot that is locked only by the pipeline data
    // stays pressable, so that OnPressed can offer to unlock it.
    if (ZRUIScreenButton* button = Object().Get<ZRUIScreenButton>()) button->SetInteractable(!forceLocked);
    m_lockIcon->SetActive(m_locked);
    if (m_locked)
        ShowLocked();
    else
        ShowContents(pipelineInProgress);
}

void CraftingSlot::ShowLocked() {
    m_inProgressIcon->Object().SetActive(false);
    ItemIcons::Hide(*m_iconBG, *m_icon);
    m_PVPFlame->Object().SetActive(false);
    m_removeButton->Object().SetActive(false);
    m_arrowIcon->SetActive(false);
    m_gearScore->SetText("");
    const int vipLevel = GameData::GetInstance().GetPlayerData().GetVIPLevel();
    SceneUtil::SetActive(m_vipIndicator, vipLevel < crafting_slot::kLowestVIPLevelWithSlots);
}

void CraftingSlot::ShowContents(bool pipelineInProgress) {
    GameDataCrafting& pipelines = forge::Pipelines();
    const int pipeline = pipelines.GetCurrentlySelectedPipelineIndex();
    // With no pipeline selected there are no contents to read, and the slot keeps the look it had.
    if (pipeline < 0) return;
    const GameDataCraftingSlot& contents = pipelines.GetSlot(pipeline, m_slotIndex);
    const bool filled = contents.GetSubType() != ItemSubType::None;
    const bool inProgress = pipelines.IsSlotInProgress(pipeline, m_slotIndex);

    SceneUtil::SetActive(m_vipIndicator, false);
    m_inProgressIcon->Object().SetActive(inProgress);
    // The arrow marks an empty slot only while the pipeline is idle. The remove button needs an
    // ingredient that is not being melted and a finished crafting tutorial, and OnPressed relies
    // on its visibility for these conditions.
    m_arrowIcon->SetActive(!filled && !pipelineInProgress);
    m_removeButton->Object().SetActive(filled && !inProgress && WargearTutorialsChecker::IsCraftingTutorialComplete());
    m_PVPFlame->Object().SetActive(filled && contents.GetIsPVP());
    if (!filled) {
        ItemIcons::Hide(*m_iconBG, *m_icon);
        m_gearScore->SetText("");
        return;
    }
    ItemIcons::Show(*m_iconBG, *m_icon, contents.GetSubType(), InventoryItem::GetQualityColor(contents.GetQuality()));
    if (contents.GetIsPVP())
        m_PVPFlame->SetMaterial(UIIcons::GetInstance().GetItemQualityPVPFlameMaterial(contents.GetQuality()));
    // After a restart only what the ingredient was is known.
    const ItemPtr& item = contents.GetItem();
    m_gearScore->SetText(item ? GameText::GetGearScoreString(item->CalcGearScore()) : "");
    // Set here as well as in Animate, so that a refresh during a craft does not bring the score
    // back over the closed crucible.
    m_gearScore->SetAlpha(inProgress ? 0 : 1);
}

void CraftingSlot::Animate(const Pose& pose) {
    const GameDataCrafting& pipelines = forge::Pipelines();
    const int pipeline = pipelines.GetCurrentlySelectedPipelineIndex();
    const bool inProgress = pipeline >= 0 && pipelines.IsSlotInProgress(pipeline, m_slotIndex);
    AnimateLids(pose, inProgress);
    m_inProgressIcon->SetFillAmount(inProgress ? pose.fill : 0);
    AnimateValve(pose.valve, inProgress);
    m_gearScore->SetAlpha(pose.gearScoreAlpha);
}

void CraftingSlot::AnimateLids(const Pose& pose, bool inProgress) {
    using namespace crafting_slot;
    // Outside a craft the pose passed in is replaced by the default one, which leaves the crucible
    // open with its parts at their starting places.
    const Pose shown = inProgress ? pose : Pose{};
    Vec3 lid = inProgress ? m_lid->LocalPosition() : Vec3(0);
    lid.y = kLidLift * shown.lift;
    m_lid->SetLocalPosition(lid);

    // The wings turn by equal and opposite angles. At an angle of 0.25 the turn is 0.75 * 90 =
    // 67.5 degrees, and at 1 it is 0, which is shut.
    const float turn = (1 - shown.angle) * kOpenAngle;
    m_leftLid->SetLocalRotation(Math::FromEuler({0, 0, turn}));
    m_rightLid->SetLocalRotation(Math::FromEuler({0, 0, -turn}));
    // The wings move apart as the lid rises: a lift of 0.5 raises the lid by 32 units and shifts
    // each wing 1.5 units outwards.
    SetLocalX(*m_leftLid, m_leftLidXStart - kWingSlide * shown.lift);
    SetLocalX(*m_rightLid, m_rightLidXStart + kWingSlide * shown.lift);
    SetLocalX(*m_lidLock, m_lidLockXStart - kLockSlide * shown.lock);
}

// Below 1 the valve slides in proportion during a craft, so 0.5 moves it 7 units. At 1 the valve
// of a slot in progress is hidden and the clip takes over, started only if it is not running yet,
// so that repeated calls don't restart it.
void CraftingSlot::AnimateValve(float opening, bool inProgress) {
    if (opening >= 1) {
        m_valve->SetActive(!inProgress);
        if (!m_animatedSprite->IsPlaying()) m_animatedSprite->Play();
        return;
    }
    m_valve->SetActive(true);
    crafting_slot::SetLocalX(*m_valve, inProgress ? crafting_slot::kValveSlide * opening : 0);
    // The filling sprite is put back only when a running clip is stopped, so the next melt does
    // not begin on a frame of the pouring.
    if (!m_animatedSprite->IsPlaying()) return;
    m_animatedSprite->Stop();
    m_inProgressIcon->SetSprite(m_fillingUpSprite);
}

void CraftingSlot::OnPressed() {
    UIScreen_Crafting* screen = UIScreen_Crafting::GetInstance();
    // A locked slot has its remove button hidden by ShowLocked, so without a crafting screen a
    // press on it does nothing.
    if (m_locked && screen)
        screen->ShowSlotUnlockDialog(m_slotIndex);
    else if (m_removeButton->Object().IsActive())
        OnRemoveItemPressed();
}

void CraftingSlot::OnRemoveItemPressed() {
    GameDataCrafting& pipelines = forge::Pipelines();
    const int pipeline = pipelines.GetCurrentlySelectedPipelineIndex();
    // Asked again here because a craft may have started since the button was last refreshed, and
    // an ingredient in progress can't be given back.
    if (pipeline < 0 || pipelines.IsSlotInProgress(pipeline, m_slotIndex)) return;
    pipelines.GiveBackSlotItem(pipeline, m_slotIndex);
    if (UIScreen_Crafting* screen = UIScreen_Crafting::GetInstance()) screen->RefreshAll();
}
