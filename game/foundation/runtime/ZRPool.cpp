/*
 * Keeps the free copies of a template in a queue and under an inactive holder object. Taking one
 * removes it from the front and moves it to the top level; returning it hides it and appends it at
 * the back. An empty queue makes a new copy on demand. Copies in use are not tracked here, so they
 * have to be handed back.
 */
#include "game/foundation/runtime/ZRPool.h"

#include <fmt/format.h>

#include "engine/scene/SceneObject.h"

namespace zr_pool {
// Children that come and go in play: the sources of its sounds, effects that it carries.
constexpr int kRoomForGuests = 4;

// A part that is hidden at first would otherwise make its list when it is first shown.
void MakeRoomForWatchers(SceneObject& object) {
    // Reserves for the whole tree while the copy is being made, so that the cost does not fall on
    // the moment it is shown.
    object.ReserveWatchers(object.Components().size());
    for (SceneObject* child : object.Children()) MakeRoomForWatchers(*child);
}
}  // namespace zr_pool

ZRPool::ZRPool(const SceneObject& source, SceneObject* managerRoot)
    : m_SourceTemplate(&source),
      m_PoolRoot(&SceneObject::Create(fmt::format("Pool [{}]", source.Name()), managerRoot)) {
    m_PoolRoot->SetActive(false);
}

void ZRPool::AddInstance(std::optional<Vec3> vPos) {
    SceneObject& instance =
        m_SourceTemplate->Copy(vPos ? CopyOptions{.position = vPos, .rotation = Quat()} : CopyOptions{});
    instance.ReserveChildren(instance.ChildCount() + zr_pool::kRoomForGuests);
    zr_pool::MakeRoomForWatchers(instance);
    instance.SetName(fmt::format("{} [Inst #{}]", m_SourceTemplate->Name(), m_iTotalInstantiated));
    instance.SetParent(m_PoolRoot, Keep::LocalPlace);
    instance.SetActive(false);
    m_Instances.emplace_back(&instance);
    ++m_iTotalInstantiated;
}

SceneObject& ZRPool::GetInstance(std::optional<Vec3> position) {
    // A Ref turns null when its object is destroyed, so dead entries at the front are dropped
    // before the queue is judged empty.
    while (!m_Instances.empty() && !m_Instances.front())
        m_Instances.erase(m_Instances.begin());  // gone with their scene
    if (m_Instances.empty()) AddInstance(position);
    SceneObject& instance = *m_Instances.front();
    m_Instances.erase(m_Instances.begin());
    instance.SetParent(nullptr, Keep::LocalPlace);
    instance.SetActive(true);
    return instance;
}

void ZRPool::ReturnInstance(SceneObject* instance) {
    // An instance already under the holder is free. Queuing it again would hand the same object to
    // two users.
    if (!instance || (m_PoolRoot && instance->Parent() == m_PoolRoot)) return;
    if (m_PoolRoot) instance->SetParent(m_PoolRoot, Keep::LocalPlace);
    // The parent is checked again after the move: an instance that did not end up under the holder
    // is destroyed rather than queued.
    if (!m_PoolRoot || instance->Parent() != m_PoolRoot) return instance->Destroy();
    instance->SetActive(false);
    m_Instances.emplace_back(instance);
}

void ZRPool::Clear() {
    for (const Ref<SceneObject>& instance : m_Instances)
        if (instance) instance->Destroy();
    m_Instances.clear();
    m_iTotalInstantiated = 0;
    m_SourceTemplate = nullptr;
    if (m_PoolRoot) m_PoolRoot->Destroy();
    m_PoolRoot = nullptr;
}
