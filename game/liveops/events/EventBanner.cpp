#include "game/liveops/events/EventBanner.h"

#include "engine/canvas/Image.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/shell/widgets/UIChapterArt.h"
#include "game/shell/widgets/UIEventIcons.h"

void EventBanner::ShowPicture(ZRAutocroppedImage& picture, const GameDataPeriodicChallengeBase& event) {
    const ChapterArtResource* art =
        UIChapterArt::GetInstance().GetChapterArtResource_ForPerChallenge(event.GetEnvironment());
    if (art) picture.LoadAndAssignResource(art->ResourceName, art->AtlasMode, art->ImageAlignV_PeriodicChallenge);
}

void EventBanner::ShowIcon(Image& icon, const GameDataPeriodicChallengeBase& event) {
    const PeriodicChallengeData* data = event.GetChallengeData();
    icon.SetSprite(UIEventIcons::GetInstance().GetSpriteFromRef(data ? data->m_ChallengeDef.ChallengeImage : ""));
}
