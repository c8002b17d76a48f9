/*
 * Drives the shell's widgets in a running game and checks the text, geometry, sound and visibility
 * they end up with. AtHome plays the session to a settled Home screen before a test body starts,
 * so a test can change the profile or load a small scene snippet, let time pass and read the
 * result. Registries skips that trip, because its tests just query icon, portrait and art tables.
 * Timing is part of what is checked: world.Step advances by frames, world.Play by seconds, and
 * PlayLines runs scripted taps and waits between them.
 */
#include <fmt/format.h>

#include "engine/assets/Assets.h"
#include "engine/audio/SoundSource.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/RawImage.h"
#include "engine/canvas/Sprite.h"
#include "engine/canvas/UIRect.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/data/ZRXmlResources.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/records/CodexData.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/hud/HUDMissionDialogPopup.h"
#include "game/hud/TutorialBackgroundWithHole.h"
#include "game/hud/tutorials/TutorialCallOut.h"
#include "game/liveops/guidance/NewsData.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/audio/ZRMusic.h"
#include "game/services/platform/ZRFacebook.h"
#include "game/services/simulated/SimulatedServices.h"
#include "game/shell/dialogs/UIDialog_StoryPopup.h"
#include "game/shell/dialogs/UIToasts.h"
#include "game/shell/frontend/UICodexEntry.h"
#include "game/shell/frontend/UIScreen_Settings.h"
#include "game/shell/widgets/CommentEntry.h"
#include "game/shell/widgets/DeviceKeyboard.h"
#include "game/shell/widgets/UIButtonBars.h"
#include "game/shell/widgets/UIChapterArt.h"
#include "game/shell/widgets/UICharacterPortraits.h"
#include "game/shell/widgets/UICurrencyBar.h"
#include "game/shell/widgets/UICurrencySpew.h"
#include "game/shell/widgets/UIEventIcons.h"
#include "game/shell/widgets/UIIcons.h"
#include "game/shell/widgets/UIPlayerLevelDisplay.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "tests/support/ItemWorld.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestGame.h"

namespace {

// GoogleTest builds a new fixture for each test, so no balance, lock or open dialog is handed on
// through it. The last wait lets Home settle before a test starts to count frames.
struct AtHome : TestGame {
    AtHome() { PlayLines("set player past \n scene FrontEnd \n wait screen Home \n wait 1"); }

