#include "game/items/look/WargearManager.h"

#include <fmt/format.h>

#include "engine/animation/Animator.h"
#include "engine/assets/Assets.h"
#include "engine/audio/SoundSource.h"
#include "engine/core/LetterCase.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/physics/Collider.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Template.h"
#include "game/combat/effects/DamageFXElement.h"
#include "game/gamedata/hub/GameData.h"
#include "game/items/InventoryItem.h"
#include "game/items/knight/KnightState.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/items/look/KnightMaterialHack.h"
#include "game/items/look/WargearItem.h"
#include "game/items/look/WargearTexturer.h"
#include "game/player/PlayerMeleeWeapon.h"
#include "game/presentation/rendering/PerformanceManager.h"

namespace {

constexpr std::string_view kKeepsBehaviourTag = "WargearManagerIgnore";

bool Mentions(std::string_view text, std::string_view word) { return text.find(word) != text.npos; }

// Says whether it differed.
template <class T>
bool Remember(T& remembered, const T& value) {
    if (remembered == value) return false;
    remembered = value;
    return true;
}

std::string WithoutFamilySuffix(std::string setId) {
    for (const std::string_view suffix : {"_C", "_Q", "_M", "_D"})
        if (const size_t at = setId.find(suffix); at != setId.npos) return setId.erase(at, suffix.size());
    return setId;
}

const WargearItemDef& ItemDefOf(ItemSlot slot, const KnightStateSlot& worn) {
    const WargearItemDef* def = WargearDatabase::FindItemDef(slot, worn.m_item->GetSubType());
    return def ? *def : *WargearDatabase::FindItemDef(slot);
}

// An opponent's set id comes from another player: only one that the catalogue lists may become part of a path.
std::string SetOf(const WargearItemDef& def, const KnightStateSlot& worn) {
    std::string setId = def.weapon ? WithoutFamilySuffix(worn.m_strSetID) : worn.m_strSetID;
    return WargearDatabase::GetInstance()->DoesItemExist(def.id, setId) ? setId : std::string(def.defaultSetId);
}

const WargearLiveryData* LiveryOf(const WargearItemDef& def, const KnightStateSlot& worn,
                                  const std::string& specialLivery) {
    const WargearDatabase& database = *WargearDatabase::GetInstance();
    const bool special = !specialLivery.empty() && worn.m_ePaintState == ItemPaintState::SpecialLivery;
    const WargearLiveryData* livery = database.GetLivery(special ? specialLivery : worn.m_item->GetSetID());
    return livery ? livery : database.GetLivery(def.defaultSetId);
}

void DetachParts(WargearSlotState& slot) {
    slot.m_attachedTemplate = nullptr;
    for (const Ref<SceneObject>& part : std::exchange(slot.m_attachedObjects, {}))
        if (part) part->DestroyNow();  // or a search of the knight in this frame would still find it
}

void ShowNothing(WargearSlotState& slot) {
    slot.m_loadedTemplate = nullptr;
    DetachParts(slot);
}

template <class... Kinds>
bool IsOneOf(const Component& component) {
    return (component.As<Kinds>() || ...);
}

// Leaves what is seen and heard, and what the dresser itself needs.
void StripBehaviour(const SceneObject& instance) {
    for (Component* component : instance.GetAllBelow<Component>(Hidden::Include)) {
        const bool stays = IsOneOf<Renderer, AnimationPlayer, Light, ParticleEmitter, SoundSource, Collider,
                                   WargearItem, PlayerMeleeWeapon>(*component);
        if (!stays && component->Object().Tag() != kKeepsBehaviourTag) component->DestroyNow();
    }
}

}  // namespace

WargearManager& WargearManagers::Get(KnightInstance instance) {
    Ref<WargearManager>& dresser = s_instances.at(static_cast<size_t>(instance));
    if (dresser) return *dresser;
    SceneObject& object = SceneObject::Create(fmt::format("[WargearManager:{}]", EnumName(instance)));
    object.KeepAcrossScenes();
    dresser = &object.Add<WargearManager>();
    dresser->SetInstance(instance);
    return *dresser;
}

