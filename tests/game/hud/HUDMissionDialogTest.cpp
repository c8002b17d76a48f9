#include "game/hud/HUDMissionDialog.h"

#include "engine/assets/Assets.h"
#include "engine/audio/SoundSource.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/hud/HUDMissionDialogPopup.h"
#include "game/mission/host/LevelManager.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/audio/ZRAudioBank.h"
#include "game/presentation/audio/ZRMusic.h"
#include "game/shell/widgets/UICharacterPortraits.h"
#include "tests/support/HUDWorld.h"

namespace hud_dialog_test {

using enum EMissionDialogPositionTimeToLive;

class HUDMissionDialogTest : public testing::Test, protected HUDWorld {
protected:
    HUDMissionDialogTest() { Start({}); }

    static void Say(std::string_view speaker, std::string_view textID, EMissionDialogPositionTimeToLive duration) {
        const auto face = UICharacterPortraits::GetInstance().FindById(speaker)->m_portrait;
        HUDMissionDialog::GetInstance()->ShowDialog(EMissionDialogPosition::Left, face, textID, duration);
    }

    // With a voice of about a second, over music.
    void Speak(float seconds) {
        AddFile("data/audio/Story.asset", R"(<ZRAudioBank m_AudioBankName="Story"><m_Sounds>
            <item ID="STRHUD_VICTORY" Sounds="hud/Begin" SpatialBlend="0"/></m_Sounds></ZRAudioBank>)");
        ZRAudio::LoadAudioBank(Assets::Load<ZRAudioBank>("audio/Story"));
        Popup().Show({.portrait = nullptr, .textID = "STRHUD_VICTORY", .duration = seconds, .audioBank = "Story"});
    }

    float PlayMusic() {
        ZRMusic::GetInstance()->PlayMusic("Fight");
        Play(2);
        return MusicVolume();
    }

    static float MusicVolume() { return ZRMusic::GetInstance()->GetCurrentVolume(); }
    HUDMissionDialogPopup& Popup() const { return Get<HUDMissionDialogPopup>("Radio/Left"); }
    const TextLabel& Words() const { return Get<TextLabel>("Left/Card/Text"); }
    Color Tint() const { return Get<Image>("Left/Card/Portrait/Frame").GetColor(); }
};

TEST_F(HUDMissionDialogTest, AMessageIsTypedOutUnderItsSpeakersNameAndLeavesInTime) {
    Say("Marshal", "STRHUD_HINT_OTHER_WEAPONS", Short);
    ASSERT_TRUE(PlayUntil([&] { return Popup().IsWaiting(); }, 0.5f));
    Play(0.25f);
    EXPECT_NEAR(Words().VisibleCharacters(), Words().CharacterCount() / 2, 2);
    EXPECT_TRUE(Reads("Marshal"));
    EXPECT_GT(Tint().b, Tint().r);
    Play(1.6f);
    EXPECT_EQ(Words().VisibleCharacters(), Words().CharacterCount());
    Play(0.4f);
    EXPECT_FALSE(Shows("Radio/Left"));
}

TEST_F(HUDMissionDialogTest, AnEnemyCutsInWithoutANewEntranceAndStaysUntilCleared) {
    Say("Scout", "STRHUD_CHECKPOINT", Short);
    Play(1.5f);
    Say("Warlord", "STRHUD_DEFEAT", None);
    EXPECT_TRUE(Popup().IsWaiting());
    EXPECT_EQ(Words().VisibleCharacters(), 0);
    EXPECT_GT(Tint().r, Tint().b);
    Do("step 1 \n expect sound UI_Terminal \n wait 10 \n expect text DEFEAT");
    Hud().ClearDialogPopups();
    Play(0.3f);
    EXPECT_TRUE(Popup().IsIdle());
}

TEST_F(HUDMissionDialogTest, NobodySpeaksToAFallenKnight) {
    Do("fell the knight \n step 1");
    Say("Scout", "STRHUD_CHECKPOINT", Short);
    EXPECT_TRUE(Popup().IsIdle());
}

TEST_F(HUDMissionDialogTest, NobodySpeaksOnceAGoalIsLost) {
    Level().ObjectiveFailed("STRHUD_DEFEAT");
    Say("Scout", "STRHUD_CHECKPOINT", Short);
    EXPECT_TRUE(Popup().IsIdle());
}

TEST_F(HUDMissionDialogTest, AVoiceHoldsTheMusicDownUntilItEndsOrThePopupIsReset) {
    GameData::GetInstance().GetSettings().VOVolume = 1;
    const float usual = PlayMusic();
    ASSERT_GT(usual, 0);
    for (const bool reset : {false, true}) {
        Speak(8);
        Play(0.9f);
        EXPECT_NEAR(MusicVolume(), 0.2f * usual, 0.02f);
        if (reset) Popup().Reset();
        Play(4);
        EXPECT_NEAR(MusicVolume(), usual, 0.02f) << reset;
        PlayUntil([&] { return Popup().IsIdle(); });
    }
}

TEST_F(HUDMissionDialogTest, WordsWithoutAVoiceLeaveTheMusicAsLowAsADuelHasIt) {
    const float usual = PlayMusic();
    Say("Scout", "STRHUD_CHECKPOINT", Short);
    ZRMusic::GetInstance()->DecreaseVolume(0.5f * ZRMusic::GetInstance()->GetStoredVolume(), 1);
    Play(4);
    EXPECT_TRUE(Popup().IsIdle());
    EXPECT_NEAR(MusicVolume(), 0.5f * usual, 0.02f);
}

TEST_F(HUDMissionDialogTest, WithVoicesTurnedOffTheRadioOnlyBlips) {
    GameData::GetInstance().GetSettings().VOVolume = 0;
    Speak(2);
    Do("wait sound UI_Terminal within 0.5");
    EXPECT_EQ(Popup().Object().Get<SoundSource>(), nullptr);
}

}  // namespace hud_dialog_test
