#include "game/online/facade/NakamaSalesManager.h"

#include <algorithm>

#include "engine/core/PerRun.h"
#include "engine/core/Strings.h"
#include "game/gamedata/hub/GameData.h"
#include "game/services/purchases/IAPSaleManager.h"

NakamaSalesManager& NakamaSalesManager::GetInstance() { return PerRun<NakamaSalesManager>(); }

void NakamaSalesManager::Init() {
    using enum ServerVariable::SaveDestination;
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
    m_serverVarsDict.clear();
    for (const auto& [type, defaultValue, savedIn] : variables)
        m_serverVarsDict[type] = std::make_unique<ServerVariable>(std::string(EnumName(type)), defaultValue, savedIn);
    m_timedEventsDict.clear();
    for (TimedEventTypes type : EnumValues<TimedEventTypes>())
        m_timedEventsDict[type] = std::make_unique<ServerTimedEvent>(std::string(EnumName(type)));
    IAPSaleManager::GetInstance().Init();
}

void NakamaSalesManager::RefreshSalesData() {
    IAPSaleManager::GetInstance().KillAllSales();
    DEV_DeveloperRefresh();
    GetInstance().RefreshTimedEvents();
}

void NakamaSalesManager::DEV_DeveloperRefresh() {
    for (DecisionPoints point : {DecisionPoints::BroadSale, DecisionPoints::TargetedSale, DecisionPoints::TimedEvents})
        DecisionPointHit(point);
}

void NakamaSalesManager::DecisionPointHit(DecisionPoints) {}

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
        const size_t colon = line.find(':');
        if (colon == line.npos || colon == 0 || colon + 1 == line.size()) {
            good = false;
            continue;
        }
        const std::string key(Strings::Trim(line.substr(0, colon)));
        if (!lines.emplace(key, Strings::Trim(line.substr(colon + 1))).second) return false;
    }
    return good;
}

std::optional<DateTime> NakamaSalesManager::TryParseDateTime(std::string_view text) {
    return DateTime::ParseExact(text, c_dateFormat);
}
