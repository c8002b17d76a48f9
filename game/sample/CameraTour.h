#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/data/Event.h"
#include "engine/scene/Component.h"
#include "game/mission/host/Game.h"

class CameraDef;
class TextLabel;

// Stands in for a mission's host and its level, and films the sample walker with one camera after another, for ever.
class CameraTour final : public Component {
public:
    static void Describe(Fields<CameraTour>& f);

    void OnFirstFrame() override;
    void OnLateFrame(float dt) override;
    void OnDestroyed() override;

private:
    struct Stop {
        static void Describe(Fields<Stop>& f);

        std::string camera;
        std::string caption;
        float blend = 0;    // seconds
        float seconds = 4;  // until the next stop
        std::shared_ptr<CameraDef> def;
        Ref<SceneObject> data;  // the object that places a fixed point or a shot
        Event<> onArrive;
    };

    void GoTo(const Stop& stop, CameraManager& cameras);

    Ref<Player> m_walker;
    Ref<SceneObject> m_lookAt;
    Ref<TextLabel> m_name;
    Ref<TextLabel> m_caption;
    std::vector<Stop> m_stops;

    Game m_host;
    size_t m_nextStop = 0;
    float m_untilNextStop = 0;
};
