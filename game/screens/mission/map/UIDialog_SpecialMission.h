#pragma once

#include "game/ui/dialogs/ZRUIDefaultDialog.h"

class GameDataChallenge;
class RawImage;
class TextLabel;
class UIRewardView;

// Introduces a special mission before it starts, with the prize that can be won there once.
class UIDialog_SpecialMission final : public ZRUIDefaultDialog {
public:
    static void Describe(Fields<UIDialog_SpecialMission>& f);

    void SetUp(const GameDataChallenge& challenge);
    void Offer(const GameDataChallenge& challenge, ZRUIDialogDefinition& definition);
    void UpdateMessage() override {}  // the mission's own text stands in its place

private:
    Ref<TextLabel> m_missionTitle, m_missionDescription;
    Ref<RawImage> m_missionPic;
    Ref<UIRewardView> m_rewardView;
    Ref<SceneObject> m_rewardAvailableGroup, m_rewardUnavailableGroup;
};
