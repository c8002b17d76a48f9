#pragma once

template <class T>
class Fields;

// One step of a mission's script. It is processed once a frame until it is done. The kinds are in LevelActions.h.
class LevelAction {
public:
    static void Describe(Fields<LevelAction>&) {}
    virtual ~LevelAction() = default;

    virtual bool Process(float /*fTimeStep*/) { return true; }  // whether it is done
    virtual void OnEndOfEventList() {}                          // all actions of its control point are done
};
