#include "game/shell/dev/RandomPlay.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <filesystem>

#include "engine/app/Engine.h"
#include "engine/core/HeapUse.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/render/Screen.h"
#include "engine/scene/Scenes.h"
#include "engine/session/Onlooker.h"
#include "engine/session/Session.h"
#include "engine/widgets/Selectable.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/mission/host/Game.h"
#include "game/online/server/GameServer.h"
#include "game/shell/boot/LoadingScreen.h"
#include "game/ui/dialogs/ZRUIDialogBase.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace random_play {

constexpr float kPatience = 60;         // seconds in a corner of the game, before it is asked whether there is a way on
constexpr int kTries = 3;               // of the back key and of everything in reach
constexpr float kLongestEntrance = 10;  // seconds for which a place may have nothing to tap yet
constexpr float kLongestFight = 1200;   // seconds
constexpr float kMeasureEvery = 60;     // seconds
constexpr size_t kReportedActs = 12;

bool IsFighting() { return Game::GetInstance() && Game::GetInstance()->IsInActiveState(); }

bool IsAtHome() {
    return !Game::GetInstance() && !ZRUIDialogManager::IsDialogActiveOrQueued() &&
           ZRUIScreenManager::GetInstance().GetCurrentScreenName() == ZRUIScreenManager::HOME_SCREEN_ID;
}

// On the way to a fight, and back from it.
bool LeadsOn(std::string_view button) {
    constexpr std::string_view kNames[] = {"ToCampaignMap", "Ready",  "Deploy", "EnterMission", "Onward",
                                           "Continue",      "Resume", "Accept", "Claim"};
    const std::string_view name = button.substr(button.rfind('/') + 1);
    return name.starts_with("MissionButton") ||
           std::ranges::any_of(kNames, [name](std::string_view one) { return name.starts_with(one); });
}

bool IsAskedToQuit() { return Session().Run("expect dialog DialogDef_ConfirmExitGame").empty(); }

std::string NameOfPlace() {
    const Game* game = Game::GetInstance();
    const ZRUIDialogBase* dialog = ZRUIDialogManager::GetActiveDialog();
    return fmt::format("{}, {}, {}, {}", Scenes::ActiveName(), game ? EnumName(game->GetState()) : "no mission",
                       ZRUIScreenManager::GetInstance().GetCurrentScreenName(),
                       dialog ? dialog->Object().Name() : "no dialog");
}

}  // namespace random_play

RandomPlay::RandomPlay(Session& session, int seed)
    : m_session(session),
      m_seed(seed),
      m_chance(seed),
      m_record(nullptr, &std::fclose),
      m_log(Log::Listen([this](const Log::Entry& entry) {
          const bool isOffline = entry.message.starts_with("Error sending");
          if (entry.level == Log::Level::Error && !isOffline && m_error.empty()) m_error = entry.message;
      })) {
    std::error_code reportedBelow;
    std::filesystem::create_directories("random-play", reportedBelow);
    const std::string path = fmt::format("random-play/{}.session", seed);
    m_record.reset(std::fopen(path.c_str(), "w"));
    if (!m_record) m_session.Fail("cannot write " + path);
    Do(fmt::format("seed {}", seed));
}

RandomPlay::~RandomPlay() = default;

void RandomPlay::Play(float seconds) {
    LookAround();
    while (m_played < seconds) {
        Do(ChooseAct());
        LookAround();
        if (Roll(30) == 0) GoAllTheWayBack();
    }
    fmt::print("{:.0f} s with seed {}: {} acts in {} places, {} restarts\n", m_played, m_seed, m_acts, m_visits.size(),
               m_restarts);
}

// What to do

std::string RandomPlay::ChooseAct() {
    if (!random_play::IsFighting() || Roll(8) == 0) return ActInMenus();
    return fmt::format("autoplay {}\nwait {}\nautoplay off", Roll(4) == 0 ? "careless" : "skilled", 5 + Roll(20));
}

std::string RandomPlay::ActInMenus() {
    using namespace random_play;
    const bool mayRestart = m_played >= m_nextRestart && m_played < m_corner.since + kPatience;
    const int luck = Roll(200);
    std::string act = !mayRestart && IsAskedToQuit() ? "key Escape"
                      : luck < 8                     ? GoToWar()
                      : luck < 110                   ? TapAButton()
                      : luck < 130                   ? TapAnywhere()
                      : luck < 150                   ? Gesture()
                      : luck < 170                   ? "key Escape"
                      : luck < 185                   ? PressAKey()
                      : luck < 190                   ? UpsetTheOutside()
                      : luck < 198                   ? GoAway()
                      : mayRestart                   ? "restart"
                                                     : "key Escape";
    if (act == "key Escape") ++m_corner.places[m_place].backs;
    return act == "restart" ? act : fmt::format("{}\nwait {:.1f}", act, Roll(15) / 10.f);
}

