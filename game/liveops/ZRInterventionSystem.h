#pragma once

#include <string_view>

#include "engine/core/EnumNames.h"
#include "engine/core/Service.h"

struct ZRUIIInterventionData;

enum class ZRUIInterventionTriggerPoint {
    ScreenActivation,
    ScreenEntry,
    ScreenEntered,
    ScreenExit,
    Refresh,
    Immediate,
    Never
};
ENUM_NAMES(ZRUIInterventionTriggerPoint, ScreenActivation, ScreenEntry, ScreenEntered, ScreenExit, Refresh, Immediate,
           Never);

// Guides the player through the front end: it hears of every switch of screens, and may put a stop to one.
// While there is none, nothing intervenes.
class ZRInterventionSystem : public Service<ZRInterventionSystem> {
public:
    using Point = ZRUIInterventionTriggerPoint;

    virtual ~ZRInterventionSystem() = default;

    static void CheckTriggers(std::string_view screen, Point point, bool& interruptScreenTransition) {
        interruptScreenTransition = Exists() && Instance().Trigger(screen, point);
    }
    static void CheckTriggers(std::string_view screen, Point point) {
        if (Exists()) Instance().Trigger(screen, point);
    }
    static bool CheckCompletion(std::string_view nextOrCurrentScreen, Point point, std::string_view previousScreen) {
        return Exists() && Instance().Complete(nextOrCurrentScreen, point, previousScreen);
    }
    static void Refresh() {  // looks again at what the current screen may need
        if (Exists()) Instance().CheckAgain();
    }
    static void EndIntervention() {
        if (Exists()) Instance().End();
    }
    static void ClearIntervention() {
        if (Exists()) Instance().Clear();
    }
    static void ResetToInitialState() {
        if (Exists()) Instance().Reset();
    }
    static const ZRUIIInterventionData* Data() { return Exists() ? Instance().s_data : nullptr; }

protected:
    const ZRUIIInterventionData* s_data = nullptr;  // none until they are loaded

    virtual void Reset() {}
    virtual void Clear() {}
    virtual void CheckAgain() {}
    virtual bool Trigger(std::string_view screen, Point point) = 0;  // true interrupts the switch
    virtual bool Complete(std::string_view screen, Point point, std::string_view previousScreen) = 0;
    virtual void End() = 0;
};
