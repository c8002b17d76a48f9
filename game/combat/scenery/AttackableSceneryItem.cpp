#include "game/combat/scenery/AttackableSceneryItem.h"

#include <algorithm>
#include <utility>

#include "engine/animation/ClipPlayer.h"
#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/render/Renderer.h"
#include "game/combat/AttackInfo.h"
#include "game/combat/effects/Effects.h"
#include "game/presentation/audio/ZRAudio.h"

void AttackableSceneryItem::Describe(Fields<AttackableSceneryItem>& f) {
    f.Base<AttackableObject>();
    FIELD(m_SwapMesh);
    FIELD(m_LeaveBehindMesh);
    FIELD(m_ChunksTemplate);
    FIELD(m_DefaultDamageAnimClips);
    FIELD(m_HeavyDamageAnimClips);
    FIELD(m_dissolveChunks);
    FIELD(m_minDissolveDelay);
    FIELD(m_maxDissolveDelay);
    FIELD(m_explosionTemplates);
    FIELD(m_explosionLocations);
    FIELD(m_CarapaceLockType);
}

void AttackableSceneryItem::OnFirstFrame() {
    AttackableObject::OnFirstFrame();
    SetUp();
}

// Once: a key event may switch it on and break it before its first frame.
void AttackableSceneryItem::SetUp() {
    if (std::exchange(m_setUp, true)) return;
    ShowBroken(false);
    if (m_dissolveChunks && m_ChunksTemplate) FindChunksRecursive(*m_ChunksTemplate);
}

void AttackableSceneryItem::ShowBroken(bool broken) const {
    if (m_SwapMesh) m_SwapMesh->SetActive(!broken);
    if (m_SwapMesh && m_ChunksTemplate) m_ChunksTemplate->SetActive(broken);
    if (m_LeaveBehindMesh) m_LeaveBehindMesh->SetActive(broken);
}

void AttackableSceneryItem::FindChunksRecursive(const SceneObject& root) {
    for (Renderer* renderer : root.GetAllBelow<Renderer>(Hidden::Include))
        m_chunks.push_back({renderer, SharedRandom::Range(m_minDissolveDelay, m_maxDissolveDelay)});
}

void AttackableSceneryItem::OnKilled(const AttackInfo* attack) {
    Trigger(attack);
    AttackableObject::OnKilled(attack);
}

void AttackableSceneryItem::Trigger(const AttackInfo* attack) {
    SetUp();
    ShowBroken(true);
    attack && attack->DamageType == AttackDamageType::AOE ? PlayRandomHeavyDamageAnim() : PlayRandomDefaultDamageAnim();
    if (!attack) ZRAudio::Play(m_DeathAudioID, GetPosition());
    m_triggered = true;

    for (size_t i = 0; i < m_explosionTemplates.size(); ++i) {
        const bool located = i < m_explosionLocations.size() && m_explosionLocations[i];
        const SceneObject& place = located ? *m_explosionLocations[i] : Object();
        Effects::Spawn(m_explosionTemplates[i], place.Position(), place.Rotation());
    }
}

void AttackableSceneryItem::PlayRandomClip(const std::vector<std::shared_ptr<AnimationClip>>& clips) const {
    ClipPlayer* player = m_ChunksTemplate ? m_ChunksTemplate->Get<ClipPlayer>() : nullptr;
    if (!player || clips.empty()) return;
    if (const auto& clip = clips[SharedRandom::Range(0, static_cast<int>(clips.size()))])
        player->Restart(player->AddClip(clip).name);
}

void AttackableSceneryItem::OnFrame(float dt) {
    if (!m_triggered || !m_dissolveChunks) return;
    bool anyLeft = false;
    for (SceneryDebrisChunk& chunk : m_chunks) {
        if (!chunk.m_renderer) continue;
        chunk.m_timeToLive = std::max(0.f, chunk.m_timeToLive - dt);
        anyLeft |= chunk.m_timeToLive > 0;
        if (chunk.m_timeToLive < 1) chunk.m_renderer->values.SetFloat("_DissolveAmount", 1 - chunk.m_timeToLive);
        if (chunk.m_timeToLive == 0) chunk.m_renderer->Object().SetActive(false);
    }
    if (anyLeft) return;
    SetEnabled(false);
    if (m_ChunksTemplate) m_ChunksTemplate->SetActive(false);
}
