#pragma once

#include "engine/canvas/UIRect.h"
#include "engine/core/EnumNames.h"

// The base of the components that take part in layout: whatever changes them has the layout worked out again.
class LayoutComponent : public Component {
public:
    static void Describe(Fields<LayoutComponent>& f);

    UIRect& GetRect() const;

    void OnEnabled() override { MarkLayoutDirty(); }
    void OnDisabled() override { MarkLayoutDirty(); }
    void OnFieldsWritten() override { MarkLayoutDirty(); }

protected:
    void MarkLayoutDirty() const { Layout::MarkDirty(Object()); }
    template <class T>
    void Change(T& field, const T& value) {
        if (field == value) return;
        field = value;
        MarkLayoutDirty();
    }
};

// Says how large its object wants to be, over what its text or image says, or takes it out of its parent's layout.
// A negative size says nothing.
class LayoutElement final : public LayoutComponent, public ILayoutElement {
public:
    static void Describe(Fields<LayoutElement>& f);

    bool IgnoresLayout() const { return m_ignoreLayout; }
    void SetIgnoreLayout(bool ignores) { Change(m_ignoreLayout, ignores); }

    float MinWidth() const { return m_minWidth; }
    float MinHeight() const { return m_minHeight; }
    void SetMinWidth(float width) { Change(m_minWidth, width); }
    void SetMinHeight(float height) { Change(m_minHeight, height); }
    void SetPreferredWidth(float width) { Change(m_preferredWidth, width); }
    void SetPreferredHeight(float height) { Change(m_preferredHeight, height); }

    SizeWish Wish(Axis axis) override;
    int LayoutPriority() const override { return 1; }

private:
    bool m_ignoreLayout = false;
    float m_minWidth = -1, m_minHeight = -1;
    float m_preferredWidth = -1, m_preferredHeight = -1;
    float m_flexibleWidth = -1, m_flexibleHeight = -1;
};

// Gives its rectangle the size that its text, image or layout group wishes for. It grows away from the pivot.
class ContentFitter final : public LayoutComponent, public ILayoutController {
public:
    enum class Fit { None, Min, Preferred };
    friend ENUM_NAMES(Fit, None, Min, Preferred);

    static void Describe(Fields<ContentFitter>& f);

    void Arrange(Axis axis) override;
    bool ArrangesChildren() const override { return false; }

private:
    Fit m_width = Fit::None;
    Fit m_height = Fit::None;
};

// Keeps its rectangle at a ratio of width to height.
class AspectFitter final : public LayoutComponent, public ILayoutController {
public:
    enum class Mode { None, HeightFromWidth, WidthFromHeight, FitInParent, CoverParent };
    friend ENUM_NAMES(Mode, None, HeightFromWidth, WidthFromHeight, FitInParent, CoverParent);

    static void Describe(Fields<AspectFitter>& f);

    void SetRatio(float widthByHeight) { Change(m_ratio, widthByHeight); }

    void Arrange(Axis axis) override;
    bool ArrangesChildren() const override { return false; }

private:
    void FitToParent(float ratio);

    Mode m_mode = Mode::FitInParent;
    float m_ratio = 1;
};
