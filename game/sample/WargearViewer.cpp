#include "game/sample/WargearViewer.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/data/Fields.h"
#include "engine/scene/Template.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/Button.h"
#include "game/items/InventoryItem.h"
#include "game/items/knight/KnightState.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/items/look/WargearManager.h"

namespace {

constexpr float kDragDegreesPerPixel = 0.4f;
constexpr const char* kOwnPaint = "LC1";

// Beginning with `first`, where that is among them.
template <class Entry>
std::vector<std::string> IdsOf(const std::vector<Entry>& entries, std::string_view first = {}) {
    std::vector<std::string> ids;
    for (const Entry& entry : entries) ids.push_back(entry.m_id);
    std::ranges::rotate(ids, std::ranges::find(ids, first));
    return ids;
}

}  // namespace

void WargearViewer::Describe(Fields<WargearViewer>& f) {
    f.Base<Component>();
    f.Base<IDragHandler>();
    FIELD(m_turntable);
    FIELD(m_button);
    FIELD(m_gearColumn);
    FIELD(m_paintColumn);
    FIELD(m_turnRate);
}

WargearManager& WargearViewer::Dresser() { return WargearManagers::Get(KnightInstance::Opponent); }

void WargearViewer::OnCreated() {
    const WargearDatabase* database = WargearDatabase::GetInstance();
    if (!database || !database->GetLivery(kOwnPaint) || !m_turntable || !m_button || !m_gearColumn || !m_paintColumn)
        return Log::Error("the wargear viewer lacks its catalogue, its turntable or its buttons");

    m_knight = std::make_shared<KnightState>();
    for (const WargearItemDef& def : WargearDatabase::GetItemDefs())
        if (def.liveryItem) Wear(def.subType, kOwnPaint);
    AddGearChoices();
    AddPaintChoices();
    AddShowChoices();
    Dress();
}

void WargearViewer::AddGearChoices() {
    Options helms;
    for (const WargearSetData& set : WargearDatabase::GetInstance()->GetSets())
        if (std::ranges::count(set.m_items, "Helm")) helms.push_back(set.m_setId);
    AddChoice(*m_gearColumn, "Helm", helms, [this](const std::string& set) { Wear(ItemSubType::Helm, set); });

    for (const auto& [name, slot] : {std::pair{"Gun", ItemSlot::Weapon_Gun},
                                     {"Cannon", ItemSlot::Weapon_Cannon},
                                     {"Carapace", ItemSlot::Weapon_Carapace},
                                     {"Melee", ItemSlot::Weapon_Melee}}) {
        Options weapons;
        for (const WargearItemDef& def : WargearDatabase::GetItemDefs())
            if (def.slot == slot) weapons.emplace_back(def.id);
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
    add("Livery", IdsOf(database.GetLiveries(), kOwnPaint), m_look.livery);
    add("Primary", IdsOf(database.GetPalette(Primary), "marchland_blue"), m_look.primary);
    add("Secondary", IdsOf(database.GetPalette(Secondary), "bonemeal_white"), m_look.secondary);
    add("Trim", IdsOf(database.GetPalette(Trim), "reliquary_gold"), m_look.trim);
    add("Pattern", IdsOf(ownPaint.m_patternMaps), m_look.pattern);
    add("Layout", IdsOf(ownPaint.m_patternLayouts), m_look.layout);
    add("Emblem", IdsOf(database.GetEmblems()), m_look.emblem);
    add("Lenses", {"BLUE", "ORANGE", "GREEN", "PURPLE"}, m_look.lenses);
}

void WargearViewer::AddShowChoices() {
    Options poses{"Idle"};
    for (const std::string_view stance : WargearManager::m_aStanceTriggers) poses.emplace_back(stance);
    poses.push_back("Demo");
    AddChoice(*m_gearColumn, "Pose", poses, [this, poses](const std::string& pose) {
        m_stance = static_cast<int>(std::ranges::find(poses, pose) - poses.begin());
        if (pose == "Idle") Dresser().ClearStanceAnim();
        if (pose == "Demo") Dresser().PlayARDemoSequence();
    });

    Options slots{"None"};
    for (const ItemSlot slot : kWornSlots) slots.emplace_back(EnumName(slot));
    AddChoice(*m_gearColumn, "Gesture", slots, [](const std::string& name) {
        const ItemSlot slot = *EnumFromName<ItemSlot>(name);
        Dresser().PulseSlot(slot);
        Dresser().PlayEquippedAnim(slot);
    });

    AddChoice(*m_gearColumn, "Table", {"Turning", "Front", "Left", "Back", "Right"}, [this](const std::string& side) {
        m_turning = side == "Turning";
        const float yaw = side == "Left" ? 55 : side == "Back" ? 160 : side == "Right" ? -55 : 0;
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
    labels[1]->SetText(options.front());
    apply(options.front());
    button.Get<Button>()->onClick.Listen(*this, [this, index = m_choices.size()] { TakeNext(m_choices[index]); });
    m_choices.push_back({std::move(options), std::move(apply), labels[1]});
}

void WargearViewer::TakeNext(Choice& choice) {
    choice.current = (choice.current + 1) % choice.options.size();
    choice.label->SetText(choice.options[choice.current]);
    choice.apply(choice.options[choice.current]);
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
    if (const std::string_view path = KnightModel::GetPlayerTemplatePath(m_knight->m_knightMesh); path != m_modelPath) {
        const SceneObject* family = Template::Find(path);
        if (!family) return Log::Error("no such knight: " + std::string(path));
        if (m_model) m_model->DestroyNow();
        m_modelPath = path;
        m_model = &family->Copy({.parent = m_turntable});
        if (Animator* animator = m_model->Get<Animator>()) animator->applyRootMotion = false;
        Dresser().Init(m_knight, m_model, nullptr, true);
    }
    Dresser().RefreshKnight();
    Dresser().SetStanceAnim(m_stance);
    WargearManager::FindHelmLensRenderers(*m_model, WargearManager::c_helmetEyeGlowObjKey, m_look.lenses);
}

void WargearViewer::OnFrame(float dt) {
    if (m_turning && m_turntable) m_turntable->Turn(Math::AngleAxis(m_turnRate * dt, Math::kUp));
}

void WargearViewer::OnDrag(PointerEvent& event) {
    m_turning = false;
    if (m_turntable) m_turntable->Turn(Math::AngleAxis(-event.delta.x * kDragDegreesPerPixel, Math::kUp));
}
