#pragma once

#include <cstdio>
#include <deque>
#include <map>
#include <memory>
#include <random>
#include <string>
#include <string_view>

#include "engine/core/Log.h"
#include "engine/core/Ref.h"
#include "engine/core/Signal.h"

class Game;
class Session;

// Someone who taps, drags and presses whatever there is, all over the game, and leaves the fights to the automatic
// player. An error in the log, a screen without a way on and a fight without an end fail the session.
//
// All that is done is a session's lines, written down in random-play/SEED.session before they are played.
class RandomPlay {
public:
    RandomPlay(Session& session, int seed);
    ~RandomPlay();

    void Play(float seconds);

private:
    struct Button {
        std::string name;  // no two on a screen have the same
        std::string tap;
    };

    std::string ChooseAct();
    std::string ActInMenus();
    std::string GoToWar();
    std::string TapAButton();
    std::string TapAnywhere();
    std::string Gesture();
    std::string PressAKey();
    std::string UpsetTheOutside();
    std::string GoAway();
    std::vector<Button> ButtonsInReach() const;

    void Do(const std::string& lines);
    void Restart();
    void LookAround();
    void GoAllTheWayBack();
    void LookForAWayOn();
    void MeasureAtHome();
    [[noreturn]] void Fail(const std::string& why);

    int Roll(int sides) { return static_cast<int>(m_chance() % sides); }
    template <size_t N>
    const char* OneOf(const char* const (&choices)[N]) {
        return choices[Roll(N)];
    }
    std::string Somewhere();

    Session& m_session;
    const int m_seed;
    std::mt19937 m_chance;  // not the game's, so that the lines alone have the same luck
    std::unique_ptr<std::FILE, int (*)(std::FILE*)> m_record;
    std::deque<std::string> m_lastActs;
    std::string m_error;  // the first in the log
    Subscription m_log;

    float m_played = 0;  // seconds
    int m_acts = 0;
    int m_restarts = 0;
    float m_nextRestart = 90;  // seconds; none before it
    std::map<std::string, int> m_everTapped;

    struct Tries {
        std::map<std::string, int> taps;  // by button
        int backs = 0;
        bool isAll = false;
    };
    struct Corner {  // no more than two places: a dialog may come up and go again without leading on
        std::map<std::string, Tries> places;
        float since = 0;
    } m_corner;
    std::string m_place;                  // a screen, a dialog and a state of the mission
    float m_arrived = 0;                  // there, in seconds played
    std::map<std::string, int> m_visits;  // by place
    Ref<Game> m_fight;
    float m_fought = 0;  // seconds of this mission
    float m_nextMeasure = 0;
};
