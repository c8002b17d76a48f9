#pragma once

#include <deque>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"

class ZRUIDefaultDialog;
class ZRUIDialogBase;
class ZRUIDialogBoxBackground;
class ZRUIDialogDefinition;

// Shows dialogs one at a time, in the order in which they were asked for, over a backdrop. It lives in the dialog
// scene; until that has loaded, questions are answered with "none" and requests are dropped.
class ZRUIDialogManager final : public Component {
public:
    enum class BackgroundMode { None, Solid, Blur };
    using Dialogs = std::vector<Ref<ZRUIDialogBase>>;
    using Definitions = std::vector<Ref<ZRUIDialogDefinition>>;

    static void Describe(Fields<ZRUIDialogManager>& f);
    static bool IsReady() { return s_instance != nullptr; }

    // A request for none takes its turn and shows nothing. The latest `mode` holds for all that wait.
    // `delay` is in real seconds, counted from its turn.
    static void QueueDialog(ZRUIDialogDefinition* request, BackgroundMode mode, float delay);
    static void QueueDialog(ZRUIDialogBase* dialog, BackgroundMode mode, float delay);

    // Takes it out of the queue, and closes it if it is shown. None of its buttons is pressed.
    static void Withdraw(const ZRUIDialogDefinition* request);
    static bool WithdrawUnlessOpen(const Component& dialogOrRequest);  // whether it was waiting

    // By the name of their object.
    static ZRUIDialogBase* GetListedDialog(std::string_view dialogName);
    template <class Dialog>
    static Dialog* GetListedDialog(std::string_view dialogName) {
        return dynamic_cast<Dialog*>(GetListedDialog(dialogName));
    }
    static ZRUIDialogDefinition* GetListedDialogDef(std::string_view dialogDefName);
    static ZRUIDefaultDialog* GetDefaultDialog();
    static void AddAdditionalDialogs(const Dialogs& dialogs, const Definitions& definitions);
    static void ClearAdditionalDialogs();

    static bool IsDialogActive();  // one is open, or its delay is running
    static bool IsDialogQueued();
    static bool IsDialogActiveOrQueued() { return IsDialogActive() || IsDialogQueued(); }
    static bool IsOpenOrQueued(const ZRUIDialogBase& dialog);
    static ZRUIDialogBase* GetActiveDialog();
    static int GetResult();  // of the last one that closed
    static void CloseCurrentDialogWrapper();
    void CloseCurrentDialog();

    // Holds the backdrop up without a dialog.
    static void StartModalOperation();
    static void EndModalOperation();
    static void SetBackgroundMaxAlpha(float maxAlpha);  // of the solid backdrop, until it has faded out

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    struct ZRUIDialogQueueEntry {
        bool AsksFor(const Component& dialogOrRequest) const;

        Ref<ZRUIDialogDefinition> m_definition;
        Ref<ZRUIDialogBase> m_dialog;
        float m_delay = 0;
    };

    static void Queue(const ZRUIDialogQueueEntry& entry, BackgroundMode mode);
    void AdvanceQueue();
    void OpenRequest(const ZRUIDialogQueueEntry& entry);
    void EndRunIfOver();
    ZRUIDialogBoxBackground* Backdrop() const;
    void FadeOutBackdrops(const ZRUIDialogBoxBackground* except = nullptr);

    static inline Ref<ZRUIDialogManager> s_instance;

    Ref<ZRUIDialogBoxBackground> m_backgroundBlur;
    Ref<ZRUIDialogBoxBackground> m_backgroundSolid;
    Ref<ZRUIDefaultDialog> m_defaultDialog;
    Dialogs m_externallyReferencedDialogs;
    Definitions m_externallyReferencedDialogDefs;

    Dialogs m_dynamicallyLoadedReferencedDialogs;
    Definitions m_dynamicallyLoadedReferencedDialogDefs;
    std::deque<ZRUIDialogQueueEntry> m_dialogQueue;
    std::optional<ZRUIDialogQueueEntry> m_delayedEntry;
    float m_delayTime = 0;
    std::optional<Ref<ZRUIDialogBase>> m_activeDialog;  // holds none when the dialog went with its scene
    bool m_inRun = false;                               // from a dialog's opening until none is left to show
    int m_result = -1;
    bool m_modalOperation = false;
    BackgroundMode m_mode = BackgroundMode::Blur;
};

// Lists the dialogs of another scene with the manager while it is enabled. Disabling one takes the entries of all
// off the lists, so the game has only one.
class ZRUIDialogManagerAdditional final : public Component {
public:
    static void Describe(Fields<ZRUIDialogManagerAdditional>& f);

    void CloseCurrentDialog() { ZRUIDialogManager::CloseCurrentDialogWrapper(); }

    void OnEnabled() override;
    void OnDisabled() override { ZRUIDialogManager::ClearAdditionalDialogs(); }

private:
    ZRUIDialogManager::Dialogs m_externallyReferencedDialogs;
    ZRUIDialogManager::Definitions m_externallyReferencedDialogDefs;
};
