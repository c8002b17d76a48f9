#include <gtest/gtest.h>

#include <set>

#include "engine/animation/AnimationClip.h"
#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/animation/PoseMixer.h"
#include "engine/render/MeshRenderer.h"
#include "game/combat/effects/CharacterEffects.h"
#include "game/player/melee/MeleeEnemy.h"
#include "game/presentation/audio/ZRAudio.h"
#include "tests/support/DuelStage.h"

// The rules of docs/duels.md, for every sequence of every kind.
namespace duel_content_test {

std::vector<MeleeEnemy::Sequence> SequencesOf(const MeleeEnemy& side) {
    std::vector<MeleeEnemy::Sequence> all = side.DefaultSequences;
    all.insert(all.end(), side.JoustingSequences.begin(), side.JoustingSequences.end());
    return all;
}

std::set<std::string> JointsMovedBy(const AnimationClip& clip, SceneObject& figure) {
    std::set<std::string> joints;
    for (const ClipTrack& track : clip.tracks)
        if (const SceneObject* joint = FindAnimated(figure, track.target.path))
            joints.insert(joint->Name() + (track.target.kind == TrackTarget::Kind::Position ? " place" : ""));
    return joints;
}

// Those that a duel would leave out of place.
std::vector<std::string> UnknownToGraph(const AnimationClip& clip, SceneObject& figure) {
    std::set<std::string> joints = JointsMovedBy(clip, figure);
    for (const auto& layer : figure.Get<Animator>()->graph->layers)
        for (const auto& state : layer.states)
            for (const auto& motion : state.motions)
                if (motion.clip)
                    for (const std::string& joint : JointsMovedBy(*motion.clip, figure)) joints.erase(joint);
    return {joints.begin(), joints.end()};
}

void Pose(SceneObject& figure, const std::shared_ptr<AnimationClip>& clip, float time) {
    ClipPlayer& player = *figure.Get<ClipPlayer>();
    player.Stop();
    ClipState& state = player.AddClip(clip);
    state.enabled = true, state.time = time;
    player.Sample();
}

// Metres between the nearest two pieces, by their bounds.
float Gap(const SceneObject& a, const SceneObject& b) {
    float gap = 1e9f;
    for (const MeshRenderer* one : a.GetAllBelow<MeshRenderer>())
        for (const MeshRenderer* other : b.GetAllBelow<MeshRenderer>()) {
            const Bounds x = one->WorldBounds(), y = other->WorldBounds();
            gap = std::min(gap, glm::length(glm::max(Vec3(), glm::max(x.Min() - y.Max(), y.Min() - x.Max()))));
        }
    return gap;
}

TEST(DuelContent, EverySequenceKeepsTheRules) {
    DuelStage stage;
    stage.Arm(ItemSubType::PowerFist);  // the shorter weapon
    SceneObject& walker = stage.Walker().Object();
    for (const char* kind : DuelStage::kKinds) {
        AttackableLargeEnemy& unit = stage.Spawn(kind);
        SceneObject& opponent = unit.Object();
        ASSERT_GE(unit.GetMeleeEnemy()->DefaultSequences.size(), 3u) << kind;
        for (const auto& sequence : SequencesOf(*unit.GetMeleeEnemy())) {
            SCOPED_TRACE(std::string(kind) + " " + sequence->AssetName());
            EXPECT_GE(sequence->ActionTime - sequence->SeparationDistanceToStartTime.Evaluate(0), 1.799f);
            for (int cam = 0; cam < MeleeSequence::kCameras; ++cam) EXPECT_TRUE(sequence->IsCameraValid(cam, false));
            opponent.SetPlace({0, 0, sequence->IdleSeparation}, Math::AngleAxis(180, Math::kUp));

            for (int type = 0; type < MeleeSequence::kDuelTracks; ++type) {
                const MeleeAnimTrack* track = sequence->GetTrack(static_cast<EMeleeTrack>(type));
                ASSERT_TRUE(track && track->PlayerAnim && track->EnemyAnim && track->PowerFistAnim);
                SCOPED_TRACE(EnumName(track->TrackType));
                EXPECT_TRUE(JointsMovedBy(*track->PlayerAnim, walker).contains("Torso"));
                EXPECT_EQ(UnknownToGraph(*track->PlayerAnim, walker), std::vector<std::string>());
                EXPECT_EQ(UnknownToGraph(*track->EnemyAnim, opponent), std::vector<std::string>());
                for (const MeleeAnimTrackEvent& event : track->EventList) {
                    using enum EMeleeTrackEvent;
                    EXPECT_LT(event.Time, track->PlayerAnim->length);
                    EXPECT_TRUE(event.EventType != Audio ||
                                ZRAudio::GetInstance()->GetLoadedSounds().contains(event.SoundID))
                        << event.SoundID;
                    EXPECT_FALSE(event.SoundID.starts_with("Player_Step")) << "its feet are heard in any case";
                    if (event.EffectID.empty()) continue;
                    const SceneObject& owner = event.EventType == PlayerFX ? walker : opponent;
                    const CharacterEffectListEntry* effect = owner.Get<CharacterEffects>()->FindByID(event.EffectID);
                    ASSERT_TRUE(effect) << event.EffectID;
                    if (effect->Template->Name() != "Fall") continue;
                    Pose(walker, track->PlayerAnim, event.Time);
                    Pose(opponent, track->EnemyAnim, event.Time);
                    EXPECT_GT((effect->AttachPoint->Rotation() * effect->AttachRot * Math::kUp).y, 0.8f)
                        << "its dust is not thrown along the ground";
                }

                const auto impact =
                    std::ranges::find(track->EventList, EMeleeTrackEvent::Impact, &MeleeAnimTrackEvent::EventType);
                ASSERT_NE(impact, track->EventList.end());
                EXPECT_GT(impact->Time, sequence->ActionTime);
                Pose(walker, track->PlayerAnim, impact->Time);
                Pose(opponent, track->EnemyAnim, impact->Time);
                const bool hit = type < static_cast<int>(EMeleeTrack::Miss_Continue);
                EXPECT_LT(hit ? Gap(*walker.FindDescendant("LeftHand"), opponent)
                              : Gap(opponent, *stage.Walker().m_UpperBody),
                          0.1f)
                    << "the blow does not connect";
            }
        }
        unit.DespawnNow();
    }
}

}  // namespace duel_content_test
