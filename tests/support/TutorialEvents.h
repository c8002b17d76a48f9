#pragma once

#include <string>
#include <utility>
#include <vector>

#include "game/services/Analytics.h"

// The analytics service while it lives. It keeps what the tutorials report, as "started NAME", "completed NAME" and
// "aborted NAME".
class TutorialEvents final : public Analytics {
public:
    std::vector<std::string> Take() { return std::exchange(m_events, {}); }

    void RecordEvent_TutorialStarted(std::string_view name) override { Keep("started ", name); }
    void RecordEvent_Tutorial(std::string_view name) override { Keep("completed ", name); }
    void RecordEvent_TutorialAborted(std::string_view name, std::string_view) override { Keep("aborted ", name); }

private:
    void Keep(std::string what, std::string_view name) { m_events.push_back(what.append(name)); }

    std::vector<std::string> m_events;
};
