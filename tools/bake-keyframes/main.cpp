// Bakes every ZRKeyframeAnimSetDef under assets/data/keyframes/ into the meshes, clips and set that ZRKeyframeAnim
// plays.

#include <fmt/format.h>

#include <filesystem>
#include <fstream>

#include "engine/animation/ClipPlayer.h"
#include "engine/app/Engine.h"
#include "engine/data/ClassRegistry.h"
#include "engine/data/FieldReader.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshFile.h"
#include "engine/render/MeshRenderer.h"
#include "game/foundation/runtime/animation/ZRKeyframeAnimSet.h"

namespace {

class Baker {
public:
    Baker(const ZRKeyframeAnimSetDef& definition, std::filesystem::path folder)
        : m_definition(definition), m_folder(std::move(folder)) {}

    void Bake() {
        ZRKeyframeAnimSet set;
        for (const auto& bone : m_definition.BonesToTrack) set.TrackedBoneIDs.push_back(bone.ID);
        for (const ZRKeyframeAnimDef& movement : m_definition.AnimDefs) {
            if (!movement.Clip || movement.NumFrames < 2)
                return Log::Error(movement.ID + " needs a clip and two frames");
            set.ClipIDs.push_back(movement.ID);
            set.Clips.push_back(BakeClip(movement));
        }
        WriteAsset(m_definition.OutputAnimSet, set);
    }

private:
    std::shared_ptr<ZRKeyframeAnimClip> BakeClip(const ZRKeyframeAnimDef& movement) {
        const std::string path = m_definition.OutputAnimSet + "/" + movement.ID;
        const int count = movement.NumFrames;
        auto baked = std::make_shared<ZRKeyframeAnimClip>();
        baked->Duration = movement.Clip->length;
        baked->Looping = movement.Clip->wrap == WrapMode::Loop;
        baked->TrackedBones.resize(m_definition.BonesToTrack.size() * (count + 1));

        SceneObject& figure = m_definition.MeshTemplate->Copy();
        auto& player = figure.Add<ClipPlayer>();
        ClipState& state = player.AddClip(movement.Clip);
        state.enabled = true;
        state.wrap = WrapMode::Hold;
        // A loop blends from its last keyframe back to its first; any other clip must end on its last.
        const float keyframeSeconds = baked->Duration / (baked->Looping ? count : count - 1);
        for (int frame = 0; frame <= count; ++frame) {
            state.time = frame * keyframeSeconds;
            player.Sample();
            TrackBones(figure, frame, count, *baked);
            if (frame < count) baked->AddKeyframe(WriteMesh(fmt::format("{}_{}", path, frame), figure));
        }
        figure.DestroyNow();

        baked->FootstepFrames.resize(count);
        for (const ClipEvent& event : movement.Clip->events)
            if (event.operation == "Footstep")
                baked->FootstepFrames[Math::Clamp(Math::RoundToInt(event.time / keyframeSeconds), 0, count - 1)] = true;
        WriteAsset(path, *baked);
        Assets::Publish({.path = path}, baked);
        return baked;
    }

    void TrackBones(const SceneObject& figure, int frame, int count, ZRKeyframeAnimClip& baked) const {
        for (size_t i = 0; i < m_definition.BonesToTrack.size(); ++i) {
            const std::string& name = m_definition.BonesToTrack[i].NameInRig;
            const SceneObject* bone = figure.FindDescendant(name);
            if (!bone) return Log::Error(fmt::format("{} has no joint {}", figure.Name(), name));
            baked.TrackedBones[i * (count + 1) + frame] = {bone->Position(), bone->Rotation()};
        }
    }

    std::shared_ptr<Mesh> WriteMesh(const std::string& path, const SceneObject& figure) const {
        MeshData pose;
        for (const MeshRenderer* part : figure.GetAllBelow<MeshRenderer>(Hidden::Include))
            if (part->GetMesh()) pose.Append(part->GetMesh()->Data(), part->Object().LocalToWorld());
        Open(path + ".mesh") << MeshFile::Encode(pose);
        auto mesh = std::make_shared<Mesh>(std::move(pose));
        Assets::Publish({.path = path}, mesh);  // which gives it the path that the clip is written with
        return mesh;
    }

    template <class T>
    void WriteAsset(const std::string& path, const T& asset) const {
        pugi::xml_document document;
        WriteFields(document.append_child(ClassOf<T>().name.c_str()), &asset, ClassOf<T>());
        std::ofstream file = Open(path + ".asset");
        document.save(file);
    }

    std::ofstream Open(const std::string& name) const {
        const std::filesystem::path path = m_folder / name;
        std::filesystem::create_directories(path.parent_path());
        std::ofstream file;
        file.exceptions(std::ios::failbit | std::ios::badbit);
        file.open(path, std::ios::binary);
        return file;
    }

    const ZRKeyframeAnimSetDef& m_definition;
    std::filesystem::path m_folder;
};

}  // namespace

int main(int argc, char** argv) try {
    if (argc != 2) return Log::Error("usage: bake-keyframes OUTPUT-FOLDER"), 2;
    bool failed = false;
    const Subscription listening =
        Log::Listen([&](const Log::Entry& entry) { failed |= entry.level == Log::Level::Error; });

    ClassRegistry::Add<ZRKeyframeAnimSetDef>();
    const Engine engine;
    for (const std::string& path : Assets::List<DataAsset>("keyframes/")) {
        const auto definition = Assets::Load<ZRKeyframeAnimSetDef>(path);
        if (!definition || !definition->MeshTemplate) return Log::Error(path + " names no figure to bake"), 1;
        Baker(*definition, argv[1]).Bake();
    }
    return failed ? 1 : 0;
} catch (const std::exception& error) {
    Log::Error(fmt::format("cannot write to {}: {}", argv[1], error.what()));
    return 1;
}
