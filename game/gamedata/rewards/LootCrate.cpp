#include "game/gamedata/rewards/LootCrate.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/physics/Physics.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/foundation/runtime/ZRMath.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/gamedata/rewards/LootCrateManager.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/GameSpline.h"
#include "game/mission/host/LevelManager.h"
#include "game/mission/score/ScoreData.h"
#include "game/player/Player.h"
#include "game/presentation/audio/ZRAudio.h"

namespace {

// Where a crate may land, in metres.
constexpr float kLandingLead = 8;  // ahead of the knight, at least
constexpr int kLandingSamples = 10;
constexpr float kLandingSampleStep = 3;
constexpr float kLandingMaxAside = 3;
constexpr float kLandingProbeReach = 15;  // above and below the knight

constexpr float kLeapTime = 1;         // seconds
constexpr float kReactionTime = 0.3f;  // seconds; nobody can mean a crate that has only just come up
constexpr float kCollectTime = 0.5f;
constexpr float kLateTapTime = 0.4f;  // seconds in which excited people tap again, or tap late

Vec3 MiddleOf(const AttackableObject& unit) { return unit.Object().Position() + Math::kUp * (unit.ApproxHeight / 2); }

Vec3 NearestPointAhead(const Player& knight, Vec3 to) {
    if (!knight.m_CurrentSpline) return knight.GetPosition();
    const auto sample = [&](int i) {
        const float ahead = kLandingLead + static_cast<float>(i) * kLandingSampleStep;
        return knight.m_CurrentSpline->SampleAtDistance(knight.m_SplineTracker.GetDistance() + ahead).vPos;
    };
    Vec3 nearest = sample(0);
    for (int i = 1; i < kLandingSamples; ++i)
        if (const Vec3 point = sample(i); Math::LengthSquared(point - to) < Math::LengthSquared(nearest - to))
            nearest = point;
    return nearest;
}

}  // namespace

void LootCrate::Describe(Fields<LootCrate>& f) {
    f.Base<ZRPoolable>();
    FIELD(m_CrateMesh);
    FIELD(m_fHeight);
}

void LootCrate::Spawn(ItemPtr itm, const AttackableObject& spawnedBy) {
    m_life = {};
    m_life.contents = std::move(itm);
    m_life.srcPos = MiddleOf(spawnedBy);
    m_life.dstPos = FindLootCrateLandingPos(m_life.srcPos);
    Object().SetPosition(m_life.srcPos);
    Enter(EState::Spawning);
    LootCrateManager::Add(*this);
}

Vec3 LootCrate::FindLootCrateLandingPos(Vec3 spawnPos) {
    const Player* knight = Game::GetWalker();
    if (!knight) return spawnPos;
    const Vec3 onPath = NearestPointAhead(*knight, spawnPos);
    const Vec3 beside =
        onPath + Math::ClampLength(Math::ProjectOnPlane(spawnPos - onPath, Math::kUp), kLandingMaxAside);
    const Ray down{{beside.x, knight->GetPosition().y + kLandingProbeReach, beside.z}, -Math::kUp};
    const std::optional<RayHit> ground =
        Physics::Raycast(down, 2 * kLandingProbeReach, LayerHelper::StaticEnvLayerMask());
    return ground ? ground->point : beside;
}

bool LootCrate::TakesPresses() const {
    const bool isNew = m_life.state == EState::Spawning && (1 - m_life.lerp) * kLeapTime < kReactionTime;
    return IsActive() && !isNew;
}

bool LootCrate::WasJustCollected() const { return Time::UnscaledNow() < m_life.lateTapsUntil; }

void LootCrate::Collect() { Enter(EState::Collecting); }

void LootCrate::Enter(EState state) {
    m_life.state = state;
    m_life.lerp = 1;
    if (state == EState::Spawning) ZRAudio::Play("Player_LootDrop", Object().Position(), 1, false, &Object());
    if (state == EState::Collecting) {
        m_life.srcPos = Object().Position();
        m_life.lateTapsUntil = Time::UnscaledNow() + kLateTapTime;
        ZRAudio::Play("Player_CollectLoot", Object().Position());  // it outlasts the crate
        if (m_life.contents) ScoreData::GetInstance().AddLootItem(std::exchange(m_life.contents, nullptr));
    }
}

void LootCrate::OnFrame(float dt) {
    m_life.rotation = Math::Repeat(m_life.rotation + k_fRotSpeed * dt, 360);
    if (m_CrateMesh) m_CrateMesh->SetLocalEuler({0, m_life.rotation, 0});
    // In mid-leap too: the results may be counted before it would have landed.
    if (IsActive() && Game::GetLevelOutcome() != LevelOutcome::None) Collect();
    switch (m_life.state) {
    case EState::Spawning: Leap(dt); break;
    case EState::Waiting: Wait(dt); break;
    case EState::Collecting: FlyToKnight(dt); break;
    }
}

void LootCrate::Leap(float dt) {
    m_life.lerp = std::max(0.f, m_life.lerp - dt / kLeapTime);
    const float height = std::sin(m_life.lerp * Math::kPi) * m_fHeight;
    Object().SetPosition(Math::Lerp(m_life.dstPos, m_life.srcPos, m_life.lerp) + Math::kUp * height);
    if (m_life.lerp == 0) Enter(EState::Waiting);
}

void LootCrate::Wait(float dt) {
    m_life.waitTimer += dt;
    const Player* knight = Game::GetWalker();
    const bool near = knight && glm::length(Math::ProjectOnPlane(knight->GetPosition() - m_life.dstPos, Math::kUp)) <
                                    k_fCollectRadius;
    if (near || m_life.waitTimer > k_fMaxWaitTime) Collect();
}

void LootCrate::FlyToKnight(float dt) {
    m_life.lerp = std::max(0.f, m_life.lerp - dt / kCollectTime);
    if (const Player* knight = Game::GetWalker())
        Object().SetPosition(Math::Lerp(MiddleOf(*knight), Object().Position(), ZRMath::EaseIn(m_life.lerp)));
    if (m_life.lerp > 0) return;
    LootCrateManager::Remove(*this);
    ZRPoolManager::ReturnToPool(Object());
}
