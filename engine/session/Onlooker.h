#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Math.h"

class SceneObject;
class TextLabel;

// What someone in front of the screen can see and reach.
namespace Onlooker {

std::vector<TextLabel*> ShownLabels();
std::string ListShownTexts();  // for a message

// By name or the end of a path ("Buttons/Play"), hidden ones too.
std::vector<SceneObject*> ObjectsNamed(std::string_view nameOrPath);
// The active ones of those, then the running labels that say just that.
std::vector<SceneObject*> Targets(std::string_view nameOrText);

struct Aim {
    std::optional<Vec2> point;  // where a finger would reach it
    std::string whyNot;
};
Aim AimAt(std::string_view nameOrText);
Aim AimAt(SceneObject& target);

}  // namespace Onlooker
