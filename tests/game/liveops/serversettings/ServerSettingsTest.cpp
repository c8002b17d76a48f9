#include <gtest/gtest.h>

#include "engine/data/ClassRegistry.h"
#include "engine/data/Fields.h"
#include "engine/platform/Device.h"
#include "engine/platform/Web.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/data/ZRData.h"
#include "game/foundation/text/Culture.h"
#include "game/liveops/serversettings/ZRS3FileRetriever.h"
#include "game/liveops/serversettings/ZRServerSettingsParser.h"
#include "tests/support/TestWorld.h"

namespace server_settings_test {

TEST(ServerSettingsFile, AnEntryForPlatformAndRegionBeatsAllOthersAndOfTheRestTheLastHolds) {
    const ZRServerSettingsParser settings(R"({
        "partial": {"d": 1, "o": [{"p": "android", "o": 2}, {"r": "US", "o": 3}]},
        "exact": {"d": 1, "o": [{"p": "android", "r": "US", "o": 4}, {"p": "android", "o": 2}]},
        "voided": {"d": 1, "o": [{"p": "android", "o": null}]},
        "no default": {"o": [{"p": "android", "o": 2}]},
        "long": {"d": 4294967301},
        "text": {"d": "7"}
    })");
    const struct {
        const char *key, *platform, *region;
        int value;
    } cases[] = {
        {"partial", "android", "US", 3},
        {"partial", "android", "GB", 2},
        {"partial", "android", "", 2},
        {"partial", "", "US", 3},
        {"partial", "", "", 1},
        {"exact", "android", "US", 4},
        {"exact", "android", "", 2},
        {"exact", "android", "GB", 2},
        {"exact", "ios", "US", 1},
        {"voided", "android", "", -1},
        {"voided", "ios", "", 1},
        {"no default", "android", "", -1},
        {"long", "", "", 5},
        {"text", "", "", -1},
        {"missing", "", "", -1},
    };
    for (const auto& [key, platform, region, value] : cases)
        EXPECT_EQ(settings.GetInt(key, -1, platform, region), value) << key << " " << platform << " " << region;
}

TEST(ServerSettingsFile, ValuesReadAlikeInEveryLanguage) {
    TestWorld world;
    Culture::Set("de-DE");
    ZRServerSettingsParser settings(R"({"float": {"d": "0.5"}, "date": {"d": "02/01/2026 18:30:00"},
        "zone": {"d": "2026-01-02T18:30:00+02:00"}, "no date": {"d": "31/02/2026"}})");
    EXPECT_EQ(settings.GetFloat("float", 0, "", ""), 0.5f);
    EXPECT_EQ(settings.GetDateTime("date", {}, "", ""), DateTime(2026, 1, 2, 18, 30).ToLocalTime());
    EXPECT_EQ(settings.GetDateTime("zone", {}, "", ""), DateTime(2026, 1, 2, 16, 30).ToLocalTime());
    EXPECT_EQ(settings.GetDateTime("no date", DateTime(2000, 1, 1), "", ""), DateTime(2000, 1, 1));

    const std::pair<const char*, TimeSpan> spans[] = {
        {"1:30:00", TimeSpan(1, 30, 0)},
        {"90", TimeSpan::FromTicks(90)},
        {"1:30", TimeSpan(0, 1, 0)},
        {"2:8:x:5", TimeSpan(2, 8, 0, 5)},
        {"0:0:0:1:500", TimeSpan::FromMilliseconds(1500)},
        {"1:2:3:4:5:6", TimeSpan(0, 1, 0)},
    };
    for (const auto& [text, span] : spans) {
        settings.Set("span", JsonValue{std::string(text)});
        EXPECT_EQ(settings.GetTimeSpan("span", {}, "", ""), span) << text;
    }
    for (const auto& [text, version] : {std::pair{"1.2", "0.0.0.0"}, {"1.2.3.4", "1.2.3.4"}, {"1.x.3", "1.0.3.0"}}) {
        settings.Set("version", JsonValue{std::string(text)});
        EXPECT_EQ(settings.GetVersionNumber("version", {}, "", "").ToString(), version);
    }
}