    static UICurrencyBar& Bar() { return *UICurrencyBar::GetInstance(); }
    // The result is dereferenced unchecked, so the path has to lead to an object with a label.
    const TextLabel& Label(std::string_view path) const { return *world.Find(path).GetBelow<TextLabel>(); }
    // Compares against the game's own formatting, so the tests don't depend on how a number such
    // as 100010 is grouped.
    bool ShowsOre(int amount) const {
        return Label("Purse/Ore").Text() == GameText::GetCurrencyString(ECurrencyType::Soft, amount);
    }
    UIDialog_StoryPopup& Story() const { return world.Get<UIDialog_StoryPopup>("UIDialog_StoryPopup"); }
    // The two lists run in parallel: the speaker at an index says the text at that index. The
    // layout has two places, so entries 0 and 1 make the first page and entries 2 and 3 the
    // second.
    void Tell(std::vector<std::string> speakers, std::vector<std::string> texts) const {
        InterventionPopup popup;
        // The scene has to be emplaced before the lines below can reach into it with the arrow.
        popup.CustomScene.emplace().Layout = "TwoCharacter";
        popup.CustomScene->Images = std::move(speakers);
        popup.CustomScene->Strings = std::move(texts);
        Story().SetUp(popup);
        ZRUIDialogManager::QueueDialog(&Story(), ZRUIDialogManager::BackgroundMode::Solid, 0);
    }
};

TEST_F(AtHome, ABalanceCountsToItsValue) {
    Profile().AddCurrency(10, ECurrencyType::Soft);
    // Ten ore are counted at two a frame, so five steps show 2, 4, 6, 8 and 10. The repeated 10
    // checks that the count then stops instead of running past the balance.
    for (const int shown : {2, 4, 6, 8, 10, 10}) {
        world.Step();
        EXPECT_TRUE(ShowsOre(shown)) << shown;
    }
    Profile().AddCurrency(100'000, ECurrencyType::Soft);
    // At two a frame 100,000 ore would take 50,000 frames. Arriving within two seconds therefore
    // needs a step that grows with the amount.
    EXPECT_TRUE(world.PlayUntil([&] { return ShowsOre(100'010); }, 2));
}

TEST_F(AtHome, WargearThatIsBoughtHereIsCountedAtOnce) {
    Reach("RS02");
    const SceneObject& badge = world.Find("ToWargear/Notifier/Badge");
    // Letting the badge settle as hidden first means that its later appearance can be put down to
    // the new shield.
    world.Step(2);
    EXPECT_FALSE(badge.IsActiveInHierarchy());
    Hub().GetInventory().AddItem(MakeItem(ItemSubType::Shield, 20));
    world.Step(2);
    EXPECT_TRUE(badge.IsActiveInHierarchy());
}

TEST_F(AtHome, ALockedBalanceIsRevealedUpToWhatThePlayerHas) {
    // The third flag holds back experience, as the level test below uses it; the first two hold
    // back balances.
    Bar().LockDisplay(true, true, false);
    Profile().AddCurrency(500, ECurrencyType::Soft);
    for (const int shown : {0, 200, 400, 500}) {
        world.Play(1);
        EXPECT_TRUE(ShowsOre(shown)) << shown;
        // The check comes before the reveal, so the passes see 0, 200, 400 and 500. The third
        // reveal is capped by the balance instead of showing 600, and the fourth has nothing left
        // to add.
        Bar().RevealCurrency(ECurrencyType::Soft, 200);
    }

    // Pushing saves the present lock, LockDisplay then opens the display, and the first pop brings
    // the saved lock back. The surplus pop finds nothing saved and must leave that lock standing.
    Bar().PushLockedState();
    Bar().LockDisplay(false, false, false);
    Bar().PopLockedState();
    Bar().PopLockedState();  // one too many
    Profile().AddCurrency(1, ECurrencyType::Soft);
    world.Play(1);
    // The player now owns 501. Still seeing 500 shows that the lock is back and that the surplus
    // of the last reveal doesn't let the new ore through.
    EXPECT_TRUE(ShowsOre(500));
}

TEST_F(AtHome, SpewedIconsLandOnTheirBalanceAndAreGone) {
    UICurrencySpew::GetInstance()->Spew(ECurrencyType::Hard, world.Find("ToCampaignMap"), {}, false, 1);
    // With a single icon the finishing sound comes within a tenth of a second, while the icon is
    // still in flight and can be looked up.
    PlayLines("wait sound UI_Spew_Finish within 0.1");
    SceneObject& icon = Scenes::Find<UICurrencySpewInstance>()->Object();
    Vec2 last;
    EXPECT_TRUE(world.PlayUntil(
        [&] {
            // The position is noted only while the icon is active, so after the flight it holds
            // the last place where the icon was visible, which has to lie inside the gold display.
            if (icon.IsActiveInHierarchy()) last = UIRect::Of(icon).ScreenRect().Center();
            return !icon.IsActiveInHierarchy();
        },
        1.1f));
    EXPECT_TRUE(UIRect::Of(world.Find("Purse/Gold")).ScreenRect().Contains(last));

    UICurrencySpew::GetInstance()->Spew(ECurrencyType::Soft, world.Find("ToCampaignMap"), {}, false, 12);
    PlayLines("wait sound UI_Spew_Soft within 0.1 \n wait 2");
    EXPECT_FALSE(Scenes::Find<UICurrencySpewInstance>());
}

// Experience for level 3 plus 5 points arrives while the display is locked. Unlocking must then
// play the climb through level 2 instead of jumping to the end.
TEST_F(AtHome, ExperienceGainedUnderALockIsPlayedThroughEveryLevel) {
    Bar().LockDisplay(false, false, true);
    Profile().AddXPAndCheckForLevelUp(GameDataPlayer::CalcCumulativeXP(3, 5));
    world.Play(1);
    std::string levels = Label("Plate/Level").Text();
    Bar().LockDisplay(false, false, false);
    for (int frame = 0; frame < 70; ++frame) {
        world.Step();
        // Appends the label only when it differs from what was noted last, so frames without a
        // change add nothing. The record grows from 1 to 12 to 123; a skipped level would leave
        // 13.
        if (!levels.ends_with(Label("Plate/Level").Text())) levels += Label("Plate/Level").Text();
    }
    EXPECT_EQ(levels, "123");
    // The bar has to come to rest at the fill for the 5 points left over within level 3, not at a
    // full or empty track.
    EXPECT_FLOAT_EQ(world.Get<Image>("Track/Bar").FillAmount(), UIPlayerLevelDisplay::BarFill(3, 5));
}

TEST_F(AtHome, NamesAreNoMarkUp) {
    // The name holds both a tag and a format placeholder. It has to reach the screen character for
    // character, on the home screen as well as inside a story's text.
    Profile().SetKnightName("<b>{0}");
    PlayLines("wait text \"<b>{0}\" within 0.1");
    UIDialog_StoryPopup::ThrowFakeStoryPopup("STRDLG_REPAIR_WHOLE", "corwen");
    PlayLines("wait dialog \n wait 1");
    EXPECT_NE(Label("First/Card/Box/Text").ShownText().find("<b>{0}"), std::string::npos);

    PlayLines("raise toast UIScoreBeatNotification \n wait toast");
    // The friend's name carries the placeholder {1}, which would pull in another argument if the
    // finished text were formatted a second time.
    world.Get<UIScoreBeatNotification>("UIScoreBeatNotification")
        .SetUp("STR_OK", {.strDisplayName = "<i>{1}", .iLevel = 75});
    PlayLines("wait text \"<i>{1}\" within 1");
}

TEST_F(AtHome, AConversationKeepsTheSpeakerWhoStays) {
    const auto& first = world.Get<HUDMissionDialogPopup>("UIDialog_StoryPopup/First");
    const auto& second = world.Get<HUDMissionDialogPopup>("UIDialog_StoryPopup/Second");
    Tell({"corwen", "orlena", "corwen", "Warlord"}, {"STR_OPENING_1", "STR_OPENING_2", "", "STR_OPENING_3"});
    // The two cards on a page speak in turn. At this moment the first has finished and the second
    // hasn't begun, so a tap must neither turn the page nor start the second speaker.
    ASSERT_TRUE(world.PlayUntil([&] { return first.IsWaiting(); }));
    PlayLines("tap 640 100");  // too early
    EXPECT_TRUE(second.IsIdle());
    // The hint to tap belongs to the card that spoke last, so it shows on the second card once the
    // whole page is said.
    PlayLines("wait 1.5 \n expect object First/Card/Box/Hint inactive \n expect object Second/Card/Box/Hint active");
    PlayLines("expect text \"For a thousand years\" \n expect text \"Then the Zovov\" \n tap 640 100");

    // A false result means the condition didn't come true during the whole 1.5 seconds: the first
    // card stays waiting across the page turn, since the same speaker keeps that place.
    EXPECT_FALSE(world.PlayUntil([&] { return !first.IsWaiting(); }, 1.5f));
    // The empty third text hides the first card's box while its speaker remains. Escape then
    // closes the conversation and both cards must return to idle.
    PlayLines(
        "expect object First/Card/Box inactive \n expect text \"The whole city\" \n key Escape \n wait no dialog");
    EXPECT_TRUE(first.IsIdle() && second.IsIdle());

    // A scene with no speakers must not stay open, nor leave anything behind that keeps the
    // settings button from being reached.
    Tell({}, {});
    PlayLines("wait 1 \n expect no dialog \n expect reachable ToSettings");
}

TEST_F(AtHome, AStorysPageIsTurnedOnlyOnceItIsWritten) {
    // Both taps fall within the first half second, before the page is written. They must not be
    // saved up: the dialog is still open two seconds after the text shows, and the next tap closes
    // it.
    PlayLines("story corwen STR_OPENING_3 \n wait dialog \n wait 0.2 \n tap 640 100 \n wait 0.3 \n tap 640 100");
    PlayLines(
        "wait text \"The whole city\" within 1 \n wait 2 \n expect dialog \n tap 640 100 \n wait no dialog within 2");
}

TEST_F(AtHome, AStoryThatIsReplacedInTheMiddleOfAPageBeginsAnew) {
    Tell({"corwen", "orlena"}, {"STR_OPENING_1", "STR_OPENING_2"});
    PlayLines("wait dialog UIDialog_StoryPopup \n step 2");
    // The first story is only two frames old here. The long wait afterwards gives any leftover of
    // its page time to surface before its text is checked to be absent.
    UIDialog_StoryPopup::ThrowFakeStoryPopup("STR_OPENING_3", "corwen");
    PlayLines("wait text \"The whole city\" within 3 \n wait 3 \n expect no text \"For a thousand years\"");
}

TEST_F(AtHome, AStoryMayEndByPointingAtAButton) {
    // The button is pointed at after the story, not during it. The callout takes the scene's name
    // as its ID, which is empty while the dialog is open and March once it has closed; a further
    // story clears it again.
    InterventionPopup popup{.ButtonName = "ToCampaignMap"};
    popup.CustomScene = {.Name = "March", .Layout = "OneCharacter", .Images = {"corwen"}, .Strings = {"STR_OK"}};
    Story().SetUp(popup);
    ZRUIDialogManager::QueueDialog(&Story(), ZRUIDialogManager::BackgroundMode::Solid, 0);
    PlayLines("wait dialog \n wait 1");
    EXPECT_EQ(TutorialCallOut::CurrentlyDisplayedCalloutID(), "");
    PlayLines("tap 640 100 \n wait no dialog \n wait 0.5");
    EXPECT_EQ(TutorialCallOut::CurrentlyDisplayedCalloutID(), "March");
    PlayLines("story corwen STR_OK \n wait dialog \n step 2");
    EXPECT_EQ(TutorialCallOut::CurrentlyDisplayedCalloutID(), "");
}

TEST_F(AtHome, AStorysVoiceLowersTheMusicAndGivesItBackHoweverTheStoryEnds) {
    InterventionPopup popup;
    popup.CustomScene = {
        .Layout = "OneCharacter", .Images = {"corwen", "orlena"}, .Strings = {"STR_OPENING_1", "STR_OPENING_2"}};
    popup.CustomScene->AudioBank = "VO_Narrator";
    // The voice has to be audible, because mute and volume are asserted below along with playback.
    Hub().GetSettings().VOVolume = 1;
    ZRAudio::GetInstance()->ToggleMuteTaggedAudioSources("VO", false);
    // Gives the music time to reach its level, since this reading is the baseline for the lowered
    // and the restored volume.
    world.Play(3);
    const float music = ZRMusic::GetInstance()->GetCurrentVolume();
    ASSERT_GT(music, 0);

    // The story ends once by a tap on its last page and once by being closed from outside. Both
    // ways have to stop the voice and restore the music.
    for (const bool toItsEnd : {true, false}) {
        SCOPED_TRACE(toItsEnd);
        Story().SetUp(popup);
        ZRUIDialogManager::QueueDialog(&Story(), ZRUIDialogManager::BackgroundMode::Solid, 0);
        PlayLines("wait dialog \n wait 1");
        const SoundSource& voice = world.Get<SoundSource>("UIDialog_StoryPopup/First");
        EXPECT_TRUE(voice.IsPlaying() && !voice.mute && voice.volume > 0);
        EXPECT_LT(ZRMusic::GetInstance()->GetCurrentVolume(), music / 2);

        // The music must stay lowered across the page turn, and the same sound source has to carry
        // on with the second speaker.
        PlayLines("tap 640 100 \n wait text \"Then the Zovov\" \n wait 1");
        EXPECT_TRUE(voice.IsPlaying() && voice.volume > 0) << "the second speaker";
        EXPECT_LT(ZRMusic::GetInstance()->GetCurrentVolume(), music / 2);
        toItsEnd ? PlayLines("tap 640 100") : ZRUIDialogManager::CloseCurrentDialogWrapper();
        PlayLines("wait no dialog \n wait 2");
        EXPECT_FALSE(voice.IsPlaying());
        EXPECT_NEAR(ZRMusic::GetInstance()->GetCurrentVolume(), music, 0.01f);
    }
}

TEST_F(AtHome, APhotosCaptionIsWhatWasTypedSinceItsFieldWasShown) {
    // The high sorting order puts the sheet above Home, so that taps reach the field. The string
    // ID takes precedence over the literal placeholder, which is why Photo Mode is expected and
    // not Hint.
    world.Load(R"(<object name="Sheet" layer="UI"><Canvas sortingOrder="99"/>
        <template src="shell/TextField" name="Caption" rect="center 600 104">
          <TextField><onValueChanged><call do="UpdateComment"/></onValueChanged></TextField>
          <CommentEntry m_placeholder="Hint" m_placeholderStringId="STR_SCREEN_PHOTO"/>
        </template></object>)");
    PlayLines("step 2 \n expect text \"Photo Mode\" \n tap Sheet/Caption \n type \"At dusk\" \n key Return");
    EXPECT_EQ(CommentEntry::GetComment(), "At dusk");
    // The comment is read through a static method and doesn't depend on the widget being visible.
    // Showing the field again has to clear it, or an old caption would pass to the next photo.
    world.Find("Sheet").SetActive(false);
    world.Find("Sheet").SetActive(true);
    EXPECT_EQ(CommentEntry::GetComment(), "");
}

TEST_F(AtHome, SettingsStandInThisPlatformsColumns) {
    // The Android attributes are the ones that apply here. Moved entries go to the end of their
    // new column: Left changes from Sound, Music to Music, Help, and Right from Help to Sound.
    // Help is also switched on through its path under Right, so it has to be found before it
    // moves.
    world.Load(R"(<object name="Page">
        <SettingsScreenOrganiser LeftColumn="Left" RightColumn="Right" MoveToLeftOnAndroid="Right/Help"
                                 MoveToRightOnAndroid="Left/Sound" ShowOnlyOnAndroid="Right/Help"/>
        <object name="Left"><object name="Sound"/><object name="Music"/></object>
        <object name="Right"><object name="Help" active="false"/></object></object>)");
    EXPECT_TRUE(world.Find("Page/Left/Help").IsActive());
    EXPECT_EQ(world.Find("Page/Left").Children().back()->Name(), "Help");
    EXPECT_EQ(world.Find("Page/Right").Children().back()->Name(), "Sound");
}

TEST_F(AtHome, ALessonsHoleIsRoundOnAWideScreen) {
    world.Load(R"(<object name="Backdrop"><RawImage material="Vignette"/>
        <TutorialBackgroundWithHole m_image="."/></object>)");
    world.Get<TutorialBackgroundWithHole>("/Backdrop").SetHolePos({0.5f, 0.5f}, ETutorialBackgroundHoleScale::Big);
    // The scales stand at 3.077 / 1.731 = 1.778, or 16:9, which keeps the hole round. The offsets
    // bring the hole's centre to the middle of the mask: 0.5 * 3.077 - 1.038 and 0.5 * 1.731 -
    // 0.365 both give about 0.5.
    const Vec4 mask = world.Get<RawImage>("/Backdrop").GetMaterial()->GetVector("_MaskPos");
    EXPECT_LT(glm::distance(mask, Vec4(3.077f, 1.731f, -1.038f, -0.365f)), 0.002f);
}

TEST_F(AtHome, OnlyWhoDeclinedOftenMayRefuseToRateForGood) {
    // Held by reference, so the assignments below change the live settings that the dialog reads.
    int& declined = Hub().GetSettings().PlayerDeclinedToRateGameCount;
    declined = Tuning().ReviewGame.MaxShowCountWithoutNeverOption - 1;
    PlayLines("open dialog UIDialog_ReviewGame \n wait 0.5 \n expect object Never inactive \n tap Buttons/No");
    // The two counts sit on either side of the limit: one below it hides the Never button, the
    // limit itself offers it. Setting the count afresh also makes it irrelevant whether the tap on
    // No was counted.
    declined = Tuning().ReviewGame.MaxShowCountWithoutNeverOption;
    PlayLines("open dialog UIDialog_ReviewGame \n wait 1 \n tap Never \n wait no dialog");
}

TEST_F(AtHome, AWreckedKnightSaysHowLongItsRepairTakes) {
    PlayLines("wear knight to 0.05");
    // The callback must not run, as a knight this worn has to be stopped by the repair dialog.
    // Calling it would fail the test.
    GameData::GetInstance().GetPlayerData().DoIntegrityCheckForMissionStart([] { ADD_FAILURE(); });
    PlayLines("wait dialog UIDialog_RepairKnight \n wait text \"5%\" within 1");
}

TEST_F(AtHome, TheKeyboardTakesEnterAndEscapeForItself) {
    for (const bool confirm : {true, false}) {
        // The limit of 4 cuts the typed Ashen to Ashe. Return and Escape both close the keyboard
        // but only Return marks it as done, and neither key may reach Home, where it could open a
        // dialog or change the screen.
        DeviceKeyboard& keyboard = DeviceKeyboard::Open("", "A name", 4);
        PlayLines(
            fmt::format("wait text \"A name\" \n type Ashen \n key {} \n wait 1 \n expect no dialog \n"
                        "expect screen Home",
                        confirm ? "Return" : "Escape"));
        EXPECT_FALSE(keyboard.IsOpen());
        EXPECT_EQ(keyboard.IsDone(), confirm);
        // The text is compared only after a confirmation; for a cancelled entry just the closed
        // and not-done states count.
        EXPECT_TRUE(!confirm || keyboard.Text() == "Ashe");
        keyboard.Close();
    }
}

TEST_F(AtHome, NewsWithoutPagesAndABadgeWithoutSpritesAreEmpty) {
    world.Load(R"(<object name="Badge"><Image/><UIVIPLevelIndicator m_vipIcon="."/></object>)");
    // The list is emptied before the screen is opened, so the screen is built with no page to show
    // and must not offer Next.
    ZRXmlResources::Instance().Find<NewsData>("NewsData")->NewsSceneList.clear();
    PlayLines("go to screen News \n wait screen News \n expect no reachable Next");
    EXPECT_FALSE(world.Get<Image>("/Badge").GetSprite());
}

TEST_F(AtHome, AButtonBarTurnsRoundWhereItIsAndGoesOnlyOnceItHasSunk) {
    UISharedButtonBar& bar = *UISharedButtonBar::GetInstance();
    const auto height = [&] { return UIRect::Of(bar.Object()).AnchoredPosition().y; };
    // Read before the bar is first shown: this is the resting place it has to come back to.
    const float place = height();
    bar.Show();
    // Show must lower the bar at once. Waiting for the next update would let it flash at its
    // resting place for a frame.
    EXPECT_LT(height(), place - 50) << "it is drawn before its next frame";
    world.Step(5);
    const float turn = height();
    EXPECT_TRUE(turn > place - 150 && turn < place) << turn;
    bar.Hide(false);
    world.Step(3);
    // Three frames after Hide the bar is still active and lower than where it turned, so it sinks
    // from its current height. It is switched off only after the descent, by the seventh frame.
    EXPECT_TRUE(bar.Object().IsActive() && height() < turn);
    world.Step(4);
    EXPECT_FALSE(bar.Object().IsActive());
    bar.Show();
    world.Play(0.3f);
    // The comparison is exact on purpose: an interrupted rise and fall must not leave the bar
    // slightly off its place.
    EXPECT_EQ(height(), place);
}

TEST_F(AtHome, ASignInLabelIsWrittenOnlyWhenTheLoginChanges) {
    world.Load(R"(<object name="Login"><TextLabel/><UIFacebookButtonText m_switchToInviteText="true"/></object>)");
    TextLabel& label = world.Get<TextLabel>("/Login");
    world.Step(2);
    EXPECT_EQ(label.Text(), GameText::Get("STR_FBCONNECT"));
    // This text serves as a marker. It survives further frames because the login state is
    // unchanged, and is replaced once the login succeeds.
    label.SetText("One moment");
    world.Step(2);
    EXPECT_EQ(label.Text(), "One moment");
    // The simulated services are made before Facebook is initialised, and the answer is set to
    // accept before Login asks for it.
    SimulatedServices::Make();
    ZRFacebook::Init({}, {}, {});
    PlayLines("service social accept \n step 3");
    ZRFacebook::Login();
    world.Step(10);
    EXPECT_EQ(label.Text(), GameText::Get("STR_FB_INVITE_FRIENDS"));
}

TEST_F(AtHome, TheGamesServicesButtonHasItsCaptionAsSoonAsItAppears) {
    world.Load(R"(<object name="Games"><TextLabel/><UIGameServicesButton m_label="."/></object>)");
    // No frame is stepped after loading, so the caption has to be written while the object
    // appears.
    EXPECT_EQ(world.Get<TextLabel>("/Games").Text(), GameText::Get("STR_SOCIAL_GPGS_SIGNIN"));
}

TEST_F(AtHome, AChallengesIconIsFoundByTheLastWordOfItsId) {
    world.Load(R"(<object name="Toast" active="false"><UIScoreBeatNotification><m_ChallengeIcons>
        <item ChallengeId="Story" Icon="ui/Emblems#Laurel"/><item ChallengeId="kill" Icon="ui/Emblems#Map"/>
        </m_ChallengeIcons></UIScoreBeatNotification></object>)");
    const auto& toast = world.Get<UIScoreBeatNotification>("/Toast");
    // Story is the first entry, and its sprite is also what an unmatched ID is expected to return.
    const auto fallback = toast.GetSpriteForChallenge("STRL_OBJECTIVE_STORY");
    EXPECT_NE(toast.GetSpriteForChallenge("STRL_OBJECTIVE_KILL"), fallback);
    // The list's lower-case kill matches the upper-case last word KILL, but these IDs don't match:
    // one ends in lower case, one has no underscore before the word, and one has nothing after its
    // last underscore.
    for (const char* id : {"STRL_OBJECTIVE_kill", "KILL", "KILL_"})
        EXPECT_EQ(toast.GetSpriteForChallenge(id), fallback) << id;

    const auto& own = world.Get<UIScoreBeatNotification>("UIScoreBeatNotification");
    for (const char* id : {"STRL_OBJECTIVE_KILL", "STRL_OBJECTIVE_TIME", "STRL_OBJECTIVE_PROTECT"})
        EXPECT_NE(own.GetSpriteForChallenge(id), own.GetSpriteForChallenge("STRL_OBJECTIVE_STORY")) << id;
}

TEST_F(AtHome, ACodexRowIsIndentedAndMarksItsPageAsSeen) {
    world.Load(R"(<object name="Row" rect="center 0 0 10 60"><UICodexEntry m_backgroundRect="." m_newMarker="New"/>
        <object name="New"/></object>)");
    UICodexEntry& row = world.Get<UICodexEntry>("/Row");
    CodexEntry page;
    // SetUp replaces the authored width of 10 and keeps the height of 60. The index stored in the
    // page is one above the 4 passed in.
    row.SetUp(page, 2, 4);
    EXPECT_EQ(UIRect::Of(row.Object()).Size(), Vec2(330, 60));
    EXPECT_EQ(page.UIEntryIndex, 5);
    EXPECT_TRUE(world.Find("/Row/New").IsActive());
    // Select writes to the very page given to SetUp, so the seen mark outlasts the row's own
    // marker.
    row.Select();
    EXPECT_TRUE(page.Seen && row.IsOpen() && !world.Find("/Row/New").IsActive());
}

TEST_F(AtHome, WhoComesBackFromTheSupportPagesIsAskedOnce) {
    SimulatedServices::Make();
    // The closing wait gives a question time to appear, which makes the final check for no dialog
    // meaningful on the second return.
    const std::string comeBack = "wait screen WebPage \n key Escape \n wait screen Settings \n wait 1 \n";
    PlayLines("tap ToSettings \n wait screen Settings \n tap Store/Support \n" + comeBack +
              "expect dialog DialogDef_HelpSatisfaction \n tap ButtonC \n wait no dialog \n wait 0.5 \n "
              "expect text \"nothing leaves your machine\" \n tap OK \n tap ToWebPage \n" +
              comeBack + "expect no dialog");
}

struct Registries : TestGame {};

TEST_F(Registries, EveryIconIsThereAndWhatIsBeyondAListIsLogged) {
    const UIIcons& icons = UIIcons::GetInstance();
    // Pairs the expected length of a list with a probe that tells whether an index yields an icon.
    const struct {
        int count;
        std::function<bool(int)> has;
    } lists[] = {
        {3, [&](int i) { return icons.GetCurrencyIcon(ECurrencyType(i)) != nullptr; }},
        {5, [&](int i) { return icons.GetConsumableIcon(EConsumable(i)) != nullptr; }},
        {6, [&](int i) { return icons.GetCrateIcon(EUICrateIcon(i)) != nullptr; }},
        {6, [&](int i) { return icons.GetItemQualityPVPFlameMaterial(ItemQuality(i)) != nullptr; }},
        {3, [&](int i) { return icons.GetMiscIcon(EMiscUIIcon(i)) != nullptr; }},
        {2, [&](int i) { return icons.GetItemSlotLockedIcon(EWargearLocked(i)) != nullptr; }},
        {4, [&](int i) { return icons.GetWargearAdvisorActionIcon(EWargearAdvisorActionIcon(i)) != nullptr; }},
        {7, [&](int i) { return icons.GetChallengeRankIcon(i) != nullptr; }},
        {8, [&](int i) { return icons.GetRewardBacking(ERewardBackings(i)) != nullptr; }},
        {5, [&](int i) { return icons.GetLoyaltyIcon(ELoyaltyLevels(i)) != nullptr; }},
    };
    for (const auto& list : lists) {
        SCOPED_TRACE(&list - lists);
        // Runs one step beyond both ends. For the 3 currencies, -1 and 3 must give null while 0, 1
        // and 2 give an icon.
        for (int i = -1; i <= list.count; ++i) EXPECT_EQ(list.has(i), i >= 0 && i < list.count) << i;
        // One error is due for each of the two outside indices. Taking them also empties the log
        // for the next list.
        EXPECT_EQ(world.TakeErrors().size(), 2u);
    }
    // Ranks beyond the list share the icon of Rank13, while the neighbours 11 and 12 must still
    // differ.
    EXPECT_EQ(icons.GetMultiplayerRankIcon(20), icons.GetMultiplayerRankIcon(EUIMultiplayerRank::Rank13));
    EXPECT_NE(icons.GetMultiplayerRankIcon(11), icons.GetMultiplayerRankIcon(12));
}

TEST_F(Registries, EveryKindOfWargearHasItsIconsAndEveryBriefingItsSpeaker) {
    const UIIcons& icons = UIIcons::GetInstance();
    for (int kind = -1; kind <= static_cast<int>(ItemSubType::Count); ++kind) {
        const bool isWargear = kind >= 0 && kind < static_cast<int>(ItemSubType::Count);
        for (const bool cutout : {false, true}) {
            EXPECT_EQ(icons.GetWargearIcon(ItemSubType(kind), cutout) != nullptr, isWargear) << kind;
            EXPECT_EQ(icons.GetWargearIconSmall(ItemSubType(kind), cutout) != nullptr, isWargear) << kind;
        }
    }
    for (const auto& level : Hub().GetLevels()) {
        const std::string& speaker = level->GetDescriptionCharacter();
        const UICharacterPortrait* face = UICharacterPortraits::GetInstance().FindById(speaker);
        // A level may have no speaker, but one that is named needs both an entry and a portrait
        // image.
        EXPECT_TRUE(speaker.empty() || (face && face->m_portrait)) << speaker;
    }
}

TEST_F(Registries, StrangersGetTheFallback) {
    EXPECT_TRUE(UIEventIcons::GetInstance().GetSpriteFromRef("unheard of"));
    // A freshly constructed registry has no fallback sprite to give, so it returns null. The
    // single error belongs to this lookup; the one above must stay silent.
    EXPECT_FALSE(UIEventIcons().GetSpriteFromRef("unheard of"));
    EXPECT_EQ(world.TakeErrors().size(), 1u);

    const UIChapterArt& art = UIChapterArt::GetInstance();
    // An unknown campaign gets an entry marked by the map reference -1 instead of null, so callers
    // can read the result directly.
    EXPECT_EQ(art.GetChapterArtResource_ForCampaign(99)->CampaignMapRef, -1);
    for (const auto& level : Hub().GetLevels()) {
        EXPECT_TRUE(Assets::Load<Texture>(art.GetChapterArtResource_ForMission(*level)->ResourceName));
        // A level's own image is optional, but a named one must load.
        EXPECT_TRUE(level->GetImage().empty() || Assets::Load<Texture>(level->GetImage())) << level->GetID();
    }
}

}  // namespace
