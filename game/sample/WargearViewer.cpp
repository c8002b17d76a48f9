#include "game/sample/WargearViewer.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/data/Fields.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Template.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/Button.h"
#include "game/foundation/text/GameText.h"
#include "game/items/InventoryItem.h"
#include "game/items/knight/KnightState.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/items/look/WargearManager.h"

namespace {

constexpr float kDragDegreesPerPixel = 0.4f;
constexpr const char* kOwnPaint = "LC1";

}  // namespace

void WargearViewer::Describe(Fields<WargearViewer>& f) {
    f.Base<Component>();
    f.Base<IDragHandler>();
    FIELD(m_turntable).Required();
    FIELD(m_button).Required();
    FIELD(m_gearColumn).Required();
    FIELD(m_paintColumn).Required();
    FIELD(m_turnRate);
}

void WargearViewer::OnCreated() {
    const WargearDatabase* database = WargearDatabase::GetInstance();
    if (!database || !database->GetLivery(kOwnPaint)) return Log::Error("the wargear viewer lacks its catalogue");

    m_dresser = &WargearManagers::Get(KnightInstance::Opponent);
    m_opponent = m_dresser->GetKnightState();
    m_knight = std::make_shared<KnightState>();
    for (const WargearItemDef& def : WargearDatabase::GetItemDefs())
        if (def.liveryItem) Wear(def.subType, kOwnPaint);
    AddGearChoices();
    AddPaintChoices();
    AddShowChoices();
    Dress();
}

void WargearViewer::OnDestroyed() {
    if (!m_dresser) return;
    m_dresser->OnExitFE();
    m_dresser->SetKnightState(m_opponent);
}

// Beginning with `first`, where that is among them.
template <class Entry>
WargearViewer::Options WargearViewer::OptionsOf(const std::vector<Entry>& entries, std::string_view first) {
    Options options;
    for (const Entry& entry : entries) options.push_back({entry.m_id, GameText::Get(entry.m_name)});
    std::ranges::rotate(options, std::ranges::find(options, first, &Option::id));
    return options;
}

void WargearViewer::AddGearChoices() {
    Options helms;
    for (const WargearSetData& set : WargearDatabase::GetInstance()->GetSets())
        if (std::ranges::count(set.m_items, "Helm")) helms.push_back({set.m_setId});
    AddChoice(*m_gearColumn, "Helm", helms, [this](const std::string& set) { Wear(ItemSubType::Helm, set); });

    for (const auto& [name, slot] : {std::pair{"Gun", ItemSlot::Weapon_Gun},
                                     {"Cannon", ItemSlot::Weapon_Cannon},
                                     {"Carapace", ItemSlot::Weapon_Carapace},
                                     {"Melee", ItemSlot::Weapon_Melee}}) {
        Options weapons;
        for (const WargearItemDef& def : WargearDatabase::GetItemDefs())
            if (def.slot == slot) weapons.push_back({std::string(def.id)});
        AddChoice(*m_gearColumn, name, weapons,
                  [this](const std::string& id) { Wear(WargearDatabase::FindItemDef(id)->subType, "WT1"); });
    }
}

void WargearViewer::AddPaintChoices() {
    using enum WargearColorUsage;
    const WargearDatabase& database = *WargearDatabase::GetInstance();
    const WargearLiveryData& ownPaint = *database.GetLivery(kOwnPaint);
    const auto add = [this](const char* name, Options options, std::string& chosen) {
        AddChoice(*m_paintColumn, name, std::move(options), [&chosen](const std::string& id) { chosen = id; });
    };
    add("Livery", OptionsOf(database.GetLiveries(), kOwnPaint), m_look.livery);
    add("Primary", OptionsOf(database.GetPalette(Primary), "marchland_blue"), m_look.primary);
    add("Secondary", OptionsOf(database.GetPalette(Secondary), "bonemeal_white"), m_look.secondary);
    add("Trim", OptionsOf(database.GetPalette(Trim), "reliquary_gold"), m_look.trim);
    add("Pattern", OptionsOf(ownPaint.m_patternMaps), m_look.pattern);
    add("Layout", OptionsOf(ownPaint.m_patternLayouts), m_look.layout);
    add("Emblem", OptionsOf(database.GetEmblems()), m_look.emblem);
    add("Lenses", {{"BLUE", "Blue"}, {"ORANGE", "Orange"}, {"GREEN", "Green"}, {"PURPLE", "Purple"}}, m_look.lenses);
}

