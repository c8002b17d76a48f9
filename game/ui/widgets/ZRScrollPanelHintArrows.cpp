#include "game/ui/widgets/ZRScrollPanelHintArrows.h"

#include "engine/canvas/LayoutElements.h"
#include "engine/canvas/UIRect.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Template.h"
#include "engine/widgets/ScrollArea.h"
#include "game/ui/input/ZRMouse.h"
#include "game/ui/widgets/ZRScrollPanelHintLayout.h"

namespace {
constexpr float c_pixelError = 0.1f;
constexpr const char* c_defaultTemplatePath = "UIComponents/StandardScrollHintArrow";
constexpr int kFramesBetweenContentChecks = 29;
}  // namespace

void ZRScrollPanelHintArrows::Describe(Fields<ZRScrollPanelHintArrows>& f) {
    f.Base<Component>();
    FIELD(InitMode);
    FIELD(DeadZone);
    FIELD(m_templateOrNone);
    FIELD(HideOnMove);
    OPERATION(InitOrReset);
    OPERATION(Refresh);
    OPERATION(Hide);
}

void ZRScrollPanelHintArrows::OnCreated() {
    if (InitMode == InitModes::WhenCreated) InitOrReset();
}

void ZRScrollPanelHintArrows::InitAt(InitModes now, InitModes inAFrame) {
    if (InitMode == now) InitOrReset();
    if (InitMode == inAFrame) StartRoutine(InitInAFrame());
}

Routine ZRScrollPanelHintArrows::InitInAFrame() {
    co_await Wait::NextFrame();
    InitOrReset();
}

void ZRScrollPanelHintArrows::InitOrReset() {
    for (const auto& arrow : m_ArrowsInUse) arrow->ResetAndHide();
    m_hiddenByMovement = false;
    m_beingReset = true;
    if (!m_scrollRect) SetupArrows();
    Refresh();
    m_beingReset = false;
}

void ZRScrollPanelHintArrows::SetupArrows() {
    const SceneObject* standard = m_templateOrNone ? nullptr : Template::Find(c_defaultTemplatePath);
    const ZRScrollPanelHintLayout* source =
        standard ? standard->Get<ZRScrollPanelHintLayout>() : m_templateOrNone.Get();
    auto* view = Object().Get<ScrollArea>();
    if (!source || !view || !view->Content())
        return Log::Slip(Object().AuthoredAt(), "hint arrows need a ScrollArea with content, and an arrow");

    m_scrollRect = view;
    view->onValueChanged.Listen(*this, [this](Vec2) { OnScroll(); });
    if (view->IsHorizontal()) {
        LeftArrow = CreateArrow(*source, 'L');
        RightArrow = CreateArrow(*source, 'R');
    }
    if (view->IsVertical()) {
        TopArrow = CreateArrow(*source, 'U');
        BottomArrow = CreateArrow(*source, 'D');
    }
}

ZRScrollPanelHintLayout* ZRScrollPanelHintArrows::CreateArrow(const ZRScrollPanelHintLayout& source, char letter) {
    const Vec2 inwards = letter == 'L'   ? Vec2(1, 0)
                         : letter == 'R' ? Vec2(-1, 0)
                         : letter == 'U' ? Vec2(0, -1)
                                         : Vec2(0, 1);
    const Vec2 anchor = 0.5f - inwards / 2.f;
    UIRect& holder = UIRect::Create(std::string("Scroll_arrow_") + letter, Object(), "center 0 0 100 100");
    holder.Object().Add<LayoutElement>().SetIgnoreLayout(true);
    holder.SetAnchors(anchor, anchor);
    holder.SetAnchoredPosition(inwards * source.InsetFromEdge);
    holder.Object().SetLocalEuler({0, 0, std::atan2(inwards.y, inwards.x) * Math::kDegreesPerRadian});

    ZRScrollPanelHintLayout& arrow = CopyOf(source, {.parent = &holder.Object()});
    UIRect& rect = UIRect::Of(arrow.Object());
    rect.SetAnchors(Vec2(0.5f), Vec2(0.5f));
    rect.SetAnchoredPosition({});
    arrow.Init(*m_scrollRect, letter);
    m_ArrowsInUse.emplace_back(&arrow);
    return &arrow;
}

void ZRScrollPanelHintArrows::Refresh() {
    if (!m_scrollRect) return;
    m_scrollRect->StopMovement();
    CalculateScrollingLimits();
    RefreshArrowVis();
}

void ZRScrollPanelHintArrows::Hide() {
    m_hiddenByRequest = true;
    HideArrows();
}

void ZRScrollPanelHintArrows::HideArrows() {
    for (const auto& arrow : m_ArrowsInUse) arrow->HideImmediate();
}

void ZRScrollPanelHintArrows::CalculateScrollingLimits() {
    const UIRect& content = *m_scrollRect->Content();
    m_lastKnownContentSize = content.SizeDelta();
    m_lastKnownViewSize = m_scrollRect->Viewport().Size();
    const Vec2 hidden = content.Size() - m_lastKnownViewSize;
    const Vec2 atTopLeft = m_lastKnownContentSize * Vec2(content.Pivot().x, 1 - content.Pivot().y);
    const float slack = DeadZone + c_pixelError;
    m_limitMin = atTopLeft + Vec2(0, hidden.y) - slack;
    m_limitMax = atTopLeft - Vec2(hidden.x, 0) + slack;
}

void ZRScrollPanelHintArrows::RefreshArrowVis() {
    if (m_hiddenByRequest || m_hiddenByMovement) return;
    const Vec2 position = m_scrollRect->Content()->AnchoredPosition();
    if (LeftArrow) LeftArrow->UpdateArrowStatus(position.x < m_limitMin.x, m_beingReset);
    if (RightArrow) RightArrow->UpdateArrowStatus(position.x > m_limitMax.x, m_beingReset);
    if (TopArrow) TopArrow->UpdateArrowStatus(position.y > m_limitMax.y, m_beingReset);
    if (BottomArrow) BottomArrow->UpdateArrowStatus(position.y < m_limitMin.y, m_beingReset);
}

void ZRScrollPanelHintArrows::OnFrame(float) {
    if (!m_scrollRect || Time::Frame() % kFramesBetweenContentChecks != 0) return;
    if (m_scrollRect->Content()->SizeDelta() != m_lastKnownContentSize ||
        m_scrollRect->Viewport().Size() != m_lastKnownViewSize)
        Refresh();
}

void ZRScrollPanelHintArrows::OnScroll() {
    if (HideOnMove && !m_hiddenByMovement && ZRMouse::GetButton(0)) {
        m_hiddenByMovement = true;
        for (const auto& arrow : m_ArrowsInUse) arrow->StartFadeOut();
    }
    RefreshArrowVis();
}
