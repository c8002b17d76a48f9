/*
 * Puts a list of scripted steps in the place of the data that ZRInterventionSystem holds. A step
 * answers from plain fields, which a test sets beforehand, and records in `looks`, `started` and
 * `done` what was asked of it. Guide installs itself when it is made and puts the former data back
 * when it goes, so nested ones must end in reverse order.
 */
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "game/gamedata/hub/GameData.h"
#include "game/liveops/guidance/ZRInterventionSystem.h"

// A step of the guidance that a test writes. It starts wherever it is looked at, unless told otherwise.
struct GuideStep final : ZRUIIIntervention {
    using Point = ZRUIInterventionTriggerPoint;

    void SetUpCheckAndActionFunctions() override {}
    bool IsCompleted() const override { return done; }
    bool InterruptsScreenTransition() const override { return interrupts; }
    Point GetTriggerPoint() const override { return starts; }
    const std::string& GetTriggerScreen() const override { return screen; }
    // The look is counted even if the conditions fail, so a test can tell a step that was passed
    // over from one that was never considered.
    bool CheckTriggerConditions() override { return ++looks, passes; }
    bool TriggerActionNow(ZRUIIInterventionData&) override { return ++started, true; }
    Point GetCompletionPoint() const override { return ends; }
    const std::string& GetCompletionScreen() const override { return screen; }
    // The same flag answers for the start and for the completion. A step that should begin but not
    // yet end needs `passes` changed in between.
    bool CheckCompletionConditions() override { return passes; }
    void TriggerCompletion() override { done = true; }
    std::string GetUniqueIdentifier() const override { return std::to_string(saveID); }
    InterventionActionType GetActionType() const override { return action; }
    std::string DebugName() const override { return name; }

    std::string name;  // its ActionData
    // Steps left at 0 share one identifier, and a search for 0 finds the first of them.
    int saveID = 0;
    Point starts = Point::Never, ends = Point::Never;
    std::string screen = "Any";
    InterventionActionType action = InterventionActionType::NoAction;
    bool interrupts = false, passes = true, done = false;
    int looks = 0, started = 0;
};

// Guidance in the place of the game's own, for as long as it lives. By itself it has the lessons, of which none is done
// and none begins.
struct Guide final : ZRUIIInterventionData {
    Guide() {
        for (const char* lesson : {"UJ02EquipShield_06", "UJ02AEquipGatling_03", "UJ03Crafting_05", "UJ03Crafting_05A"})
            steps.emplace_back().name = lesson;
        TakeOver();
    }
    explicit Guide(std::vector<GuideStep> ofTheTest) : steps(std::move(ofTheTest)) { TakeOver(); }
    // A copy would not be installed, yet its destructor would put the former data back while the
    // original is still in use.
    Guide(const Guide&) = delete;
    Guide& operator=(const Guide&) = delete;
    ~Guide() override { ZRInterventionSystem::Init(before); }

    int GetInterventionCount() const override { return static_cast<int>(steps.size()); }
    // The index must lie within the count, as it is not checked. The pointer leads into the
    // vector, so adding steps later can leave it dangling.
    GuideStep* GetIntervention(int index) override { return &steps[static_cast<size_t>(index)]; }
    GuideStep* GetInterventionBySaveID(int saveID) override { return Find(saveID, &GuideStep::saveID); }
    GuideStep* GetIntervention(std::string_view actionData) override { return Find(actionData, &GuideStep::name); }
    void Reset() override {}

    std::vector<GuideStep> steps;

private:
    void TakeOver() {
        GameData::GetInstance();  // or it would bring its own later
        // Has to be read before Init replaces it, as the destructor needs it.
        before = ZRInterventionSystem::GetInterventionData();
        ZRInterventionSystem::Init(this);
    }
    GuideStep* Find(const auto& value, auto member) {
        // The member serves as the projection: with 7 and &GuideStep::saveID, 7 is compared with
        // the saveID of each step. The first match wins.
        const auto found = std::ranges::find(steps, value, member);
        return found == steps.end() ? nullptr : &*found;
    }

    ZRUIIInterventionData* before = nullptr;
};
