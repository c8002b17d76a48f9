#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/EnumNames.h"
#include "game/ui/dialogs/ZRUIDefaultDialog.h"

class DeviceKeyboard;
class TextLabel;

// Starts a patrol or an event from a typed seed, so that a level that somebody was dealt can be played again.
class UIDialog_DEVSeededPatrolTest final : public ZRUIDefaultDialog {
public:
    enum class EPatrolEnv { RS, HB, HH, DM, FD };
    friend ENUM_NAMES(EPatrolEnv, RS, HB, HH, DM, FD);
    enum class EPatrolMode { Normal, PeriodicChallenge, Max };
    friend ENUM_NAMES(EPatrolMode, Normal, PeriodicChallenge);

    static void Describe(Fields<UIDialog_DEVSeededPatrolTest>& f);
    static std::string GetPatrolLevelName(EPatrolEnv env);

    using ZRUIDefaultDialog::Open;
    void Open() override;  // only for a developer

    void OpenTextEntry(std::string_view field);  // "seed", or else the event's id
    void SwitchPatrolEnv();
    void SwitchBetweenPatrolModes();
    void DecreaseProgressionLevel() { SetProgressionLevel(m_selectedProgressionLevel - 1); }
    void IncreaseProgressionLevel() { SetProgressionLevel(m_selectedProgressionLevel + 1); }
    void StartSeededPatrolBtnPressed();

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    void SetProgressionLevel(int position);
    void ShowChoices();
    void StartPatrol(int seed) const;
    void StartEvent(int seed) const;

    EPatrolEnv m_selectedPatrolEnv = EPatrolEnv::RS;
    Ref<TextLabel> m_patrolEnvText, m_SeedDisplayText, m_PeriodicChallengeIDDisplayText, m_ProgressionLevelText;
    int m_selectedProgressionLevel = 1;  // a position in the campaign
    Ref<TextLabel> m_patrolModeBtnText;
    EPatrolMode m_ePatrolMode = EPatrolMode::Normal;
    std::vector<Ref<SceneObject>> m_normalPatrolVisibleItems, m_PeriodicChallengeVisibleItems;

    Ref<DeviceKeyboard> m_kb;
    bool m_editingSeed = false;
};
