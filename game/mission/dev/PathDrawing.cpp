#include "game/mission/dev/PathDrawing.h"

#include "engine/render/DebugDraw.h"
#include "engine/scene/Scenes.h"
#include "game/mission/host/GameSpline.h"
#include "game/mission/scripting/KeyEventListener.h"
#include "game/mission/scripting/Spawner.h"

namespace PathDrawing {

constexpr Vec3 kLift{0, 0.3f, 0};  // out of the ground

template <class Owner>
void DrawAll(Color color) {
    for (const Owner* path : Scenes::FindAll<Owner>()) {
        for (int i = 0; i < std::ssize(path->GetPoints()); ++i) {
            const Vec3 point = path->SampleAtPoint(i).vPos + kLift;
            if (i > 0) DebugDraw::Line(path->SampleAtPoint(i - 1).vPos + kLift, point, color);
            if (i % path->GetNumSubdivSteps() == 0) DebugDraw::Circle(point, Math::kUp, 1, color);
        }
    }
}

}  // namespace PathDrawing

void DrawMissionPaths() {
    PathDrawing::DrawAll<GameSpline>(Color(0, 1, 0));
    PathDrawing::DrawAll<Spawner>(Color(1, 0, 0));
    for (const KeyEventListener* listener : Scenes::FindAll<KeyEventListener>()) listener->DrawBox();
}
