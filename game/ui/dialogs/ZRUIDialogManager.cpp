/*
 * Keeps a queue of dialog requests and shows them one by one. The static calls work on the
 * instance that OnCreated records, and a request goes from QueueDialog through Queue into
 * m_dialogQueue. OnFrame takes one request at a time: a delayed one waits in m_delayedEntry first,
 * then OpenRequest puts its dialog into m_activeDialog and sees to the backdrops. Once that dialog
 * is no longer open its result is kept, and the next request is taken on a later frame. When
 * nothing is left, EndRunIfOver fades out the backdrops and ends the intervention.
 */
#include "game/ui/dialogs/ZRUIDialogManager.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "engine/data/Fields.h"
#include "engine/scene/Scenes.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/liveops/guidance/ZRInterventionSystem.h"
#include "game/ui/dialogs/ListedByName.h"
#include "game/ui/dialogs/ZRUIDefaultDialog.h"
#include "game/ui/dialogs/ZRUIDialogBoxBackground.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"

void ZRUIDialogManager::Describe(Fields<ZRUIDialogManager>& f) {
    f.Base<Component>();
    FIELD(m_backgroundBlur);
    FIELD(m_backgroundSolid);
    FIELD(m_defaultDialog);
    FIELD(m_externallyReferencedDialogs);
    FIELD(m_externallyReferencedDialogDefs);
    OPERATION(CloseCurrentDialog);
}

void ZRUIDialogManager::OnCreated() {
    Log::Info("Awaken ZRUIDialogManager");
    if (s_instance) return;
    // This must be set before the loop, because AddAdditionalDialogs does nothing without an
    // instance. A second manager returns above and stays idle, as OnFrame tests for the same
    // instance.
    s_instance = this;
    // Scenes arrive in any order.
    for (auto* additional : Scenes::FindAll<ZRUIDialogManagerAdditional>())
        if (additional->IsRunning()) additional->OnEnabled();
}

// Compares by identity, so one test serves for a dialog and for a definition. A dialog isn't
// matched through a definition that would be shown in it.
bool ZRUIDialogManager::ZRUIDialogQueueEntry::AsksFor(const Component& dialogOrRequest) const {
    return m_dialog.Get() == &dialogOrRequest || m_definition.Get() == &dialogOrRequest;
}

void ZRUIDialogManager::QueueDialog(ZRUIDialogDefinition* request, BackgroundMode mode, float delay) {
    // The default dialog is written into the definition itself, so OpenRequest need not choose
    // one.
    if (request && !request->GetDialog()) request->SetDialog(GetDefaultDialog());
    Queue({.m_definition = request, .m_dialog = nullptr, .m_delay = delay}, mode);
}

void ZRUIDialogManager::QueueDialog(ZRUIDialogBase* dialog, BackgroundMode mode, float delay) {
    Queue({.m_definition = nullptr, .m_dialog = dialog, .m_delay = delay}, mode);
}

void ZRUIDialogManager::Queue(const ZRUIDialogQueueEntry& entry, BackgroundMode mode) {
    if (!s_instance) return Log::Warning("A dialog was asked for before the dialog scene had loaded");
    s_instance->m_dialogQueue.push_back(entry);
    s_instance->m_mode = mode;
}

void ZRUIDialogManager::Withdraw(const ZRUIDialogDefinition* request) {
    if (!s_instance || !request) return;
    const auto asksForIt = [&](const ZRUIDialogQueueEntry& entry) { return entry.AsksFor(*request); };
    std::erase_if(s_instance->m_dialogQueue, asksForIt);
    // The waiting entry is emptied, not removed: its delay runs out, OpenRequest finds no dialog,
    // and the queue moves on. Until then IsDialogActive stays true.
    if (s_instance->m_delayedEntry && asksForIt(*s_instance->m_delayedEntry))
        s_instance->m_delayedEntry->m_definition = nullptr;
    // The active dialog comes as its base type, and the definition is asked of a
    // ZRUIDefaultDialog. The cast also gives null when no dialog is active.
    auto* shown = dynamic_cast<ZRUIDefaultDialog*>(GetActiveDialog());
    if (shown && shown->GetDefinition() == request) shown->Close();
}

// Unlike Withdraw, this drops the delayed entry at once, so the next request need not wait for its
// delay. An open dialog is in neither place and is left alone.
bool ZRUIDialogManager::WithdrawUnlessOpen(const Component& dialogOrRequest) {
    if (!s_instance) return false;
    const auto asksForIt = [&](const ZRUIDialogQueueEntry& entry) { return entry.AsksFor(dialogOrRequest); };
    const bool wasNext = s_instance->m_delayedEntry && asksForIt(*s_instance->m_delayedEntry);
    if (wasNext) s_instance->m_delayedEntry.reset();
    // The erasure stands first because || would skip it if wasNext were tested first and true.
    return std::erase_if(s_instance->m_dialogQueue, asksForIt) > 0 || wasNext;
}

