#pragma once

#include <memory>
#include <vector>

#include "engine/scene/Component.h"

class ClipPlayer;
class Image;
class Sprite;

// Keeps its object's clips going while the game is slowed or paused, by adding real time to them.
class ZRAnimationIgnoreTimescale : public Component {
public:
    static void Describe(Fields<ZRAnimationIgnoreTimescale>& f);
    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    std::vector<Ref<Image>> m_animatedImages;
    bool m_loop = false;
    float m_loopToTime = 0;  // seconds into the clip

    Ref<ClipPlayer> m_anim;
};

// A flip-book on its object's image, in game time.
class ZRAnimatingSprite : public Component {
public:
    static void Describe(Fields<ZRAnimatingSprite>& f);
    void OnFrame(float dt) override;

private:
    std::vector<std::shared_ptr<Sprite>> m_sprites;
    float m_intervalValue = 0;  // seconds a sprite

    size_t m_currentSpriteIndex = 0;
    float m_timer = 0;
};

class ZRSpriteToggle : public Component {
public:
    static void Describe(Fields<ZRSpriteToggle>& f);

    void Toggle(bool toggleValue);
    void SetSprites(std::shared_ptr<Sprite> on, std::shared_ptr<Sprite> off);

private:
    Ref<Image> m_imageToToggle;
    std::shared_ptr<Sprite> m_ONsprite;
    std::shared_ptr<Sprite> m_OFFsprite;
};

// Breathes between nine tenths of its size and all of it.
class ZRPulseObject : public Component {
public:
    static void Describe(Fields<ZRPulseObject>& f);
    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    float m_pulseSpeed = 6;  // radians per second
};

// Spins about its forward axis, from a random angle.
class ZRRotateObject : public Component {
public:
    static void Describe(Fields<ZRRotateObject>& f);
    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    float m_rotSpeed = 25;  // degrees per second
};
