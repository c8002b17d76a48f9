#pragma once

#include <memory>

#include "engine/core/EnumNames.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class Image;
class Sprite;
class UIRect;

// An element that goes by what the player is pointing with, such as the hint of a control.
class ZRContextDependentObject : public Component {
public:
    enum class RefreshPoints { WhenCreated, FirstFrame, WhenEnabled, Manual };
    friend ENUM_NAMES(RefreshPoints, WhenCreated, FirstFrame, WhenEnabled, Manual);

    struct ContextFlags {
        bool iPadProPencilInUse = false;
        bool Mouse = false;
        bool FingerTouch = false;
        bool TVOSRemote = false;
    };

    static void Describe(Fields<ZRContextDependentObject>& f);
    void CheckContextAndRefresh();

    void OnCreated() override { Reach(RefreshPoints::WhenCreated); }
    void OnEnabled() override { Reach(RefreshPoints::WhenEnabled); }
    void OnFirstFrame() override { Reach(RefreshPoints::FirstFrame); }

protected:
    virtual void Init() = 0;  // sets m_initialised once it has what it needs
    virtual void Refresh(ContextFlags flags) = 0;

    bool m_initialised = false;

private:
    void Reach(RefreshPoints moment);

    RefreshPoints m_refreshWhen = RefreshPoints::WhenEnabled;
};

class ZRContextImageSwapper : public ZRContextDependentObject {
public:
    struct ImageSwapParams {
        static void Describe(Fields<ImageSwapParams>& f);

        std::shared_ptr<Sprite> sprite;  // none: it keeps the one it has
        bool hide = false;
        Vec2 offset;
    };

    static void Describe(Fields<ZRContextImageSwapper>& f);

    std::shared_ptr<Sprite> sprite() const;
    void SwapOrHideImage(const ImageSwapParams& params);
    void ResetImage() { SwapOrHideImage({m_defaultSprite}); }

protected:
    void Init() override;
    void Refresh(ContextFlags flags) override;

private:
    ImageSwapParams m_iPadProPencilInUse, m_mouse, m_finger, m_tvosRemote;

    Ref<Image> m_myImage;
    std::shared_ptr<Sprite> m_defaultSprite;
    Vec2 m_defaultPosition;
};

class ZRContextRectNudger : public ZRContextDependentObject {
public:
    static void Describe(Fields<ZRContextRectNudger>& f);

    void OffsetRect(Vec2 offset);
    void ResetPosition() { OffsetRect({}); }

protected:
    void Init() override;
    void Refresh(ContextFlags flags) override;

private:
    Vec2 m_offset_ipadProPencilInUse, m_offset_mouse, m_offset_touch;

    Ref<UIRect> m_myRectT;
    Vec2 m_defaultPosition;
};
