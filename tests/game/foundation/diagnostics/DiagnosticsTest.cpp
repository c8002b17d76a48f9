#include <gmock/gmock.h>

#include "engine/core/Files.h"
#include "engine/data/ClassRegistry.h"
#include "game/foundation/data/ZRSettings.h"
#include "game/foundation/diagnostics/ZRCrashLogger.h"
#include "game/foundation/diagnostics/ZRCrashReportingSetup.h"
#include "game/foundation/diagnostics/ZRDebug.h"
#include "game/foundation/diagnostics/ZRModuleLog.h"
#include "game/foundation/diagnostics/ZROnScreenExceptions.h"
#include "game/foundation/save/ZRFile.h"
#include "tests/support/TestWorld.h"

struct JammedGun {
    static void Fire(ZRDebug::MsgType type) { ZRDebug::Assert(false, "no shell", type); }
};

namespace {

using testing::ElementsAre;
using testing::MatchesRegex;

struct LoggingTest : testing::Test {
    TestWorld world;
    std::vector<std::string> lines;
    Subscription listening = Log::Listen([this](const Log::Entry& entry) { lines.push_back(entry.message); });
};

TEST_F(LoggingTest, LinesBeginWithTheirPlaceWhenItIsKnown) {
    const ZRModuleLog log("Guns");
    ZRLog::Write("plain", ZRLogLevel::ImportantInfo);
    log.WriteWarning("hot");
    ZRLog::Write("bare", ZRLogLevel::Info, {});
    log.WriteError("jammed", {});
    EXPECT_THAT(lines,
                ElementsAre(MatchesRegex(R"(DiagnosticsTest.cpp \([0-9]+\):plain)"),
                            MatchesRegex(R"(DiagnosticsTest.cpp \([0-9]+\) Guns: hot)"), "bare", "Guns: jammed"));
    EXPECT_THAT(world.TakeWarnings(), testing::SizeIs(1));
    EXPECT_THAT(world.TakeErrors(), testing::SizeIs(1));
}

TEST_F(LoggingTest, ThresholdIsTheFirstExactEntryAndIsReadOnceInARun) {
    const ZRModuleLog log("Guns");
    ZRSettings::GetInstance().ModuleLogLevels = {
        {"guns", ZRLogLevel::Error}, {"Guns", ZRLogLevel::Warning}, {"Guns", ZRLogLevel::Info}};
    log.WriteWarning("passes", {});
    ZRSettings::GetInstance().ModuleLogLevels.clear();
    log.Write("dropped", ZRLogLevel::ImportantInfo, {});
    EXPECT_THAT(lines, ElementsAre("Guns: passes"));
    world.Restart();
    EXPECT_TRUE(log.Admits(ZRLogLevel::Info));
}

TEST_F(LoggingTest, FailedAssertIsFramedAndNamesItsCaller) {
    ZRDebug::Assert(true, "fine");
    JammedGun::Fire(ZRDebug::MsgType::Info);
    JammedGun::Fire(ZRDebug::MsgType::Error);
    const std::string frame(111, '*');
    EXPECT_THAT(lines, ElementsAre(frame, MatchesRegex("(ASSERT ){15}ASSERT"),
                                   MatchesRegex(R"(DiagnosticsTest.cpp\([0-9]+\) JammedGun.Fire\(\) ASSERT: no shell)"),
                                   frame));
    EXPECT_THROW(ZRDebug::Assert(false), std::exception);
}

TEST_F(LoggingTest, HandlerThatLogsHearsEachEntryOncePerRegistration) {
    int calls = 0;
    const auto handler = [&calls](const Log::Entry&) {
        ++calls;
        Log::Info("echo");
    };
    ZROnScreenExceptions::RegisterAdditionalLogCallback(handler);
    ZROnScreenExceptions::RegisterAdditionalLogCallback(handler);
    Log::Info("first");
    ZROnScreenExceptions::HandleLog({Log::Level::Info, "second"});
    EXPECT_EQ(calls, 4);
    world.Restart();  // the handlers must not outlive `calls`
}

struct RecordingReporter final : CrashReporter {
    static void Describe(Fields<RecordingReporter>& f) { f.Base<CrashReporter>(); }
    Platform GetPlatform() const override { return Object().Name() == "Other" ? Platform::IOS : Platform::Android; }
    void HandleLog(const Log::Entry& entry) override { heard.push_back(entry.message); }

    std::vector<std::string> heard;
};

TEST_F(LoggingTest, OnlyThisPlatformsCrashReporterIsConnected) {
    ClassRegistry::Add<RecordingReporter>("RecordingReporter");
    ZRSettings::GetInstance().CrashReportingAppID = "app";
    world.Load(R"(
        <object name="Other"><RecordingReporter/><ZRCrashReportingSetup/></object>
        <object name="Ours"><RecordingReporter/><ZRCrashReportingSetup/></object>)");
    const Ref<SceneObject> other = &world.Find("Other");
    world.Step();
    Log::Info("boom");
    EXPECT_FALSE(other);
    EXPECT_EQ(world.Get<RecordingReporter>("Ours").m_appID, "app");
    EXPECT_THAT(world.Get<RecordingReporter>("Ours").heard, ElementsAre("boom"));
}

struct CrashLoggerTest : testing::Test {
    // Without the component no quitting step marks the end.
    void Kill() {
        world.Find("[ZRCrashLogger]").DestroyNow();
        world.Restart();
    }

    TestWorld world;
};

TEST_F(CrashLoggerTest, OnlyAnEndInTheForegroundIsACrash) {
    EXPECT_FALSE(ZRCrashLogger::Init());
    world.Restart();
    EXPECT_FALSE(ZRCrashLogger::Init());
    world.GetEngine().SetPaused(true);
    Kill();
    EXPECT_FALSE(ZRCrashLogger::Init());
    world.GetEngine().SetPaused(true);
    world.GetEngine().SetPaused(false);
    Kill();
    EXPECT_EQ(ZRCrashLogger::Init(), "Other");
}

TEST_F(CrashLoggerTest, ReasonFileCountsOnceAndOnlyWithText) {
    const std::string path = ZRFile::GetSavePath(ZRCrashLogger::REASON_FILE);
    ZRCrashLogger::Init();
    for (const auto& [reason, type] : {std::pair{"", "Other"}, {"at Gun::Fire", "StackTrace"}}) {
        Files::Replace(path, reason);
        Kill();
        EXPECT_EQ(ZRCrashLogger::Init(), type);
        EXPECT_FALSE(Files::Read(path));
    }
}

}  // namespace
