/*
 * Brings a mission to its fight by one of three routes, chosen by the level: a new player's start,
 * the choice of a match, or a campaign mission with progress and gear set up first. PlayToTheEnd
 * then listens to the asset library and the pools while it runs frames, and gathers what had to be
 * read or made during the fight.
 */
#include "tests/support/Journey.h"

#include "engine/assets/AssetLibrary.h"
#include "engine/canvas/Sprite.h"
#include "engine/navigation/Navigation.h"
#include "game/foundation/runtime/ZRPool.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/records/GameDataPatrol.h"
#include "game/mission/host/LevelManager.h"
#include "game/shell/Global.h"
#include "tests/support/Match.h"

Journey::Journey(const Goal& goal, EngineOptions options) : MissionWorld(std::move(options)) {
    // Comes before the first scene, so that the start and the loading run at this rate too.
    Do("rate 30");
    Scenes::Load("Preloader");
    if (goal.level == "FD01") {
        Do("wait reachable Accept \n tap Accept \n wait scene FD01 within 90");
    } else if (goal.level == "MP01") {
        Do("set player past HB02 \n wait screen Home");
        ChooseMatch();
        Global::LoadSelectedLevel();
    } else {
        Do("set player past RS03 \n set fitting gear \n wait screen Home");
        GameData& data = GameData::GetInstance();
        GameDataLevel& level = *data.GetLevelByID(goal.level);
        GameDataChallenge& challenge = *level.GetChallenge(goal.mood.empty() ? "Story" : "Patrol");
        data.SetSelectedLevel(&level);
        data.SetSelectedChallenge(&challenge);
        if (GameDataPatrol* patrol = challenge.AsPatrol()) {
            patrol->SetDebugPatrolValues(goal.seed, goal.mood, "HB02");
            patrol->SetAppropriateEnemyLevel();
        }
        // Depends on the challenge selected above, and must precede the loading for the knight to
        // arrive in this gear.
        data.ForceEquipRecommendedItemsForCurrentChallenge();
        Global::LoadSelectedLevel();
    }
    Do("deploy \n autoplay skilled");
}

Journey::Surprises Journey::PlayToTheEnd(const std::function<void()>& frame) {
    Surprises surprises;
    AssetLibrary& library = AssetLibrary::Current();
    const Subscription reading = library.reading.Listen([&](const AssetFile& file) {
        // A part is joined with a "#": the file "hero" with the part "head" is noted as
        // "hero#head".
        surprises.firstMet.push_back(file.fileName + (file.part.empty() ? "" : "#" + file.part));
    });
    const Subscription growing = ZRPoolManager::OnRanDry().Listen([&](const SceneObject& source) {
        // A count of 0 means that no copy was made ahead. Such a template is noted in both lists,
        // one that merely ran out in `grown` alone.
        if (ZRPoolManager::GetPool(source)->GetTotalCount() == 0)
            surprises.firstMet.push_back("pool of " + source.Name());
        surprises.grown.push_back(source.Name());
    });
    // Only sprites that are loaded but unpainted at this point are watched. Holding them keeps
    // them alive until they are looked at again after the fight.
    std::vector<std::shared_ptr<Sprite>> unpainted;
    for (const auto& [key, asset] : library.loaded)
        if (auto sprite = std::dynamic_pointer_cast<Sprite>(asset); sprite && !sprite->IsPainted())
            unpainted.push_back(sprite);

    // Ten minutes at 30 frames per second, or 18000 frames. A mission that is still going by then
    // throws instead of hanging the test.
    constexpr int kMostFrames = 30 * 600;
    bool baked = false;
    for (int frames = 0; !Level().IsLevelEnding(); ++frames) {
        if (frames == kMostFrames) throw std::runtime_error("the mission does not end");
        frame();
        // Polled after every frame, and noted once however long or often the ground is baked.
        baked |= Navigation::IsBaking();
    }
    if (baked) surprises.firstMet.push_back("ground to bake");
    for (const auto& sprite : unpainted)
        if (sprite->IsPainted()) surprises.firstMet.push_back("painting of " + sprite->AssetPath());
    return surprises;
}
