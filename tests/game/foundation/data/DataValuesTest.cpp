#include <fmt/format.h>
#include <gmock/gmock.h>

#include <chrono>
#include <cstdlib>
#include <ctime>
#include <optional>

#include "engine/core/Files.h"
#include "engine/core/PerRun.h"
#include "engine/core/WallClock.h"
#include "game/foundation/data/DateTime.h"
#include "game/foundation/data/XmlUtil.h"
#include "game/foundation/data/ZRData.h"
#include "game/foundation/data/ZRJSONUtil.h"
#include "game/foundation/data/ZRVersionNumber.h"
#include "game/foundation/save/ZRFile.h"
#include "tests/support/Damage.h"
#include "tests/support/TestWorld.h"

namespace {

template <class T>
std::string Reformatted(std::string_view text) {
    T value;
    return ParseValue(text, value) ? FormatValue(value) : "none";
}

TEST(DateTimeTest, FollowsTheWallClockAndItsZone) {
    TestWorld world;
    WallClock::SetZoneOffset(std::chrono::hours(13));
    EXPECT_EQ(DateTime::UtcNow().ToString(), "2026-06-01 12:00:00");
    EXPECT_EQ(DateTime::Today(), DateTime(2026, 6, 2));
    EXPECT_EQ(DateTime::Today().DayOfWeek(), DateTime::Weekday::Tuesday);
    EXPECT_EQ(DateTime::Now().ToUniversalTime(), DateTime::UtcNow());
}

// The system's own zone, for which no engine may be running: one that is stepped by hand fixes the offset.
class SystemZone {
public:
    explicit SystemZone(const char* rule) {
        if (const char* before = std::getenv("TZ")) m_before = before;
        setenv("TZ", rule, 1);
        tzset();
    }
    ~SystemZone() {
        if (m_before)
            setenv("TZ", m_before->c_str(), 1);
        else
            unsetenv("TZ");
        tzset();
        EndPerRunState();
    }

private:
    std::optional<std::string> m_before;
};

TEST(DateTimeTest, LocalTimeFollowsTheChangesOfTheClocksBothWays) {
    constexpr const char* kEast = "CET-1CEST,M3.5.0,M10.5.0/3";
    constexpr const char* kWest = "NST3:30NDT,M3.2.0,M11.1.0";
    const std::tuple<const char*, DateTime, const char*> cases[] = {
        {kEast, DateTime(2026, 3, 29, 0, 59), "2026-03-29 01:59:00"},
        {kEast, DateTime(2026, 3, 29, 1, 0), "2026-03-29 03:00:00"},
        {kEast, DateTime(2026, 10, 24, 23, 59), "2026-10-25 01:59:00"},
        {kEast, DateTime(2026, 10, 25, 2, 0), "2026-10-25 03:00:00"},
        {kWest, DateTime(2026, 3, 8, 5, 29), "2026-03-08 01:59:00"},
        {kWest, DateTime(2026, 3, 8, 5, 30), "2026-03-08 03:00:00"},
        {kWest, DateTime(2026, 11, 1, 5, 30), "2026-11-01 02:00:00"},
        {kWest, DateTime(1960, 1, 1), "1959-12-31 20:30:00"},
    };
    for (const auto& [rule, utc, local] : cases) {
        const SystemZone zone(rule);
        EXPECT_EQ(utc.ToLocalTime().ToString(), local);
        EXPECT_EQ(utc.ToLocalTime().ToUniversalTime(), utc) << local;
    }
}

TEST(DateTimeTest, KnowsTheCalendarAndStopsAtItsEnds) {
    EXPECT_EQ(DateTime(1970, 1, 1).Ticks(), 621'355'968'000'000'000);
    EXPECT_EQ(DateTime(2024, 1, 1).AddSeconds(-0.5).ToString("ddMMyyyy HH:mm:ss.fff"), "31122023 23:59:59.500");
    EXPECT_EQ(DateTime().AddDays(-1).ToString(), "0001-01-01 00:00:00");
    EXPECT_EQ((DateTime(2026, 1, 1) + TimeSpan::MaxValue()).ToString(), "9999-12-31 23:59:59");
    EXPECT_EQ(TimeSpan::FromSeconds(1e300) + TimeSpan(1, 0, 0), TimeSpan::MaxValue());
    EXPECT_EQ(TimeSpan::MinValue().WholeSeconds(), INT32_MIN);
}

TEST(DateTimeTest, TextForms) {
    for (const auto& [text, again] : {std::pair{"2024-02-29", "2024-02-29T00:00:00"},
                                      {" 2024-02-29 07:08:09.5Z", "2024-02-29T07:08:09.5000000"},
                                      {"2023-02-29", "none"},
                                      {"2024-02-29T24:00:00", "none"},
                                      {"0000-01-01", "none"},
                                      {"2024-2-9", "none"}})
        EXPECT_EQ(Reformatted<DateTime>(text), again) << text;
    for (const auto& [text, again] : {std::pair{"0:30:5", "00:30:05"},
                                      {"-2.12:00:00.25", "-2.12:00:00.2500000"},
                                      {"00:60:00", "none"},
                                      {"00:-1:00", "none"},
                                      {"90", "none"}})
        EXPECT_EQ(Reformatted<TimeSpan>(text), again) << text;
}

TEST(VersionNumberTest, Parses) {
    for (const auto& [text, version] : {std::pair{"5.12.3.40DEV", "5.12.3.40"},
                                        {"ver5.2", "5.2.0.0"},
                                        {"0.9.1.2", "0.9.1.2"},
                                        {"*.5..7.8.9.", "5.0.7.8"},
                                        {"5.99999999999", "5.0.0.0"},
                                        {"7.", "0.0.0.0"},
                                        {"", "0.0.0.0"}})
        EXPECT_EQ(ZRVersionNumber::ConvertFromString(text).ToString(), version) << text;
    EXPECT_TRUE(ZRVersionNumber::ConvertFromString("5.3Dev").IsDevBuild());
    EXPECT_EQ(ZRVersionNumber::ConvertFromString("5.12.3.40").ToInt(), 5'120'340);
}

TEST(VersionNumberTest, TellsMajorFromMinorUpdates) {
    const ZRVersionNumber installed{5, 3, 1, 5};
    const struct {
        ZRVersionNumber offered;
        bool major, minor;
    } cases[] = {{{6, 0}, true, false},       {{5, 4}, true, false},        {{5, 3, 2}, false, true},
                 {{5, 3, 1, 6}, false, true}, {{4, 9, 9, 9}, false, false}, {{5, 3, 1, 5, true}, false, false}};
    for (const auto& c : cases) {
        EXPECT_EQ(ZRVersionNumber::IsMajorUpdate(c.offered, installed), c.major) << c.offered.ToString();
        EXPECT_EQ(ZRVersionNumber::IsMinorUpdate(c.offered, installed), c.minor) << c.offered.ToString();
    }
}

TEST(XmlUtilTest, ReadsAndWritesInvariantValues) {
    pugi::xml_document document;
    const pugi::xml_node element = document.append_child("item");
    const struct {
        const char* text;
        int whole;
        float real;
        bool flag;
    } cases[] = {{" +42 ", 42, 42, false},   {"0.5", -1, 0.5f, false}, {"1e3", -1, 1000, false},
                 {"1,500", -1, 1500, false}, {"1.5,0", -1, -1, false}, {"3000000000", -1, 3e9f, false},
                 {"nan", -1, -1, false},     {"TRUE", -1, -1, true},   {"1", 1, 1, true},
                 {"yes", -1, -1, false},     {"", -1, -1, false}};
    for (const auto& c : cases) {
        XmlUtil::SetString(element, "a", c.text);
        EXPECT_EQ(XmlUtil::GetInt(element, "a", -1), c.whole) << c.text;
        EXPECT_EQ(XmlUtil::GetFloat(element, "a", -1), c.real) << c.text;
        EXPECT_EQ(XmlUtil::GetBool(element, "a", false), c.flag) << c.text;
    }
    EXPECT_EQ(XmlUtil::GetString(element, "a", "STR_INVALID"), "STR_INVALID");
    XmlUtil::SetFloat(element, "a", 0.1f);
    EXPECT_EQ(XmlUtil::GetString(element, "a"), "0.1");
}

constexpr std::string_view kReply =
    R"({"null":null,"one":1,"half":2.5,"text":"0.5","word":"yes","flag":true,"big":1e30,"long":5000000000,"list":["a",7,true]})";

TEST(JsonReadersTest, ConvertOrFallBack) {
    const JsonValue reply = JsonValue::Parse(kReply).value();
    const struct {
        const char* key;
        const char* text;
        int whole;
        double real;
        bool flag;
    } cases[] = {
        {"missing", "-", -1, -1, true}, {"null", "-", -1, -1, true},       {"one", "1", 1, 1, true},
        {"half", "2.5", 2, 2.5, false}, {"text", "0.5", -1, 0.5, false},   {"word", "yes", -1, -1, false},
        {"flag", "True", 1, 1, true},   {"big", "1E+30", -1, 1e30, false}, {"long", "5000000000", -1, 5e9, false}};
    for (const auto& c : cases) {
        EXPECT_EQ(ZRJSONUtil::GetString(reply, c.key, "-"), c.text);
        EXPECT_EQ(ZRJSONUtil::GetInt(reply, c.key, -1), c.whole) << c.key;
        EXPECT_EQ(ZRJSONUtil::GetDouble(reply, c.key, -1), c.real) << c.key;
        EXPECT_EQ(ZRJSONUtil::GetBool(reply, c.key, true), c.flag) << c.key;
    }
    EXPECT_THAT(ZRJSONUtil::GetStringList(reply, "list"), testing::ElementsAre("a", "7", "True"));
    EXPECT_THAT(ZRJSONUtil::GetStringList(reply, "one"), testing::IsEmpty());
    EXPECT_EQ(ZRBackEndUtil::GetString(reply, "null"), "NULL");
    EXPECT_EQ(DictUtil::GetInt(reply, "null", -1), 0);
    EXPECT_EQ(DictUtil::GetFloat(reply, "big", -1), -1);
    EXPECT_FALSE(DictUtil::GetBool(reply, "null", true));
    EXPECT_TRUE(DictUtil::GetBool(reply, "half"));
    EXPECT_TRUE(DictUtil::GetBool(reply, "word", true));
}

TEST(JsonReadersTest, SurviveDamagedText) {
    EXPECT_FALSE(JsonValue::Parse(std::string(100'000, '[') + std::string(100'000, ']')));
    std::mt19937 chance(1);
    for (int i = 0; i < 1000; ++i) {
        const std::string text = Damaged(std::string(kReply), chance);
        JsonHelper::FormatJson(text);
        if (const auto reply = JsonValue::Parse(text)) {
            ASSERT_EQ(JsonValue::Parse(reply->ToJson()).value().ToJson(), reply->ToJson());
        }
    }
}

// A deployed server may answer with 4 MB, and the frame waits for it.
TEST(JsonReadersTest, ReadAndWriteManyMembersAtOnce) {
    std::string members;
    for (int i = 0; i < 200'000; ++i) members += fmt::format(R"("m{}":{},)", i, i);
    const auto start = std::chrono::steady_clock::now();
    const JsonValue reply = JsonValue::Parse("{" + members + R"("m0":"last"})").value();
    EXPECT_TRUE(reply.ToJson().starts_with(R"({"m0":"last","m1":1,"m2":2,)"));
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(20));  // searching each time takes minutes
}

TEST(JsonHelperTest, IndentsOutsideQuotes) {
    EXPECT_EQ(JsonHelper::FormatJson(R"({"a\",[":"\\","b":[2]})"),
              "{\n\t\"a\\\",[\": \"\\\\\",\n\t\"b\": [\n\t\t2\n\t]\n}");
}

TEST(ZRDataTest, MasksTextsUpToThePadsLength) {
    TestWorld world;
    ZRData& data = ZRData::GetInstance();
    EXPECT_TRUE(data.GetDataValues().empty());
    for (const std::string& text : {std::string(), std::string("é"), std::string(63, 'k'), std::string(64, 'k')}) {
        data.SetValue("id", text);
        EXPECT_EQ(data.GetValue("id"), text);
    }
    ASSERT_EQ(data.GetDataValues().size(), 1u);
    EXPECT_LT(std::ranges::count(data.GetDataValues()[0].m_data, 'k'), 8);
}

TEST(ZRDataTest, ServerKeysComeFromTheLocalFileAndAreNeverLogged) {
    TestWorld world;
    Files::Replace(ZRFile::GetSavePath(ZRData::kLocalSettingsFile), "data01 = k=1\r\ndata02=" + std::string(65, '#'));
    EXPECT_EQ(ZRData::GetInstance().GetValue("data01"), "k=1");
    EXPECT_FALSE(ZRData::GetInstance().GetValue("data02"));
    EXPECT_THAT(world.TakeErrors(), testing::ElementsAre(Not(testing::HasSubstr("##"))));
}

}  // namespace
