/*
 * Gives engine code one place to report to, without knowing which analytics the game uses. Most
 * hooks have empty bodies, so a subclass overrides just those it cares about; the video advert
 * ones write to the log. The instance sits in a slot obtained through PerRun, and callers have to
 * check GetInstance for null.
 */
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "engine/core/EnumNames.h"
#include "engine/core/PerRun.h"

class AnalyticsParameters;

// What the engine's services report to the game's analytics, whichever those are.
class ZRAnalytics {
public:
    enum class EInviteType { Facebook, Group, Email };
    friend ENUM_NAMES(EInviteType, Facebook, Group, Email);
    using UserInfo = std::map<std::string, std::string>;  // what a notification carries

    virtual ~ZRAnalytics() = default;
    static ZRAnalytics* GetInstance() { return PerRun<Slot>().s_instance.get(); }  // none until it is created

    // The flag is private, so an override of Init has to call this one, or override IsInitialised
    // too, for the object to count as initialised.
    virtual void Init() { m_isInitialised = true; }
    virtual bool IsInitialised() const { return m_isInitialised; }
    virtual void RecordEvent(std::string_view /*name*/, const AnalyticsParameters&) {}
    virtual void RecordEvent_ButtonPress(std::string_view /*buttonID*/) {}
    virtual void RecordEvent_Intervention(std::string_view /*interventionID*/) {}
    virtual void RecordEvent_InterventionDealActivated(std::string_view /*dealName*/) {}
    virtual void RecordEvent_InterventionDealExpired(std::string_view /*dealName*/) {}
    virtual void RecordEvent_NotificationSentLocal(std::string_view /*name*/, std::string_view /*id*/) {}
    virtual void RecordEvent_NotificationOpenedLocal(const UserInfo&) {}
    virtual void AddAnalyticsToInfoDict(UserInfo&, std::string_view /*notificationName*/) {}
    virtual void RecordEvent_InviteSent(std::string_view /*trackingID*/, EInviteType,
                                        std::span<const int64_t> /*recipientIDs*/) {}
    virtual void RecordEvent_InviteReceived() {}
    virtual void OnVideoAdvertStarted();
    virtual void OnVideoAdvertFinished();
    virtual void OnVideoAdvertClosed();
    virtual void OnLocalNotificationOpened(const UserInfo&) {}

protected:
    // Protected, so that a subclass can put its own object here. The slot owns it and deletes it
    // through the virtual destructor.
    struct Slot {
        std::unique_ptr<ZRAnalytics> s_instance;
    };

private:
    bool m_isInitialised = false;
};
