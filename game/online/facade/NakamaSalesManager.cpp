/*
 * Asks the server about decision points and turns its answers into sales and timed events. A
 * refresh sends one request for each point; each answer comes back through
 * OnCampaignPointRequested, which puts it into lower case and passes it either to IAPSaleManager
 * or to ProcessTimedEvent. Init has to run first, since an answer can only change an event that is
 * already in m_timedEventsDict. Lookups of a type that has no entry give null, which the static
 * queries turn into fallback values.
 */
#include "game/online/facade/NakamaSalesManager.h"

#include <algorithm>

#include "engine/core/LetterCase.h"
#include "engine/core/PerRun.h"
#include "engine/core/Strings.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/online/facade/BackEndTime.h"
#include "game/services/purchases/IAPSaleManager.h"

NakamaSalesManager& NakamaSalesManager::GetInstance() { return PerRun<NakamaSalesManager>(); }

void NakamaSalesManager::Init() {
    using enum ServerVariable::SaveDestination;
    // A type without a row here, such as shopLayoutTopLevel, gets no variable: GetServerVariable
    // returns null for it and GetServerVariableOrFallback returns T{}.
    const struct {
        ServerVarTypes type;
        Argument defaultValue;
        ServerVariable::SaveDestination savedIn;
    } variables[] = {
        {ServerVarTypes::currencyIAPSet, "GroupA", SaveData},
        {ServerVarTypes::shopLayoutCurrencies, "StandardScroll", SaveData},
        {ServerVarTypes::starterPackPriceGroup, "GroupA", SaveData},
        {ServerVarTypes::showHomeInterstitial, false, SaveData},
        {ServerVarTypes::reloadRate_example, 1, SaveData},
        {ServerVarTypes::string_example, "default", SaveData},
        {ServerVarTypes::saveGameMigrationPhase, "NotEnrolled", PlayerPreferences},
    };
    // Clearing destroys the old objects, so pointers obtained from GetServerVariable or
    // GetTimedEvent must not be kept across another Init.
    m_serverVarsDict.clear();
    for (const auto& [type, defaultValue, savedIn] : variables)
        m_serverVarsDict[type] = std::make_unique<ServerVariable>(std::string(EnumName(type)), defaultValue, savedIn);
    m_timedEventsDict.clear();
    for (TimedEventTypes type : EnumValues<TimedEventTypes>())
        m_timedEventsDict[type] = std::make_unique<ServerTimedEvent>(std::string(EnumName(type)));
    IAPSaleManager::GetInstance().Init();
}

Routine NakamaSalesManager::RefreshOnceLoggedIn() {
    co_await NManager::CheckForValidSessionAsync([](const std::string& error) {
        if (error.empty()) RefreshSalesData();
    });
}

void NakamaSalesManager::RefreshSalesData() {
    // The sales end before the server is asked; done afterwards, this could end a sale that an
    // answer had just started.
    IAPSaleManager::GetInstance().KillAllSales();
    DEV_DeveloperRefresh();
    GetInstance().RefreshTimedEvents();
}

void NakamaSalesManager::DEV_DeveloperRefresh() {
    for (DecisionPoints point : {DecisionPoints::BroadSale, DecisionPoints::TargetedSale, DecisionPoints::TimedEvents})
        DecisionPointHit(point);
}

void NakamaSalesManager::DecisionPointHit(DecisionPoints point) {
    if (NManager* client = NManager::GetInstance())
        client->RequestDecisionPoint([](const auto& decision) { GetInstance().OnCampaignPointRequested(decision); },
                                     EnumName(point));
}

void NakamaSalesManager::OnCampaignPointRequested(const NManager::DecisionPoint& decision) {
    Message message;
    // Keys without a value are left out, so they count as missing below. Since values lose their
    // case too, later comparisons must lower the other side or restore the case.
    for (const auto& [key, value] : decision)
        if (value) message[LowerCase(key)] = LowerCase(*value);
    if (message.contains("error") || !message.contains("textheader")) return;
    // A decisionpointkey of "BroadSale" has become "broadsale" and goes to the shop. Without that
    // key, operator[] adds an empty string, in which "sale" is not found, and the event branch is
    // tried.
    if (message["decisionpointkey"].find("sale") != std::string::npos)
        IAPSaleManager::GetInstance().ProcessSaleParams(message);
    else if (message.contains("event"))
        ProcessTimedEvent(message);
}