// Chance alone would seldom put on the gear that a mission asks for. A mission that a line begins has no loading screen
// of its own, and would wait for the hangar's if that were still sliding out.
std::string RandomPlay::GoToWar() {
    if (LoadingScreen::GetInstance() || !random_play::IsAtHome() ||
        !Session().Run("expect reachable ToCampaignMap").empty())
        return TapAButton();
    if (Roll(3) == 0) return fmt::format("patrol {} {}", Roll(10000), OneOf({"RS", "HB", "HH", "DM", "FD"}));
    std::vector<std::string> open;
    for (const auto& level : GameData::GetInstance().GetLevels())
        for (const auto& challenge : level->GetChallenges())
            if (level->GetUnlocked() && !challenge->AsPatrol())
                open.push_back(fmt::format("mission {} {}", level->GetID(), challenge->GetID()));
    return open.empty() ? TapAButton() : open[Roll(static_cast<int>(open.size()))];
}

// Whatever was tapped least is likeliest, or the game would be left by the first button again and again.
std::string RandomPlay::TapAButton() {
    const std::vector<Button> buttons = ButtonsInReach();
    if (buttons.empty()) return TapAnywhere();
    const Button* chosen = &buttons[Roll(static_cast<int>(buttons.size()))];
    const auto onward = std::ranges::find_if(buttons, random_play::LeadsOn, &Button::name);
    if (const int luck = Roll(4); luck == 0 && onward != buttons.end())
        chosen = &*onward;
    else if (luck > 1)
        for (const Button& button : buttons)
            if (m_everTapped[button.name] < m_everTapped[chosen->name]) chosen = &button;
    ++m_everTapped[chosen->name];
    ++m_corner.places[m_place].taps[chosen->name];
    return fmt::format("{}  # {}", chosen->tap, chosen->name);
}

std::vector<RandomPlay::Button> RandomPlay::ButtonsInReach() const {
    std::vector<Button> buttons;
    std::map<std::string, int> namesakes;
    for (Selectable* selectable : Selectable::AllRunning()) {
        if (!selectable->CanAct()) continue;
        const Onlooker::Aim aim = Onlooker::AimAt(selectable->Object());
        if (!aim.point) continue;
        const std::string path = selectable->Object().Path();
        const Vec2 fromTop(aim.point->x, Screen::Height() - aim.point->y);
        const Vec2 pixel = glm::floor(glm::min(fromTop, Screen::Size() - 1.f));
        buttons.push_back(
            {fmt::format("{} {}", path, ++namesakes[path]), fmt::format("tap {:.0f} {:.0f}", pixel.x, pixel.y)});
    }
    return buttons;
}

std::string RandomPlay::Somewhere() {
    return fmt::format("{} {}", Roll(static_cast<int>(Screen::Width())), Roll(static_cast<int>(Screen::Height())));
}

std::string RandomPlay::TapAnywhere() { return "tap " + Somewhere(); }

std::string RandomPlay::Gesture() {
    switch (Roll(8)) {
    case 0: return fmt::format("hold {} {}", Somewhere(), 1 + Roll(2));
    case 1: return fmt::format("drag {} {}", Somewhere(), Somewhere());
    case 2: return fmt::format("swipe {} {}", Somewhere(), Somewhere());
    case 3: return fmt::format("wheel {}", Roll(2) == 0 ? -3 : 3);
    case 4:
        return fmt::format("finger 1 at {}\nfinger 2 at {}\nwait 0.2\nfinger 1 up\n{}finger 2 up", Somewhere(),
                           Somewhere(), OneOf({"", "step\n"}));
    case 5: return fmt::format("finger 0 at {}\nkey Escape\nwait 0.5\nfinger 0 up", Somewhere());
    case 6: return fmt::format("mouse at {}\nmouse down Left\npause\nstep 3\nresume\nstep\nmouse up Left", Somewhere());
    default: return fmt::format("mouse at {}\nmouse Right 0.3", Somewhere());
    }
}

std::string RandomPlay::PressAKey() {
    if (Input::IsEnteringText() && Roll(2) == 0)
        return fmt::format("type \"{}\"",
                           OneOf({"Ashen Oath", "<b>", "Ж", "{0}", "鉄", "W", "a name that has no end"}));
    if (Roll(3) == 0) return fmt::format("pad {}", OneOf({"A", "B", "X", "Y", "Start", "Up", "Down", "Left", "Right"}));
    return fmt::format("key {}", OneOf({"Return", "Space", "Tab", "Backspace", "Up", "Down", "Left", "Right", "A"}));
}

std::string RandomPlay::UpsetTheOutside() {
    if (!GameServer::GetInstance()) return TapAnywhere();
    switch (Roll(5)) {
    case 0:
        return fmt::format("service store {}", OneOf({"ask", "ask", "ask", "succeed", "cancel", "PaymentDeclined",
                                                      "pay-later", "pay", "fail-then-succeed", "unreachable"}));
    case 1: return fmt::format("service adverts {}", OneOf({"play", "play", "pay", "close", "fail", "none"}));
    case 2: return "server offline";
    default: return "server online";
    }
}

