/*
 * Keeps a pool of dots copied from a hidden template, sets how many are active and toggles the
 * selected one.
 */
#include "game/ui/widgets/PageNavigationDots.h"

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/animation/SmallMotions.h"

void PageNavigationDots::Describe(Fields<PageNavigationDots>& f) {
    f.Base<Component>();
    FIELD(m_dotTemplate);
    OPERATION(SetNumDots);
}

void PageNavigationDots::SetNumDots(int numDots) {
    if (!m_dotTemplate) return;
    m_dotTemplate->Object().SetActive(false);
    // Leaves no null for the last loop to call.
    std::erase(m_dots, nullptr);
    while (std::ssize(m_dots) < numDots)
        m_dots.push_back(&CopyOf(*m_dotTemplate, {.parent = m_dotTemplate->Object().Parent()}));
    // Surplus dots are hidden, not destroyed, so a later, larger count finds them again.
    for (int i = 0; i < std::ssize(m_dots); ++i) m_dots[i]->Object().SetActive(i < numDots);
}

void PageNavigationDots::Refresh(int selectedDot, int numDots) {
    SetNumDots(numDots);
    for (int i = 0; i < std::ssize(m_dots); ++i)
        if (m_dots[i]) m_dots[i]->Toggle(i == selectedDot);
}
