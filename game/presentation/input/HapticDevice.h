#pragma once

// The actuator that makes a handheld device tick and thump. This one stands still, as a desktop has none.
class HapticDevice {
public:
    enum class Request {
        Init,
        TriggerImpact_Light,
        TriggerImpact_Medium,
        TriggerImpact_Heavy,
        TriggerSelectionChange,
        TriggerNotification_Success,
        TriggerNotification_Error,
        TriggerNotification_Warning,
        PrepareGenerator_ImpactLight,
        PrepareGenerator_ImpactMedium,
        PrepareGenerator_ImpactHeavy,
        PrepareGenerator_Selection,
        PrepareGenerator_Notification,
    };

    virtual ~HapticDevice() = default;
    virtual void Send(Request) {}
};
