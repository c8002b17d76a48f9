/*
 * Feeds queued toasts to the screen one after another. QueueEntry hands a request to the recorded
 * instance, and OnFrame opens the next one when no toast is active and MayOpenToast agrees. The
 * toast counts its own time and hides itself; the manager just watches HasExpired to free the
 * place for the next.
 */
#include "game/ui/dialogs/ZRUINotificationManager.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"
#include "game/mission/host/Game.h"
#include "game/shell/Global.h"
#include "game/shell/boot/LoadingScreen.h"
#include "game/ui/dialogs/ListedByName.h"

void ZRUINotificationManager::Describe(Fields<ZRUINotificationManager>& f) {
    f.Base<Component>();
    FIELD(m_externallyReferencedNotifications);
}

void ZRUINotificationManager::OnCreated() {
    Log::Info("Awaken ZRUINotificationManager");
    if (!s_instance) s_instance = this;
    // Painted later, they would make the first toast stutter as it slides in.
    for (const Image* image : Object().Root().GetAllBelow<Image>(Hidden::Include))
        if (const std::shared_ptr<Sprite>& sprite = image->GetSprite()) sprite->GetTexture();
}

ZRUINotification* ZRUINotificationManager::GetListedNotification(std::string_view notificationName) {
    return s_instance ? ListedByName(s_instance->m_externallyReferencedNotifications, notificationName) : nullptr;
}

void ZRUINotificationManager::QueueEntry(std::unique_ptr<ZRUINotificationData> entry) {
    // The entry is owned by this call, so it is destroyed on return and isn't kept for later.
    if (!s_instance) return Log::Warning("A toast was raised before the notification scene had loaded");
    s_instance->m_notificationQueue.push_back(std::move(entry));
}

// It would cover a mission's rings, which must be tapped, or the title of the loading screen, which does not stay.
// Fades lead there and back.
bool ZRUINotificationManager::MayOpenToast() {
    const Game* mission = Game::GetInstance();
    const bool isPlayed = mission && mission->GetState() != Game::EState::Results;
    return !isPlayed && !Global::IsScreenFadeActive() && !Global::IsScreenFadedOut() && !LoadingScreen::GetInstance();
}

bool ZRUINotificationManager::IsNotificationActive() {
    const ZRUINotification* active = GetActiveNotification();
    return active && active->IsOpen();
}

ZRUINotification* ZRUINotificationManager::GetActiveNotification() {
    return s_instance ? s_instance->m_activeNotification.Get() : nullptr;
}

// The toast on screen isn't counted, as its entry has already left the queue.
int ZRUINotificationManager::GetQueuedNotificationCount() {
    return s_instance ? static_cast<int>(s_instance->m_notificationQueue.size()) : 0;
}

void ZRUINotificationManager::OnFrame(float) {
    if (!m_activeNotification && !m_notificationQueue.empty() && MayOpenToast()) {
        // Moved out before pop_front destroys the slot; the request then lives until the end of
        // this block.
        const auto entry = std::move(m_notificationQueue.front());
        m_notificationQueue.pop_front();
        m_activeNotification = entry->GetNotification();
        // A request whose toast is gone is used up without showing anything, and the next one gets
        // its turn on the next frame.
        if (m_activeNotification) {
            m_activeNotification->Open();
            entry->SetUpNotification();
        }
    }
    // The timer keeps its value after the toast has hidden itself, so this works whichever of the
    // two OnFrame calls runs first.
    if (m_activeNotification && m_activeNotification->HasExpired()) m_activeNotification = nullptr;
}
