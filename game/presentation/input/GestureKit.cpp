/*
 * Keeps a list of weak references to recognisers and, on frames with touches, passes the touches
 * to each in order of zIndex. The list may change while handlers run, so the frame works from a
 * sorted copy that holds the recognisers alive until it is cleared.
 */
#include "game/presentation/input/GestureKit.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "game/presentation/input/GestureRecognizer.h"

void GestureKit::Describe(Fields<GestureKit>& f) { f.Base<Component>(); }

GestureKit& GestureKit::Instance() {
    if (!s_instance) {
        SceneObject& object = SceneObject::Create("[GestureKit]");
        object.KeepAcrossScenes();
        s_instance = &object.Add<GestureKit>();
    }
    return *s_instance;
}

void GestureKit::AddGestureRecognizer(const std::shared_ptr<GestureRecognizer>& recognizer) {
    std::erase_if(m_recognizers, [](const auto& listed) { return listed.expired(); });
    if (!Has(*recognizer)) m_recognizers.push_back(recognizer);
}

void GestureKit::RemoveGestureRecognizer(GestureRecognizer& recognizer) {
    // Resetting drops its tracked fingers, so it starts afresh if added again.
    recognizer.Reset();
    std::erase_if(m_recognizers, [&](const auto& listed) { return listed.lock().get() == &recognizer; });
}

void GestureKit::RemoveAllGestureRecognizers() {
    for (const auto& listed : m_recognizers)
        if (const auto recognizer = listed.lock()) recognizer->Reset();
    m_recognizers.clear();
}

bool GestureKit::Has(const GestureRecognizer& recognizer) const {
    return std::ranges::any_of(m_recognizers, [&](const auto& listed) { return listed.lock().get() == &recognizer; });
}

void GestureKit::OnFrame(float) {
    if (Input::Touches().empty()) return;

    // Handlers may add, remove and let go of recognisers, their own included.
    for (const auto& listed : m_recognizers)
        if (const auto recognizer = listed.lock()) {
            // Higher zIndex goes first, and equal ones keep the order they were added in: 0, 5, 5
            // becomes 5, 5, 0.
            const auto place =
                std::ranges::upper_bound(m_inOrder, recognizer->zIndex, std::greater(), &GestureRecognizer::zIndex);
            m_inOrder.insert(place, recognizer);
        }
    // Has is asked again for each one, so a recogniser that an earlier handler removed hears
    // nothing more.
    for (const auto& recognizer : m_inOrder)
        if (Has(*recognizer)) recognizer->RecognizeTouches(Input::Touches());
    // Lets go of the shared ownership; otherwise recognisers dropped by their owners would live
    // on.
    m_inOrder.clear();
}
