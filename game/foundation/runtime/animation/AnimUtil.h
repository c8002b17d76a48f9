/*
 * Declares helpers for listing clip names and refreshing images.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/core/Ref.h"

class ClipPlayer;
class Image;

namespace AnimUtil {

// Copies, in the order of the player's states.
std::vector<std::string> GetAnimNames(ClipPlayer& player);
const std::string& GetAnimName(ClipPlayer& player, int index);

void Redraw(const std::vector<Ref<Image>>& images);  // layout, triangles and material

}  // namespace AnimUtil
