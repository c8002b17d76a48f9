#include <fmt/format.h>

#include <pugixml.hpp>

#include "engine/assets/Assets.h"
#include "engine/session/Onlooker.h"
#include "game/foundation/text/ZRTextStringID.h"
#include "game/hud/HUDMissionDialog.h"
#include "game/hud/HUDObjective.h"
#include "game/hud/tutorials/TutorialScreenManager.h"
#include "game/shell/widgets/UICharacterPortraits.h"
#include "game/ui/screens/ZRUIScreen.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "tests/support/HUDWorld.h"
#include "tests/support/TextFit.h"

namespace hud_layout_test {

using Paths = std::vector<std::string>;
constexpr std::pair<int, int> kWindows[] = {{2340, 1080}, {1280, 720}, {1024, 768}};

class HUDLayoutTest : public testing::Test, protected HUDWorld {
protected:
    static SceneObject& Part(const std::string& path) { return *Onlooker::ObjectsNamed(path).at(0); }

    static std::vector<std::string> TextIDs(std::string_view prefix) {
        pugi::xml_document block;
        block.load_string(Assets::Load<TextAsset>("TextBlock_Main_en_GB")->text.c_str());
        std::vector<std::string> ids;
        for (const pugi::xpath_node& entry : block.select_nodes("//Str"))
            if (const std::string id = entry.node().attribute("ID").value(); id.starts_with(prefix)) ids.push_back(id);
        EXPECT_FALSE(ids.empty()) << prefix;
        return ids;
    }

    static void ExpectToFit(TextLabel& label, const std::string& text) {
        for (SceneObject* part = &label.Object(); part; part = part->Parent()) part->SetActive(true);
        label.SetText(text);
        ExpectTextsToFit(label.Object());
    }

