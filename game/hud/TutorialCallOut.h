#pragma once

#include <string>

#include "engine/core/PerRun.h"

struct InterventionPopup;

// The speech bubble in which a tutorial talks to the player.
class TutorialCallOut {
public:
    static TutorialCallOut* GetInstance() { return nullptr; }  // none while its screen group is not loaded
    static void CloseCurrent() {}
    void Open(const InterventionPopup&) {}

    static const std::string& CurrentlyDisplayedCalloutID() { return PerRun<TutorialCallOut>().m_id; }  // or empty
    static void SetCurrentlyDisplayedCalloutID(std::string id) { PerRun<TutorialCallOut>().m_id = std::move(id); }

private:
    std::string m_id;
};
