#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// The base of what stands in for a service outside the game: a store, adverts, a social network. Nothing is charged,
// and nothing leaves the machine. As a rule the player decides on a SimulatedPage how a request ends; a play session
// can say it instead: "service store cancel".
class SimulatedService {
public:
    virtual ~SimulatedService() = default;

    const std::string& Name() const { return m_name; }
    const std::vector<std::string>& Outcomes() const { return m_outcomes; }

    // How requests end from now on, and how many real seconds that takes. False for an outcome that there is not.
    bool Order(std::string_view outcome, float delay);

protected:
    // Both as a session writes them. The outcome that holds until a session orders another comes first.
    SimulatedService(std::string name, std::vector<std::string> outcomes)
        : m_name(std::move(name)), m_outcomes(std::move(outcomes)), m_outcome(m_outcomes.front()) {}

    bool ShallBe(std::string_view outcome) const { return m_outcome == outcome; }
    virtual void OnOrdered() {}  // for a service that has something to say about it by itself

    // Answers as an outside service does: on the main thread, in a later frame and not before the ordered delay is
    // over, also while the time scale is 0. What is still open when the service ends is dropped.
    void AnswerLater(std::function<void()> answer) { AnswerAfter(m_delay, std::move(answer)); }
    void AnswerAfter(float seconds, std::function<void()> answer);  // real ones

private:
    std::string m_name;
    std::vector<std::string> m_outcomes;
    std::string m_outcome;
    float m_delay = 0;
    std::shared_ptr<const bool> m_life = std::make_shared<const bool>(true);
};