std::string RandomPlay::GoAway() {
    switch (Roll(3)) {
    case 0: return fmt::format("size {}", OneOf({"1280 720", "1024 768", "3440 1440", "320 180", "720 1280"}));
    case 1: return fmt::format("pause\nwait {}\nskip {} hours\nresume", Roll(3), 1 + Roll(30));
    default: return "pause\nstep 3\nresume";
    }
}

// What comes of it

void RandomPlay::Do(const std::string& lines) {
    fmt::print(m_record.get(), "{}\n", lines);
    std::fflush(m_record.get());  // a crash leaves it whole
    m_lastActs.push_back(lines);
    if (m_lastActs.size() > random_play::kReportedActs) m_lastActs.pop_front();
    ++m_acts;
    if (lines == "restart") return Restart();

    const double before = Time::UnscaledNow();
    const std::string failure = Session().Run(lines);
    m_played += Time::UnscaledNow() - before;
    if (Engine::Instance().IsQuitRequested()) {
        fmt::print(m_record.get(), "restart\n");
        Restart();
    } else if (!failure.empty()) {
        Fail(failure);
    }
}

void RandomPlay::Restart() {
    const float rate = 1 / Engine::Instance().FrameSeconds();
    m_session.Restart();
    m_session.LoadScene("Preloader");
    Engine::Instance().SetFrameRate(rate);
    fmt::print(m_record.get(), "scene Preloader\nrate {:.0f}\n", rate);
    m_corner = {.since = m_played};
    ++m_restarts;
    m_nextRestart = 2 * m_played;  // short runs and long ones
}

void RandomPlay::LookAround() {
    if (!m_error.empty()) Fail("the log has an error: " + m_error);
    m_session.Logged().clear();

    if (Game::GetInstance() != m_fight.Get()) m_fight = Game::GetInstance(), m_fought = m_played;
    if (m_fight && m_played - m_fought > random_play::kLongestFight) Fail("the mission does not end");
    if (m_fight && ZRUIScreenManager::GetInstance().GetCurrentScreenName() == ZRUIScreenManager::HOME_SCREEN_ID)
        Fail("the hangar is shown in a mission");

    if (const std::string place = random_play::NameOfPlace(); place != m_place) {
        m_place = place;
        m_arrived = m_played;
        ++m_visits[place];
        fmt::print(m_record.get(), "# {:.0f} s: {}\n", m_played, place);
        MeasureAtHome();
    }
    LookForAWayOn();
}

// "Back" alone leads home, unless a dialog asks something on the way.
void RandomPlay::GoAllTheWayBack() {
    std::map<std::string, int> visits;
    std::string before;
    while (!Game::GetInstance()) {
        const std::string page = ZRUIScreenManager::GetInstance().GetCurrentScreenName();
        if (page == before) return;
        // One that comes up by itself leads back to where it did.
        if (++visits[page] > random_play::kTries) Fail("\"Back\" goes round in a circle");
        Do("key Escape\nwait 1");
        LookAround();
        before = page;
    }
}

void RandomPlay::LookForAWayOn() {
    using namespace random_play;
    const bool isKnown = m_corner.places.contains(m_place);
    if (IsFighting() || (!isKnown && m_corner.places.size() == 2)) m_corner = {.since = m_played};
    Tries& tries = m_corner.places[m_place];
    const auto wasTried = [&](const Button& button) { return tries.taps[button.name] >= kTries; };
    if (m_played < m_corner.since + kPatience) return;
    const std::vector<Button> buttons = ButtonsInReach();
    if (buttons.empty() && m_played < m_arrived + kLongestEntrance) return;
    tries.isAll |= tries.backs >= kTries && (IsAskedToQuit() || std::ranges::all_of(buttons, wasTried));
    if (std::ranges::all_of(m_corner.places, [](const auto& place) { return place.second.isAll; }))
        Fail("there is no way on");
}

void RandomPlay::MeasureAtHome() {
    if (m_played < m_nextMeasure || !random_play::IsAtHome()) return;
    m_nextMeasure = m_played + random_play::kMeasureEvery;
    fmt::print(m_record.get(), "# {:.1f} MB, {} components\n", HeapMegabytesInUse(),
               Scenes::FindAll<Component>(Hidden::Include).size());
}

void RandomPlay::Fail(const std::string& why) {
    m_session.Fail(
        fmt::format("{}\n  after {:.0f} s with seed {}, at {}; the last it did, of random-play/{}.session:\n{}", why,
                    m_played, m_seed, random_play::NameOfPlace(), m_seed, fmt::join(m_lastActs, "\n")));
}
