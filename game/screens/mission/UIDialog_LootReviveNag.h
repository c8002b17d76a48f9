#pragma once

#include <functional>

#include "game/items/Forward.h"
#include "game/ui/dialogs/ZRUIDefaultDialog.h"

class LostLootDisplay;
class TextLabel;
class ZRUIDialogDefinition;

enum class ELootNagLocation { FailureScreen, PauseScreen };
enum class ELootNagFunction { Restart, Quit };

// Asks once more before crates are lost. The back key closes it and presses none of its buttons, of which the second
// may cost a revive.
class UIDialog_LootReviveNag final : public ZRUIDefaultDialog {
public:
    static void Describe(Fields<UIDialog_LootReviveNag>& f);

    struct Question {
        ELootNagLocation location;
        ELootNagFunction function;
        std::function<void()> goAhead;  // of the definition's first button
    };
    // Queues the listed dialog with that definition. False when nothing is at stake.
    static bool Ask(ZRUIDialogDefinition& definition, const ItemList& loot, Question question);

    void SetUp(ItemList loot, ELootNagLocation location, ELootNagFunction function);
    void UpdateMessage() override {}  // it has two, which SetUp writes

    void OnFrame(float dt) override;

private:
    Ref<TextLabel> m_textMessage1, m_textMessage2;
    Ref<LostLootDisplay> m_lostLootDisplay;

    ELootNagLocation m_location = ELootNagLocation::FailureScreen;
    ELootNagFunction m_function = ELootNagFunction::Restart;
};
