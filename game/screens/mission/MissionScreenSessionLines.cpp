#include <fmt/format.h>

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
    const std::optional<EConsumable> kind = EnumFromName<EConsumable>(arguments.Text(0));
    if (!kind) return session.Fail("there is no such blessing");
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
    dialog.Setup(chapter, GameDataUnlocking::GetCurrencyRequiredForChapter(chapter),
                 [chapter] { GameDataUnlocking::UnlockChapter(chapter); });
    ZRUIDialogManager::QueueDialog(&dialog, ZRUIDialogManager::BackgroundMode::Blur, 0);
}

void OfferSpecialMission(Session& session, const SessionArguments& arguments) {
    const GameDataLevel* level = GameData::GetInstance().GetLevelByID(arguments.Text(0));
    if (!level) return session.Fail("the campaign has no such level");
    auto& dialog = Listed<UIDialog_SpecialMission>(session, "UIDialog_SpecialMission");
    const SceneObject* words = Scenes::FindByName("DialogDef_SpecialMission", Hidden::Include);
    auto* definition = words ? words->Get<ZRUIDialogDefinition>() : nullptr;
    if (!definition) return session.Fail("the campaign map is not loaded");
    definition->SetDialog(&dialog);
    dialog.SetUp(*level->GetChallenge(0));
    ZRUIDialogManager::QueueDialog(definition, ZRUIDialogManager::BackgroundMode::Blur, 0);
}

// From a mission's results, through whatever it brought, until nothing more comes up on Home.
void ComeHome(Session& session, const SessionArguments&) {
    constexpr float kPatience = 120, kBetweenTaps = 1;  // seconds
    const auto isHome = [] { return ZRUIScreenManager::GetInstance().GetCurrentScreenName() == "Home"; };
    int quietSeconds = 0;
    for (float seconds = 0; quietSeconds < 2; seconds += kBetweenTaps) {
        if (seconds > kPatience)
            session.Fail("the screen is still " + ZRUIScreenManager::GetInstance().GetCurrentScreenName());
        for (const char* way : {"OpenSalvage/Continue", "Onward"})
            if (Onlooker::AimAt(way).point) {
                SessionTable::Bind (*SplitSessionLine(fmt::format("tap {}", way)))(session);
                break;
            }
        session.Play(kBetweenTaps);
        quietSeconds = isHome() ? quietSeconds + 1 : 0;
    }
}

}  // namespace mission_screen_lines

void RegisterMissionScreenSessionLines() {
    SessionTable::AddAction("give blessing KIND [#COUNT]", mission_screen_lines::GiveBlessing);
    SessionTable::AddAction("come home", mission_screen_lines::ComeHome);
    SessionTable::AddAction("offer chapter #CHAPTER", mission_screen_lines::OfferChapter);
    SessionTable::AddAction("offer special mission LEVEL", mission_screen_lines::OfferSpecialMission);
}
