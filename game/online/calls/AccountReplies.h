#pragma once

#include "game/online/transport/NTypedResponse.h"

// What the server says of an account.

class NAuthenticationResponse : public NTypedResponse {
public:
    class Player : public NTypedResponse {
    public:
        using NTypedResponse::NTypedResponse;
        auto Achievements() const { return BaseData().GetStringList("achievements"); }
        auto DisplayName() const { return BaseData().GetString("displayName"); }
        auto ExternalIds() const { return BaseData().GetNData("externalIds"); }
        auto Id() const { return BaseData().GetString("id"); }
        auto Online() const { return BaseData().GetBoolean("online"); }
        auto VirtualGoods() const { return BaseData().GetStringList("virtualGoods"); }
    };

    using NTypedResponse::NTypedResponse;
    auto AuthToken() const { return BaseData().GetString("authToken"); }
    auto DisplayName() const { return BaseData().GetString("displayName"); }
    auto NewPlayer() const { return BaseData().GetBoolean("newPlayer"); }
    auto UserId() const { return BaseData().GetString("userId"); }
    std::optional<Player> SwitchSummary() const {
        const std::optional<NData> player = BaseData().GetNData("switchSummary");
        return player ? std::optional(Player(*player)) : std::nullopt;
    }
};

class NAccountDetailsResponse : public NTypedResponse {
public:
    class Place : public NTypedResponse {
    public:
        using NTypedResponse::NTypedResponse;
        auto City() const { return BaseData().GetString("city"); }
        auto Country() const { return BaseData().GetString("country"); }
        auto Latitude() const { return BaseData().GetFloat("latitide"); }  // the server misspells both
        auto Longitude() const { return BaseData().GetFloat("longditute"); }
    };

    using NTypedResponse::NTypedResponse;
    auto UserId() const { return BaseData().GetString("userId"); }
    auto DisplayName() const { return BaseData().GetString("displayName"); }
    auto Currency(int number) const { return BaseData().GetLong("currency" + std::to_string(number)); }  // 1 to 6
    auto Currencies() const { return BaseData().GetNData("currencies"); }
    auto ReservedCurrencies() const { return BaseData().GetNData("reservedCurrencies"); }
    auto ReservedCurrency(int number) const { return BaseData().GetNData("reservedCurrency" + std::to_string(number)); }
    auto VirtualGoods() const { return BaseData().GetNData("virtualGoods"); }
    auto ExternalIds() const { return BaseData().GetNData("externalIds"); }
    auto Achievements() const { return BaseData().GetStringList("achievements"); }
    std::optional<Place> Location() const {
        const std::optional<NData> place = BaseData().GetNData("location");
        return place ? std::optional(Place(*place)) : std::nullopt;
    }
};

class NPushRegistrationResponse : public NTypedResponse {
public:
    using NTypedResponse::NTypedResponse;
    auto RegistrationId() const { return BaseData().GetString("registrationId"); }
};
