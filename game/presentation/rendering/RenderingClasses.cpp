/*
 * Enters the component classes of the rendering folder in the class registry and then adds the
 * folder's session lines, so that one call covers both. The list is written out by hand: a class
 * is known through this function only if it has its own line here and a header above that declares
 * it.
 */
#include "engine/data/ClassRegistry.h"
#include "game/presentation/rendering/AuthoringSettings.h"
#include "game/presentation/rendering/ColorGrading.h"
#include "game/presentation/rendering/EnvironmentModifier.h"
#include "game/presentation/rendering/FEMaskedBlurTrackKnight.h"
#include "game/presentation/rendering/FullScreenVignette.h"
#include "game/presentation/rendering/PerformanceSettingsUI.h"
#include "game/presentation/rendering/PostEffectEnabler.h"
#include "game/presentation/rendering/ProbeTweaker.h"
#include "game/presentation/rendering/ReplicateImage.h"
#include "game/presentation/rendering/ScreenBlur.h"
#include "game/presentation/rendering/ScreenBlur2.h"
#include "game/presentation/rendering/UVScroll.h"
#include "game/presentation/rendering/UberCrateGlow.h"
#include "game/presentation/rendering/ZRCameraFacingGlow.h"
#include "game/presentation/rendering/ZRLightManager.h"
#include "game/presentation/rendering/ZRLightingHelper.h"
#include "game/presentation/rendering/ZRMultiPostFX.h"
#include "game/presentation/rendering/ZRPhotoCapture.h"
#include "game/presentation/rendering/ZRPhotoOverlayCapture.h"
#include "game/presentation/rendering/ZRPointLight.h"
#include "game/presentation/rendering/ZRRenderTextureEffect.h"
#include "game/presentation/rendering/ZRSetSortingLayer.h"

// Declared here by hand because it comes from RenderingSessionLines.cpp and not from one of the
// headers above. Name and signature must stay the same in both places, or the program no longer
// links.
void RegisterRenderingSessionLines();

// Several classes come from a header with another name, so an include that seems to match no line
// may still be needed: Bloom, for example, is declared in PostEffectEnabler.h. Each class is named
// as a template argument, so a misspelt or removed one is caught when this is compiled.
void RegisterGameRenderingClasses() {
    ClassRegistry::Add<Bloom>();
    ClassRegistry::Add<ColorGrading>();
    ClassRegistry::Add<EnvironmentModifier>();
    ClassRegistry::Add<FEMaskedBlurTrackKnight>();
    ClassRegistry::Add<FullScreenVignette>();
    ClassRegistry::Add<LightmapTransferEditor>();
    ClassRegistry::Add<LightmapTransferLightSettings>();
    ClassRegistry::Add<LightmapTransferLightSettingsData>();
    ClassRegistry::Add<LightmapTransferRuntime>();
    ClassRegistry::Add<PerformanceSettingsUI>();
    ClassRegistry::Add<PostEffectEnabler>();
    ClassRegistry::Add<ProbeTweaker>();
    ClassRegistry::Add<ReplicateImage>();
    ClassRegistry::Add<ScreenBlur>();
    ClassRegistry::Add<ScreenBlur2>();
    ClassRegistry::Add<GroundCover>();
    ClassRegistry::Add<Skydome>();
    ClassRegistry::Add<UVScroll>();
    ClassRegistry::Add<UberCrateGlow>();
    ClassRegistry::Add<WindZoneModifier>();
    ClassRegistry::Add<ZRAspectOccluder>();
    ClassRegistry::Add<ZRCameraFacingGlow>();
    ClassRegistry::Add<ZRLightManager>();
    ClassRegistry::Add<ZRLightProbeBox>();
    ClassRegistry::Add<ZRLightingHelper>();
    ClassRegistry::Add<ZRMultiPostFX>();
    ClassRegistry::Add<ZRMultiPostFXConfig>();
    ClassRegistry::Add<ZRPhotoCapture>();
    ClassRegistry::Add<ZRPhotoOverlayCapture>();
    ClassRegistry::Add<ZRPointLight>();
    ClassRegistry::Add<ZRPointLightFlash>();
    ClassRegistry::Add<ZRRenderTextureEffect>();
    ClassRegistry::Add<ZRRenderTextureEffect_Blur>();
    ClassRegistry::Add<ZRScreenShot>();
    ClassRegistry::Add<ZRSetSortingLayer>();

    // Kept apart from the class list because it adds to the session table and registers no class.
    RegisterRenderingSessionLines();
}
