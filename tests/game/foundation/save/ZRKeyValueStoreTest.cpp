/*
 * Checks the store that holds typed values by key and writes them as lines of the form
 * key=type:value. The tests set values, turn the store into text, load that into a second store
 * and compare, or hand Load a text of their own. Load without an argument goes through ZRFile and
 * its backup. The store also counts changes since the last write, which a successful conversion to
 * text sets back to zero, so calls to Text() matter for the counts that follow.
 */
#include "game/foundation/save/ZRKeyValueStore.h"

#include <gmock/gmock.h>

#include "game/foundation/save/ZRDataEncryption.h"
#include "game/foundation/text/Culture.h"
#include "tests/support/Damage.h"
#include "tests/support/TestWorld.h"

namespace {

using testing::ElementsAre;
using testing::SizeIs;

enum class Livery { Ash, Crimson };
ENUM_NAMES(Livery, Ash, Crimson);

struct KeyValueStoreTest : testing::Test {
    // Makes eleven entries, one more than the ten with which the store declines to write. Keys are
    // set out of order and in mixed case to put the sorting to work. Livery(3) has no name and is
    // stored as its number.
    void FillWithEveryType() {
        store.SetString("Beta", "x=y: é");
        store.SetInt("alpha", -5);
        store.SetFloat("Float", 1);
        store.SetDouble("double", -2);
        store.SetBool("flag", true);
        store.SetDate("Day", DateTime(2024, 3, 5, 7, 8, 9));
        store.SetDateTime("Moment", DateTime(2024, 3, 5, 7, 8, 9));
        store.SetEnum("livery", Livery::Crimson);
        store.SetEnum("livery2", Livery(3));
        // Flags are packed 32 to an entry: 33 / 32 = 1 names the entry Codex1, and the remainder 1
        // sets its second bit, hence the value 2.
        store.SetBitFlag("Codex", 33, true);
        // The star separates list items and a line break ends an entry, so the two items that
        // contain them are dropped and "a*d" is stored.
        store.SetStringList("names", {"a", "b*c", "two\nlines", "d"});
    }
    // Throws if the store declines to write, so it needs a store that is full enough.
    std::string Text() { return store.ConvertKeyValueDataToMemoryStream().value(); }

