#pragma once

template <class T>
class Fields;

// One step of a mission's script. It is processed once a frame until it is done. The kinds are in LevelActions.h.
class LevelAction {
public:
    enum class State { Invalid, Ready, Processing, Done };

    static void Describe(Fields<LevelAction>&) {}
    virtual ~LevelAction() = default;

    virtual bool Process(float /*fTimeStep*/) { return true; }  // whether it is done
    virtual void OnEndOfEventList() {}                          // all actions of its control point are done
    virtual void Reset() {}

    bool InternalProcess(float fTimeStep) {
        m_State = Process(fTimeStep) ? State::Done : State::Processing;
        return m_State == State::Done;
    }
    void InternalReset() { Reset(), m_State = State::Ready; }

    State m_State = State::Ready;
};
