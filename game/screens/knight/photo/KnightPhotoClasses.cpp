/*
 * Hands the photo screen's component classes to ClassRegistry, with one Add call for each. The
 * function keeps no state of its own. What a class loads is named in its Describe method, as
 * KnightPhotoOverlay and PhotoModeAR show.
 */
#include "engine/data/ClassRegistry.h"
#include "game/screens/knight/photo/KnightPhotoCameraPanWidget.h"
#include "game/screens/knight/photo/KnightPhotoOverlay.h"
#include "game/screens/knight/photo/KnightPhotoStanceCameraManager.h"
#include "game/screens/knight/photo/PhotoModeAR.h"
#include "game/screens/knight/photo/PhotoModeAR_DemoSequence.h"
#include "game/screens/knight/photo/PhotoModeAR_Interface.h"
#include "game/screens/knight/photo/PhotoModeAR_Placement.h"
#include "game/screens/knight/photo/UIScreen_KnightPhoto.h"
#include "game/screens/knight/photo/UIScreen_XJPhotoComp.h"

// A class has to be declared before it can be named as a template argument, so a new one needs its
// header included above as well as a line here. The calls are in alphabetical order.
void RegisterKnightPhotoClasses() {
    ClassRegistry::Add<KnightPhotoCameraPanWidget>();
    ClassRegistry::Add<KnightPhotoOverlay>();
    ClassRegistry::Add<KnightPhotoStanceCameraManager>();
    ClassRegistry::Add<PhotoModeAR>();
    ClassRegistry::Add<PhotoModeAR_ActivationMonitor>();
    ClassRegistry::Add<PhotoModeAR_AssetIteractionToggle>();
    ClassRegistry::Add<PhotoModeAR_AvailabilityMonitor>();
    ClassRegistry::Add<PhotoModeAR_ButtonActivation>();
    ClassRegistry::Add<PhotoModeAR_ButtonInteractionMonitor>();
    ClassRegistry::Add<PhotoModeAR_DemoSequence>();
    // PhotoModeAR_DemoSequenceAudioData has no line of its own: it is described without the
    // Component base and serves as the entries of this class's m_audioData.
    ClassRegistry::Add<PhotoModeAR_DemoSequenceAudio>();
    ClassRegistry::Add<PhotoModeAR_DemoSequenceButton>();
    ClassRegistry::Add<PhotoModeAR_DemoSequenceEnemy>();
    ClassRegistry::Add<PhotoModeAR_DemoSequenceHideObjects>();
    ClassRegistry::Add<PhotoModeAR_DemoSequenceSpawnVFX>();
    ClassRegistry::Add<PhotoModeAR_DemoSequenceVFX>();
    ClassRegistry::Add<PhotoModeAR_MeshCollision>();
    ClassRegistry::Add<PhotoModeAR_PlacementReticle>();
    ClassRegistry::Add<PhotoModeAR_PlacementReticleAnimationMarkup>();
    ClassRegistry::Add<PhotoModeAR_PlaneHitController>();
    ClassRegistry::Add<PhotoModeAR_StringSwitcher>();
    ClassRegistry::Add<PhotoModeAR_ToggleButton>();
    ClassRegistry::Add<PhotoModeAR_VisibilityMarker>();
    ClassRegistry::Add<UIScreen_KnightPhoto>();
    ClassRegistry::Add<UIScreen_XJPhotoComp>();
}