void NakamaSalesManager::ProcessTimedEvent(const Message& message) {
    const auto valueOf = [&](const std::string& key) {
        const auto found = message.find(key);
        return found == message.end() ? std::string() : found->second;
    };
    const auto named = std::ranges::find_if(
        m_timedEventsDict, [&](const auto& entry) { return LowerCase(EnumName(entry.first)) == valueOf("eventname"); });
    // An event that is already running ignores the message, so neither its end time nor the
    // mission check below is applied to it.
    if (named == m_timedEventsDict.end() || named->second->EventIsActive()) return;

    ServerTimedEvent& event = *named->second;
    const std::optional<DateTime> end = TryParseDateTime(valueOf("enddate"));
    // A date that is missing, malformed or already past leaves the event's end time as it was.
    if (end && *end > BackEndTime::GetCurrentSyncedUTCTime()) event.SetEndTimeUTC(*end);
    // The message was lowered, so the mission's ID is raised again for the lookup. A locked
    // mission ends the event even if its end time was set just above; an unknown one has no
    // effect.
    const GameDataLevel* level = GameData::GetInstance().GetLevelByID(UpperCase(valueOf("unlockmission")));
    if (level && !level->GetUnlocked()) event.EndEventNow();
}

ServerTimedEvent* NakamaSalesManager::GetTimedEvent(TimedEventTypes type) const {
    const auto found = m_timedEventsDict.find(type);
    return found == m_timedEventsDict.end() ? nullptr : found->second.get();
}

ServerVariable* NakamaSalesManager::GetServerVariable(ServerVarTypes type) const {
    const auto found = m_serverVarsDict.find(type);
    return found == m_serverVarsDict.end() ? nullptr : found->second.get();
}

bool NakamaSalesManager::IsServerTimedEventActive(TimedEventTypes type, TimeSpan* timeRemaining,
                                                  std::string* stringValue) {
    const ServerTimedEvent* event = GetInstance().GetTimedEvent(type);
    // Both outputs are written even when the answer is false; an event that does not exist gives
    // MinValue and an empty string.
    if (timeRemaining) *timeRemaining = event ? event->TimeRemaining() : TimeSpan::MinValue();
    if (stringValue) *stringValue = event ? event->CurrentValue() : "";
    return event && event->EventIsActive();
}

void NakamaSalesManager::KillAllTimedEvents() {
    for (const auto& [type, event] : m_timedEventsDict) event->EndEventNow();
}

void NakamaSalesManager::RefreshTimedEvents() {
    for (const auto& [type, event] : m_timedEventsDict)
        if (event->TimeRemaining() <= TimeSpan::Zero()) event->EndEventNow();
}

bool NakamaSalesManager::TryParseTSON(std::string_view text, Message& lines) {
    lines.clear();
    bool good = true;
    for (std::string_view line : Strings::Split(text, '\n')) {
        if (Strings::Trim(line).empty()) continue;
        // Only the first colon separates, so "enddate: 2030-01-02 10:00:00" keeps the colons of
        // its time in the value. Nothing before the colon, or nothing at all after it, makes the
        // line bad, but the lines that follow are still read.
        const size_t colon = line.find(':');
        if (colon == line.npos || colon == 0 || colon + 1 == line.size()) {
            good = false;
            continue;
        }
        const std::string key(Strings::Trim(line.substr(0, colon)));
        // A repeated key stops the parsing at once: the first value stays and later lines are not
        // read.
        if (!lines.emplace(key, Strings::Trim(line.substr(colon + 1))).second) return false;
    }
    return good;
}

std::optional<DateTime> NakamaSalesManager::TryParseDateTime(std::string_view text) {
    return DateTime::ParseExact(text, c_dateFormat);
}
