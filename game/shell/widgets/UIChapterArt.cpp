/*
 * Picks the art entry for a campaign chapter, a mission or a periodic challenge from one list
 * loaded through the registry. The three lookups differ only in the field they compare and in the
 * value that marks their fallback, and all go through Find. The result points into the asset's own
 * list, so the caller doesn't own it and must check it for null.
 */
#include "game/shell/widgets/UIChapterArt.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "game/foundation/data/Registry.h"
#include "game/gamedata/hub/GameDataLevel.h"

void ChapterArtResource::Describe(Fields<ChapterArtResource>& f) {
    FIELD(DevName);
    FIELD(PeriodicChallengeRef);
    FIELD(EnvironmentRef);
    FIELD(CampaignMapRef);
    FIELD(ResourceName);
    FIELD(AtlasMode);
    FIELD(ImageAlignV_PeriodicChallenge);
    FIELD(ImageAlignV_CampaignMapBanner);
    FIELD(ImageAlignV_CampaignMapFull);
}

void UIChapterArt::Describe(Fields<UIChapterArt>& f) {
    f.Base<DataAsset>();
    FIELD(m_chapterArtResources);
}

const UIChapterArt& UIChapterArt::GetInstance() { return LoadRegistry<UIChapterArt>("UIChapterArt"); }

template <class Key>
const ChapterArtResource* UIChapterArt::Find(Key ChapterArtResource::*key, const Key& wanted,
                                             const Key& fallback) const {
    auto found = std::ranges::find(m_chapterArtResources, wanted, key);
    // The second pass runs only when the first finds nothing, so a fallback entry may stand
    // anywhere in the list. Among entries with the same key the first wins.
    if (found == m_chapterArtResources.end()) found = std::ranges::find(m_chapterArtResources, fallback, key);
    return found == m_chapterArtResources.end() ? nullptr : &*found;
}

const ChapterArtResource* UIChapterArt::GetChapterArtResource_ForCampaign(int chapterNumber) const {
    return Find(&ChapterArtResource::CampaignMapRef, chapterNumber, -1);
}

const ChapterArtResource* UIChapterArt::GetChapterArtResource_ForMission(const GameDataLevel& mission) const {
    constexpr size_t kRegionLetters = 2;
    // An ID that starts with "HH" is looked up as "HH". One shorter than two letters is used
    // whole.
    return Find<std::string>(&ChapterArtResource::EnvironmentRef, mission.GetID().substr(0, kRegionLetters), "default");
}

const ChapterArtResource* UIChapterArt::GetChapterArtResource_ForPerChallenge(
    std::string_view periodicChallengeEnvRef) const {
    return Find<std::string>(&ChapterArtResource::PeriodicChallengeRef, std::string(periodicChallengeEnvRef),
                             "default");
}
