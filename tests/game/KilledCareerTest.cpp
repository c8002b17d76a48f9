#include <fcntl.h>
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <memory>
#include <random>
#include <sstream>

#include "engine/app/BuildInfo.h"
#include "engine/core/Files.h"
#include "engine/core/WallClock.h"
#include "engine/data/ClassRegistry.h"
#include "engine/platform/Device.h"
#include "engine/session/Onlooker.h"
#include "engine/session/Session.h"
#include "game/foundation/save/ZRCloudSaveKeyValueStore.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/mission/host/Game.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "tests/support/TestWorld.h"

// A career is played by a process of its own, which is halted at random moments. What then lies in its data folder is
// what a game would leave that is killed there: it has to start again, with all that was saved and paid for, once.
//
//     KNIGHT_KILLS=200 KNIGHT_CAREER=career build/game_tests --gtest_filter='KilledCareer.*'
namespace killed_career_test {

namespace fs = std::filesystem;

int PurchasesIn(const std::string& dataFolder) {
    return std::atoi(Files::Read(dataFolder + "/simulated-store.txt").value_or("0").c_str());
}

constexpr int kOnAnotherDevice = 2;  // how a career ends whose session has taken the save away to go on elsewhere

using Values = std::map<std::string, std::string>;

// Whether gold, ore or medals were spent between two saves, and nothing came of it.
bool IsPaidForNothing(const Values& before, const Values& now) {
    const auto isPurse = [](std::string_view key) { return key.starts_with("Player.m_") && key.ends_with("Currency"); };
    const auto isClock = [](std::string_view key) {
        return key.find("TimeStamp") != key.npos || key.ends_with("m_lastUpdate") ||
               key.ends_with("m_secondsRemaining");
    };
    bool isPaid = false;
    for (const auto& [key, value] : now) {
        const auto old = before.find(key);
        if (old != before.end() && old->second == value) continue;
        if (!isPurse(key) && !isClock(key) && key != ZRKeyValueStore::HASH_ID) return false;
        isPaid |= isPurse(key) && old != before.end() && std::atoi(value.c_str()) < std::atoi(old->second.c_str());
    }
    return isPaid;
}

// What is known of a save once the game takes it for done.
struct Note {
    std::string hash;
    int64_t clock = 0;
    int purchases = 0, tokens = 0;
    bool isPaidForNothing = false;
};

class SaveWitness final : public Component {
public:
    static void Describe(Fields<SaveWitness>& f) { f.Base<Component>(); }
    static void Begin(const std::string& notes) {
        ClassRegistry::Add<SaveWitness>("SaveWitness");
        SceneObject& object = SceneObject::Create("SaveWitness");
        object.KeepAcrossScenes();
        SaveWitness& witness = object.Add<SaveWitness>();
        witness.m_notes = notes;
        witness.m_device = Device::Facts().model;
    }