void WargearViewer::AddShowChoices() {
    Options poses{{"Idle"}};
    for (const std::string_view stance : WargearManager::m_aStanceTriggers)
        poses.push_back({std::string(stance), "Photo " + std::to_string(poses.size())});
    poses.push_back({"Demo"});
    AddChoice(*m_gearColumn, "Pose", poses, [this, poses](const std::string& pose) {
        m_stance = static_cast<int>(std::ranges::find(poses, pose, &Option::id) - poses.begin());
        if (pose == "Idle") m_dresser->ClearStanceAnim();
        if (pose == "Demo") m_dresser->PlayARDemoSequence();
    });

    Options slots{{"None"}};
    for (const ItemSlot slot : kWornSlots)
        slots.push_back({std::string(EnumName(slot)), InventoryItem::GetSlotName(slot)});
    AddChoice(*m_gearColumn, "Gesture", slots, [this](const std::string& name) {
        const ItemSlot slot = *EnumFromName<ItemSlot>(name);
        m_dresser->PulseSlot(slot);
        m_dresser->PlayEquippedAnim(slot);
    });

    const Options damages{{"None"}, {"Scorched"}, {"Burning"}};
    AddChoice(*m_gearColumn, "Damage", damages, [this](const std::string& damage) {
        m_damage = damage == "Burning" ? 1 : damage == "Scorched" ? 0.6f : 0;
    });

    const Options sides{{"Turning"}, {"Front"}, {"Left"}, {"Rear"}, {"Right"}};
    AddChoice(*m_gearColumn, "Table", sides, [this](const std::string& side) {
        m_turning = side == "Turning";
        const float yaw = side == "Left" ? 55 : side == "Rear" ? 160 : side == "Right" ? -55 : 0;
        m_turntable->SetLocalEuler({0, yaw, 0});
    });
}

void WargearViewer::AddChoice(SceneObject& column, const std::string& name, Options options, Apply apply) {
    if (options.empty()) return;
    SceneObject& button = m_button->Copy({.parent = &column});
    button.SetName(name);
    const std::vector<TextLabel*> labels = button.GetAllBelow<TextLabel>();
    if (labels.size() != 2 || !button.Get<Button>()) return Log::Error("a viewer's button needs two labels");

    labels[0]->SetText(name);
    labels[1]->SetText(options.front().label);
    apply(options.front().id);
    button.Get<Button>()->onClick.Listen(*this, [this, index = m_choices.size()] { TakeNext(m_choices[index]); });
    m_choices.push_back({std::move(options), std::move(apply), labels[1]});
}

void WargearViewer::TakeNext(Choice& choice) {
    choice.current = (choice.current + 1) % choice.options.size();
    choice.label->SetText(choice.options[choice.current].label);
    choice.apply(choice.options[choice.current].id);
    Dress();
}

void WargearViewer::Wear(ItemSubType subType, const std::string& setId) {
    const ItemSlot slot = WargearDatabase::GetItemDef(subType)->slot;
    const auto item = std::make_shared<InventoryItem>(slot, ItemQuality::Common, 1);
    item->SetSubType(subType);
    item->SetSetID(setId);
    m_knight->GetSlot(slot).PopulateFromItem(item);
}

void WargearViewer::Paint() {
    if (m_look.livery != kOwnPaint) return m_knight->ApplySpecialLivery(m_look.livery);
    const WargearDatabase& database = *WargearDatabase::GetInstance();
    m_knight->ApplyCustomisableLivery(false);
    m_knight->SetPrimaryColor(ItemSlot::None, database.GetWargearColor(WargearColorUsage::Primary, m_look.primary));
    m_knight->SetSecondaryColor(ItemSlot::None,
                                database.GetWargearColor(WargearColorUsage::Secondary, m_look.secondary));
    m_knight->m_currentTrimColor = m_look.trim;
    m_knight->m_currentPattern = m_look.pattern;
    m_knight->m_currentPatternLayout = m_look.layout;
    m_knight->m_currentEmblem = m_look.emblem;
}

void WargearViewer::Dress() {
    Paint();
    if (const std::string_view path = KnightModel::GetBareTemplatePath(m_knight->m_knightMesh); path != m_modelPath) {
        const SceneObject* family = Template::Find(path);
        if (!family) return Log::Error("no such knight: " + std::string(path));
        if (m_model) m_model->DestroyNow();
        m_modelPath = path;
        m_model = &family->Copy({.parent = m_turntable});
        if (Animator* animator = m_model->Get<Animator>()) animator->applyRootMotion = false;
        m_dresser->Init(m_knight, m_model, nullptr, true);
    }
    m_dresser->RefreshKnight();
    m_dresser->SetStanceAnim(m_stance);
    WargearManager::FindHelmLensRenderers(*m_model, WargearManager::c_helmetEyeGlowObjKey, m_look.lenses);
    for (Renderer* renderer : m_model->GetAllBelow<Renderer>()) renderer->values.SetFloat("_DamageLevel", m_damage);
}

void WargearViewer::OnFrame(float dt) {
    if (m_turning && m_turntable) m_turntable->Turn(Math::AngleAxis(m_turnRate * dt, Math::kUp));
}

void WargearViewer::OnDrag(PointerEvent& event) {
    m_turning = false;
    if (m_turntable) m_turntable->Turn(Math::AngleAxis(-event.delta.x * kDragDegreesPerPixel, Math::kUp));
}
