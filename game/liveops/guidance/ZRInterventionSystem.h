#pragma once

#include <string>
#include <string_view>

#include "game/liveops/guidance/ZRUIIIntervention.h"

// Guides the player through the front end. It hears of every switch of screens and starts the first step whose time has
// come: a talk with an arrow, a dialog, or a jump to another screen in place of the one asked for. One step runs at a
// time; until it has ended, none starts and none is done.
class ZRInterventionSystem {
public:
    using Point = ZRUIInterventionTriggerPoint;
    using CheckIntervention = bool (*)(std::string_view data);
    using DoIntervention = void (*)(std::string_view actionData, ZRUIIInterventionData& data, bool alreadyTriggered);

    static void Init(ZRUIIInterventionData* data);  // without a step in it there is no guidance
    static void ResetToInitialState();

    // `screen` is the one asked for or the current one. None is empty, and starts nothing.
    static void CheckTriggers(std::string_view screen, Point point, bool& interruptScreenTransition);
    static void CheckTriggers(std::string_view screen, Point point);
    static bool CheckCompletion(std::string_view nextOrCurrentScreen, Point point, std::string_view previousScreen);
    static void Refresh();  // looks again at what the current screen may need

    static void BeginIntervention();  // the current step
    static void BeginIntervention(ZRUIIIntervention& intervention);
    static void CompleteIntervention(ZRUIIIntervention* intervention);
    static void EndIntervention();
    static void ClearIntervention();

    static void ClearArrowOnNextScreenTransition();
    static const std::string& GetTriggeringScreen();  // where the current step has started; empty without one
    static const ZRUIIIntervention* GetCurrentIntervention();
    static ZRUIIInterventionData* GetInterventionData();  // none without guidance
    static void Log(std::string_view line);

private:
    static ZRUIIIntervention* FindTriggered(std::string_view screen, Point point);
};