void WargearManagers::OnExitGame() {
    for (const Ref<WargearManager>& dresser : s_instances)
        if (dresser) dresser->OnExitGame();
}

void WargearManagers::OnExitFE() {
    for (const Ref<WargearManager>& dresser : s_instances)
        if (dresser) dresser->OnExitFE();
}

void WargearManager::Describe(Fields<WargearManager>& f) { f.Base<Component>(); }

WargearManager::WargearManager() {
    for (size_t i = 0; i < kWornSlots.size(); ++i)
        m_slotState[i] = {.m_itemDef = WargearDatabase::FindItemDef(kWornSlots[i]), .m_slot = kWornSlots[i]};
}

WargearManager::~WargearManager() = default;

TexCacheKnightInstance WargearManager::GetTexCacheKnightInst() const {
    switch (m_knightInstance) {
    case KnightInstance::Player: return TexCacheKnightInstance::Player;
    case KnightInstance::Opponent: return TexCacheKnightInstance::Opponent;
    case KnightInstance::Count: break;
    }
    return TexCacheKnightInstance::None;
}

const WargearSlotState& WargearManager::GetSlotState(ItemSlot slot) const {
    return m_slotState.at(static_cast<size_t>(slot) - 1);
}

std::shared_ptr<Texture> WargearManager::GetMainTexture() const {
    return m_texturer ? m_texturer->GetTextureForSlot(ItemSlot::Carapace) : nullptr;
}

void WargearManager::Init(std::shared_ptr<KnightState> knightState, SceneObject* knightRoot,
                          SceneObject* knightReflection, bool isFrontEnd) {
    m_knightState = std::move(knightState);
    m_knightRoot = knightRoot;
    m_knightReflectionRoot = knightReflection;
    m_isFrontEnd = isFrontEnd;
    m_bForceReassignMaterials = true;
    m_isInitialised = true;
    for (WargearSlotState& slot : m_slotState) {
        DetachParts(slot);
        slot.m_FEGlow = 0;
    }

    const bool otherFamily = m_knightState && Remember(m_previousKnightMesh, m_knightState->m_knightMesh);
    if (otherFamily || !m_isMaterialsInitialised) InitMaterials();
    RefreshKnight();
    for (const WargearSlotState& slot : m_slotState) SetSlotGlow(slot, false, {0, 0, 0, 0});
}

std::vector<std::string> WargearManager::FilesToDress(const KnightState& state) {
    const WargearDatabase* database = WargearDatabase::GetInstance();
    std::vector<std::string> paths;
    for (const ItemSlot slot : kWornSlots) {
        const KnightStateSlot& worn = state.GetSlot(slot);
        if (!database || !worn.m_item) continue;
        const WargearItemDef& def = ItemDefOf(slot, worn);
        if (!def.liveryItem) {
            paths.push_back(WargearDatabase::GetWargearItemTemplateFilename(SetOf(def, worn), def.id));
        } else if (const WargearLiveryData* livery = LiveryOf(def, worn, state.m_currentSpecialLivery)) {
            for (const auto& [folder, file] : WargearTexturer::FilesOfLivery(*database, state, *livery))
                paths.push_back(fmt::format("{}/{}", folder, file));
        }
    }
    return paths;
}

void WargearManager::Reinit() {
    m_isMaterialsInitialised = false;
    InitMaterials();
    m_currentSpecialLivery = "-";  // no livery's id
    m_bForceReassignMaterials = true;
    RefreshKnight();
}

void WargearManager::OnExitFE() {
    if (m_texturer) m_texturer->FlushUnusedTextures(true);
    m_bForceReassignMaterials = false;
    m_isInitialised = false;
}

