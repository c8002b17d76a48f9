#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/core/EnumNames.h"

class AnalyticsParameters;
class ZRDeltaDNAProducts;
class ZRDeltaDNAReward;
class ZRDeltaDNATransaction;

// Hands the game's events to the analytics service. Until that has started they are dropped.
class ZRServicesEngine {
public:
    static constexpr float UPLOAD_PERIOD_SECONDS = 60;
    enum class ESocialPlatform { FACEBOOK, TWITTER, GAMECENTER };
    friend ENUM_NAMES(ESocialPlatform, FACEBOOK, TWITTER, GAMECENTER);

    static void InitAndStartSDK();  // ends in a later frame
    static bool IsInitialised();
    static std::optional<std::string> GetUserID();  // none until it has started
    static void UploadNow();
    static void StopWithoutUploading();  // until the game is closed
    static void OnGameExit() { StopWithoutUploading(); }

    static void RecordEvent(std::string_view name, const AnalyticsParameters& parameters);
    static void RecordEvent_ServerRewardAccepted(std::string_view rewardType, AnalyticsParameters& parameters);
    // Adds what the transaction tells to the parameters, and records them.
    static void RecordEvent_Transaction(AnalyticsParameters& parameters, const ZRDeltaDNATransaction& transaction,
                                        bool isStorePurchase);
    static void AddTransactionProducts(AnalyticsParameters& parameters, const ZRDeltaDNATransaction& transaction);
    static void AddReward(AnalyticsParameters& parameters, const ZRDeltaDNAReward& reward);

private:
    static AnalyticsParameters CreateProductBuilder(const ZRDeltaDNAProducts& products);
};
