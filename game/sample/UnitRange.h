#pragma once

#include <string_view>

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class AttackableObject;
class FixedPointCameraData;
class SpawnerBase;
class TextLabel;

// Parades every unit before the walker, in a mission that never ends. Each child of its object is a lane: a spawner or
// a sequence, named after the unit that it shows. The unit moves and fires for a while, is then shot to pieces unless
// the player has done that, and the next one comes. A hidden child "Props" of a lane is put up anew for each showing.
// A lane with a RivalOutfit dresses its knight as a match would.
class UnitRange final : public Component {
public:
    static void Describe(Fields<UnitRange>& f);
    static UnitRange* GetInstance() { return s_Instance; }

    bool Show(std::string_view lane);   // false when there is none of that name
    AttackableObject* GetStar() const;  // the lane's first unit, until it is back in its pool

    void OnCreated() override { s_Instance = this; }
    void OnFrame(float dt) override;

private:
    enum class State { Starting, Showing, Shooting, Clearing };

    void Enter(State state);
    void ShowLane(int index);
    void ReadKeys();
    void Spawn();
    void Strike(AttackableObject& unit) const;
    void Challenge(bool toJoust) const;
    void FollowStar(float dt);
    void ShowCaption() const;

    static inline Ref<UnitRange> s_Instance;

    Ref<FixedPointCameraData> m_closeUp;
    Ref<TextLabel> m_caption;
    Ref<SceneObject> m_sparks;   // a template
    float m_secondsOnShow = 14;  // before the shooting begins

    State m_state = State::Starting;
    float m_timer = 0;  // seconds in this state
    int m_lane = 0;
    Ref<SpawnerBase> m_spawner;  // until it has finished
    Ref<AttackableObject> m_star;
    Ref<SceneObject> m_props;
    bool m_withShells = false;  // or with the gun: some die differently
    bool m_isClose = false;
    Vec3 m_focus;
    float m_distance = 0;  // metres from the focus
};
