#pragma once

#include <vector>

#include "engine/scene/Component.h"

// Whatever brings units into a mission. It does nothing by itself: an action, a sequence or a carrier begins it, and
// then processes it once a frame.
class SpawnerBase : public Component {
public:
    static void Describe(Fields<SpawnerBase>& f);

    virtual void BeginSpawning() {}
    virtual bool ProcessSpawning() { return true; }  // whether it has finished

protected:
    static std::vector<int> ShuffledNumbers(int count);  // from 0
};
