#include "engine/app/FramePacer.h"

#include <algorithm>
#include <chrono>
#include <thread>
#include <utility>

namespace {

double PacerNow() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

}  // namespace

FramePacer::FramePacer() : m_frameBegan(PacerNow()), m_due(m_frameBegan) {}

float FramePacer::AwaitFrame(float shortestSeconds) {
    // Counting from when the last frame was due makes up for oversleeping; a late frame is not made up for.
    const double now = PacerNow();
    m_due = std::max(m_due + shortestSeconds, now);
    std::this_thread::sleep_for(std::chrono::duration<double>(m_due - now));

    const double began = std::exchange(m_frameBegan, PacerNow());
    return static_cast<float>(m_frameBegan - began);
}