ZRUIDialogBase* ZRUIDialogManager::GetListedDialog(std::string_view dialogName) {
    if (!s_instance) return nullptr;
    // The manager's own list comes first, so its dialog wins over one of the same name from
    // another scene.
    ZRUIDialogBase* own = ListedByName(s_instance->m_externallyReferencedDialogs, dialogName);
    return own ? own : ListedByName(s_instance->m_dynamicallyLoadedReferencedDialogs, dialogName);
}

ZRUIDialogDefinition* ZRUIDialogManager::GetListedDialogDef(std::string_view dialogDefName) {
    if (!s_instance) return nullptr;
    ZRUIDialogDefinition* own = ListedByName(s_instance->m_externallyReferencedDialogDefs, dialogDefName);
    return own ? own : ListedByName(s_instance->m_dynamicallyLoadedReferencedDialogDefs, dialogDefName);
}

ZRUIDefaultDialog* ZRUIDialogManager::GetDefaultDialog() {
    return s_instance ? s_instance->m_defaultDialog.Get() : nullptr;
}

void ZRUIDialogManager::AddAdditionalDialogs(const Dialogs& dialogs, const Definitions& definitions) {
    if (!s_instance) return;
    std::ranges::copy(dialogs, std::back_inserter(s_instance->m_dynamicallyLoadedReferencedDialogs));
    std::ranges::copy(definitions, std::back_inserter(s_instance->m_dynamicallyLoadedReferencedDialogDefs));
}

void ZRUIDialogManager::ClearAdditionalDialogs() {
    if (!s_instance) return;
    s_instance->m_dynamicallyLoadedReferencedDialogs.clear();
    s_instance->m_dynamicallyLoadedReferencedDialogDefs.clear();
}

bool ZRUIDialogManager::IsDialogActive() {
    const ZRUIDialogBase* active = GetActiveDialog();
    // During a delay m_activeDialog is still empty, so the waiting entry has to be tested as well.
    return (active && active->IsOpen()) || (s_instance && s_instance->m_delayedEntry);
}

bool ZRUIDialogManager::IsDialogQueued() { return s_instance && !s_instance->m_dialogQueue.empty(); }

bool ZRUIDialogManager::IsOpenOrQueued(const ZRUIDialogBase& dialog) {
    if (dialog.IsOpen()) return true;
    if (!s_instance) return false;
    const auto asksForIt = [&](const ZRUIDialogQueueEntry& entry) { return entry.AsksFor(dialog); };
    return std::ranges::any_of(s_instance->m_dialogQueue, asksForIt) ||
           (s_instance->m_delayedEntry && asksForIt(*s_instance->m_delayedEntry));
}

ZRUIDialogBase* ZRUIDialogManager::GetActiveDialog() {
    // Null has two causes here: no dialog is being shown, or the one that was has gone.
    return s_instance && s_instance->m_activeDialog ? s_instance->m_activeDialog->Get() : nullptr;
}

int ZRUIDialogManager::GetResult() { return s_instance ? s_instance->m_result : ZRUIDialogBase::kNoResult; }

void ZRUIDialogManager::CloseCurrentDialogWrapper() {
    if (s_instance) s_instance->CloseCurrentDialog();
}

void ZRUIDialogManager::CloseCurrentDialog() {
    // Only the dialog is closed. The queue is left as it is, and OnFrame picks up the result.
    if (ZRUIDialogBase* active = m_activeDialog.value_or(nullptr)) active->Close();
}

void ZRUIDialogManager::StartModalOperation() {
    if (!s_instance) return;
    // This is a flag and not a count, so one EndModalOperation ends any number of starts. While it
    // is set, OpenRequest and EndRunIfOver leave the backdrops alone.
    s_instance->m_modalOperation = true;
    if (auto* backdrop = s_instance->Backdrop()) backdrop->FadeIn();
}

void ZRUIDialogManager::EndModalOperation() {
    if (!s_instance) return;
    s_instance->m_modalOperation = false;
    // With requests still waiting, the backdrop stays up for them.
    if (!IsDialogQueued()) s_instance->FadeOutBackdrops();
}

void ZRUIDialogManager::SetBackgroundMaxAlpha(float maxAlpha) {
    if (s_instance && s_instance->m_backgroundSolid) s_instance->m_backgroundSolid->SetMaxAlpha(maxAlpha);
}

