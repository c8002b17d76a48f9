#pragma once

#include "game/online/facade/BackEnd.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/online/server/GameServer.h"
#include "game/services/simulated/SimulatedServices.h"
#include "tests/support/TestGame.h"

// The game with its own server, as the boot leaves it.
struct OnlineGame : TestGame {
    void Open(std::string_view progress = "HB01") {
        SimulatedServices::Make();
        GameServerClient::Start();
        ServerSettingsInterface::Init();
        Hub();
        if (!progress.empty()) Reach(progress);
        BackEnd::Create();
        world.Step();
    }
    void LogIn() {
        Open();
        ASSERT_TRUE(world.PlayUntil([] { return BackEnd::IfLoggedIn() != nullptr; }, 5))
            << Facade().TestGetGSDetails().loginInfo;
    }
    static BackEnd& Facade() { return *BackEnd::GetInstance(); }
    static ServerFaults& Faults() { return GameServer::GetInstance()->Faults(); }
};
