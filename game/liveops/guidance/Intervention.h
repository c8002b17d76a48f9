#pragma once

#include <array>
#include <vector>

#include "game/items/Forward.h"
#include "game/items/ItemEnums.h"
#include "game/liveops/guidance/ConditionsData.h"
#include "game/liveops/guidance/ZRInterventionSystem.h"

// A step of the guidance: on these conditions, show this talk, ask this, or go there. From InterventionData.
class Intervention final : public ZRUIIIntervention {
public:
    static void Describe(Fields<Intervention>& f);

    // What the wargear screen tells, for the conditions that ask.
    static void SetWargearSlotSelected(ItemSlot slot);
    static void SetWargearItemSelected(const ItemPtr& item);
    static void SetWargearItemEquipped();
    static void ForgetWargearSelection();  // a new visit begins with the whole knight

    void SetUpCheckAndActionFunctions() override;
    bool IsCompleted() const override { return Done; }
    bool InterruptsScreenTransition() const override;
    ZRUIInterventionTriggerPoint GetTriggerPoint() const override { return TriggerConditions.When; }
    const std::string& GetTriggerScreen() const override { return TriggerConditions.Screen; }
    bool CheckTriggerConditions() override;
    bool TriggerActionNow(ZRUIIInterventionData& data) override;
    ZRUIInterventionTriggerPoint GetCompletionPoint() const override { return CompletionConditions.When; }
    const std::string& GetCompletionScreen() const override { return CompletionConditions.Screen; }
    bool CheckCompletionConditions() override;
    void TriggerCompletion() override;
    std::string GetUniqueIdentifier() const override { return std::to_string(SaveID); }
    InterventionActionType GetActionType() const override { return ActionType; }
    std::string DebugName() const override;

    int SaveID = 0;                // also the place of its bit in the save
    std::string SetFlagOnDisplay;  // flags of the WargearTutorialsChecker
    std::string ClearFlagOnComplete;
    bool Log = false;            // writes each look at its conditions to the log
    bool FleetingArrow = false;  // its popup's arrow goes with the next switch of screens
    ConditionsData TriggerConditions, CompletionConditions;
    InterventionActionType ActionType = InterventionActionType::NoAction;
    std::string ActionData;     // what the action needs; others look the step up by it
    bool Repeats = false;       // it is never done
    bool OnlyShowOnce = false;  // in one run of the game

    bool Done = false;
    bool PreviouslyShownThisSession = false;
    std::vector<Intervention*> m_completionDependants;  // done together with this one

private:
    static void SetUpChecks();
    static void SetUpActions();
    bool CheckConditionList(const ConditionsData& conditions) const;

    // By InterventionTriggerType and InterventionActionType.
    static inline std::array<ZRInterventionSystem::CheckIntervention, 71> s_checks;
    static inline std::array<ZRInterventionSystem::DoIntervention, 11> s_actions;
};
