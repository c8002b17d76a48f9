/*
 * Reads state names from a clip player and marks images as changed. Redraw only sets marks on the
 * layout, mesh and material.
 */
#include "game/foundation/runtime/animation/AnimUtil.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Layout.h"

std::vector<std::string> AnimUtil::GetAnimNames(ClipPlayer& player) {
    std::vector<std::string> names;
    for (const ClipState& state : player.States()) names.push_back(state.name);
    return names;
}

const std::string& AnimUtil::GetAnimName(ClipPlayer& player, int index) { return player.States().at(index).name; }

void AnimUtil::Redraw(const std::vector<Ref<Image>>& images) {
    for (const Ref<Image>& image : images) {
        // Entries that are unset or whose image was destroyed are skipped, so the list need not be
        // tidied.
        if (!image) continue;
        Layout::MarkDirty(image->Object());
        image->MarkMeshDirty();
        image->MarkMaterialDirty();
    }
}
