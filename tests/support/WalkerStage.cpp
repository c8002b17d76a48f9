#include "tests/support/WalkerStage.h"

#include <algorithm>
#include <stdexcept>

#include "engine/audio/Audio.h"
#include "engine/audio/SoundClip.h"
#include "engine/audio/SoundSource.h"
#include "engine/core/Time.h"
#include "engine/data/ClassRegistry.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/scene/Template.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/foundation/runtime/ZRRandom.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/items/InventoryItem.h"
#include "game/items/PlayerStats.h"
#include "game/items/generation/ItemGenerator.h"
#include "game/items/knight/KnightState.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/items/look/WargearManager.h"
#include "game/mission/host/GameSpline.h"
#include "game/mission/scripting/WaypointCommand.h"
#include "game/player/PlayerMovement.h"
#include "game/presentation/cameras/CameraManager.h"

void Dummy::Describe(Fields<Dummy>& f) { f.Base<AttackableObject>(); }

void Dummy::OnAttacked(AttackInfo& attack) {
    AttackableObject::OnAttacked(attack);
    hits.push_back(attack);
}

WalkerStage::WalkerStage(float framesPerSecond) : m_frameTime(1 / framesPerSecond) {
    ClassRegistry::Add<Dummy>();
    Screen::SetSize(1280, 720);
    LayerHelper::InitIfNeeded();
    ZRPoolManager::Init();
    world.Load(R"(
        <template src="cameras/MissionCameras"/>
        <template src="ui/Controls"/>
        <template src="audio/Audio"/>
        <object name="Bullets"><BulletManager/></object>
        <object name="Ground" position="0 -1 0"><BoxCollider size="900 2 900"/></object>
        <object name="Main">
          <GameSpline><point at="0 0 0"/><point at="0 0 50"/><point at="0 0 100"/><point at="40 6 140"/><point at="90 6 140"/></GameSpline>
        </object>)");
    Game::s_Instance = &game;
    game.m_eState = Game::EState::Active;
    SpawnWalker();
}

void WalkerStage::SpawnWalker(std::string_view templatePath) {
    if (game.m_Player) game.m_Player->Object().DestroyNow();
    game.m_Player = Template::Find(templatePath)->Copy().Get<Player>();
    Walker().SetGameSpline(&world.Get<GameSpline>("Main"), true, 0);
    Walker().GetMovement().RequestSpeed(EPlayerMovementSpeed::Pause);
    GameData::GetInstance().GetPlayerData().GetStats().m_fCritChance = 0;
    Step(3);
}

void WalkerStage::Wear(ItemSlot slot, const ItemPtr& item) {
    GameData& data = GameData::GetInstance();
    if (item)
        data.GetActiveKnightState()->GetSlot(slot).PopulateFromItem(item);
    else
        data.GetActiveKnightState()->GetSlot(slot).Clear();
    SpawnWalker();
}

void WalkerStage::Arm(ItemSubType weapon, int level) {
    const ItemSlot slot = WargearDatabase::GetItemDef(weapon)->slot;
    ZRRandom seeded(1);
    Wear(slot, GameData::GetInstance().GetItemGenerator().GenerateItem(slot, ItemQuality::Common, level, weapon,
                                                                       &seeded, 0, false, 0));
}

void WalkerStage::Arm(ItemSubType weapon, const ItemStats& stats) {
    const auto item =
        std::make_shared<InventoryItem>(WargearDatabase::GetItemDef(weapon)->slot, ItemQuality::Common, 1);
    item->SetSubType(weapon);
    item->GetStats()->Copy(stats);
    Wear(item->GetSlot(), item);
}

void WalkerStage::Disarm(ItemSlot slot) { Wear(slot, nullptr); }

Dummy& WalkerStage::AddDummy(Vec3 position, float hitPoints, Vec3 size) {
    SceneObject& object = SceneObject::Create("Dummy");
    object.SetPosition(position);
    object.SetLayer(*Layers::Find("Hitbox - Vehicle"));
    object.Add<BoxCollider>([&](BoxCollider& box) { box.SetSize(size), box.SetCenter({0, size.y / 2, 0}); });
    Dummy& dummy = object.Add<Dummy>([&](Dummy& unit) { unit.ApproxHeight = size.y, unit.ApproxRadius = size.x / 2; });
    dummy.m_fInitialHP = dummy.m_fCurrentHP = hitPoints;
    return dummy;
}

void WalkerStage::Order(AttackableObject& unit, std::string_view command) {
    WaypointCommand order;
    if (!order.Read(command)) throw std::runtime_error("no such command");
    unit.ProcessCommand(order);
}

void WalkerStage::Step(int frames) {
    for (; frames > 0; --frames) {
        world.GetEngine().Step(m_frameTime);
        if (game.IsInActiveState()) CameraManager::GetInstance()->Process(Time::Delta());
    }
}

bool WalkerStage::PlayUntil(const std::function<bool()>& condition, float atMostSeconds) {
    for (const double end = Time::UnscaledNow() + atMostSeconds; !condition(); Step())
        if (Time::UnscaledNow() >= end) return false;
    return true;
}

void WalkerStage::SetPaused(bool paused) {
    game.m_eState = paused ? Game::EState::Paused : Game::EState::Active;
    Time::SetScale(paused ? 0 : 1);
}

Vec2 WalkerStage::ScreenPointOf(const AttackableObject& unit) {
    return Vec2(Camera::Main()->WorldToScreen(unit.GetCentre()));
}

void WalkerStage::Press(Vec2 pixels) {
    InputFeed::MoveMouse(pixels);
    InputFeed::Set(MouseButton::Left, true);
    Step();
}

void WalkerStage::Release() {
    InputFeed::Set(MouseButton::Left, false);
    Step();
}

void WalkerStage::FireGun(const AttackableObject& at, float seconds) {
    Press(ScreenPointOf(at));
    Play(seconds);
    Release();
}

void WalkerStage::FireCannon(const AttackableObject& at) {
    InputFeed::MoveMouse(ScreenPointOf(at));
    InputFeed::Set(MouseButton::Right, true);
    Play(0.3f);
    InputFeed::Set(MouseButton::Right, false);
    Step();
}

void WalkerStage::BeginLocking(Vec2 pixels) {
    Press(pixels);
    Release();
    Press(pixels);
    Play(0.25f);
}

int WalkerStage::CountSounds(std::string_view clipName) {
    return std::ranges::count_if(Audio::Instance().PlayingSources(), [&](const SoundSource* source) {
        return source->Clip()->AssetName().find(clipName) != std::string::npos;
    });
}
