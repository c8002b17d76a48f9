// How the dresser shows its knight off: highlights, gestures, poses, and the choices of the helm.
#include "engine/animation/Animator.h"
#include "engine/core/LetterCase.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"
#include "game/items/InventoryItem.h"
#include "game/items/knight/KnightState.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/items/look/WargearManager.h"
#include "game/shell/FrontEnd.h"

namespace {

constexpr float kPulseLevel = 2;
constexpr Color kPulseColor{1, 0.6f, 0.3f, 1};
constexpr int kLensDelayMs = 100;

// By ItemSlot.
constexpr std::array<std::string_view, kNumItemSlots> kEquipTriggers = {"",
                                                                        "Equip_Helm",
                                                                        "Equip_Carapace",
                                                                        "Equip_Shoulders",
                                                                        "Equip_Chest",
                                                                        "Equip_Legplates",
                                                                        "Equip_Shield",
                                                                        "Equip_LightWpn",
                                                                        "Equip_HeavyWpn",
                                                                        "Equip_CarapaceWpn",
                                                                        "Equip_MeleeWpn"};

struct LensColour {
    std::string_view name;
    std::shared_ptr<Material> WargearDatabase::*glow, WargearDatabase::*eyes;
};
constexpr LensColour kLensColours[] = {
    {"ORANGE", &WargearDatabase::m_orangeGlowMat, &WargearDatabase::m_orangeEyesMat},
    {"BLUE", &WargearDatabase::m_blueGlowMat, &WargearDatabase::m_blueEyesMat},
    {"GREEN", &WargearDatabase::m_greenGlowMat, &WargearDatabase::m_greenEyesMat},
    {"PURPLE", &WargearDatabase::m_purpleGlowMat, &WargearDatabase::m_purpleEyesMat},
};

const SceneObject* FindByPartOfName(const SceneObject& parent, std::string_view part) {
    for (const SceneObject* child : parent.Children()) {
        if (child->Name().find(part) != std::string::npos) return child;
        if (const SceneObject* below = FindByPartOfName(*child, part)) return below;
    }
    return nullptr;
}

}  // namespace

void WargearManager::PulseSlot(ItemSlot slot) {
    for (WargearSlotState& state : m_slotState)
        if (state.m_slot == slot) state.m_FEGlow = kPulseLevel;
}

void WargearManager::OnFrame(float dt) {
    if (!m_isFrontEnd && !FrontEnd::GetInstance()) return;
    for (WargearSlotState& slot : m_slotState) {
        if (slot.m_FEGlow <= 0) continue;
        const float level = slot.m_FEGlow = Math::Clamp01(slot.m_FEGlow - dt);
        SetSlotGlow(slot, level > 0, (kPulseColor * level).WithAlpha(0));
    }
}

void WargearManager::SetSlotGlow(const WargearSlotState& slot, bool enable, Color glow) {
    SetMaterialGlow(slot.m_instancedMtl.get(), enable, glow);
    for (const std::shared_ptr<Material>& material : slot.m_otherMtls) SetMaterialGlow(material.get(), enable, glow);
}

void WargearManager::SetMaterialGlow(Material* mtl, bool enable, Color glow) {
    if (!mtl) return;
    mtl->SetKeyword("FRONTEND_FX", enable);
    mtl->SetKeyword("NO_FRONTEND_FX", !enable);
    mtl->SetColor("_FEGlow", glow);
}

std::vector<Animator*> WargearManager::Animators() const {
    std::vector<Animator*> animators;
    for (const SceneObject* root : {m_knightRoot.Get(), m_knightReflectionRoot.Get()})
        if (Animator* animator = root ? root->Get<Animator>() : nullptr) animators.push_back(animator);
    return animators;
}

void WargearManager::PlayEquippedAnim(ItemSlot slot) {
    if (!m_isInitialised) return;
    if (slot == ItemSlot::Weapon_Melee && m_powerFistAnimator) return m_powerFistAnimator->SetTrigger("PlayEquipAnim");
    for (Animator* animator : Animators()) animator->SetTrigger(kEquipTriggers[static_cast<size_t>(slot)]);
}

void WargearManager::SetStanceAnim(int idx) {
    for (Animator* animator : Animators()) {
        int number = 0;
        for (const std::string_view stance : m_aStanceTriggers) animator->SetBool(stance, ++number == idx);
    }
}

void WargearManager::ClearStanceAnim() {
    SetStanceAnim(0);
    for (Animator* animator : Animators()) animator->CrossFade("Idle", 0);
}

void WargearManager::PlayARDemoSequence() {
    for (Animator* animator : Animators()) animator->SetTrigger("AR_DemoSequence");
}

void WargearManager::RefreshHelmEyes() { StartRoutine(RecolourLensesSoon()); }

Routine WargearManager::RecolourLensesSoon() {
    co_await WaitForTime(kLensDelayMs);
    // Another player's knight may stand there by now.
    if (m_knightRoot && ShowsActiveKnight()) FindHelmLensRenderers(*m_knightRoot, c_helmetEyeGlowObjKey);
}

Routine WargearManager::WaitForTime(int msToWait) {
    co_await Wait::UnscaledSeconds(static_cast<float>(msToWait) / 1000);
}

void WargearManager::FindHelmLensRenderers(const SceneObject& attachPoint, std::string_view objectKey,
                                           std::optional<std::string> colour) {
    const SceneObject* glow = FindByPartOfName(attachPoint, objectKey);
    if (!glow || glow->Parent()->ChildCount() != 2) return;

    const SceneObject* eyes = &glow->Parent()->Child(1);
    for (const SceneObject* child : glow->Parent()->Children()) {
        const std::string& name = child->Name();
        if (LowerCase(name).find("eye") != name.npos && name.find(objectKey) == name.npos) eyes = child;
    }
    ChangeHelmLensColour(colour ? *colour : Preferences::GetString(c_helmetLensColourKey), *glow, *eyes);
}

void WargearManager::ChangeHelmLensColour(std::string_view colour, const SceneObject& glowObj,
                                          const SceneObject& eyesObj) {
    const WargearDatabase* database = WargearDatabase::GetInstance();
    MeshRenderer *glow = glowObj.Get<MeshRenderer>(), *eyes = eyesObj.Get<MeshRenderer>();
    if (!database || !glow || !eyes) return;
    for (const LensColour& lens : kLensColours) {
        if (lens.name != colour) continue;
        glow->SetMaterial(database->*lens.glow);
        eyes->SetMaterial(database->*lens.eyes);
    }
}

void WargearManager::SetEquippedHelmModel(std::string_view helmID) {
    const ItemPtr helm = m_knightState ? m_knightState->GetEquippedItem(ItemSlot::Helm) : nullptr;
    if (!helm) return;
    if (helmID == "NONE") return helm->ResetSetIDToOriginal();
    helm->SetSetID(std::string(helmID));
}

std::string WargearManager::GetEquippedHelmModelID() const {
    const ItemPtr helm = m_knightState ? m_knightState->GetEquippedItem(ItemSlot::Helm) : nullptr;
    return helm ? helm->GetSetID() : "";
}

std::string WargearManager::GetHelmModelBeforeReset() const {
    const ItemPtr helm = m_knightState ? m_knightState->GetEquippedItem(ItemSlot::Helm) : nullptr;
    return helm ? helm->GetSetIDBeforeReset() : "";
}

bool WargearManager::IsHelmOfLivery() const {
    return m_knightState && !ChooseForFamily(ItemSlot::Helm, "").setId.empty();
}
