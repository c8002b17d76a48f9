#pragma once

#include "game/shell/widgets/UISlidingBar.h"

// A strip of buttons that rises from the bottom of the screen. What it holds is the scene's business.
class UISharedButtonBarBase : public UISlidingBar {
public:
    static void Describe(Fields<UISharedButtonBarBase>& f);
    void OnFrame(float) override { Slide(Edge::Bottom); }
};

class UISharedButtonBar final : public UISharedButtonBarBase {
public:
    static void Describe(Fields<UISharedButtonBar>& f);
    static UISharedButtonBar* GetInstance() { return s_Instance; }
    void OnLoaded() override { s_Instance = this; }

private:
    static inline Ref<UISharedButtonBar> s_Instance;
};

class UIMainButtonBar final : public UISharedButtonBarBase {
public:
    static void Describe(Fields<UIMainButtonBar>& f);
    static UIMainButtonBar* GetInstance() { return s_Instance; }
    void OnLoaded() override { s_Instance = this; }

private:
    static inline Ref<UIMainButtonBar> s_Instance;
};

class UIKnightMenusBar final : public UISharedButtonBarBase {
public:
    static void Describe(Fields<UIKnightMenusBar>& f);
    static UIKnightMenusBar* GetInstance() { return s_Instance; }
    void OnLoaded() override { s_Instance = this; }

private:
    static inline Ref<UIKnightMenusBar> s_Instance;
};

// Marks the panel of a bar's buttons. An image on it only helps to lay it out, and is not shown.
class UISharedButtonBarContents final : public Component {
public:
    static void Describe(Fields<UISharedButtonBarContents>& f);
    void OnCreated() override;
};

class UIMainButtonBarContents final : public Component {
public:
    static void Describe(Fields<UIMainButtonBarContents>& f);
};
