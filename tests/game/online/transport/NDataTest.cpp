/*
 * Pins down how server JSON becomes typed values and how requests are written out. An answer is
 * kept as text per member, and the getters read numbers, flags, dates and lists from that text.
 * Absent or unfit values mostly give nothing, while damaged lists, dates or nested JSON throw
 * ParseFailure. The later tests cover writing, where a child stays linked to its parent, and the
 * wrapper that takes errors, request id and records from a reply.
 */
#include <gtest/gtest.h>

#include "game/online/transport/NRequestData.h"
#include "game/online/transport/NTypedResponse.h"

namespace ndata_test {

// value() throws when Parse gives nothing, so a test that passes broken JSON here fails at once.
NData Reply(std::string_view json) { return NData::Parse(json).value(); }

TEST(NData, EveryAnswerIsKeptAsItsText) {
    // Whole numbers must not pass through a double: 9007199254740993 is 2^53 + 1, which a double
    // would round. Those with a point or exponent are rewritten, so 123456789012345678.0 comes
    // back with 15 significant digits.
    const struct {
        const char* json;
        const char* text;
    } cases[] = {
        {R"("a\r\nb\nc")", "ab\nc"},
        {"-12", "-12"},
        {"9007199254740993", "9007199254740993"},
        {"5.0", "5"},
        {"0.1", "0.1"},
        {"5.50", "5.5"},
        {"1e21", "1E+21"},
        {"0.00001", "1E-05"},
        {"123456789012345678.0", "1.23456789012346E+17"},
        {"true", "True"},
        {"false", "False"},
        {R"({"a":[1,null]})", R"({"a":[1,null]})"},
        {R"("")", ""},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Reply(std::string(R"({"v":)") + c.json + "}").GetString("v"), c.text) << c.json;

    // A null member still counts for HasErrors, while the getters treat it like a missing one.
    const NData none = Reply(R"({"error":null})");
    EXPECT_TRUE(none.HasErrors());
    EXPECT_FALSE(none.GetString("error") || none.GetInt("error") || none.GetNData("error") ||
                 none.GetNDataList("error"));
    EXPECT_FALSE(NData::Parse("[1]") || NData::Parse("{") || NData::Parse(""));
}

TEST(NData, GettersReadThatText) {
    // The texts suit some getters and not others: " +5 " passes as an int despite its spaces and
    // sign, "1e3" is a float but no int, and 4294967296 is 2^32, too large for an int.
    const NData data = Reply(R"({"whole":5.0,"half":5.5,"text":" +5 ","exp":"1e3","big":4294967296,"money":"1,000.5",
                                 "yes":" tRUE ","one":1,"date":"2026-03-14T09:30Z","empty":""})");
    EXPECT_EQ(data.GetInt("whole"), 5);
    EXPECT_EQ(data.GetInt("text"), 5);
    for (const char* none : {"half", "exp", "big", "yes", "empty", "missing"}) EXPECT_FALSE(data.GetInt(none)) << none;
    EXPECT_EQ(data.GetLong("big"), 4294967296);
    EXPECT_EQ(data.GetDouble("money"), 1000.5);
    EXPECT_EQ(data.GetFloat("exp"), 1000.f);
    EXPECT_EQ(data.GetBoolean("yes"), true);
    EXPECT_FALSE(data.GetBoolean("one"));
    EXPECT_EQ(data.GetDate("date"), DateTime(2026, 3, 14, 9, 30));
    // An unreadable date throws, unlike an unreadable int, which gives nothing.
    EXPECT_THROW(data.GetDate("money"), NData::ParseFailure);

    EXPECT_EQ(NDataHelper::GetIntWithDefault(data, "half", 7), 7);
    const NData file = Reply(R"({"file":"{\"zero\":0,\"two\":\"2\"}","broken":"{"})");
    // A stored zero counts like a missing number here, so the default 7 wins.
    EXPECT_EQ(NDataHelper::GetIntFromJson(file, "file", "zero", 7), 7);
    EXPECT_EQ(NDataHelper::GetIntFromJson(file, "file", "two", 7), 2);
    EXPECT_EQ(file.GetIntJson("missing", "two"), 0);
    EXPECT_THROW(file.GetIntJson("broken", "two"), NData::ParseFailure);
}

