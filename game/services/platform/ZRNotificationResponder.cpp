/*
 * Turns the text of an opened notification into key and value pairs and hands them to analytics.
 * The device calls the text form of OnLocalNotification by object name; callers that already hold
 * the pairs use the other form, where both paths meet.
 */
#include "game/services/platform/ZRNotificationResponder.h"

#include <fmt/format.h>

#include <deque>

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/core/Strings.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/services/analytics/Analytics.h"

namespace notification_responder {

struct DebugMessages {
    std::deque<std::string> m_logs;
};

}  // namespace notification_responder

void ZRNotificationResponder::Describe(Fields<ZRNotificationResponder>& f) { f.Base<Component>(); }

void ZRNotificationResponder::OnCreated() {
    Object().KeepAcrossScenes();
    Object().SetName("ZRNotificationResponder");  // the device sends to that name
    // From here on GetInstance finds this object, which the notification package relies on to pass
    // on clicks.
    s_instance = this;
}

void ZRNotificationResponder::OnLocalNotification(std::string_view text) {
    OnLocalNotification(ParseUserInfoString(text));
}

// The pairs are taken by value, so what analytics adds to them does not reach the caller. A
// missing "AnalyticsName" gives an empty name.
void ZRNotificationResponder::OnLocalNotification(ZRNotifications::Info info) {
    const auto name = info.find("AnalyticsName");
    const std::string analyticsName = name == info.end() ? "" : name->second;
    Analytics& analytics = Analytics::GetCastedInstance();
    analytics.AddAnalyticsToInfoDict(info, analyticsName);
    analytics.OnLocalNotificationOpened(info);
}

ZRNotifications::Info ZRNotificationResponder::ParseUserInfoString(std::string_view text) {
    ZRNotifications::Info info;
    for (const std::string_view part : Strings::Split(text, '&')) {
        const std::vector<std::string_view> pieces = Strings::Split(part, '=');
        // Parts without exactly one "=" are dropped: "a=1&b&c=2=3" leaves only a = 1. Of two parts
        // with the same key, the later wins.
        if (pieces.size() != 2) continue;
        info.insert_or_assign(std::string(pieces[0]), std::string(pieces[1]));
        Log::Info(fmt::format("ZRNotificationResponder: ParseUserInfoString: {} = {}", pieces[0], pieces[1]));
    }
    return info;
}

void ZRNotificationResponder::OnDisplayDebugMessage(std::string_view text) {
    PerRun<notification_responder::DebugMessages>().m_logs.emplace_back(text);
}