void WargearManager::RefreshKnight() {
    OnKnightRefresh.Emit();
    if (!m_knightState) return;
    if (ShowsActiveKnight()) RefreshHelmEyes();
    if (!m_isInitialised || !m_texturer) return;

    m_knightState->ApplyAutomatedColoring();
    const bool forced = std::exchange(m_bForceReassignMaterials, false);
    bool texturesChanged = TakeKnightWideLook();
    for (WargearSlotState& slot : m_slotState) texturesChanged |= RefreshSlot(slot);

    if (texturesChanged) BakeTextures();
    m_texturer->FlushUnusedTextures(false);
    if (forced || texturesChanged) AssignMaterials();

    if (!m_isFrontEnd) return;
    for (const SceneObject* root : {m_knightRoot.Get(), m_knightReflectionRoot.Get()}) {
        if (!root) continue;
        for (const DamageFXElement* element : root->GetAllBelow<DamageFXElement>(Hidden::Include))
            element->Object().SetActive(false);
    }
}

bool WargearManager::ShowsActiveKnight() const {
    return m_knightInstance == KnightInstance::Player &&
           m_knightState == GameData::GetInstance().GetActiveKnightState();
}

bool WargearManager::TakeKnightWideLook() {
    bool changed = Remember(m_currentTrimColor, m_knightState->m_currentTrimColor);
    changed |= Remember(m_currentSpecialLivery, m_knightState->m_currentSpecialLivery);
    changed |= Remember(m_currentPattern, m_knightState->m_currentPattern);
    changed |= Remember(m_currentPatternLayout, m_knightState->m_currentPatternLayout);
    changed |= Remember(m_currentEmblem, m_knightState->m_currentEmblem);
    return changed;
}

bool WargearManager::RefreshSlot(WargearSlotState& slot) {
    const KnightStateSlot& worn = m_knightState->GetSlot(slot.m_slot);
    if (!worn.m_item) {
        ShowNothing(slot);
        return false;
    }
    bool changed = slot.m_itemDef->liveryItem ? TakeLivery(slot, worn) : TakeModel(slot, worn);
    changed |= Remember(slot.m_primaryCol, worn.m_colA);
    changed |= Remember(slot.m_secondaryCol, worn.m_colB);
    changed |= Remember(slot.m_paintState, worn.m_ePaintState);
    return changed;
}

bool WargearManager::TakeLivery(WargearSlotState& slot, const KnightStateSlot& worn) const {
    const WargearLiveryData* livery = LiveryOf(*slot.m_itemDef, worn, m_currentSpecialLivery);
    if (!livery) return false;
    slot.m_setId = livery->m_id;
    return Remember(slot.m_livery, livery);
}

bool WargearManager::TakeModel(WargearSlotState& slot, const KnightStateSlot& worn) {
    const WargearItemDef* def = slot.m_itemDef = &ItemDefOf(slot.m_slot, worn);
    std::string setId = SetOf(*def, worn);
    if (!WargearDatabase::GetInstance()->DoesItemExist(def->id, setId)) {
        ShowNothing(slot);
        return false;
    }

    ModelChoice choice = ChooseForFamily(slot.m_slot, setId);
    if (def->weapon && !WargearDatabase::GetInstance()->DoesItemExist(def->id, choice.setId))
        choice.setId = std::move(setId);  // the set has no form of its own for this family
    const std::string path = WargearDatabase::GetWargearItemTemplateFilename(choice.setId, def->id);
    const bool changed = Remember(slot.m_loadedTemplateFilename, path) || !slot.m_loadedTemplate;
    if (changed) slot.m_loadedTemplate = Assets::Load<Template>(path);
    if (slot.m_attachedTemplate != slot.m_loadedTemplate) AttachModel(slot, choice);
    return changed;
}

WargearManager::ModelChoice WargearManager::ChooseForFamily(ItemSlot slot, std::string setId) const {
    using enum KnightModel::MeshType;
    const KnightModel::MeshType family = m_knightState->m_knightMesh;
    if (slot != ItemSlot::Helm) return {family == VezidIverod || family == VardrethKnight ? setId + "_C" : setId};

    switch (family) {
    case ZerazoduRadove:
        if (m_currentSpecialLivery == SpecialLiveries::kIronsunder) return {m_ironsunderHelmetID};
        return {setId, Mentions(setId, "_M") || Mentions(setId, "_Q")};
    case VezidIverod: return {m_zovovHelmetID};
    case OstrevanKnight: {
        const bool selvane = m_currentSpecialLivery == SpecialLiveries::kOstrevanSelvane;
        return {selvane ? m_ostrevanSelvaneHelmetID : m_ostrevanThessynHelmetID, true};
    }
    case VardrethKnight: return {m_VardrethHelmetID};
    case None: break;
    }
    return {setId};
}

