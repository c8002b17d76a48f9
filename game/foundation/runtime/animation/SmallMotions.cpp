/*
 * Small movements of clips, sprites, scale and rotation, each a component that works alone. The
 * clip mover adds real time while the game runs below normal speed, then has its images redrawn;
 * the flip-book and the spin count the frame's dt, and the pulse reads the game clock. The sprite
 * toggle has no frame step and acts only when called.
 */
#include "game/foundation/runtime/animation/SmallMotions.h"

#include <cmath>

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/core/SharedRandom.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/foundation/runtime/animation/AnimUtil.h"

void ZRAnimationIgnoreTimescale::Describe(Fields<ZRAnimationIgnoreTimescale>& f) {
    f.Base<Component>();
    FIELD(m_animatedImages);
    FIELD(m_loop);
    FIELD(m_loopToTime);
}

void ZRAnimationIgnoreTimescale::OnCreated() { m_anim = Object().Get<ClipPlayer>(); }

void ZRAnimationIgnoreTimescale::OnFrame(float) {
    if (Time::Scale() >= 1 || !m_anim) return;
    for (ClipState& state : m_anim->States()) {
        if (!state.enabled) continue;
        state.time += RealTime::deltaTime();
        // Goes back to m_loopToTime, which need not be the start, so a lead-in can play once; time
        // past the end is dropped.
        if (m_loop && state.time > state.Length()) state.time = m_loopToTime;
    }
    AnimUtil::Redraw(m_animatedImages);
}

void ZRAnimatingSprite::Describe(Fields<ZRAnimatingSprite>& f) {
    f.Base<Component>();
    FIELD(m_sprites);
    FIELD(m_intervalValue);
}

void ZRAnimatingSprite::OnFrame(float dt) {
    m_timer += dt;
    if (m_timer < m_intervalValue || m_sprites.empty()) return;
    // Keeps the remainder: with an interval of 0.1 and a dt of 0.25, 0.15 stays and the next frame
    // changes the sprite again. One frame moves at most one sprite on.
    m_timer -= m_intervalValue;
    m_currentSpriteIndex = (m_currentSpriteIndex + 1) % m_sprites.size();
    if (Image* image = Object().Get<Image>()) image->SetSprite(m_sprites[m_currentSpriteIndex]);
}

void ZRSpriteToggle::Describe(Fields<ZRSpriteToggle>& f) {
    f.Base<Component>();
    FIELD(m_imageToToggle);
    FIELD(m_ONsprite);
    FIELD(m_OFFsprite);
    OPERATION(Toggle);
}

void ZRSpriteToggle::Toggle(bool toggleValue) {
    if (m_imageToToggle) m_imageToToggle->SetSprite(toggleValue ? m_ONsprite : m_OFFsprite);
}

void ZRSpriteToggle::SetSprites(std::shared_ptr<Sprite> on, std::shared_ptr<Sprite> off) {
    m_ONsprite = std::move(on);
    m_OFFsprite = std::move(off);
}

void ZRPulseObject::Describe(Fields<ZRPulseObject>& f) {
    f.Base<Component>();
    FIELD(m_pulseSpeed);
}

void ZRPulseObject::OnCreated() { Object().SetLocalScale(Vec3(1)); }

void ZRPulseObject::OnFrame(float) {
    constexpr float kSwing = 0.05f;
    // A sine of 1 gives 1 + 0.05 - 0.05 = 1, and -1 gives 1 - 0.05 - 0.05 = 0.9. The scale is set
    // outright, so one authored on the object is lost.
    Object().SetLocalScale(Vec3(1 + kSwing * std::sin(Time::Now() * m_pulseSpeed) - kSwing));
}

void ZRRotateObject::Describe(Fields<ZRRotateObject>& f) {
    f.Base<Component>();
    FIELD(m_rotSpeed);
}

void ZRRotateObject::OnCreated() { Object().Turn(Math::AngleAxis(SharedRandom::Range(0.f, 360.f), Math::kForward)); }

void ZRRotateObject::OnFrame(float dt) { Object().Turn(Math::AngleAxis(dt * m_rotSpeed, Math::kForward)); }
