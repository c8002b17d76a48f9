#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

// Turns what the offerwall credits into gold: first pending in the saved game, then granted when the player is idle.
class OfferwallProvider final : public Component {
public:
    static void Describe(Fields<OfferwallProvider>& f);
    static OfferwallProvider& GetInstance();  // the first call makes it

    bool AnyPendingAwards() const;
    static void RequestOfferwallCredits();  // only in the front end
    void RewardPendingGold();

    void OnCreated() override;

private:
    static void ReceivedOfferwallResult(int rewardCount);
    void ClosedOfferwall();
    static Routine DelayedPostCloseRequestCredits();
    static void GoToSalvageScreen();

    static inline Ref<OfferwallProvider> s_instance;

    RoutineHandle delayedRequestCreditsRoutine;
};