void WargearManager::AttachModel(WargearSlotState& slot, const ModelChoice& choice) {
    DetachParts(slot);
    if (!slot.m_loadedTemplate || !m_knightRoot) return;

    SceneObject& instance = slot.m_loadedTemplate->Copy();
    if (m_isFrontEnd) StripBehaviour(instance);
    FindAndInstanceNonCustomisableMaterials(slot, instance);
    if (const WargearItem* item = instance.Get<WargearItem>())
        for (SceneObject* part : item->Attach(*m_knightRoot, choice.helmPosTweak))
            slot.m_attachedObjects.push_back(part);
    slot.m_attachedTemplate = slot.m_loadedTemplate;
    slot.m_setId = choice.setId;

    for (SceneObject* part : slot.m_attachedObjects)
        part->SetName(fmt::format("{} [{}]", part->Name(), slot.m_loadedTemplateFilename));
    const WeaponWargearAttachData attachData{m_knightRoot, m_knightInstance};
    for (const Ref<SceneObject>& part : slot.m_attachedObjects)
        if (part) part->Send("OnAttach", {Argument::Of(attachData)});
    instance.DestroyNow();

    // The knight's clips also move joints of its weapons, such as a barrel that recoils.
    if (Animator* animator = m_knightRoot->Get<Animator>()) animator->Rebind();
    if (slot.m_slot != ItemSlot::Weapon_Melee) return;
    const PlayerMeleeWeapon* weapon = m_knightRoot->GetBelow<PlayerMeleeWeapon>();
    m_powerFistAnimator = weapon ? weapon->GetPowerFistAnimatorComponent() : nullptr;
}

void WargearManager::FindAndInstanceNonCustomisableMaterials(WargearSlotState& slot, const SceneObject& instance) {
    slot.m_otherMtls.clear();
    for (Renderer* renderer : instance.GetAllBelow<Renderer>(Hidden::Include)) {
        if (Mentions(LowerCase(renderer->Object().Name()), "muzzle")) continue;
        Renderer::Materials materials = renderer->SharedMaterials();
        for (std::shared_ptr<Material>& material : materials)
            if (material && material != slot.m_instancedMtl) material = slot.m_otherMtls.emplace_back(material->Copy());
        renderer->SetMaterials(std::move(materials));
    }
}

void WargearManager::BakeTextures() {
    const TexCacheKnightInstance knight = GetTexCacheKnightInst();
    m_texturer->MarkCachedTexturesAsUnused(knight);
    for (const WargearSlotState& slot : m_slotState) {
        if (slot.m_livery) m_texturer->CacheTexturesForLivery(knight, *m_knightState, *slot.m_livery);
        const WargearItem* item = slot.m_loadedTemplate ? slot.m_loadedTemplate->Root().Get<WargearItem>() : nullptr;
        if (!item) continue;
        m_texturer->CacheTexturesForItem(knight, *item);
        m_texturer->UpdateItemTexture(*m_knightState, slot);
    }
    RebakeMainTexture();
}

void WargearManager::RebakeMainTexture() {
    if (!m_texturer || !m_knightState) return;
    m_texturer->BeginLiveryTextureUpdate();
    for (const WargearSlotState& slot : m_slotState) m_texturer->UpdateLiveryTextureRegion(*m_knightState, slot);
    m_texturer->EndLiveryTextureUpdate();
    InitMaterials();
}

std::span<const std::shared_ptr<Material>> WargearManager::TemplateMaterials() const {
    const auto* materials = WargearDatabase::GetInstance()->GetItemSlotMaterials(
        m_knightState ? m_knightState->m_knightMesh : KnightModel::MeshType::ZerazoduRadove);
    if (!materials) return {};
    return std::span(*materials).subspan(1);  // as m_slotState
}

