/*
 * Gives scripted sessions phrases that grant a blessing, bring up the offer of a chapter or a
 * special mission, or tap the way back to Home. Each phrase is tied to a function that takes the
 * Session and the phrase's arguments, and that reports through Session::Fail what it cannot do.
 * ComeHomeBy does the longest work: it looks at the screen once a second, taps what it can, and
 * ends after two quiet looks at Home in a row.
 */
#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <span>

#include "engine/scene/Scenes.h"
#include "engine/session/Onlooker.h"
#include "engine/session/Session.h"
#include "engine/session/SessionTable.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/screens/mission/map/UIDialog_ChapterUnlockOptions.h"
#include "game/screens/mission/map/UIDialog_SpecialMission.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace mission_screen_lines {

void GiveBlessing(Session& session, const SessionArguments& arguments) {
    // The name must be one of the EConsumable values; any other gives no value and fails the
    // session.
    const std::optional<EConsumable> kind = EnumFromName<EConsumable>(arguments.Text(0));
    if (!kind) return session.Fail("there is no such blessing");
    // The count may be left out and is then 1.
    GameData::GetInstance().GetConsumables().AddConsumables(*kind, arguments.Has(1) ? arguments.Int(1) : 1);
}

template <class Dialog>
Dialog& Listed(Session& session, std::string_view name) {
    auto* dialog = ZRUIDialogManager::GetListedDialog<Dialog>(name);
    if (!dialog) session.Fail("that dialog is not loaded here");
    return *dialog;
}

void OfferChapter(Session& session, const SessionArguments& arguments) {
    const int chapter = arguments.Int(0);
    auto& dialog = Listed<UIDialog_ChapterUnlockOptions>(session, "UIDialog_ChapterUnlockOptions");
    // The dialog is set up before it is queued. The callback copies the chapter number, since it
    // may run after this function has returned.
    dialog.Setup(chapter, GameDataUnlocking::GetCurrencyRequiredForChapter(chapter),
                 [chapter] { GameDataUnlocking::UnlockChapter(chapter); });
    ZRUIDialogManager::QueueDialog(&dialog, ZRUIDialogManager::BackgroundMode::Blur, 0);
}

void OfferSpecialMission(Session& session, const SessionArguments& arguments) {
    const GameDataLevel* level = GameData::GetInstance().GetLevelByID(arguments.Text(0));
    if (!level) return session.Fail("the campaign has no such level");
    // Hidden objects count too, as this one is wanted for the definition it carries and not for
    // being on screen.
    const SceneObject* words = Scenes::FindByName("DialogDef_SpecialMission", Hidden::Include);
    auto* definition = words ? words->Get<ZRUIDialogDefinition>() : nullptr;
    if (!definition) return session.Fail("the campaign map is not loaded");
    // Offers the level's first challenge, whatever others it has.
    Listed<UIDialog_SpecialMission>(session, "UIDialog_SpecialMission").Offer(*level->GetChallenge(0), *definition);
}

// From a mission's results, through whatever it brought, until nothing more comes up on Home. What has none of the ways
// for a while is left with the back key, if that is allowed.
void ComeHomeBy(Session& session, std::span<const std::string_view> ways, bool pressesBack) {
    constexpr float kPatience = 180, kBetweenTaps = 1;  // seconds
    constexpr int kMostWaits = 3;
    int quietSeconds = 0, waits = 0;
    // Time is counted in passes of one second. Two quiet passes are the least it takes, even if
    // Home is there from the start.
    for (float seconds = 0; quietSeconds < 2; seconds += kBetweenTaps) {
        const std::string screen = ZRUIScreenManager::GetInstance().GetCurrentScreenName();
        if (seconds > kPatience)
            session.Fail(fmt::format("the screen is still {}; {}", screen, Onlooker::ListShownTexts()));
        // The order of the ways is their priority: the first that can be reached is tapped, and
        // just one in each pass.
        const auto way =
            std::ranges::find_if(ways, [](std::string_view way) { return Onlooker::AimAt(way).point.has_value(); });
        // If back may be pressed, a dialog over Home still has to go, so Home does not count yet.
        // Otherwise such a dialog is ignored.
        const bool isHome = screen == "Home" && !(pressesBack && ZRUIDialogManager::GetActiveDialog());
        // Counts passes in a row that are neither at Home nor have a way to tap. The third brings
        // the back key and starts the count again, so another press needs three more such passes.
        waits = isHome || way != ways.end() ? 0 : waits + 1;
        if (way != ways.end()) SessionTable::Play(session, fmt::format("tap {}", *way));
        if (pressesBack && waits == kMostWaits) {
            waits = 0;
            SessionTable::Play(session, "key Escape");
        }
        // Gives the tap or key a second to take effect before the next look.
        session.Play(kBetweenTaps);
        // A tap at Home sets this back to 0: after one quiet pass and then a gift to claim, two
        // more quiet passes are needed.
        quietSeconds = isHome && way == ways.end() ? quietSeconds + 1 : 0;
    }
}

constexpr std::array<std::string_view, 2> kWaysHome{"OpenSalvage/Continue", "Onward"};

// Those, and all that comes up on Home: talks, gifts, the day's supplies, a review.
constexpr std::array<std::string_view, 7> kWaysThroughAll{"SimulatedPage/Panel/Buttons/Main",
                                                          "UIDialog_ReviewGame/Panel/Buttons/Yes",
                                                          "OpenSalvage/Continue",
                                                          "Onward",
                                                          "UIDialog_StoryPopup/Continue",
                                                          "Claim",
                                                          "Accept"};

}  // namespace mission_screen_lines

// Words in capitals stand for arguments, which the functions read by position from 0. Those marked
// with # are read as whole numbers, and brackets enclose what may be left out.
void RegisterMissionScreenSessionLines() {
    SessionTable::AddAction("give blessing KIND [#COUNT]", mission_screen_lines::GiveBlessing);
    // Never presses back, and stops at Home even if a dialog is open there.
    SessionTable::AddAction("come home", [](Session& session, const SessionArguments&) {
        mission_screen_lines::ComeHomeBy(session, mission_screen_lines::kWaysHome, false);
    });
    SessionTable::AddAction("come home and see to all", [](Session& session, const SessionArguments&) {
        mission_screen_lines::ComeHomeBy(session, mission_screen_lines::kWaysThroughAll, true);
    });
    SessionTable::AddAction("offer chapter #CHAPTER", mission_screen_lines::OfferChapter);
    SessionTable::AddAction("offer special mission LEVEL", mission_screen_lines::OfferSpecialMission);
}