    TestWorld world;
    ZRKeyValueStore store{"game.dat"};
    ZRKeyValueStore loaded{"game.dat"};
};

TEST_F(KeyValueStoreTest, WritesTypedLinesInAlphabeticalOrderAndReadsThemBack) {
    FillWithEveryType();
    const std::string text = Text();
    // Floating-point values are written as the unsigned number that their bits form: 1.0f is
    // 0x3F800000, or 1065353216. The order ignores case, which puts "double" between "Day" and
    // "flag".
    EXPECT_EQ(text,
              "alpha=I:-5\nBeta=S:x=y: é\nCodex1=I:2\nDay=D:20240305\ndouble=L:13835058055282163712\nflag=B:1\n"
              "Float=F:1065353216\nlivery=S:Crimson\nlivery2=S:3\nMoment=T:20240305 07:08:09\nnames=s:a*d\n");

    ASSERT_TRUE(loaded.Load(text));
    EXPECT_EQ(loaded.GetString("Beta"), "x=y: é");
    EXPECT_EQ(loaded.GetInt("alpha"), -5);
    EXPECT_EQ(loaded.GetFloat("Float"), 1);
    EXPECT_EQ(loaded.GetDouble("double"), -2);
    EXPECT_TRUE(loaded.GetBool("flag"));
    EXPECT_EQ(loaded.GetDate("Day"), DateTime(2024, 3, 5));
    EXPECT_EQ(loaded.GetDateTime("Moment"), DateTime(2024, 3, 5, 7, 8, 9));
    EXPECT_EQ(loaded.GetEnum("livery", Livery::Ash), Livery::Crimson);
    EXPECT_TRUE(loaded.GetBitFlag("Codex", 33));
    EXPECT_FALSE(loaded.GetBitFlag("Codex", 1));
    EXPECT_THAT(loaded.GetStringList("names"), ElementsAre("a", "d"));
    EXPECT_EQ(loaded.GetChangeCount(), 0);
}

// A value that is present but does not fit gives the fallback: 29 February 2023 is no date, and
// the bits of a float cannot be negative. The digit 1 is not taken for Crimson either.
TEST_F(KeyValueStoreTest, UnreadableValuesGiveTheFallback) {
    ASSERT_TRUE(store.Load("word=S:true\nempty=s:\ndigit=S:1\nday=D:20230229\nnegative=F:-1"));
    EXPECT_EQ(store.GetInt("word", 7), 7);
    EXPECT_EQ(store.GetFloat("negative", 7), 7);
    EXPECT_EQ(store.GetDate("day", DateTime::UnixEpoch()), DateTime::UnixEpoch());
    EXPECT_EQ(store.GetEnum("digit", Livery::Ash), Livery::Ash);
    // GetBool differs: the entry exists, so the fallback of true is not used, and the word "true"
    // does not count as true.
    EXPECT_FALSE(store.GetBool("word", true));
    EXPECT_TRUE(store.GetBool("missing", true));
    EXPECT_THAT(store.GetStringList("empty"), ElementsAre(""));
    EXPECT_THAT(store.GetStringList("missing"), ElementsAre());
}

TEST_F(KeyValueStoreTest, CountsOneChangeAnEntryBetweenWritesAndNeverWritesTenKeys) {
    FillWithEveryType();
    store.Remove("flag");
    // Ten entries are not written, and the refusal leaves the count alone. It stays at 11 because
    // setting and then removing "flag" is one change to one entry.
    EXPECT_FALSE(store.ConvertKeyValueDataToMemoryStream());
    EXPECT_EQ(store.GetChangeCount(), 11);
    store.SetBool("flag", true);
    Text();

    store.SetInt("alpha", -5);
    EXPECT_EQ(store.GetChangeCount(), 0);
    // Beta was set as a string and keeps its type S when an integer is stored in it. Two sets
    // before a write count once.
    store.SetInt("Beta", 6);
    store.SetInt("Beta", 9);
    EXPECT_EQ(store.GetChangeCount(), 1);
    EXPECT_THAT(Text(), testing::HasSubstr("Beta=S:9\n"));
    store.ClearAll();
    EXPECT_EQ(store.GetChangeCount(), 11);
    EXPECT_FALSE(store.ContainsKey("Beta"));
}

// One store serves all the cases, so "none" after "a=I" also shows that Load drops the entries it
// held. A byte order mark, blank lines and lines that start with "[" are skipped, and a lone \r
// ends a line. The character after the type is not checked, and the last of two equal keys wins. A
// line that does not parse ends the reading, but the entries before it stay.
TEST_F(KeyValueStoreTest, ParsesLines) {
    const struct {
        const char* text;
        bool parses;
        const char* valueOfA;
    } cases[] = {
        {"a=I:", true, ""},
        {"\xEF\xBB\xBF"
         "a=S:1\r\n\n[section\rb=S:2",
         true, "1"},
        {"a=S:1\na=S?2\n", true, "2"},
        {"a=I", false, "none"},
        {"a=Q:1", false, "none"},
        {"a=S:1\nrubbish\na=S:2", false, "1"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(store.Load(c.text), c.parses) << c.text;
        EXPECT_EQ(store.GetString("a", "none"), c.valueOfA) << c.text;
    }
}

TEST_F(KeyValueStoreTest, NothingThatIsSetMakesTheTextUnreadable) {
    FillWithEveryType();
    store.SetString("name", "Ald\r\nreth");
    store.SetString("long", std::string(10'000, 'x'));
    store.SetInt("é", 1);  // these two are the same to the alphabet
    store.SetInt("e\xCC\x81", 2);
    // Each of these keys would break its line or be skipped as a section on reading, so it is
    // refused with one error.
    for (const char* key : {"a=b", "a\nb", "a\rb", "[a"}) store.SetInt(key, 1);
    EXPECT_THAT(world.TakeErrors(), SizeIs(4));

    ASSERT_TRUE(loaded.Load(Text()));
    // The eleven entries, "name", "long" and the two spellings of "é", which must not merge
    // although they sort as equal.
    EXPECT_EQ(loaded.GetNumKeys(), 15);
    EXPECT_EQ(loaded.GetString("name"), "Ald  reth");
    EXPECT_THAT(loaded.GetString("long"), SizeIs(10'000));
    EXPECT_EQ(loaded.GetInt("é"), 1);
}

TEST_F(KeyValueStoreTest, DigestIsOfTheValuesWithoutStamps) {
    // The values are joined in the order of their keys, so "ab" comes first although it was set
    // last. Each character beyond ASCII counts as one question mark, not one for each of its
    // bytes.
    store.SetString("b", "é€");
    store.SetString("A", "ab");
    store.SetString("Hash", "old");
    store.SetDateTime("DateTimeStamp", DateTime::Now());
    EXPECT_EQ(store.CalculateHash(), "CAC3F85594E75D7001ECB83902BB7475DA56BCB5");  // SHA-1 of "ab??KNGT"
}

TEST_F(KeyValueStoreTest, OrderOfKeysDoesNotFollowThePlayersLanguage) {
    FillWithEveryType();
    store.SetInt("zeal", 1);
    // The culture changes while keys are already stored. If the order followed it, "ärmel" would
    // now come last, and the entries would no longer be sorted by one rule.
    Culture::Set("sv-SE");  // where "ä" comes after "z"
    store.SetInt("ärmel", 1);
    EXPECT_EQ(store.GetData().rbegin()->first, "zeal");
}

TEST_F(KeyValueStoreTest, IsGivenOneRandomGuid) {
    store.SetGUIDIfUnset();
    const std::string guid = store.GetString("SaveGUID");
    EXPECT_THAT(guid, testing::MatchesRegex("[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}"));
    store.SetGUIDIfUnset();
    loaded.SetGUIDIfUnset();
    EXPECT_EQ(store.GetString("SaveGUID"), guid);
    EXPECT_NE(loaded.GetString("SaveGUID"), guid);
}

// The envelopes are whole here and only the text inside is bad, so ZRFile alone cannot notice.
// Load has to drop the 5 it has already read and take 4 from the backup. That works in the second
// round only if the first bad file did not become the backup.
TEST_F(KeyValueStoreTest, FileThatDoesNotParseGivesWayToItsBackupAndIsKept) {
    ZRFile::Save("game.dat", "level=I:4\n");
    for (const char* damaged : {"level=I:5\nfirst", "level=I:5\nsecond"}) {
        ZRFile::Save("game.dat", damaged);
        ASSERT_TRUE(store.Load());
        EXPECT_EQ(store.GetInt("level"), 4);
    }
    ZRFile::Save("game.dat", "level=I:6\n");
    ZRFile::Save("game.dat", "level=I:7\n");
    EXPECT_EQ(ZRFile::AttemptLoad(ZRFile::GetSavePath("game.dat.damaged")), "level=I:5\nfirst");
    EXPECT_EQ(ZRFile::AttemptLoad(ZRFile::GetSavePath("game.dat.damaged2")), "level=I:5\nsecond");
}

TEST_F(KeyValueStoreTest, SurvivesDamagedSaves) {
    FillWithEveryType();
    const std::string text = Text();
    const std::string envelope = ZRDataEncryption::Encrypt(text);
    std::mt19937 chance(1);
    for (int i = 0; i < 2000; ++i) {
        // Either Decrypt refuses or it returns the exact text; value_or lets both pass and nothing
        // else.
        ASSERT_EQ(ZRDataEncryption::Decrypt(Damaged(envelope, chance)).value_or(text), text);

        // Damages the bare text, which no digest protects, so the parser and the typed getters
        // meet broken values. Their results do not matter here, only that they return.
        store.Load(Damaged(text, chance));
        for (const auto& [key, value] : store.GetData()) {
            ASSERT_EQ(store.GetString(key), value.m_strValue);
            store.GetDateTime(key);
            store.GetDate(key);
            store.GetFloat(key);
        }
        store.CalculateHash();
    }
}

}  // namespace