    void OnLateFrame(float) override {
        if (Device::Facts().model != m_device) _exit(kOnAnotherDevice);
        const ZRKeyValueStore* store = GameData::IsInitialised() ? GameData::GetInstance().GetSaveData() : nullptr;
        if (!store || store->GetChangeCount() > 0) return;
        const std::string hash = store->GetString(ZRKeyValueStore::HASH_ID);
        if (hash.empty() || hash == m_saved[std::string(ZRKeyValueStore::HASH_ID)]) return;

        Values now;
        for (const auto& [key, value] : store->GetData()) now[key] = value.m_strValue;
        const std::string note =
            fmt::format("{} {} {} {} {}\n", hash, WallClock::UtcNow().time_since_epoch().count(),
                        PurchasesIn(Engine::Instance().DataFolder()), store->GetInt("Player.VIPTokens"),
                        static_cast<int>(IsPaidForNothing(m_saved, now)));
        m_saved = std::move(now);
        const int file = open(m_notes.c_str(), O_WRONLY | O_APPEND | O_CREAT, 0600);
        if (write(file, note.data(), note.size()) < 0) std::abort();
        close(file);
    }

private:
    std::string m_notes, m_device;
    Values m_saved;
};

std::vector<Note> ReadNotes(const std::string& path) {
    std::vector<Note> notes;
    std::istringstream text(Files::Read(path).value_or(""));
    for (Note note; text >> note.hash >> note.clock >> note.purchases >> note.tokens >> note.isPaidForNothing;)
        notes.push_back(note);
    return notes;
}

struct Kill {
    std::unique_ptr<TemporaryFolder> folder;
    size_t notes = 0;  // so many saves were done
};

// In a process of its own. A byte goes into `pipe` whenever the game begins to save.
[[noreturn]] void PlayCareer(const std::string& name, const std::string& dataFolder, const std::string& notes,
                             int pipe) {
    std::string failure;
    {
        TestWorld world({.dataFolder = dataFolder});
        const Subscription saving = Log::Listen([pipe](const Log::Entry& entry) {
            if (entry.message.starts_with("Saving game") && write(pipe, "s", 1) < 0) std::abort();
        });
        const std::string path = fmt::format("{}/tests/sessions/{}.session", BuildInfo::kSourceFolder, name);
        SaveWitness::Begin(notes);
        const auto restart = [&] { world.Restart(), SaveWitness::Begin(notes); };
        failure = Session({.name = path, .firstScene = "Preloader", .restart = restart}).Run(Files::Read(path).value());
    }
    if (!failure.empty()) fmt::print(stderr, "{}\n", failure);
    _exit(failure.empty() ? 0 : 1);
}

// As many moments as asked for, evenly over the whole career, half of them while the game saves.
std::vector<Kill> KillAtRandom(const std::string& career, size_t kills, const std::string& notes) {
    constexpr int kLongestWait = 300;        // milliseconds
    constexpr unsigned kLongestSave = 4000;  // microseconds
    std::mt19937 chance(1);
    const TemporaryFolder folder;
    int ends[2];
    if (pipe2(ends, O_NONBLOCK) != 0) throw std::runtime_error("no pipe");
    const pid_t game = fork();
    if (game == 0) PlayCareer(career, folder.Path(), notes, ends[1]);

    std::vector<Kill> all;
    int status = 0;
    for (size_t moment = 0;; ++moment) {
        pollfd saving{.fd = ends[0], .events = POLLIN};
        const bool atSave = moment % 2 == 0;
        if (!atSave) usleep(1000 * (chance() % kLongestWait));
        char bytes[256];
        while (read(ends[0], bytes, sizeof bytes) > 0) continue;
        if (atSave && poll(&saving, 1, 10 * kLongestWait) > 0) usleep(chance() % kLongestSave);
        kill(game, SIGSTOP);
        if (waitpid(game, &status, WUNTRACED) != game || !WIFSTOPPED(status)) break;
        Kill one{std::make_unique<TemporaryFolder>(), ReadNotes(notes).size()};
        fs::copy(folder.Path(), one.folder->Path(), fs::copy_options::recursive | fs::copy_options::overwrite_existing);
        kill(game, SIGCONT);
        if (all.size() < kills) {
            all.push_back(std::move(one));
        } else if (const size_t place = chance() % (moment + 1); place < kills) {
            all[place] = std::move(one);
        }
    }
    if (WIFEXITED(status) && WEXITSTATUS(status) == kOnAnotherDevice) {
        std::erase_if(all, [](const Kill& kill) {
            const std::string file = kill.folder->Path() + "/savedata.dat";
            return kill.notes > 0 && !fs::exists(file) && !fs::exists(file + ".backup");
        });
    } else {
        EXPECT_EQ(status, 0) << "the career itself went wrong";
    }
    close(ends[0]);
    close(ends[1]);
    return all;
}

bool GoesOn() {
    const Game* game = Game::GetInstance();
    return (game && game->IsInActiveState()) || ZRUIScreenManager::GetInstance().GetCurrentScreen() ||
           Session().Run("expect reachable Accept").empty();
}

void StartAgain(const Kill& kill, const std::vector<Note>& notes) {
    constexpr float kLongestStart = 90, kLongestDelivery = 30, kSettling = 4;  // seconds
    TestWorld world({.dataFolder = kill.folder->Path()});
    world.SetFrameRate(30);
    if (kill.notes > 0) WallClock::Set(WallClock::Moment(WallClock::Moment::duration(notes[kill.notes - 1].clock)));

    ZRKeyValueStore file{std::string(GameData::c_filename)};
    const std::string hash = file.Load() ? file.GetString(ZRKeyValueStore::HASH_ID) : "";
    if (kill.notes > 0) {
        const auto known =
            std::find_if(notes.rend() - kill.notes, notes.rend(), [&](const Note& note) { return note.hash == hash; });
        EXPECT_TRUE(!hash.empty() && (known == notes.rend() || known == notes.rend() - kill.notes))
            << "it goes back to a save before the last one";
    }

    Scenes::Load("Preloader");
    ASSERT_TRUE(world.PlayUntil(GoesOn, kLongestStart)) << "it does not start again";
    std::map<int, int> tokens;  // by how many purchases brought them
    for (const Note& note : notes) tokens[note.purchases] = std::max(tokens[note.purchases], note.tokens);
    const int paid = tokens[PurchasesIn(kill.folder->Path())];
    const auto owned = [] { return GameData::GetInstance().GetPlayerData().GetVIPTokens(); };
    world.PlayUntil([&] { return owned() >= paid; }, kLongestDelivery);
    world.Play(kSettling);
    EXPECT_EQ(owned(), paid) << "a purchase got lost or came twice; " << Onlooker::ListShownTexts();
}

TEST(KilledCareer, GoesOnWithAllThatWasSavedAndPaidForOnce) {
    const char* const setting = std::getenv("KNIGHT_KILLS");
    const char* const career = std::getenv("KNIGHT_CAREER");
    const TemporaryFolder notesFolder;
    const std::string notesPath = notesFolder.Path() + "/saves";
    const std::vector<Kill> kills =
        KillAtRandom(career ? career : "shop", setting ? std::atoi(setting) : 10, notesPath);
    const std::vector<Note> notes = ReadNotes(notesPath);
    EXPECT_FALSE(kills.empty() || notes.empty());
    fmt::print("{} kills, {} saves\n", kills.size(), notes.size());
    for (size_t i = 0; i < notes.size(); ++i) EXPECT_FALSE(notes[i].isPaidForNothing) << "save " << i;
    for (size_t i = 0; i < kills.size(); ++i) {
        SCOPED_TRACE(fmt::format("kill {}, after save {}", i, kills[i].notes));
        StartAgain(kills[i], notes);
    }
}

}  // namespace killed_career_test