TEST(ServerSettingsFile, ABrokenFileChangesNothingAndASavedOneComesBack) {
    TestWorld world;
    ZRServerSettingsParser settings(R"({"Name": {"d": "Ödland"}})");
    EXPECT_FALSE(settings.Parse("[1, 2]") || settings.Parse("{"));
    settings.Save("settings.dat");
    ZRServerSettingsParser loaded;
    EXPECT_FALSE(loaded.Load("other.dat"));
    EXPECT_TRUE(loaded.Load("settings.dat"));
    EXPECT_EQ(loaded.GetString("Name", "", "", ""), "Ödland");
}

struct Inbox final : Component {
    static void Describe(Fields<Inbox>& f) {
        f.Base<Component>();
        OPERATION(OnFile);
    }
    void OnFile(const S3ResponseReceivedMessageArgs& answer) { answers.push_back(answer.Response); }

    std::vector<std::shared_ptr<const WebCall>> answers;
};

struct StoredFiles : testing::Test {
    StoredFiles() {
        ClassRegistry::Add<Inbox>();
        ZRData& data = ZRData::GetInstance();
        data.SetValue("s3host", "files.example");
        data.SetValue("s3bucket", "B");
        data.SetValue("s3key", "key");
        data.SetValue("s3secret", "secret");
        Web::AnswerWith([this](const WebRequest& request) {
            requests.push_back(request);
            return WebResponse{.status = 404};
        });
        SceneObject& object = SceneObject::Create("Files");
        files = &object.Add<ZRS3FileRetriever>();
        inbox = &object.Add<Inbox>();
    }
    void Get(const char* item, ZRS3FileRetriever::S3AuthType type) {
        files->S3Request_GET(item, type, "OnFile");
        EXPECT_TRUE(inbox->answers.size() < ++asked) << "answered inside the call";
        world.Step(3);
        ASSERT_EQ(inbox->answers.size(), asked);
    }

    TestWorld world;
    std::vector<WebRequest> requests;
    Ref<ZRS3FileRetriever> files;
    Ref<Inbox> inbox;
    size_t asked = 0;
};

TEST_F(StoredFiles, ANameCannotChangeWhatIsAskedFor) {
    Get("a b/c?d#e.json", ZRS3FileRetriever::S3AuthType::None);
    ASSERT_EQ(requests.size(), 1u);
    EXPECT_EQ(requests[0].url, "https://files.example/B/a%20b/c%3Fd%23e.json");
    EXPECT_EQ(inbox->answers[0]->Response().status, 404) << "a failure is handed on too";

    for (const char* name : {"../other/a.json", "a/../../b", "", "/a"}) {
        Get(name, ZRS3FileRetriever::S3AuthType::None);
        EXPECT_FALSE(inbox->answers.back()) << name;
    }
    world.TakeErrors();
    Device::Facts().networkReachable = false;
    Get("a.json", ZRS3FileRetriever::S3AuthType::None);
    EXPECT_FALSE(inbox->answers.back());
    EXPECT_EQ(requests.size(), 1u);
}

TEST_F(StoredFiles, ASignedRequestNamesItsDateAndNoTwoAddressesAreTheSame) {
    Get("a/b.json", ZRS3FileRetriever::S3AuthType::SigV2);
    Get("a/b.json", ZRS3FileRetriever::S3AuthType::SigV2);
    ASSERT_EQ(requests.size(), 2u);
    EXPECT_TRUE(requests[0].url.starts_with("https://files.example/B/a/b.json?make_url_unique"));
    EXPECT_NE(requests[0].url, requests[1].url);
    ASSERT_EQ(requests[0].headers.size(), 2u);
    EXPECT_TRUE(requests[0].headers[0].second.starts_with("AWS key:"));
    // An HMAC-SHA1 in Base64.
    EXPECT_EQ(requests[0].headers[0].second.size(), std::string("AWS key:").size() + 28);
    EXPECT_EQ(requests[0].headers[1].second.size(), std::string("20240131T235959Z").size());
}

}  // namespace server_settings_test
