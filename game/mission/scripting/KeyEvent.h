#pragma once

#include <string>

#include "engine/core/Ref.h"
#include "game/mission/MixedList.h"

class Objective;
template <class T>
class Fields;

// A condition that scripts can wait for. Its listener tests it in every frame in which the knight is there.
class KeyEvent {
public:
    enum class State { Invalid, Ready, Processing, Done };

    static void Describe(Fields<KeyEvent>& f);
    virtual ~KeyEvent() = default;

    bool Process();  // whether it holds
    void Reset() { m_State = State::Ready; }
    bool IsDone() const { return m_State == State::Done; }  // at the last test
    const std::string& GetID() const { return m_RefID; }

    virtual std::string GetDebugString() const { return {}; }

    State m_State = State::Ready;
    std::string m_RefID;

private:
    virtual bool InternalProcess() const { return true; }
};

// No unit with that ID is on the field, which is also so before the first has spawned.
class KeyEvent_UnitDestroyed final : public KeyEvent {
public:
    static void Describe(Fields<KeyEvent_UnitDestroyed>& f);
    std::string GetDebugString() const override { return "UnitID=" + m_UnitID; }

    std::string m_UnitID;

private:
    bool InternalProcess() const override;
};

// The first unit with that ID has less health than this, or there is none.
class KeyEvent_UnitHealthUnder final : public KeyEvent {
public:
    static void Describe(Fields<KeyEvent_UnitHealthUnder>& f);
    std::string GetDebugString() const override;

    std::string m_UnitID;
    float m_healthPercentage = 1;  // share of its full health

private:
    bool InternalProcess() const override;
};

class KeyEvent_ObjectiveCompleted final : public KeyEvent {
public:
    static void Describe(Fields<KeyEvent_ObjectiveCompleted>& f);
    std::string GetDebugString() const override;

    Ref<Objective> m_Objective;

private:
    bool InternalProcess() const override;
};

// The knight is on its way to that control point: it has passed the one before, and no other.
class KeyEvent_PlayerReachedPoint final : public KeyEvent {
public:
    static void Describe(Fields<KeyEvent_PlayerReachedPoint>& f);
    std::string GetDebugString() const override;

    int m_playerSplinePoint = 0;

private:
    bool InternalProcess() const override;
};

class KeyEventList final : public MixedList<KeyEvent, KeyEvent_UnitDestroyed, KeyEvent_ObjectiveCompleted,
                                            KeyEvent_PlayerReachedPoint, KeyEvent_UnitHealthUnder> {
public:
    static void Describe(Fields<KeyEventList>& f);

    Items& GetKeyEvents();
    void OnBeforeSerialize();  // puts it in the stored form, until it is next asked
};
