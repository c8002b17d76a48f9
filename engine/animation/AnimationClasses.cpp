#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/animation/MorphRenderer.h"
#include "engine/animation/RestPose.h"
#include "engine/data/ClassRegistry.h"

void RegisterAnimationClasses() {
    ClassRegistry::Add<Animator>();
    ClassRegistry::Add<ClipPlayer>();
    ClassRegistry::Add<MorphRenderer>();
    ClassRegistry::Add<RestPose>();
    Assets::AddLoader<AnimationClip>(".clip", AnimationClip::Read);
    Assets::AddLoader<StateGraph>(".graph", StateGraph::Read);
}