TEST(NData, ListsAreReadOrAreADamage) {
    const NData data = Reply(R"({"objects":[{"a":1},{"a":2}],"none":[],"noneToo":{},"texts":["a",1,true],
                                 "numbers":[1,"2"],"damaged":"[","scalar":5,"asText":"[{\"a\":3}]"})");
    ASSERT_EQ(data.GetNDataList("objects").value().size(), 2u);
    EXPECT_EQ(data.GetNDataList("objects")->back().GetInt("a"), 2);
    EXPECT_EQ(data.GetNDataList("asText")->front().GetInt("a"), 3);
    for (const char* none : {"none", "noneToo", "missing"}) EXPECT_FALSE(data.GetNDataList(none)) << none;
    EXPECT_EQ(data.GetStringList("texts"), (std::vector<std::string>{"a", "1", "True"}));
    EXPECT_EQ(data.GetIntList("numbers"), (std::vector<int>{1, 2}));
    EXPECT_EQ(data.GetFloatList("numbers"), (std::vector<float>{1, 2}));
    // The empty object passed for an empty record list above, yet the string and object lists
    // refuse it.
    for (const char* damaged : {"damaged", "scalar", "noneToo"}) {
        EXPECT_THROW(data.GetStringList(damaged), NData::ParseFailure) << damaged;
        EXPECT_THROW(data.GetObjectList(damaged), NData::ParseFailure) << damaged;
    }
    EXPECT_THROW(data.GetNDataList("texts"), NData::ParseFailure);
    EXPECT_THROW(data.GetIntList("texts"), NData::ParseFailure);
}

TEST(NRequestData, KeepsKindsPlacesAndTheChildItself) {
    NRequestData child;
    NRequestData data;
    // The second "a" replaces the value but keeps the first one's place. The child is held rather
    // than copied, so what is added to it afterwards still shows up.
    data.AddNumber("a", 1).AddString("b", "x").AddObject("child", child).AddNumber("a", 2.5).AddBoolean("c", true);
    child.AddNumber("late", int64_t{1} << 40);
    EXPECT_EQ(data.ToJson(), R"({"a":2.5,"b":"x","child":{"late":1099511627776},"c":true})");
    EXPECT_EQ(data.JSON(), R"({ "a": 2.5, "b": x, "child": {"late":1099511627776}, "c": True})");
    EXPECT_EQ(NData().JSON(), "{ }");
    EXPECT_EQ(data.GetNumber("a"), 2);  // halves go to the even one
    EXPECT_EQ(data.AsCallAttribute().Find("BaseData")->Find("b")->ToText(), "x");
    EXPECT_EQ(data.AsCallAttribute().Find("JSON")->ToText(), data.JSON());

    // Copying into an NObject turns the members into strings; the child becomes its JSON text,
    // escaped once more.
    const NObject copy(data);
    EXPECT_EQ(copy.ToJson(), R"({"a":"2.5","b":"x","child":"{\"late\":1099511627776}","c":"True"})");
    EXPECT_EQ(NObject(".Foo").Type(), ".Foo");
}

TEST(NTypedResponse, RecordsAreMadeOfWhatIsThere) {
    const NTypedResponse reply(
        Reply(R"({"error":{"error":"timeout"},"requestId":"r1","data":[{"a":1},null,{"a":3}]})"));
    EXPECT_TRUE(reply.HasErrors());
    EXPECT_EQ(reply.Errors()->GetString("error"), "timeout");
    EXPECT_EQ(reply.RequestId(), "r1");
    // value() would throw on a record without "a", so the sum 1 + 3 also proves that the null
    // entry was dropped before it got here.
    const auto read = [](const NData& data) { return data.GetInt("a").value(); };
    int sum = 0;
    for (const int a : NEnumerable<int>(reply.BaseData().GetObjectList("data"), read)) sum += a;
    EXPECT_EQ(sum, 4);
    for (const int a : NEnumerable<int>(std::nullopt, read)) sum += a;
    EXPECT_EQ(sum, 4);
}

}  // namespace ndata_test
