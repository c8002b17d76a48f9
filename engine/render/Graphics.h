#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Service.h"
#include "engine/core/Signal.h"
#include "engine/render/DrawList.h"

class RenderTexture;
class SceneObject;
struct EngineOptions;
struct RenderPass;
struct RenderTextureOptions;

// Makes the picture. All drawing is first written down; with a window it is carried out at the end of the frame, off
// screen only when pixels are asked for, and without a display never. The game cannot tell which.
class Graphics : public Service<Graphics> {
public:
    static constexpr int kAllPasses = -1;

    explicit Graphics(const EngineOptions& options);  // after the Window
    ~Graphics();

    // For every camera of this frame that sees the layer.
    static void Draw(const DrawItem& item, int layer = 0);

    // Covers `destination` with `source`, which the material gets as "_MainTex". The two must differ.
    static void Blit(Texture& source, RenderTexture& destination);
    static void Blit(Texture& source, RenderTexture& destination, const Material& material, int pass = kAllPasses);
    // The same for one rectangle of both, in shares of their sides.
    static void BlitPart(Texture& source, RenderTexture& destination, const Rect& part, const Material& material);
    static void Clear(RenderTexture& target, Color color);
    // One that nobody else holds; what is in it is left from its last use.
    static std::shared_ptr<RenderTexture> Temporary(const RenderTextureOptions& options);

    static RenderTexture& ScreenTarget();
    static std::shared_ptr<Texture> Capture();         // the screen as the last frame left it, opaque
    static bool SavePicture(const std::string& path);  // of that; JPEG for ".jpg", or else PNG. Logs why not.

    // What the cameras and the overlay drew in the last frame, in order. See DrawCall.h.
    static std::vector<DrawCall> Drawn();
    static std::vector<DrawCall> Drawn(const SceneObject& atOrBelow);

    static bool DrawsEveryFrame();
    static void DrawNow(const RenderPass& pass);  // ahead of what waits, with which it must share no target
    static int ShadowMapSize();                   // the quality's, as far as the driver bears it

    // For what is no Renderer, such as a canvas: a listener adds its items.
    Signal<DrawList&> cameraDrawing;
    Signal<DrawList&> overlayDrawing;     // in pixels, in order of sorting layer and order, with no depth test
    Signal<const RenderPass&> passAdded;  // whether or not it will ever be carried out

    // The drawing of one frame: the cameras, the overlay, and the window.
    void DrawFrame();
    static ShaderValues& Globals();

private:
    friend class Camera;
    friend class RenderTexture;
    struct State;

    void Render(Camera& camera);
    void ApplyImageEffects(Camera& camera, RenderTexture& image, RenderTexture& target);
    void DrawOverlays();
    std::shared_ptr<Texture> ReadPixels(RenderTexture& target);

    std::unique_ptr<State> m_state;
};
