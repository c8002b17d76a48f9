#pragma once

#include <memory>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/math/Geometry.h"
#include "engine/scene/Component.h"

class CanvasBatcher;
struct CanvasBatch;

// Draws the graphics below it, parents before children, in sibling order. The topmost canvas of a tree is its root and
// says where the tree stands. One inside another hides its part when switched off, and may sort it apart.
class Canvas final : public Component {
public:
    enum class Mode {
        Overlay,  // over all cameras; its world is the screen's pixels
        Camera,   // fills a camera's view at a distance, among the things of the scene; an overlay while it has none
        World,    // wherever its object stands
    };
    friend ENUM_NAMES(Mode, Overlay, Camera, World);

    static void Describe(Fields<Canvas>& f);
    Canvas();
    ~Canvas() override;

    static Canvas* RootOf(const SceneObject& object);
    Canvas& Root() const;
    bool IsRoot() const { return &Root() == this; }

    // These are the root's, whichever canvas is asked.
    Mode GetMode() const;
    Camera* GetCamera() const;  // none for an overlay; the main camera for one in the world that names none
    float PixelsPerUnit() const;
    Vec2 WorldToScreen(Vec3 point) const;
    Ray ScreenToRay(Vec2 screenPoint) const;

    Camera* AssignedCamera() const { return m_camera; }
    void SetCamera(Camera* camera);
    void SetReferenceHeight(float units);

    int SortingOrder() const { return m_sortingOrder; }  // higher is on top
    void SetSortingOrder(int order) { m_sortingOrder = order; }
    bool SortsApart() const { return m_overrideSorting || IsRoot(); }
    void SetOverrideSorting(bool overrides);
    bool TakesPointer() const { return m_takesPointer; }

    // What it would draw now. Empty for one that is drawn as a part of the canvas above it.
    const std::vector<CanvasBatch>& Batches();

    void OnLoaded() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnReparented() override;

private:
    friend class Canvases;
    friend class CanvasBatcher;

    bool IsShowing() const;  // it runs, and so does every canvas above
    void FitToScreen();
    void StandAt(Vec3 position, Quat rotation, float scale);

    Mode m_mode = Mode::Overlay;
    Ref<Camera> m_camera;
    float m_planeDistance = 100;     // metres
    float m_referenceHeight = 1080;  // canvas units that the screen is high; 0 makes a unit a pixel
    float m_minimumWidth = 0;        // canvas units; on a narrower screen the canvas grows higher instead
    int m_sortingOrder = 0;
    bool m_overrideSorting = false;
    bool m_takesPointer = true;

    struct Stand {
        Vec3 position;
        Quat rotation;
        float scale = 0;
        uint32_t placementVersion = 0;
        bool operator==(const Stand&) const = default;
    } m_stand;
    float m_pixelsPerUnit = 1;
    uint64_t m_treeVersion = 0;  // of a root
    std::unique_ptr<CanvasBatcher> m_batcher;
};
