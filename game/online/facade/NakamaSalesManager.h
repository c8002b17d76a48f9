#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/EnumNames.h"
#include "game/online/calls/NManager.h"
#include "game/online/facade/ServerVariable.h"

// What the server decides for this player: sales, which go to the shop's IAPSaleManager, events that last until a set
// time, and variables. The server is asked at each loading screen and each return to the game.
class NakamaSalesManager {
public:
    // What the server can be asked about.
    enum class DecisionPoints {
        IAPs,
        StarterPackPrice,
        ShopUILayout,
        BroadSale,
        TargetedSale,
        TimedEvents,
        TimedEventKillSwitch,
        FrontEndInterstitial,
        SaveGameMigrationPhase
    };
    friend ENUM_NAMES(DecisionPoints, IAPs, StarterPackPrice, ShopUILayout, BroadSale, TargetedSale, TimedEvents,
                      TimedEventKillSwitch, FrontEndInterstitial, SaveGameMigrationPhase);
    enum class ServerVarTypes {
        currencyIAPSet,
        shopLayoutCurrencies,
        shopLayoutTopLevel,
        starterPackPriceGroup,
        showHomeInterstitial,
        reloadRate_example,
        string_example,
        saveGameMigrationPhase
    };
    friend ENUM_NAMES(ServerVarTypes, currencyIAPSet, shopLayoutCurrencies, shopLayoutTopLevel, starterPackPriceGroup,
                      showHomeInterstitial, reloadRate_example, string_example, saveGameMigrationPhase);
    enum class TimedEventTypes { XJPhotoComp, XJPhotoCompAR };  // the photo competitions
    friend ENUM_NAMES(TimedEventTypes, XJPhotoComp, XJPhotoCompAR);
    using Message = std::map<std::string, std::string>;

    static constexpr std::string_view c_dateFormat = "yyyy-MM-dd HH:mm:ss";

    static NakamaSalesManager& GetInstance();
    void Init();                           // with the game data, whose records the variables become
    static Routine RefreshOnceLoggedIn();  // the first time in a run

    static void RefreshSalesData();
    static void DEV_DeveloperRefresh();
    static void DecisionPointHit(DecisionPoints point);

    static bool IsServerTimedEventActive(TimedEventTypes type, TimeSpan* timeRemaining = nullptr,
                                         std::string* stringValue = nullptr);
    ServerTimedEvent* GetTimedEvent(TimedEventTypes type) const;
    ServerVariable* GetServerVariable(ServerVarTypes type) const;
    void KillAllTimedEvents();
    void RefreshTimedEvents();  // ends those whose time is up

    // The first value of T, such as false, for a variable that does not exist or is no T.
    template <class T>
    static T GetServerVariableOrFallback(ServerVarTypes type) {
        const ServerVariable* variable = GetInstance().GetServerVariable(type);
        return variable ? variable->template GetValueAsType<T>().value_or(T{}) : T{};
    }

    // Lines such as "itemfilter: gold". False when one is none; those before a key that comes twice are kept.
    static bool TryParseTSON(std::string_view text, Message& lines);
    static std::optional<DateTime> TryParseDateTime(std::string_view text);  // UTC

private:
    void OnCampaignPointRequested(const NManager::DecisionPoint& decision);
    void ProcessTimedEvent(const Message& message);

    std::map<ServerVarTypes, std::unique_ptr<ServerVariable>> m_serverVarsDict;
    std::map<TimedEventTypes, std::unique_ptr<ServerTimedEvent>> m_timedEventsDict;
};
