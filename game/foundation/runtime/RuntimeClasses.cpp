#include "engine/data/ClassRegistry.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/foundation/runtime/ZRGameUpdate.h"
#include "game/foundation/runtime/ZRPoolable.h"
#include "game/foundation/runtime/animation/AnimationEvents.h"
#include "game/foundation/runtime/animation/AuthoringHelpers.h"
#include "game/foundation/runtime/animation/ParticleHelpers.h"
#include "game/foundation/runtime/animation/SmallMotions.h"
#include "game/foundation/runtime/animation/ZRKeyframeAnim.h"
#include "game/foundation/runtime/tweeners/ZRBaseTweener.h"
#include "game/foundation/runtime/tweeners/ZRMultipleUIFadeTweener.h"
#include "game/foundation/runtime/tweeners/ZRTweenSequencer.h"
#include "game/foundation/runtime/tweeners/ZRTweens.h"

void RegisterRuntimeClasses() {
    ClassRegistry::Add<RealTime>();
    ClassRegistry::Add<ZRGameUpdate>();
    ClassRegistry::Add<ZRPoolable>();

    ClassRegistry::Add<ZRBaseTweener>();
    ClassRegistry::Add<ZRBaseFromToValueTweener>();
    ClassRegistry::Add<ZRPositionTweener>();
    ClassRegistry::Add<ZRMultipleUIFadeTweener>();
    ClassRegistry::Add<ZRTweenSequencer>();
    ClassRegistry::Add<ZRTweenAlpha>();
    ClassRegistry::Add<ZRTweenEmission>();
    ClassRegistry::Add<ZRTweenFillImage>();
    ClassRegistry::Add<ZRTweenGraphic>();
    ClassRegistry::Add<ZRTweenImage>();
    ClassRegistry::Add<ZRTweenLayout>();
    ClassRegistry::Add<ZRTweenPosition>();
    ClassRegistry::Add<ZRTweenPreview>();
    ClassRegistry::Add<ZRTweenRect>();
    ClassRegistry::Add<ZRTweenRotation>();
    ClassRegistry::Add<ZRTweenScale>();
    ClassRegistry::Add<ZRTweenSpacing>();

    ClassRegistry::Add<ZRAnimatingSprite>();
    ClassRegistry::Add<ZRAnimationEventToggle>();
    ClassRegistry::Add<ZRAnimationEventTrigger>();
    ClassRegistry::Add<ZRAnimationFinishedEvent>();
    ClassRegistry::Add<ZRAnimationIgnoreTimescale>();
    ClassRegistry::Add<ZRAnimEvent_UpdateSprites>();
    ClassRegistry::Add<ZRDelayParticleEmission>();
    ClassRegistry::Add<ZRKeyframeAnim>();
    ClassRegistry::Add<ZRKeyframeAnimClip>();
    ClassRegistry::Add<ZRKeyframeAnimSet>();
    ClassRegistry::Add<ZRKeyframeAnimSetDef>();
    ClassRegistry::Add<ZRPauseFriendlyParticleSystem>();
    ClassRegistry::Add<ZRPulseObject>();
    ClassRegistry::Add<ZRRotateObject>();
    ClassRegistry::Add<ZRSpriteToggle>();
    ClassRegistry::Add<ZRTemplateUpdater>();
}
