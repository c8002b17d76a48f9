#pragma once

#include <string_view>

#include "game/ui/dialogs/ZRUIDialogBase.h"

class Image;
class TextLabel;
class UINavButton;

// The name, level and progress of one saved game.
class UISaveConflictLevelDisplay final : public Component {
public:
    static void Describe(Fields<UISaveConflictLevelDisplay>& f);

    void Setup(std::string_view name, int level, int xpWithinLevel);

private:
    Ref<TextLabel> m_levelText;
    Ref<TextLabel> m_nameText;
    Ref<Image> m_xpBar;
};

// Shows the cloud's saved game beside the device's, lights the one that is further ahead, and takes the choice.
class UIDialog_SaveConflict final : public ZRUIDialogBase {
public:
    static void Describe(Fields<UIDialog_SaveConflict>& f);

    using ZRUIDialogBase::Open;
    void Open() override;
    void TakeCloudSave();
    void TakeLocalSave();

private:
    Ref<UISaveConflictLevelDisplay> m_cloudSaveLevelDisplay;
    Ref<TextLabel> m_cloudSaveTimeStamp, m_cloudSaveDevice, m_cloudSaveCurrencies;
    Ref<UISaveConflictLevelDisplay> m_localSaveLevelDisplay;
    Ref<TextLabel> m_localSaveTimeStamp, m_localSaveDevice, m_localSaveCurrencies;
    Ref<SceneObject> m_localSaveInfo;
    Ref<SceneObject> m_localSaveNone;  // in its place, before the prologue is done
    Ref<UINavButton> m_useCloudButton, m_useLocalButton;
};

// What the buttons of the confirmations are bound to: the cloud-save manager lives in another scene.
class CloudSaveActions final : public Component {
public:
    static void Describe(Fields<CloudSaveActions>& f);

    void OnConfirmCloud();
    void OnConfirmLocal();
    void OnCancelChoice();
    void KeepCurrentCloudSave();
    void OnConfirmCloudConflict();
};