void WargearManager::InitMaterials() {
    WargearDatabase* database = WargearDatabase::GetInstance();
    if (!database) return;
    if (!m_texturer) m_texturer = std::make_unique<WargearTexturer>(*database);

    const auto templates = TemplateMaterials();
    for (size_t i = 0; i < templates.size(); ++i) {
        if (!templates[i]) continue;
        WargearSlotState& slot = m_slotState[i];
        const std::shared_ptr<Texture> baked = m_texturer->GetTextureForSlot(slot.m_slot);
        slot.m_instancedMtl = templates[i]->Copy();
        slot.m_instancedMtl->SetMainTexture(baked ? baked : database->m_checkerboardTexture);
        slot.m_instancedMtl->SetAssetName(fmt::format("{} [{}{}]", templates[i]->AssetName(),
                                                      baked ? "Inst of:" : "!CHKB Slot=", EnumName(slot.m_slot)));
        if (m_knightState) WargearTexturer::SetMagmaKeywords(*m_knightState, slot);
    }
    m_isMaterialsInitialised = true;
}

void WargearManager::AssignMaterials() {
    const KnightModel::MeshType family = m_knightState->m_knightMesh;
    const bool hasOwnParts =
        family == KnightModel::MeshType::OstrevanKnight || family == KnightModel::MeshType::VardrethKnight;
    m_knightMaterialHack = hasOwnParts && m_knightRoot ? m_knightRoot->Get<KnightMaterialHack>() : nullptr;
    if (m_knightRoot) AssignMaterialsRecursive(*m_knightRoot, TemplateMaterials(), false);
    if (m_knightReflectionRoot) AssignMaterialsRecursive(*m_knightReflectionRoot, TemplateMaterials(), true);
}

void WargearManager::AssignMaterialsRecursive(const SceneObject& root,
                                              std::span<const std::shared_ptr<Material>> templates,
                                              bool isKnightReflection) const {
    for (Renderer* renderer : root.GetAllBelow<Renderer>(Hidden::Include)) {
        renderer->receiveShadows = !isKnightReflection && PerformanceManager::SelfShadowingEnabled(m_isFrontEnd);
        renderer->castShadows = !isKnightReflection && PerformanceManager::ShadowCastingMode(m_isFrontEnd);

        const std::string& name = renderer->Object().Name();
        if (Mentions(name, "Ostrevan") || Mentions(name, "Vardreth")) {
            const std::shared_ptr<Material> own = FamilyMaterial();
            if (own && renderer->SharedMaterial()) renderer->SetMaterial(own);
            continue;
        }
        // A copy's name begins with its template's, which is how the next assignment finds it again.
        const Renderer::Materials before = renderer->SharedMaterials();
        for (size_t index = 0; index < before.size(); ++index)
            for (size_t slot = 0; before[index] && slot < templates.size(); ++slot)
                if (templates[slot] && before[index]->AssetName().starts_with(templates[slot]->AssetName()))
                    renderer->SetMaterial(m_slotState[slot].m_instancedMtl, static_cast<int>(index));
    }
}

std::shared_ptr<Material> WargearManager::FamilyMaterial() const {
    const KnightMaterialHack* hack = m_knightMaterialHack;
    if (!hack) return nullptr;
    if (m_currentSpecialLivery == SpecialLiveries::kOstrevanThessyn) return hack->OstrevanKnightThessynMaterial();
    if (m_currentSpecialLivery == SpecialLiveries::kOstrevanSelvane) return hack->OstrevanKnightSelvaneMaterial();
    return m_currentSpecialLivery == SpecialLiveries::kVardreth ? hack->VardrethKnightMaterial() : nullptr;
}

void WargearManager::ClearKeyWordOnMaterialsRecursively(std::span<const std::string_view> keywords,
                                                        const SceneObject& t) {
    for (const Renderer* renderer : t.GetAllBelow<Renderer>(Hidden::Include))
        for (const std::shared_ptr<Material>& material : renderer->SharedMaterials())
            for (const std::string_view keyword : keywords)
                if (material) material->SetKeyword(keyword, false);
}