void ZRUIDialogManager::OnFrame(float) {
    if (s_instance != this) return;
    if (!m_activeDialog) AdvanceQueue();
    if (m_activeDialog) {
        // The optional says whether a dialog was opened, the reference whether it still exists.
        // One that went with its scene counts as closed without a result, so the queue can't get
        // stuck on it.
        const ZRUIDialogBase* dialog = *m_activeDialog;
        if (dialog && dialog->IsOpen()) return;
        m_result = dialog ? dialog->GetResult() : ZRUIDialogBase::kNoResult;
        m_activeDialog.reset();
    }
    // Reached when no dialog is open, also in the frame in which one was found closed. If more
    // requests wait, the run goes on and the backdrop doesn't flicker between them.
    EndRunIfOver();
}

void ZRUIDialogManager::AdvanceQueue() {
    if (m_delayedEntry) {
        m_delayTime += RealTime::deltaTime();
        // The entry is taken out before it opens, so code that runs from Open no longer sees a
        // delay. The comparison is strict: with a delay of 0.5 and frames of 0.25 seconds, it
        // opens on the third frame, at 0.75.
        if (m_delayTime > m_delayedEntry->m_delay) OpenRequest(*std::exchange(m_delayedEntry, std::nullopt));
        return;
    }
    if (m_dialogQueue.empty()) return;
    // A copy, since pop_front destroys the element.
    const ZRUIDialogQueueEntry entry = m_dialogQueue.front();
    m_dialogQueue.pop_front();
    if (entry.m_delay <= 0) return OpenRequest(entry);
    m_delayedEntry = entry;
    m_delayTime = 0;
    // The backdrop disappears for the length of the delay; OpenRequest fades it in again.
    if (auto* backdrop = Backdrop()) backdrop->ZeroAlpha();
}

void ZRUIDialogManager::OpenRequest(const ZRUIDialogQueueEntry& entry) {
    ZRUIDialogBase* dialog = entry.m_definition ? entry.m_definition->GetDialog() : entry.m_dialog.Get();
    if (!dialog) return;
    // Set before Open, so that code called from there already finds this dialog through
    // GetActiveDialog.
    m_activeDialog = dialog;
    m_inRun = true;
    if (entry.m_definition)
        dialog->Open(*entry.m_definition);
    else
        dialog->Open();
    if (m_modalOperation) return;
    if (auto* backdrop = Backdrop()) backdrop->FadeIn();
    // If the mode changed from blur to solid, the blur left by the previous dialog goes while the
    // solid one comes. With BackgroundMode::None nothing is excepted, and both go.
    FadeOutBackdrops(Backdrop());
}

// A run also ends with a request that shows nothing.
void ZRUIDialogManager::EndRunIfOver() {
    if (!m_inRun || m_delayedEntry || !m_dialogQueue.empty()) return;
    // Cleared first, so the steps below happen once for each run and not on every idle frame.
    m_inRun = false;
    if (!m_modalOperation) FadeOutBackdrops();
    ZRInterventionSystem::EndIntervention();
}

ZRUIDialogBoxBackground* ZRUIDialogManager::Backdrop() const {
    switch (m_mode) {
    case BackgroundMode::None: break;
    case BackgroundMode::Solid: return m_backgroundSolid;
    case BackgroundMode::Blur: return m_backgroundBlur;
    }
    return nullptr;
}

// Whichever is up: the mode may have changed since it faded in.
void ZRUIDialogManager::FadeOutBackdrops(const ZRUIDialogBoxBackground* except) {
    for (ZRUIDialogBoxBackground* backdrop : {m_backgroundBlur, m_backgroundSolid}) {
        if (!backdrop || backdrop == except) continue;
        if (backdrop->IsVisible()) {
            backdrop->FadeOut();
        } else if (backdrop->IsFading()) {
            // A fade may have been started, or cut short by ZeroAlpha, while nothing is visible.
            // Without the reset it could still bring the backdrop up.
            backdrop->Reset();
        }
    }
}

void ZRUIDialogManagerAdditional::Describe(Fields<ZRUIDialogManagerAdditional>& f) {
    f.Base<Component>();
    FIELD(m_externallyReferencedDialogs);
    FIELD(m_externallyReferencedDialogDefs);
    OPERATION(CloseCurrentDialog);
}

// ZRUIDialogManager::OnCreated calls this again for components that were enabled before it
// existed. Their first call added nothing, so the entries aren't doubled.
void ZRUIDialogManagerAdditional::OnEnabled() {
    ZRUIDialogManager::AddAdditionalDialogs(m_externallyReferencedDialogs, m_externallyReferencedDialogDefs);
}