    static void ExpectApart(const Paths& paths) {
        for (size_t i = 0; i < paths.size(); ++i) {
            const Rect a = UIRect::Of(Part(paths[i])).ScreenRect();
            EXPECT_TRUE(Screen::Area().Contains(a.Min() + 1.f) && Screen::Area().Contains(a.Max() - 1.f)) << paths[i];
            for (size_t j = 0; j < i; ++j) {
                const Rect b = UIRect::Of(Part(paths[j])).ScreenRect();
                const Vec2 shared = glm::min(a.Max(), b.Max()) - glm::max(a.Min(), b.Min());
                EXPECT_LE(std::min(shared.x, shared.y), 0)
                    << paths[i] << " and " << paths[j] << " at a width of " << Screen::Width();
            }
        }
    }
};

TEST_F(HUDLayoutTest, WhatCanBeShownTogetherLiesApartInEveryWindow) {
    const Paths always{"Gameplay/Vitals", "Gameplay/Objectives", "Dialogue/Pause", "Radio/Left/Card",
                       "Gameplay/NoShield"};
    const Paths solo{"Solo/ScoreBox",   "Score/Bonus",         "Gameplay/EnemyBar",
                     "Gameplay/Boosts", "Gameplay/Checkpoint", "Radio/Right/Card"};
    const Paths situations[] = {
        {"Gameplay/Weapons", "Overheating", "TryOtherWeapons", "TutorialHUD/Blocking", "TutorialHUD/Top"},
        {"Gameplay/NoWeapons", "Duel/DuelBar", "DuelBar/Root/Bar/Icon", "TutorialHUD/Central"},
        {"Gameplay/NoWeapons", "TutorialHUD/DuelBar"},
        {"Dialogue/NoWeapons", "TutorialHUD/Blocking", "TutorialHUD/Top"},
    };
    Start({});
    GameText::SetLanguage(ZRLanguage::de_DE);
    for (const EMissionDialogPosition side : {EMissionDialogPosition::Left, EMissionDialogPosition::Right})
        Hud().GetDialogPopups()->ShowDialog(side, UICharacterPortraits::GetInstance().FindById("Marshal")->m_portrait,
                                            "STR_RADIO_FD01_ORDER", EMissionDialogPositionTimeToLive::None);
    for (int row = 0; row < 3; ++row) Hud().AddObjective(EHUDObjectiveLayout::KillCount)->Activate();

    for (const auto& [width, height] : kWindows) {
        Screen::SetSize(width, height);
        Play(0.5f);
        for (Paths paths : situations) {
            paths.insert(paths.end(), always.begin(), always.end());
            paths.insert(paths.end(), solo.begin(), solo.end());
            ExpectApart(paths);
        }
        ExpectApart(
            {"Match/Fury", "TutorialHUD/Fury", "Gameplay/Vitals", "Gameplay/Weapons", "TutorialHUD/BelowCentre"});
    }
}

TEST_F(HUDLayoutTest, ALessonsKnightStandsClearOfItsWordsWhereverTheTargetIs) {
    Start({.level = "FD01"});
    Spawn("UlvekMortarTank", {-30, 0, 40});
    Spawn("UlvekHauler", {30, 0, 40});
    for (const auto& [width, height] : kWindows) {
        Screen::SetSize(width, height);
        for (const char* target : {"UlvekMortarTank", "UlvekHauler"}) {
            TutorialScreenManager::GetInstance().ShowTutorialScreen(TutorialScreen::CarapaceWeapon, target);
            Play(0.7f);
            ExpectApart({"Tutorial_WeaponCarapace/Knight", "Tutorial_WeaponCarapace/Words/Frame"});
        }
    }
}

TEST_F(HUDLayoutTest, EveryTextFitsInEveryLanguage) {
    // What code writes: where, the beginning of its IDs, and what they are formatted into.
    const struct {
        const char *label, *ids, *format = nullptr;
    } written[] = {
        {"KillCount/Row/Caption", "STR_GOAL_"},
        {"PercentageBar/Row/Caption", "STRL_TRIAL_"},
        {"Bonus/In/Name", "STRHUD_SCOREEVENT_"},
        {"EnemyBar/Root/Label", "STR_UNIT_", "STR_LEVELABBREVIATED"},
        {"FirstStrike/Label", "STR_UNIT_", "STR_MELEE_ENEMYFIRSTSTRIKE"},
        {"Bar/Banner/Label", "STR_MELEE_"},
        {"Radio/Left/Card/NamePlate/Label", "STR_SPEAKER_"},
        {"TutorialHUD/Central/Text", "STR_TUTORIAL_STRIKE_NOW"},
        {"TutorialHUD/Central/Text", "STR_TUTORIAL_FORCED_DUEL"},
        {"TutorialHUD/Top/Text", "STR_TUTORIAL_BLOCK_"},
        {"TutorialHUD/OverTarget/Bubble/Text", "STR_TUTORIAL_S"},
        {"TutorialHUD/OverTarget/Bubble/Text", "STR_TUTORIAL_THRESHER"},
        {"TutorialHUD/OverTarget/Bubble/Text", "STR_TUTORIAL_CRUCIBLE"},
        {"TutorialHUD/Fury/Text", "STR_TUTORIAL_FURY"},
        {"TutorialHUD/BelowCentre/Text", "STR_TUTORIAL_JOUST"},
    };
    Start({});
    for (const ZRLanguage language : GameText::s_supportedLanguages) {
        GameText::SetLanguage(language);
        for (const auto& [label, ids, format] : written)
            for (const std::string& id : TextIDs(ids))
                ExpectToFit(*Part(label).Get<TextLabel>(),
                            format ? GameText::Format(format, GameText::Get(id), 30) : GameText::Get(id));
        Part("Objectives/Timer").Get<HUDObjectiveTimer>()->Refresh(754.32f);
        ExpectTextsToFit(Part("Objectives/Timer"));

        for (const char* screen : {"Canvas/HUD", "TutorialHUD", "Tutorial_WeaponDefault", "Tutorial_WeaponCannon",
                                   "Tutorial_WeaponCarapace"})
            for (ZRTextStringID* text : Part(screen).GetAllBelow<ZRTextStringID>(Hidden::Include)) {
                if (!text->IsEnabled() || text->StringID() == "STR_UNKNOWN") continue;  // code writes it
                TextLabel& label = *text->Object().Get<TextLabel>();
                ExpectToFit(label, GameText::Get(text->StringID()));
                for (const std::string& id : TextIDs(text->StringID()))
                    if (id.starts_with(text->StringID() + "#")) ExpectToFit(label, GameText::Get(id));
            }
    }
}

TEST_F(HUDLayoutTest, AMissionsMenusFitInEveryLanguage) {
    Screen::SetSize(1024, 768);
    Do("set player past RS01");
    Start({});
    Do("fell the knight \n wait screen FailureScreen");
    for (const ZRLanguage language : GameText::s_supportedLanguages) {
        GameText::SetLanguage(language);
        for (const char* menu : {"PauseMenu", "LevelUp", "ResultsScreen", "PatrolResultsScreen", "FailureScreen"}) {
            ZRUIScreenManager::ActivateScreen(menu, ZRUIScreenActivate::SkipFadeIn);
            Do(fmt::format("wait screen {}", menu));
            ExpectTextsToFit(ZRUIScreenManager::GetInstance().GetCurrentScreen()->Object());
        }
        for (const std::string& id : TextIDs("STR_FAILURETIP_"))
            ExpectToFit(*Part("FailureScreen/Page/Tip/Text").Get<TextLabel>(), GameText::Get(id));
        for (const auto& [button, id] : {std::pair{"FailureScreen/Buttons/Advert", "STR_REVIVE"},
                                         {"PeriodicChallengeFailureScreen/Buttons/Advert", "STR_RESTART"},
                                         {"PeriodicChallengePauseMenu/Advert", "STR_RESTART"},
                                         {"PauseMenu/Buttons/Leave", "STR_SKIP_FIRST_BATTLE"}})
            ExpectToFit(*Part(button).GetBelow<TextLabel>(Hidden::Include), GameText::Get(id));
    }
}

TEST_F(HUDLayoutTest, TheColumnOfThePauseMenuEndsWhereThePurseDoes) {
    Do("set player past RS01");
    Start({});
    Do("key Escape \n wait screen PauseMenu \n wait 0.5");
    for (const auto& [width, height] : {std::pair{1280, 720}, {1280, 800}, {1024, 768}}) {
        Screen::SetSize(width, height);
        Step(2);
        const auto rightEnd = [](const char* path) { return UIRect::Of(Part(path)).ScreenRect().Max().x; };
        EXPECT_NEAR(rightEnd("PauseMenu/Page/Side"), rightEnd("CurrencyBar/Main/Purse"), 1) << width << " " << height;
    }
}

TEST_F(HUDLayoutTest, AToastLeavesThePurseFreeAtAMissionsResults) {
    Do("set player past RS01");
    Start({});
    Do("fell the knight \n wait screen FailureScreen");
    for (const auto& [width, height] : kWindows) {
        Screen::SetSize(width, height);
        Do("raise toast UISimpleNotification \n wait toast \n wait 0.5");
        ExpectApart({"UISimpleNotification", "CurrencyBar/Main/Purse"});
        Do("wait no toast");
    }
}

}  // namespace hud_layout_test
