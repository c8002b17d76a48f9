#include "game/foundation/diagnostics/ZROnScreenAsserts.h"

#include <fmt/format.h>

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/ZRStyledText.h"

void ZROnScreenAsserts::Describe(Fields<ZROnScreenAsserts>& f) {
    f.Base<Component>();
    FIELD(m_AssertRoot);
    FIELD(m_AssertInfo);
    FIELD(m_AssertCallStack);
    FIELD(m_AssertTitle);
    FIELD(m_assertColor);
    FIELD(m_exceptionColor);
    FIELD(m_infoColor);
    FIELD(m_colourables);
    OPERATION(DismissAssert);
}

void ZROnScreenAsserts::DisplayAssert(std::string info, std::string callStack, MsgType type) {
    if (m_AssertRoot && m_AssertRoot->IsActive()) return QueueAssert(std::move(info), std::move(callStack), type);
    ShowAssert(info, callStack, type);
}

void ZROnScreenAsserts::ShowAssert(const std::string& info, const std::string& callStack, MsgType type) {
    SceneUtil::SetActive(m_AssertRoot, true);
    if (m_AssertInfo) m_AssertInfo->SetPlainText(info);
    if (m_AssertCallStack) m_AssertCallStack->SetPlainText(callStack);
    m_msgType = type;
    UpdateTitle();
}

void ZROnScreenAsserts::QueueAssert(std::string info, std::string callStack, MsgType type) {
    if (m_AssertQueue.size() < kMostWaiting) m_AssertQueue.push({std::move(info), std::move(callStack), type});
    UpdateTitle();
}

void ZROnScreenAsserts::DismissAssert() {
    SceneUtil::SetActive(m_AssertRoot, false);
    if (m_AssertQueue.empty()) return;
    const QueuedAssert next = std::move(m_AssertQueue.front());
    m_AssertQueue.pop();
    ShowAssert(next.m_info, next.m_callStack, next.m_msgType);
}

std::pair<std::string, Color> ZROnScreenAsserts::Title() const {
    switch (m_msgType) {
    case MsgType::Assert: return {"ASSERT!", m_assertColor};
    case MsgType::Error: return {"ERROR!", m_assertColor};
    case MsgType::Warning: return {"WARNING!", m_exceptionColor};
    case MsgType::Exception: return {"ENGINE EXCEPTION!", m_exceptionColor};
    case MsgType::Info: return {"NOTE!", m_infoColor};
    }
    return {"", Color::White()};
}

void ZROnScreenAsserts::UpdateTitle() {
    auto [title, color] = Title();
    if (!m_AssertQueue.empty()) title += fmt::format(" ({})", m_AssertQueue.size() + 1);
    if (m_AssertTitle) {
        m_AssertTitle->SetText(title);
        m_AssertTitle->SetColor(color);
    }
    for (Image* image : m_colourables)
        if (image) image->SetColor(color);
}
