/*
 * Runs the save code against real files in a test world, first the encrypted envelope alone and
 * then whole saves with their backup. Save puts new content at the save path and keeps the content
 * before it at ".backup", and Load turns to the backup when the first file cannot serve. Troubles
 * are queued in SaveTroubles and errors are logged in the world, so the tests drain both to see
 * what was reported. Restart stands for a new run of the game over the same files.
 */
#include "game/foundation/save/ZRFile.h"

#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <random>
#include <thread>

#include "engine/core/Files.h"
#include "game/foundation/data/ZRSettings.h"
#include "game/foundation/save/SaveTroubles.h"
#include "game/foundation/save/ZRDataEncryption.h"
#include "tests/support/FullDisk.h"
#include "tests/support/TestWorld.h"

namespace {

using SaveOrigin = ZRFile::Header::SavedataOrigin;

// Turns each pair of hex digits into one byte, so "F12E" gives two bytes. The input needs an even
// number of digits, and std::stoi throws on a pair that does not begin with one.
std::string FromHex(std::string_view hex) {
    std::string bytes;
    for (size_t i = 0; i < hex.size(); i += 2)
        bytes += static_cast<char>(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
    return bytes;
}

// Decrypts one fixed body behind different fronts. After five bytes that the fronts share come
// three release bytes, a layout byte and, in layout 2, an origin byte. Layout 1 reads as Migrated
// and an envelope without a front as Unknown. The release bytes have ranges: 05 00 00 and 09 13 13
// are read, while a first byte of 04 or 0A, or a second byte of 14, is refused.
TEST(EnvelopeTest, ReadsEveryLayoutAndNothingDamaged) {
    TestWorld world;
    // IV, pad count, digest and body, made with OpenSSL's command line.
    const std::string rest = FromHex(
        "0102030405060708"
        "07"
        "b85b2e08a5cdbe33004d2d62b3e3c789"
        "847ca9822e895bc224f80b08e3d674d0");
    const struct {
        const char* front;
        std::optional<SaveOrigin> origin;
    } cases[] = {
        {"F12EE814DE0500000201", SaveOrigin::CreatedIOS}, {"F12EE814DE0913130200", SaveOrigin::Unknown},
        {"F12EE814DE05000001", SaveOrigin::Migrated},     {"", SaveOrigin::Unknown},
        {"F12EE814DE0405060200", std::nullopt},           {"F12EE814DE0A00000200", std::nullopt},
        {"F12EE814DE0514000200", std::nullopt},
    };
    for (const auto& c : cases) {
        ZRFile::Header header;
        const auto content = ZRDataEncryption::Decrypt(FromHex(c.front) + rest, header);
        // The body is 16 bytes long and the pad count is 7, which leaves the 9 bytes of
        // "Knight=1!".
        EXPECT_EQ(content.value_or("none"), c.origin ? "Knight=1!" : "none") << c.front;
        EXPECT_EQ(header.m_origin, c.origin.value_or(SaveOrigin::Unknown)) << c.front;
    }
    // Changes one bit of each byte in turn, in the IV, pad count and digest as well as the body,
    // and cuts the envelope at each shorter length down to nothing.
    for (size_t i = 0; i < rest.size(); ++i) {
        std::string flipped = rest;
        flipped[i] ^= 8;
        EXPECT_FALSE(ZRDataEncryption::Decrypt(flipped)) << i;
        EXPECT_FALSE(ZRDataEncryption::Decrypt(rest.substr(0, i))) << i;
    }
    // The same undamaged bytes under another key text must give no content at all, not garbled
    // content.
    ZRSettings::GetInstance().SaveKeyText = "00000000";
    EXPECT_FALSE(ZRDataEncryption::Decrypt(rest));
}

// The release is clamped when written, so that it stays in the range Decrypt accepts: 1.0 becomes
// 5.0.0 and 261.20.300 becomes 9.19.19, which is 09 13 13 in hex. The size is 10 bytes of front, 8
// of IV, 1 of pad count and 16 of digest, plus the content filled up to a multiple of 8. Nine
// characters take 35 + 16 = 51 bytes, while eight need no padding and take 43.
TEST(EnvelopeTest, AnyReleaseReadsWhatItWrote) {
    TestWorld world;
    const struct {
        const char* release;
        const char* content;
        const char* front;
        size_t size;
    } cases[] = {
        {"5.3.2", "", "F12EE814DE0503020200", 35},
        {"1.0", "12345678", "F12EE814DE0500000200", 43},
        {"261.20.300", "123456789", "F12EE814DE0913130200", 51},
    };
    for (const auto& c : cases) {
        ZRSettings::GetInstance().ReleaseVersion = c.release;
        const std::string envelope = ZRDataEncryption::Encrypt(c.content);
        EXPECT_EQ(envelope.substr(0, 10), FromHex(c.front));
        EXPECT_EQ(envelope.size(), c.size);
        EXPECT_EQ(ZRDataEncryption::Decrypt(envelope), c.content);
        // Equal content must not give equal envelopes. With empty content there is no body, so the
        // difference has to come from the bytes before it.
        EXPECT_NE(envelope, ZRDataEncryption::Encrypt(c.content));
    }
}

struct SaveFileTest : testing::Test {
    std::optional<std::string> Backup() const { return ZRFile::AttemptLoad(path + ".backup"); }

    TestWorld world;
    // Has to stay below world: members are initialised in the order of their declaration, and the
    // path is asked for once the test world stands.
    const std::string path = ZRFile::GetSavePath("game");
};

TEST_F(SaveFileTest, EachSaveKeepsTheOneBefore) {
    ZRFile::Save("game", "first");
    EXPECT_FALSE(Backup());
    ZRFile::Save("game", "second");
    EXPECT_EQ(Backup(), "first");
    world.Restart();
    ZRFile::Save("game", "third");
    EXPECT_EQ(ZRFile::Load("game"), "third");

    // With the first file gone FileExists says no, although Load still finds the backup. Delete
    // takes the backup along, or the last Load would bring "second" back.
    unlink(path.c_str());
    EXPECT_FALSE(ZRFile::FileExists("game"));
    EXPECT_EQ(ZRFile::Load("game"), "second");
    EXPECT_TRUE(ZRFile::Delete("game"));
    EXPECT_FALSE(ZRFile::Delete("game"));
    EXPECT_FALSE(ZRFile::Load("game"));
}

TEST_F(SaveFileTest, DamagedFileNeverTakesTheBackupsPlace) {
    ZRFile::Save("game", "first");
    ZRFile::Save("game", "second");
    Files::Replace(path, "scribble");
    EXPECT_EQ(ZRFile::Load("game"), "first");
    // This save finds "scribble" at the path. Were that moved into the backup as usual, it would
    // push out "first", the last good copy.
    ZRFile::Save("game", "third");
    EXPECT_EQ(Backup(), "first");
    EXPECT_EQ(ZRFile::Load("game"), "third");
}

// Rights do not keep root out, so a folder of the file's name stands in for a disk that fails to read it.
void MakeUnreadable(const std::string& path) {
    std::filesystem::rename(path, path + ".real");
    std::filesystem::create_directory(path);
}

void MakeReadable(const std::string& path) {
    std::filesystem::remove(path);
    std::filesystem::rename(path + ".real", path);
}

TEST_F(SaveFileTest, FileThatCannotBeReadIsNeverSavedOver) {
    const std::string backup = path + ".backup";
    ZRFile::Save("game", "first");
    ZRFile::Save("game", "second");
    for (const std::vector<std::string>& unreadable : {std::vector{path}, std::vector{path, backup}}) {
        world.Restart();
        for (const std::string& copy : unreadable) MakeUnreadable(copy);
        EXPECT_EQ(ZRFile::Load("game").value_or("none"), unreadable.size() == 1 ? "first" : "none");
        for (const std::string& copy : unreadable) {
            MakeReadable(copy);
            EXPECT_EQ(SaveTroubles::TakeNext(), (SaveTrouble{SaveTrouble::Kind::Unreadable, {copy}}));
        }
        EXPECT_THAT(world.TakeErrors(), testing::SizeIs(unreadable.size()));

        // The copies can be read again by now, yet saving stays refused: the load came up short
        // because of a failed read, and a new game would replace progress that is still on the
        // disk.
        EXPECT_FALSE(ZRFile::Save("game", "a new game"));
        EXPECT_FALSE(ZRFile::Save("game", "and its second save"));
        EXPECT_FALSE(SaveTroubles::TakeNext());
        EXPECT_EQ(ZRFile::Load("game"), "second");
        EXPECT_EQ(Backup(), "first");
    }
    // There was no restart since the refusals. The file has been read successfully in between, and
    // that is enough to allow saving again.
    EXPECT_TRUE(ZRFile::Save("game", "third"));
}

TEST_F(SaveFileTest, ReadThatFailsOnceIsTriedAgain) {
    ZRFile::Save("game", "first");
    // The first reader of this link fails at once; the file is back before the next attempt.
    std::filesystem::create_directory(path + ".folder");
    std::filesystem::rename(path, path + ".real");
    // A link is used because rename can replace a link with a file in one step, but cannot put a
    // file over a folder. The path therefore exists throughout, and Load never sees it as absent.
    std::filesystem::create_symlink(path + ".folder", path);
    std::jthread disk([this] {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        std::filesystem::rename(path + ".real", path);
    });
    EXPECT_EQ(ZRFile::Load("game"), "first");
    EXPECT_FALSE(SaveTroubles::TakeNext());
}

TEST_F(SaveFileTest, TwoDamagedCopiesAreBothKeptAndNamed) {
    Files::Replace(path, "scribble");
    Files::Replace(path + ".backup", "scrawl");
    EXPECT_FALSE(ZRFile::Load("game"));
    // Three saves in a row, so that the usual move of old content into the backup gets its chance
    // to overwrite the damaged copies that were set aside.
    for (const char* save : {"first", "second", "third"}) EXPECT_TRUE(ZRFile::Save("game", save));
    const SaveTrouble trouble = SaveTroubles::TakeNext().value();
    EXPECT_EQ(trouble.kind, SaveTrouble::Kind::KeptAside);
    EXPECT_EQ(Files::Read(trouble.paths.at(0)), "scribble");
    EXPECT_EQ(Files::Read(trouble.paths.at(1)), "scrawl");
}

TEST_F(SaveFileTest, FailureIsToldOnceAndAgainOnlyAfterASuccess) {
    for (int spell = 0; spell < 2; ++spell) {
        // A folder at ".next" makes the save fail, and the entry inside keeps it from being
        // removed as an empty one. The second spell shows that a success in between makes the next
        // failure news again.
        std::filesystem::create_directories(path + ".next/in the way");
        ZRFile::Save("game", "first");
        EXPECT_EQ(SaveTroubles::TakeNext(), (SaveTrouble{SaveTrouble::Kind::NotSaved, {path}}));
        ZRFile::Save("game", "second");
        EXPECT_FALSE(SaveTroubles::TakeNext());
        world.TakeErrors();
        std::filesystem::remove_all(path + ".next");
        EXPECT_TRUE(ZRFile::Save("game", "third"));
    }
}

TEST_F(SaveFileTest, TextIsKeptAsUtf16) {
    ZRFile::SaveString("game", "a€𝄞");
    // Little-endian without a byte order mark: "a" is 61 00, "€" (U+20AC) is AC 20, and the clef
    // lies beyond 16 bits, so it takes the surrogate pair D834 DD1E.
    EXPECT_EQ(ZRFile::Load("game"), FromHex("6100AC2034D81EDD"));
    EXPECT_EQ(ZRFile::LoadString("game"), "a€𝄞");
}

TEST_F(SaveFileTest, NameCannotLeadOutOfTheFolder) {
    EXPECT_FALSE(ZRFile::Save("../game", "bytes"));
    EXPECT_THAT(world.TakeErrors(), testing::SizeIs(1));
}

TEST_F(SaveFileTest, FullDiskLeavesBothCopies) {
    ZRFile::Save("game", "first");
    ZRFile::Save("game", "second");
    // The content is a multiple of 8 and needs no padding, so its envelope takes 35 + 8192 = 8227
    // bytes. The last limit, 8226, is one byte short, and 35 has room for all but the body.
    for (rlim_t room : {0, 1, 35, 4096, 8226}) {
        std::optional<FullDisk> disk(room);
        EXPECT_FALSE(ZRFile::Save("game", std::string(8192, 'x')));
        disk.reset();
        EXPECT_THAT(world.TakeErrors(), testing::SizeIs(1));
        EXPECT_EQ(ZRFile::Load("game"), "second");
        EXPECT_EQ(Backup(), "first");
    }
    EXPECT_TRUE(ZRFile::Save("game", "third"));
}

// The leading digits let std::stoi recover the number, as it stops at the first letter. The filler
// letter changes with the number, so a mix of two successive saves equals neither.
std::string NumberedSave(int number) {
    return std::to_string(number) + std::string(9000, static_cast<char>('a' + number % 26));
}

// Tells `pipe` the number it starts from, and then that of each save that it has finished.
[[noreturn]] void SaveForEver(int number, int pipe) {
    while (write(pipe, &number, sizeof number) > 0 && ZRFile::Save("game", NumberedSave(++number))) continue;
    _exit(1);
}

// Forks a process that saves without pause, kills it after a random wait and checks what is on the
// disk. The seed is fixed, so the waits are the same in each run, though the moment they hit is
// not.
TEST_F(SaveFileTest, KilledAtAnyMomentLosesNoFinishedSave) {
    constexpr int kKills = 300;
    constexpr unsigned kLatestKill = 2500;  // microseconds
    std::mt19937 chance(1);
    int onDisk = 0;
    ZRFile::Save("game", NumberedSave(onDisk));
    for (int i = 0; i < kKills; ++i) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        const pid_t saver = fork();
        ASSERT_GE(saver, 0);
        if (saver == 0) close(ends[0]), SaveForEver(onDisk, ends[1]);
        // The parent must give up its own writing end, or the loop that drains the pipe would wait
        // for ever instead of seeing the end once the child is dead.
        close(ends[1]);
        int finished = 0;
        EXPECT_GT(read(ends[0], &finished, sizeof finished), 0);
        // However slow the disk, some get as far as a second save.
        if (i % 10 == 0) {
            EXPECT_GT(read(ends[0], &finished, sizeof finished), 0);
        }
        usleep(chance() % kLatestKill);
        kill(saver, SIGKILL);
        waitpid(saver, nullptr, 0);
        while (read(ends[0], &finished, sizeof finished) > 0) continue;
        close(ends[0]);

        const std::optional<std::string> found = ZRFile::Load("game");
        // The child may die after a save is complete but before its number reaches the pipe, so
        // one save beyond the last number told is also right. Anything older is a lost save.
        ASSERT_TRUE(found == NumberedSave(finished) || found == NumberedSave(finished + 1)) << "after kill " << i;
        onDisk = std::stoi(*found);
    }
}

}  // namespace
