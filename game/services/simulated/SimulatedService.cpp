#include "game/services/simulated/SimulatedService.h"

#include <algorithm>
#include <utility>

#include "engine/core/MainThread.h"
#include "engine/core/Time.h"

namespace {

// Takes another turn in every frame until it is due.
void RunWhenDue(double due, std::weak_ptr<const bool> life, std::function<void()> answer) {
    MainThread::Post([due, life = std::move(life), answer = std::move(answer)] {
        if (life.expired()) return;
        if (Time::UnscaledNow() < due) return RunWhenDue(due, life, answer);
        answer();
    });
}

}  // namespace

bool SimulatedService::Order(std::string_view outcome, float delay) {
    const auto found = std::ranges::find(m_outcomes, outcome);
    if (found == m_outcomes.end()) return false;
    m_outcome = *found;
    m_delay = delay;
    OnOrdered();
    return true;
}

void SimulatedService::AnswerAfter(float seconds, std::function<void()> answer) {
    RunWhenDue(Time::UnscaledNow() + seconds, m_life, std::move(answer));
}
