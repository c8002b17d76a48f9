#pragma once

#include <string>
#include <vector>

#include "engine/math/Curve.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class ClipPlayer;
class Renderer;

// Turns a glow to the camera, and draws it forward so that it does not cut into what it sits on.
class ZRCameraFacingGlow final : public Component {
public:
    static void Describe(Fields<ZRCameraFacingGlow>& f);

    // Takes it out of a tree while that is batched, and puts it back.
    void StoreParentBeforeBatching(SceneObject* temporaryParent);
    void RestoreParentAfterBatching();

    void OnCreated() override;
    void OnFrame(float dt) override;

    float DistanceForward = 1;  // metres, but never more than half the way
    bool Rotate = false;
    float RotationSpeed = 0;  // degrees a second

private:
    float m_fAngle = 0;
    Vec3 m_pos;
    Ref<Camera> m_Cam;
    Ref<SceneObject> m_realParent;
};

// Lets a crate's glows flare up with the clip that is played on its object.
class UberCrateGlow final : public Component {
public:
    static void Describe(Fields<UberCrateGlow>& f);

    void OnCreated() override;
    void OnLateFrame(float dt) override;

    std::vector<Ref<Renderer>> m_glowObjects;
    Curve m_alphaCurve;  // over the clip, from 0 to 1

private:
    float Alpha() const;

    Ref<ClipPlayer> m_Animation;
};

// Slides the main texture of some renderers.
class UVScroll final : public Component {
public:
    static void Describe(Fields<UVScroll>& f);

    void OnFrame(float dt) override;

    std::vector<Ref<Renderer>> m_Renderers;
    float m_USpeed = 0.25f;  // textures a second
    float m_VSpeed = 0;

private:
    Vec2 m_scroll;
};

class ZRSetSortingLayer final : public Component {
public:
    static void Describe(Fields<ZRSetSortingLayer>& f);

    void ApplyLayer();  // to the renderer on its object
    void OnFirstFrame() override { ApplyLayer(); }

    std::string m_sortingLayerName;  // empty leaves the layer
    int m_sortingOrder = 0;
};
